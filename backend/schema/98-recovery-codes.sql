begin;
set local client_min_messages = warning;
call rules.hold('share row exclusive', 'profiles');

-- The hashes of a user's recovery codes, for whoever checks a sign-in: no profile, and so no reader of one, has them.
create table if not exists access.recovery_codes (
  user_id uuid primary key references profiles deferrable initially deferred,
  codes text[] not null
);
grant select, insert, update, delete on access.recovery_codes to service_role;

create or replace function rules.keep_recovery_codes() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
begin
  if tg_op = 'UPDATE' and new.recovery_codes is not distinct from old.recovery_codes then
    return new; -- another program's: they stay
  end if;
  -- With codes of one's own the password would be enough to take the second factor away.
  if new.id = auth.uid()
    and nullif(current_setting('request.jwt.claims', true), '')::jsonb ->> 'aal' is distinct from 'aal2' then
    if exists (select from auth.mfa_factors where user_id = new.id and status = 'verified') then
      raise exception 'Code de vérification requis' using errcode = 'PT401'; -- the service in front answers 401
    end if;
  end if;
  insert into access.recovery_codes (user_id, codes) values (new.id, new.recovery_codes)
  on conflict (user_id) do update set codes = excluded.codes;
  new.recovery_codes := null;
  return new;
end $$;
create or replace trigger recovery_codes before insert or update on profiles for each row
  when (new.recovery_codes is not null) execute function rules.keep_recovery_codes();

-- The way in without the second factor. Stored as "salt:sha256(salt || code)", upper case. The factor goes, and the other
-- codes with it; all sessions end, that of the lost phone too.
create or replace function use_recovery_code(p_code text) returns boolean
language plpgsql security definer set search_path = public, pg_temp as $$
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

commit;
