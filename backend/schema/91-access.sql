begin;
set local client_min_messages = warning;

-- Who the caller is, and whom and what the caller has to do with. Row access (99-rights.sql) is written in these words.
-- They look past row access themselves; used as "id in (select access.sessions())" each runs once a query.
-- Those that are asked all the time are in plpgsql, which keeps its plans: one in sql is planned anew at each call, and
-- that costs more than its answer.

grant usage on schema access to anon, authenticated, service_role;

create or replace function access.role() returns text
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return (select role from profiles where id = auth.uid());
end
$$;

-- The caller's id; null for a suspended account, which keeps only the sight of its own profile.
create or replace function access.me() returns uuid
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return (select auth.uid() where not exists (select from profiles where id = auth.uid() and status = 'suspended'));
end
$$;

-- 'office', 'teacher', 'student' (parents too), or null for a stranger and a suspended account.
create or replace function access.side() returns text
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return (select case
    when role in ('admin', 'agent_male', 'agent_female') then 'office'
    when role = 'teacher' then 'teacher'
    when role in ('student', 'parent') then 'student'
  end from profiles where id = auth.uid() and status is distinct from 'suspended');
end
$$;

-- Whether the rights of students and parents are the caller's: also those of a teacher with a child at the centre.
create or replace function access.is_family() returns boolean
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return (select access.side() = 'student' or exists (select from parent_children where parent_id = access.me()));
end
$$;

-- The caller and the children linked to the caller: a parent acts for them with the parent's own token.
create or replace function access.people() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 3 as $$
begin
  return query
  select access.me() union select child_id from parent_children where parent_id = access.me();
end
$$;

create or replace function access.renewed(p_session_id uuid) returns boolean
language sql stable set search_path = public, pg_temp as
$$ select exists (select from sessions where parent_session_id = p_session_id and status <> 'cancelled') $$;

-- Whether somebody else can still take over its payment. Who was asked and never answered has no part in it afterwards.
create or replace function access.can_change_payer(s sessions) returns boolean
language sql stable as $$
  select s.status not in ('ended', 'cancelled', 'completed') and not access.renewed(s.id)
$$;

-- The sessions in which one of the caller's people is a member or pays, or is asked to.
create or replace function access.sessions() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 50 as $$
begin
  return query
  with mine as materialized (select array_agg(p) as ids from access.people() p)
  select s.id from sessions s, mine
  where s.student_id = any (ids) or s.payer_student_id = any (ids)
    or s.pending_payer_student_id = any (ids) and access.can_change_payer(s)
  union select m.session_id from session_students m, mine where m.student_id = any (ids);
end
$$;

create or replace function access.lessons() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  select id from courses where session_id in (select access.sessions());
end
$$;

-- The lessons whose record for the whole class is for the caller's people: they were there, or pay without learning there.
-- Who joins a session later has no part in what was written of the one who learned there alone.
create or replace function access.attended() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  with mine as materialized (select array_agg(p) as ids from access.people() p)
  select c.id from courses c join sessions s on s.id = c.session_id, mine
  where s.student_id = any (ids) or s.payer_student_id = any (ids) and not exists (
    select from session_students m where m.session_id = s.id and m.student_id = s.payer_student_id)
  union select a.course_id from course_student_absences a, mine where a.student_id = any (ids);
end
$$;

-- The sessions that a teacher gives, if only one lesson of them. Those of the teacher's own child with a colleague are access.sessions().
create or replace function access.taught() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 50 as $$
begin
  return query
  select id from sessions where teacher_id = access.me()
  union select session_id from courses where teacher_id = access.me();
end
$$;

-- All lessons of these sessions.
create or replace function access.taught_lessons() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  select id from courses where session_id in (select access.taught())
  union select id from courses where teacher_id = access.me();
end
$$;

-- Those that the caller gives: a lesson's own teacher stands over the session's.
create or replace function access.given_lessons() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  select id from courses where teacher_id = access.me()
  union all
  select c.id from courses c join sessions s on s.id = c.session_id
  where s.teacher_id = access.me() and c.teacher_id is null;
end
$$;

-- Whether the student learns in the lesson: as a member of its session today, or as one who was there. Neither a sister or
-- brother does, nor who pays for it, or was asked to.
create or replace function access.takes_part(student uuid, lesson uuid) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select exists (
    select from courses c join sessions s on s.id = c.session_id
    where c.id = lesson and (s.student_id = student
      or exists (select from session_students m where m.session_id = s.id and m.student_id = student)))
    or exists (select from course_student_absences a where a.course_id = lesson and a.student_id = student)
$$;

-- In whose name one of these people may ask something for a session: whoever learns alone, or else whoever pays. Null: in
-- a pair or a group only the payer decides. The app has the same rule.
create or replace function access.asker(s sessions, people uuid[]) returns uuid
language sql immutable as $$
  select case when coalesce(s.mode, 'individuel') = 'individuel' and s.student_id = any (people) then s.student_id
    when coalesce(s.payer_student_id, s.student_id) = any (people) then coalesce(s.payer_student_id, s.student_id) end
