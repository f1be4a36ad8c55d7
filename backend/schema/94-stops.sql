-- The end of a session, and its renewals. The office decides on what is asked for here.

-- The session, held until the end of the transaction, if the caller decides on it.
create function access.decided_session(p_session_id uuid) returns sessions
language plpgsql set search_path = public, pg_temp as $$
declare
  s sessions;
begin
  select * into s from sessions where id = p_session_id
    and access.asker(sessions, array(select access.people())) is not null for update;
  if s.id is null then
    raise exception 'Action non autorisée' using errcode = '42501';
  end if;
  return s;
end $$;

create function request_session_stop(p_session_id uuid, p_reason text default null) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  s sessions := access.decided_session(p_session_id);
begin
  if access.renewed(s.id) then
    raise exception 'Cette session est renouvelée : la demande se fait pour la nouvelle.';
  elsif exists (select from sessions where id in (select c.id from access.session_chain(s.id) c)
    and stop_requested_at is not null) then
    raise exception 'Une demande d''arrêt attend déjà la réponse du bureau.';
  elsif s.auto_renew = false or s.stop_after_renewal or s.status in ('ended', 'cancelled', 'completed') then
    raise exception 'Cette session ne se renouvelle plus.';
  elsif s.payment_status in ('pending', 'late', 'failed', 'debt') then
    raise exception 'Cette session n''est pas encore payée.';
  elsif exists (select from session_pause_requests
    where session_id in (select c.id from access.session_chain(s.id) c) and status in ('pending', 'approved', 'active', 'resume_pending')) then
    raise exception 'Une pause est demandée ou acceptée pour cette session.';
  end if;
  update sessions set stop_requested_at = now() where id = s.id;
  insert into session_stop_requests (session_id, student_id, kind, reason)
  values (s.id, access.asker(s, array(select access.people())), 'stop', p_reason);
end $$;

-- Lets the session renew again after a stop that the office had accepted.
create function request_session_resume(p_session_id uuid, p_reason text default null) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  s sessions := access.decided_session(p_session_id);
begin
  if (s.auto_renew is distinct from false and s.stop_after_renewal is not true) or s.status in ('ended', 'cancelled', 'completed') then
    raise exception 'Il n''y a pas d''arrêt à annuler pour cette session.';
  elsif exists (select from session_stop_requests where session_id = s.id and kind = 'resume' and status = 'pending') then
    raise exception 'Une demande attend déjà la réponse du bureau.';
  end if;
  insert into session_stop_requests (session_id, student_id, kind, reason)
  values (s.id, access.asker(s, array(select access.people())), 'resume', p_reason);
end $$;

create function access.withdraw_stop(p_session_id uuid, p_kind text) returns void
language plpgsql set search_path = public, pg_temp as $$
declare
  s sessions := access.decided_session(p_session_id);
begin
  update session_stop_requests set status = 'cancelled'
  where session_id = s.id and coalesce(kind, 'stop') = p_kind and status = 'pending';
  if not found then
    raise exception 'Cette demande n''est plus annulable.';
  end if;
end $$;

create function cancel_session_stop_request(p_session_id uuid) returns void
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform access.withdraw_stop(p_session_id, 'stop');
  update sessions set stop_requested_at = null where id = p_session_id;
end $$;

create function cancel_session_resume_request(p_session_id uuid) returns void
language sql security definer set search_path = public, pg_temp as
$$ select access.withdraw_stop(p_session_id, 'resume') $$;

-- The Paris day before the last lesson to come, today at the earliest; null for a session that won't renew.
create function rpc_next_renewal_dates(p_session_ids uuid[]) returns table (session_id uuid, next_renewal_date date)
language sql stable set search_path = public, pg_temp as $$
  select s.id, (
    select greatest((max(c.course_date) at time zone 'Europe/Paris')::date - 1, (now() at time zone 'Europe/Paris')::date)
    from courses c
    where c.session_id = s.id and c.status = 'scheduled' and s.auto_renew is distinct from false
      and s.renewed_at is null and s.status not in ('ended', 'cancelled', 'completed')
      and not exists (select from sessions renewal where renewal.parent_session_id = s.id)
    having count(*) > 0)
  from sessions s where s.id = any (p_session_ids)
$$;
