-- Who the caller is, and whom and what the caller has to do with. Row access (99-rights.sql) is written in these words.
-- They look past row access themselves; used as "id in (select access.sessions())" each runs once a query.

grant usage on schema access to anon, authenticated, service_role;

create function access.role() returns text
language sql stable security definer set search_path = public as
$$ select role from profiles where id = auth.uid() $$;

-- 'office', 'teacher', 'student' (parents too), or null for a stranger.
create function access.side() returns text
language sql stable security definer set search_path = public as $$
  select case
    when role in ('admin', 'agent_male', 'agent_female') then 'office'
    when role = 'teacher' then 'teacher'
    when role in ('student', 'parent') then 'student'
  end from profiles where id = auth.uid()
$$;

-- The caller and the children linked to the caller: a parent acts for them with the parent's own token.
create function access.people() returns setof uuid
language sql stable security definer set search_path = public rows 3 as $$
  select auth.uid() union select child_id from parent_children where parent_id = auth.uid()
$$;

-- A teacher's own sessions are those that the teacher gives, also where a child of theirs learns at the centre;
-- for a student or parent, those in which one of the caller's people is a member or pays.
create function access.sessions() returns setof uuid
language sql stable security definer set search_path = public rows 50 as $$
  with mine as materialized (select array_agg(p) as ids from access.people() p where access.side() = 'student')
  select s.id from sessions s, mine
  where s.teacher_id = auth.uid() or s.student_id = any (ids)
    or s.payer_student_id = any (ids) or s.pending_payer_student_id = any (ids)
  union select m.session_id from session_students m, mine where m.student_id = any (ids)
$$;

-- The lessons of these sessions, and those given in place of another teacher.
create function access.lessons() returns setof uuid
language sql stable security definer set search_path = public rows 500 as $$
  select id from courses where session_id in (select access.sessions())
  union select id from courses where teacher_id = auth.uid()
$$;

-- Whether the student has to do with the lesson as one of its session's people, and not only a sister or brother there.
create function access.takes_part(student uuid, lesson uuid) returns boolean
language sql stable security definer set search_path = public as $$
  select exists (
    select from courses c join sessions s on s.id = c.session_id
    where c.id = lesson and (student in (s.student_id, s.payer_student_id, s.pending_payer_student_id)
      or exists (select from session_students m where m.session_id = s.id and m.student_id = student)))
$$;

-- A teacher's students, whatever the state of the session.
create function access.students() returns setof uuid
language sql stable security definer set search_path = public rows 50 as $$
  select student_id from sessions where teacher_id = auth.uid() and student_id is not null
  union select m.student_id from session_students m join sessions s on s.id = m.session_id where s.teacher_id = auth.uid()
$$;

-- The own sessions and, for a teacher, those of the own students with other teachers.
create function access.known_sessions() returns setof uuid
language sql stable security definer set search_path = public rows 100 as $$
  select access.sessions()
  union select id from sessions where student_id in (select access.students())
  union select session_id from session_students where student_id in (select access.students())
$$;

-- Everybody who teaches in the known sessions.
create function access.teachers() returns setof uuid
language sql stable security definer set search_path = public rows 20 as $$
  with known as materialized (select access.known_sessions() as id)
  select s.teacher_id from sessions s join known using (id) where s.teacher_id is not null
  union select c.teacher_id from courses c join known on known.id = c.session_id where c.teacher_id is not null
$$;

-- Everybody who learns in the own sessions.
create function access.members() returns setof uuid
language sql stable security definer set search_path = public rows 50 as $$
  with own as materialized (select access.sessions() as id)
  select s.student_id from sessions s join own using (id) where s.student_id is not null
  union select m.student_id from session_students m join own on own.id = m.session_id
$$;