$$;

-- Whether the student decides on the lesson.
create or replace function access.decides(student uuid, lesson uuid) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select exists (select from courses c join sessions s on s.id = c.session_id
    where c.id = lesson and access.asker(s, array[student]) is not null)
$$;

-- Whether the student pays for the session, or has been asked to. What renews it may be somebody else's to pay.
create or replace function access.pays(student uuid, session uuid) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select exists (select from sessions s
    where s.id = session and student in (coalesce(s.payer_student_id, s.student_id), s.pending_payer_student_id))
    and not access.renewed(session)
$$;

-- A teacher's students, whatever the state of the session.
create or replace function access.students() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 50 as $$
begin
  return query
  select student_id from sessions where teacher_id = access.me() and student_id is not null
  union select m.student_id from session_students m join sessions s on s.id = m.session_id where s.teacher_id = access.me();
end
$$;

-- The homework that is handed in to the caller: that work stays the caller's, whoever teaches the student since.
create or replace function access.received() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  select id from book_homeworks where teacher_id = access.me();
end
$$;

-- Whom a teacher's record of a lesson may be about: also a student who has left the group while the record waited on a phone.
create or replace function access.is_taught(student uuid, lesson uuid) returns boolean
language sql stable security definer set search_path = public, pg_temp as
$$ select student in (select access.students()) or access.takes_part(student, lesson) $$;

-- The sessions that a teacher follows from the first lesson to the last: the own ones, and those of the own students with
-- other teachers, also groups that they have left.
create or replace function access.accompanied() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 100 as $$
begin
  return query
  select id from sessions where teacher_id = access.me()
  union select id from sessions where student_id in (select access.students())
  union select session_id from session_students where student_id in (select access.students())
  union select c.session_id from course_student_absences a join courses c on c.id = a.course_id
  where a.student_id = any (array(select access.students()));
end
$$;

create or replace function access.followed() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 100 as $$
begin
  return query
  select access.taught() union select access.accompanied();
end
$$;

-- Whose records a teacher reads. Who only stood in, or has handed the session over, reads there what was written up to the
-- own last lesson.
create or replace function access.followed_lessons() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 500 as $$
begin
  return query
  select id from courses where session_id in (select access.accompanied())
  union all select id from courses where teacher_id = access.me()
  union all select c.id from courses c join (
    select session_id, max(course_date) as last from courses where teacher_id = access.me() group by session_id) given
  using (session_id) where c.course_date < given.last;
end
$$;

-- Also those that one of the caller's people has left: the lessons there are still their own.
create or replace function access.known_sessions() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 100 as $$
begin
  return query
  select access.sessions()
  union select c.session_id from course_student_absences a join courses c on c.id = a.course_id
  where a.student_id = any (array(select access.people()));
  if access.side() = 'teacher' then
    return query select access.followed();
  end if;
end
$$;

-- Everybody who teaches the caller's people.
create or replace function access.teachers() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 20 as $$
begin
  return query
  with own as materialized (select access.sessions() as id)
  select s.teacher_id from sessions s join own using (id) where s.teacher_id is not null
  union select c.teacher_id from courses c join own on own.id = c.session_id where c.teacher_id is not null;
end
$$;

-- Everybody whom the caller meets here: who teaches in the known sessions, who learns in the own ones, and who gives or
-- gets homework.
create or replace function access.contacts() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 50 as $$
begin
  return query
  with known as materialized (select access.known_sessions() as id),
    own as materialized (select access.sessions() as id union select access.taught())
  select s.teacher_id from sessions s join known using (id) where s.teacher_id is not null
  union select c.teacher_id from courses c join known on known.id = c.session_id where c.teacher_id is not null
  union select s.student_id from sessions s join own using (id) where s.student_id is not null
  union select m.student_id from session_students m join own on own.id = m.session_id
  -- Who has left a group is named again while one of its lessons is open to be confirmed anew.
  union select a.student_id from courses c join own on own.id = c.session_id join course_student_absences a on a.course_id = c.id
  where c.validation_unlocked_until > now()
  union select student_id from book_homeworks where teacher_id = access.me() and student_id is not null
  union select teacher_id from book_homeworks where student_id in (select access.people()) and teacher_id is not null;
end
$$;

-- A session and its renewals are one chain, whose first one has place 0. A cancelled renewal renews nothing.
create or replace function access.session_chain(p_session_id uuid) returns table (id uuid, place integer)
language sql stable set search_path = public, pg_temp as $$
  with recursive earlier (id, parent, steps) as (
    select s.id, case when s.status <> 'cancelled' then s.parent_session_id end, 0 from sessions s where s.id = p_session_id
    union all
    select s.id, case when s.status <> 'cancelled' then s.parent_session_id end, steps + 1
    from sessions s join earlier e on s.id = e.parent where steps < 1000),
  chain (id, place) as (
    (select e.id, 0 from earlier e order by steps desc limit 1)
    union all
    select s.id, c.place + 1 from sessions s join chain c on s.parent_session_id = c.id
    where s.status <> 'cancelled' and c.place < 1000)
  select c.id, c.place from chain c
