-- Gives a student the exam paper of a level of the centre's own programme: the newest, papers of the whole level first.
-- Where the level has none, a test of no level will do. No row: there is no paper, or the student is somebody else's.
create function rpc_assign_exam_for_level(p_student uuid, p_level integer)
returns table (book_id uuid, book_title text, is_generic boolean)
language sql security definer set search_path = public, pg_temp as $$
  with paper as (
    select b.id, b.title, coalesce(cardinality(b.level_codes), 0) = 0 as generic
    from books b
    where b.kind = 'test' and coalesce(b.program_type, 'general') = 'general'
      and (access.side() = 'office' or p_student in (select access.students()))
      and (coalesce(cardinality(b.level_codes), 0) = 0 or exists (
        select from program_levels l where l.program_type = 'general' and coalesce(l.cursus, 'nuvrel') = 'nuvrel'
          and l.scale_value = p_level and l.code = any (b.level_codes)))
    order by generic, (b.test_type is not distinct from 'final_level') desc, b.created_at desc limit 1),
  given as (
    insert into book_assignments (book_id, student_id, assigned_by) select id, p_student, auth.uid() from paper
    on conflict do nothing)
  select id, title, generic from paper
$$;

-- A student, or a parent for a child, opens a corrected paper; the first opening counts.
create function rpc_mark_exam_viewed(p_exam_id uuid) returns void
language sql security definer set search_path = public, pg_temp as $$
  update corrected_exams set viewed_at = now()
  where id = p_exam_id and viewed_at is null and access.is_family() and student_id in (select access.people())
$$;
