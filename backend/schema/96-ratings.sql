begin;
set local client_min_messages = warning;
call rules.hold('share row exclusive', 'course_ratings');

-- The marks that students have given the teacher, the newest first. Who gave them, for which lesson and with which words
-- nobody tells: teachers are promised it. Row access can't hide columns, so they don't read the table itself.
create or replace function rpc_get_teacher_marks()
returns table (id uuid, punctuality integer, pedagogy integer, patience integer, connection integer)
language sql stable security definer set search_path = public, pg_temp as $$
  select id, punctuality, pedagogy, patience, connection from course_ratings
  where teacher_id = (select access.me()) order by created_at desc limit 500
$$;

-- Who joins a session later, or was away, can't judge the teacher of a lesson. One without attendance was held for the main
-- student alone.
create or replace function rules.rated_by_who_was_there() returns trigger
language plpgsql security definer set search_path = public, pg_temp as $$
begin
  if auth.uid() is not null and not exists (
    select from course_student_absences
    where (course_id, student_id, status) = (new.course_id, new.student_id, 'present')
    union all select from courses c join sessions s on s.id = c.session_id
    where (c.id, s.student_id) = (new.course_id, new.student_id)
      and not exists (select from course_student_absences a where a.course_id = c.id)) then
    raise exception 'Seuls les élèves présents à ce cours peuvent le noter.' using errcode = '42501';
  end if;
  return new;
end $$;
create or replace trigger rated_by_who_was_there before insert on course_ratings for each row
  when (rules.is_new('course_ratings', new.id)) execute function rules.rated_by_who_was_there();

commit;