$$;

-- What goes over to the next payer of a session and its renewals: all that a card was to take from the present one, whatever
-- its day. What is late or was refused stays.
create or replace function access.handed_over(s sessions) returns setof uuid
language sql stable set search_path = public, pg_temp as $$
  select p.id from payments p
  where p.session_id in (select id from access.session_chain(s.id)) and p.student_id = coalesce(s.payer_student_id, s.student_id)
    and p.status in ('pending', 'scheduled')
$$;

-- Those that one of the caller's people was asked to take over, and may see before saying yes: until the session is renewed
-- or over.
create or replace function access.offered_invoices() returns setof uuid
language plpgsql stable security definer set search_path = public, pg_temp rows 5 as $$
begin
  return query
  select access.handed_over(s) from sessions s
  where s.pending_payer_student_id in (select access.people()) and access.can_change_payer(s);
end
$$;

-- What the invoices are for that the caller's people had, or are asked to take over: also where others learn and pay by now.
-- Who owes nothing there any more (`still_due`) has no part in how others pay.
create or replace function access.invoiced_sessions(still_due boolean default false) returns setof uuid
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

-- Who was at each of these lessons where that isn't who learns there today: the main student is another, or somebody has left.
-- One who was excused before says nothing of the others.
create or replace function access.earlier_students(lessons uuid[]) returns table (course_id uuid, student_ids uuid[])
language plpgsql stable set search_path = public, pg_temp as $$
begin
  return query
  select a.course_id, array_agg(a.student_id
    order by a.student_id is not distinct from s.student_id desc, a.status = 'present' desc, a.created_at, a.student_id)
  from course_student_absences a join courses c on c.id = a.course_id join sessions s on s.id = c.session_id
  where a.course_id = any (lessons) and (c.status in ('done', 'absent_unjustified') or c.validated_at is not null)
  group by a.course_id
  having bool_or(a.status <> 'absent_justified') and (not bool_or(a.student_id is not distinct from s.student_id)
    or bool_or(a.student_id is distinct from s.student_id and not exists (
      select from session_students m where m.session_id = s.id and m.student_id = a.student_id)));
end $$;

-- When those who learn in a session are in a lesson, whoever gives it, or may soon be: nobody can be in two. Like a teacher's
-- times, a lesson that was put into one week alone is a "makeup", and a request takes its time once, for no longer than the
-- lesson lasts.
create or replace function access.learners_busy(p_session_id uuid, p_from timestamptz, p_to timestamptz)
returns table (busy_start timestamptz, duration_min integer, kind text, source_id uuid)
language plpgsql stable set search_path = public, pg_temp as $$
declare
  learners uuid[] := array(select student_id from sessions where id = p_session_id
    union select student_id from session_students where session_id = p_session_id);
  theirs uuid[] := array(select id from sessions where student_id = any (learners)
    union select session_id from session_students where student_id = any (learners));
begin
  return query
  select c.course_date, c.duration_min, case when c.original_date <> c.course_date then 'makeup' else 'course' end, c.id
  from courses c where c.session_id = any (theirs) and c.status = 'scheduled' and c.course_date between p_from and p_to
  union all
  select asked.* from (
    select distinct on (c.id) r.requested_date, least(r.requested_duration_min, coalesce(nullif(c.duration_min, 0), 60)),
      'makeup', r.id
    from rattrapage_requests r join courses c on c.id = r.original_course_id
    where c.session_id = any (theirs) and c.status = 'scheduled' and r.status = 'pending'
    order by c.id, r.created_at desc, r.id) asked
  where asked.requested_date between p_from and p_to;
end
$$;

-- Of a session that is over nothing can be asked: who once paid for a pair has no part in the other's hours since.
create or replace function access.may_ask(p_session_id uuid) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select exists (select from sessions s where s.id = p_session_id
    and (access.side() = 'office' or access.asker(s, array(select access.people())) is not null)
    and (s.status not in ('ended', 'cancelled', 'completed') or exists (select from courses c
      where c.session_id = s.id and c.status = 'scheduled' and c.course_date > now())))
$$;

-- For who may ask something for the session. Times alone: another home's lessons stay unnamed.
create or replace function rpc_learners_busy(p_session_id uuid, p_from timestamptz, p_to timestamptz)
returns table (busy_start timestamptz, duration_min integer, kind text)
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  if access.may_ask(p_session_id) then
    return query select b.busy_start, b.duration_min, b.kind from access.learners_busy(p_session_id, p_from, p_to) b;
  end if;
end
$$;

commit;
