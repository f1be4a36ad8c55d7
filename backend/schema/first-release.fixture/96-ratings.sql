-- The marks that students have given the teacher, the newest first. Who gave them, for which lesson and with which words
-- nobody tells: teachers are promised it. Row access can't hide columns, so they don't read the table itself.
create function rpc_get_teacher_marks()
returns table (id uuid, punctuality integer, pedagogy integer, patience integer, connection integer)
language sql stable security definer set search_path = public as $$
  select id, punctuality, pedagogy, patience, connection from course_ratings
  where teacher_id = access.me() order by created_at desc limit 500
$$;
