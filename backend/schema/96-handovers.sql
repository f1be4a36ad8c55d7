-- What goes over to the next payer of a session and its renewals: all that a card was to take from the present one, whatever
-- its day. What is late or was refused stays.
create function access.handed_over(s sessions) returns setof uuid
language sql stable set search_path = public, pg_temp as $$
  select p.id from payments p
  where p.session_id in (select id from access.session_chain(s.id)) and p.student_id = coalesce(s.payer_student_id, s.student_id)
    and p.status in ('pending', 'scheduled')
$$;

-- Those that one of the caller's people was asked to take over, and may see before saying yes: until the session is renewed
-- or over.
create function access.offered_invoices() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 5 as $$
begin
  return query
  select access.handed_over(s) from sessions s
  where s.pending_payer_student_id in (select access.people()) and access.can_change_payer(s);
end
$$;

-- What the invoices are for that the caller's people had, or are asked to take over: also where others learn and pay by now.
-- Who owes nothing there any more (`still_due`) has no part in how others pay.
create function access.invoiced_sessions(still_due boolean default false) returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 50 as $$
declare
  mine uuid[] := array(select access.people());
begin
  return query
  select session_id from payments where student_id = any (mine) and session_id is not null
    and (not still_due or status in ('pending', 'scheduled', 'late', 'failed', 'debt'))
  union select c.id from sessions s, access.session_chain(s.id) c
  where s.pending_payer_student_id = any (mine) and access.can_change_payer(s);
end
$$;
