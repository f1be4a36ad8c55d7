-- The way in without the second factor. Stored as "salt:sha256(salt || code)", upper case. The factor goes, and the other
-- codes with it; all sessions end, that of the lost phone too.
create function use_recovery_code(p_code text) returns boolean
language plpgsql security definer set search_path = public as $$
begin
  delete from access.recovery_codes where user_id = auth.uid() and exists (
    select from unnest(codes) c, split_part(c, ':', 1) salt
    where c = salt || ':' || encode(sha256(convert_to(salt || p_code, 'UTF8')), 'hex'));
  if not found then
    return false;
  end if;
  delete from auth.mfa_factors where user_id = auth.uid();
  if not found then
    raise exception 'factor kept'; -- else the codes would be spent for nothing
  end if;
  delete from auth.sessions where user_id = auth.uid();
  return true;
end $$;
