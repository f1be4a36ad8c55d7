-- Row access: what each side may do with the rows of each table. The office may do everything; what isn't here is refused.

create table access.rights (
  side text not null check (side in ('student', 'teacher', 'anyone')), -- student: parents too; anyone: whoever is signed in
  verb text not null check (verb in ('select', 'insert', 'update', 'delete')),
  name text not null, -- the table
  rows text not null, -- a condition that a row has to fulfil
  columns text, -- a pattern of the columns that may be written; null: all but those of a decision
  becomes text, -- a condition on the changed row, beside the one above
  primary key (side, verb, name)
);

insert into access.rights (side, verb, name, rows)
select 'anyone', 'select', name, 'true'
from unnest('{books, level_lessons, managed_subjects, payment_settings, program_levels, support_settings,
  tracking_templates, wise_settings}'::text[]) name;

insert into access.rights (side, verb, name, rows)
select 'teacher', 'select', name, 'teacher_id = (select auth.uid())'
from unnest('{course_boards, document_corrections, prayer_change_requests, teacher_absence_requests,
  teacher_availability, teacher_loans, teacher_payroll, teacher_penalties, teacher_recurring_bonuses,
  teacher_salary_adjustments, teacher_salary_payments, teacher_salary_snapshots}'::text[]) name;

insert into access.rights (side, verb, name, rows)
select 'student', 'select', name, 'student_id in (select access.people())'
from unnest('{attestation_requests, attestations, avis_annules, book_assignments, book_homework_submissions,
  book_homeworks, corrected_exams, course_ratings, document_corrections, lesson_progress, level_test_attempts,
  session_slot_change_requests, student_evaluations, subscription_change_requests}'::text[]) name;

-- People
insert into access.rights (side, verb, name, rows, columns, becomes) values
('anyone', 'select', 'profiles', $$id = (select auth.uid()) or id in (select access.people())
  or role in ('admin', 'agent_male', 'agent_female') or id in (select access.contacts())$$, null, null),
('anyone', 'insert', 'profiles', $$id = (select auth.uid()) and role = 'student'$$,
  'email|first_name|last_name|gender|role|phone|country|nationality|preferred_lang|zoom_email|notification_prefs', null),
('anyone', 'update', 'profiles', 'id in (select access.people())',
  'phone|country|nationality|preferred_lang|notification_prefs|recovery_codes|mfa_enabled_at', null),
('student', 'update', 'profiles', 'id in (select access.people())', 'zoom_email', null),
('student', 'select', 'parent_children', 'parent_id = (select auth.uid())', null, null),
('student', 'select', 'parent_add_requests', 'parent_id = (select auth.uid())', null, null),
('student', 'insert', 'parent_add_requests', $$parent_id = (select auth.uid()) and (select access.role()) = 'parent'$$,
  'parent_id|first_name|last_name|gender|birth_date|note', null),
('student', 'select', 'teachers', 'id in (select access.teachers())', null, null),
('teacher', 'select', 'teachers', 'id = (select auth.uid())', null, null),
('student', 'select', 'teacher_availability', 'teacher_id in (select access.teachers())', null, null),
('anyone', 'select', 'push_subscriptions', 'user_id = (select auth.uid())', null, null),
('anyone', 'insert', 'push_subscriptions', 'user_id = (select auth.uid())', null, null),
('anyone', 'update', 'push_subscriptions', 'user_id = (select auth.uid())', null, null),
('anyone', 'delete', 'push_subscriptions', 'user_id = (select auth.uid())', null, null),
('anyone', 'select', 'calendar_tokens', 'user_id in (select access.people())', null, null),
('anyone', 'insert', 'calendar_tokens', 'user_id in (select access.people())', null, null),
('anyone', 'update', 'calendar_tokens', 'user_id in (select access.people())', 'token|updated_at', null);

-- Sessions and lessons
insert into access.rights (side, verb, name, rows, columns, becomes) values
('anyone', 'select', 'sessions', 'id in (select access.known_sessions())', null, null),
('student', 'select', 'sessions', 'id in (select access.invoiced_sessions())', null, null),
('teacher', 'update', 'sessions', 'teacher_id = (select auth.uid())', 'start_date|end_date', null),
('student', 'select', 'session_students', 'session_id in (select access.sessions())', null, null),
('teacher', 'select', 'session_students',
  'session_id in (select access.taught()) or student_id in (select access.students())', null, null),
('anyone', 'select', 'courses',
  'session_id in (select access.known_sessions()) or teacher_id = (select auth.uid())', null, null),
('teacher', 'update', 'courses', 'id in (select access.given_lessons())',
  'status|note|unlock_requested_at|unlock_requested_by', null),
('student', 'select', 'session_pause_requests',
  'session_id in (select access.sessions()) or student_id in (select access.people())', null, null),
('student', 'select', 'session_stop_requests',
  'session_id in (select access.sessions()) or student_id in (select access.people())', null, null),
('student', 'update', 'session_slot_change_requests', $$student_id in (select access.people()) and status = 'pending'$$,
  'status', $$status = 'cancelled'$$),
('student', 'select', 'rattrapage_requests',
  'original_course_id in (select access.lessons()) or student_id in (select access.people())', null, null),
('teacher', 'select', 'rattrapage_requests', 'original_course_id in (select access.taught_lessons())', null, null),
('student', 'insert', 'rattrapage_requests',
  $$student_id in (select access.people()) and access.decides(student_id, original_course_id)
    and exists (select from courses planned
      where planned.id = rattrapage_requests.original_course_id and planned.status = 'scheduled')$$,
  'original_course_id|student_id|requested_date|requested_duration_min|reason|mode', null),
('student', 'update', 'rattrapage_requests', $$student_id in (select access.people()) and status = 'pending'$$,
  'status', $$status = 'cancelled'$$),
('student', 'select', 'course_student_absences', 'student_id in (select access.people())', null, null),
('teacher', 'select', 'course_student_absences',
  'course_id in (select access.taught_lessons()) or student_id in (select access.students())', null, null),
('teacher', 'insert', 'course_student_absences',
  'course_id in (select access.given_lessons()) and access.is_taught(student_id, course_id)',
  'course_id|student_id|status|reason|declared_by|updated_at', 'declared_by = (select auth.uid())'),
('teacher', 'update', 'course_student_absences', 'course_id in (select access.given_lessons())',
  'status|reason|declared_by|updated_at', 'declared_by = (select auth.uid())'),
-- An announced absence counts for the whole session.
('student', 'select', 'course_reports', $$student_id in (select access.people())
  or type = 'student_absence_advance' and course_id in (select access.lessons())$$, null, null),
('student', 'insert', 'course_reports', $$student_id in (select access.people())
  and type in ('teacher_absent', 'teacher_late') and access.decides(student_id, course_id)$$, null, null),
('student', 'update', 'course_reports', 'student_id in (select access.people())', 'late_minutes|comment', null),
('student', 'insert', 'course_ratings', $$student_id in (select access.people())
  and access.takes_part(student_id, course_id)
  and not exists (select from avis_annules a where a.course_id = course_ratings.course_id and a.student_id = course_ratings.student_id)
  and exists (select from courses c join sessions s on s.id = c.session_id
    where c.id = course_ratings.course_id and course_ratings.teacher_id = coalesce(c.teacher_id, s.teacher_id))$$, null, null);

-- Programme
insert into access.rights (side, verb, name, rows, columns, becomes) values
('teacher', 'select', 'library_folders', 'true', null, null),
('student', 'update', 'book_assignments', 'student_id in (select access.people())', 'is_read|read_at', null),
('teacher', 'select', 'book_assignments', 'student_id in (select access.students())', null, null),
('teacher', 'insert', 'book_assignments',
  'student_id in (select access.students()) and assigned_by = (select auth.uid())', null, null),
('teacher', 'select', 'lesson_progress', 'student_id in (select access.students())', null, null),
('teacher', 'insert', 'lesson_progress', 'student_id in (select access.students())', null, null),
('teacher', 'update', 'lesson_progress', 'student_id in (select access.students())', null, null),
('teacher', 'delete', 'lesson_progress', 'student_id in (select access.students())', null, null),
('teacher', 'select', 'level_test_attempts', 'student_id in (select access.students())', null, null),
('teacher', 'insert', 'level_test_attempts',
  'student_id in (select access.students()) and recorded_by = (select auth.uid())', null, null),
('teacher', 'select', 'student_evaluations',
  'student_id in (select access.students()) or teacher_id = (select auth.uid())', null, null),
-- The mark of an exam has the id of its hand-in.
('teacher', 'insert', 'student_evaluations', $$teacher_id = (select auth.uid()) and (student_id in (select access.students())
  or exists (select from book_homework_submissions s where s.homework_id in (select access.received())
    and s.id = student_evaluations.id and s.student_id = student_evaluations.student_id))$$,
  '(?!(score|level_validated|created_at)$).*', null),
('teacher', 'update', 'student_evaluations', 'teacher_id = (select auth.uid())',
  'program_.*|level|exam_date|exam_part|written_score|oral_score|comment|is_level_exam|session_id', null),
('teacher', 'delete', 'student_evaluations', 'teacher_id = (select auth.uid())', null, null),
('student', 'select', 'course_boards', 'student_id in (select access.people()) and sent_at is not null', null, null),
('teacher', 'insert', 'course_boards',
  'student_id in (select access.students()) and teacher_id = (select auth.uid())', null, null),
('teacher', 'update', 'course_boards', 'teacher_id = (select auth.uid())',
  'student_id|course_id|course_date|title|entries|notes|sent_at|updated_at', 'student_id in (select access.students())'),
('teacher', 'delete', 'course_boards', 'teacher_id = (select auth.uid())', null, null),
('student', 'insert', 'attestation_requests', 'student_id in (select access.people())',
  'student_id|type|language|motif|message', null);

-- Tracking
insert into access.rights (side, verb, name, rows, columns, becomes) values
('student', 'select', 'daily_tracking', $$student_id in (select access.people())
  or student_id is null and course_id in (select access.attended())$$, null, null),
('student', 'update', 'daily_tracking', $$student_id in (select access.people())
  or student_id is null and course_id in (select access.attended())$$, 'is_read|read_at', null),
('teacher', 'select', 'daily_tracking', 'course_id in (select access.followed_lessons())', null, null),
('teacher', 'insert', 'daily_tracking', $$course_id in (select access.given_lessons()) and created_by = (select auth.uid())
  and (student_id is null or access.is_taught(student_id, course_id))$$, null, null),
('teacher', 'update', 'daily_tracking', 'course_id in (select access.given_lessons())',
  'template_id|data|updated_at|is_read|read_at', null);

-- Homework: a teacher reads what is handed in to that teacher.
insert into access.rights (side, verb, name, rows, columns, becomes) values
('student', 'insert', 'book_homeworks', $$created_by = student_id and student_id in (select access.people())
  and teacher_id in (select access.teachers())$$, null, null),
('teacher', 'select', 'book_homeworks', $$teacher_id = (select auth.uid()) or created_by = (select auth.uid())
  or student_id in (select access.students()) or course_id in (select access.given_lessons())$$, null, null),
('teacher', 'insert', 'book_homeworks',
  'student_id in (select access.students()) and created_by = (select auth.uid())', null, null),
-- A form that is sent again, because its answer was lost, may say something else by then.
('teacher', 'update', 'book_homeworks', 'created_by = (select auth.uid())',
  'student_id|title|instructions|subject|kind|attachments', 'student_id in (select access.students())'),
('student', 'insert', 'book_homework_submissions', $$student_id in (select access.people())
  and exists (select from book_homeworks h
    where h.id = book_homework_submissions.homework_id and h.student_id = book_homework_submissions.student_id)$$,
  'homework_id|student_id|content|attachment_urls?|submitted_at', null),
('student', 'update', 'book_homework_submissions', 'student_id in (select access.people())',
  'content|attachment_urls?|submitted_at', null),
('teacher', 'select', 'book_homework_submissions', 'homework_id in (select access.received())', null, null),
('teacher', 'update', 'book_homework_submissions', 'homework_id in (select access.received())',
  '(read|reception|reviewed|reviewer)_.*|score|evaluation_id', null),
('teacher', 'select', 'corrected_exams', $$teacher_id = (select auth.uid()) or homework_id in (select h.id
  from book_homeworks h where h.teacher_id = (select auth.uid()) or h.created_by = (select auth.uid()))$$, null, null),
-- A paper sent back answers what this student handed in, or was written in class, perhaps for an exam of this student that
-- waits. The class may be a colleague's, for one lesson.
('teacher', 'insert', 'corrected_exams', $$teacher_id = (select auth.uid()) and (
  submission_id is null and (student_id in (select access.students())
    or exists (select from courses c
      where c.teacher_id = (select auth.uid()) and access.takes_part(corrected_exams.student_id, c.id)))
  and (homework_id is null
    or exists (select from book_homeworks h where h.id = corrected_exams.homework_id and h.kind = 'examen'
      and h.student_id = corrected_exams.student_id))
  or exists (select from book_homework_submissions s where s.homework_id in (select access.received())
    and s.id = corrected_exams.submission_id and s.homework_id = corrected_exams.homework_id
    and s.student_id = corrected_exams.student_id))$$, null, null),
('teacher', 'update', 'corrected_exams', 'teacher_id = (select auth.uid()) and viewed_at is null',
  'subject|exam_date|photo_urls|teacher_note|sent_at', null),
('student', 'update', 'document_corrections', 'student_id in (select access.people())', 'viewed_at', null),
('teacher', 'insert', 'document_corrections', $$teacher_id = (select auth.uid())
  and exists (select from book_homework_submissions s where s.homework_id in (select access.received())
    and s.id = document_corrections.source_id and s.student_id = document_corrections.student_id)$$, null, null);

insert into access.rights (side, verb, name, rows)
select 'teacher', verb, 'correction_drafts', $$exists (select from book_homework_submissions s
  where s.homework_id in (select access.received()) and s.id = correction_drafts.source_id)$$
from unnest('{select, insert, update}'::text[]) verb;

-- Payments
insert into access.rights (side, verb, name, rows, columns, becomes) values
('student', 'select', 'payments',
  'student_id in (select access.people()) or id in (select access.offered_invoices())', null, null),
('student', 'select', 'subscriptions',
  $$student_id in (select access.people()) or session_id in (select access.sessions())
    or session_id in (select access.invoiced_sessions(true))$$, null, null),
('student', 'insert', 'subscriptions', $$student_id in (select access.people())
  and access.pays(student_id, session_id) and status = 'pending_payment'$$,
  'session_id|student_id|plan_.*|billing_day|status|requested_at', null),
('student', 'insert', 'subscription_change_requests', $$student_id in (select access.people())
  and subscription_id in (select s.id from subscriptions s where s.student_id in (select access.people()))$$, null, null),
('student', 'delete', 'subscription_change_requests', $$student_id in (select access.people()) and status = 'pending'$$,
  null, null);

-- Messages
insert into access.rights (side, verb, name, rows, columns, becomes) values
('anyone', 'select', 'notifications', 'user_id = (select auth.uid())', null, null),
('anyone', 'update', 'notifications', 'user_id = (select auth.uid())', 'is_read|read_at', null),
('anyone', 'delete', 'notifications', 'user_id = (select auth.uid())', null, null),
('anyone', 'select', 'info_message_recipients', 'user_id = (select auth.uid())', null, null),
('anyone', 'update', 'info_message_recipients', 'user_id = (select auth.uid())', 'read_at', null),
('anyone', 'select', 'info_messages',
  'id in (select r.message_id from info_message_recipients r where r.user_id = (select auth.uid()))', null, null),
('student', 'select', 'support_threads', 'student_id in (select access.people())', null, null),
('student', 'insert', 'support_threads',
  'student_id in (select access.people()) and teacher_id is null and admin_id is null',
  'student_id|ticket_number|subject|category.*|initiated_by|status|last_message_by|unread_for_(student|bureau)', null),
('student', 'update', 'support_threads', 'student_id in (select access.people())',
  'last_message_.*|unread_.*|status|updated_at', null),
('teacher', 'select', 'support_threads', 'teacher_id = (select auth.uid())', null, null),
('teacher', 'insert', 'support_threads',
  'teacher_id = (select auth.uid()) and student_id is null and admin_id is null',
  'teacher_id|ticket_number|subject|category.*|initiated_by|status|last_message_by|unread_for_(student|bureau)', null),
('teacher', 'update', 'support_threads', 'teacher_id = (select auth.uid())',
  'last_message_.*|unread_.*|status|updated_at', null),
('anyone', 'select', 'support_messages', 'not is_internal and thread_id in (select t.id from support_threads t)', null, null),
('anyone', 'insert', 'support_messages', $$not is_internal and thread_id in (select t.id from support_threads t)
  and author_id in (select access.people())
  and author_role = (select case when t.teacher_id is null then 'student' else 'teacher' end
    from support_threads t where t.id = support_messages.thread_id)$$,
  'id|thread_id|author_id|author_role|body|attachments', null),
('student', 'select', 'student_testimonials', 'user_id = (select auth.uid())', null, null),
('student', 'insert', 'student_testimonials', 'user_id = (select auth.uid())',
  '(?!admin_note$|created_at$).*', $$status = 'pending' and reviewed_at is null and reviewed_by is null$$),
('student', 'update', 'student_testimonials', $$user_id = (select auth.uid()) and status <> 'approved'$$,
  '(?!user_id$|admin_note$|created_at$).*', $$status = 'pending' and reviewed_at is null and reviewed_by is null$$),
('student', 'delete', 'student_testimonials', $$user_id = (select auth.uid()) and status <> 'approved'$$, null, null);

-- Teaching staff and office
insert into access.rights (side, verb, name, rows, columns, becomes) values
('teacher', 'select', 'salary_periods', 'true', null, null),
('teacher', 'insert', 'prayer_change_requests', 'teacher_id = (select auth.uid())',
  'teacher_id|prayer|previous_.*|proposed_.*|reason|effective_date', null),
('teacher', 'insert', 'teacher_absence_requests',
  'teacher_id = (select auth.uid()) and (course_id is null or course_id in (select access.given_lessons()))',
  'teacher_id|kind|absence_date|course_id|reason', null),
('teacher', 'delete', 'teacher_absence_requests', $$teacher_id = (select auth.uid()) and status = 'pending'$$, null, null),
('student', 'select', 'audit_log', $$entity_type = 'session' and entity_id in (select access.sessions())
  and (action_type in ('session_renewed', 'session_renewed_pattern') or action_type like 'session\_auto\_renewed%')$$,
  null, null),
-- What families read of their sessions there is the office's word.
('teacher', 'insert', 'audit_log', $$actor_id = (select auth.uid()) and actor_role = (select access.role())
  and action_type not like 'session\_%'$$, null, null);

-- Row access can't tell columns apart: this compares the row with its former state, a new one with its defaults.
create function access.check_columns() returns trigger language plpgsql set search_path = public, pg_temp as $$
declare
  sides text[] := array[access.side()];
  allowed text;
  before jsonb := '{}';
  after jsonb := to_jsonb(new);
  refused text;
  reaches text;
begin
  -- Functions with rights of their own, the site and the office write what they like.
  if current_user <> 'authenticated' or sides = '{office}' then
    return new;
  end if;
  -- A teacher may have a child here: whose right opens the row says what may be written in it. Who teaches the own child
  -- has both.
  if sides = '{teacher}' and access.is_family() then
    select string_agg(format('select %L where exists (select from (select ($1).*) %I where %s)', side, name, rows), ' union all ')
    into reaches from access.rights where name = tg_table_name and verb = lower(tg_op) and side <> 'anyone';
    execute format('select array(%s)', coalesce(reaches, 'select ''anyone''')) into sides using coalesce(old, new);
  end if;
  select string_agg(coalesce(columns,
      '(?!(status|handled_.*|reviewed_.*|review.*_note|decided_.*|viewed_at|created_at)$).*'), '|') into allowed
  from access.rights where name = tg_table_name and verb = lower(tg_op) and side = any (sides || 'anyone'::text);
  allowed := coalesce(allowed, '');

  if tg_op = 'UPDATE' then
    before := to_jsonb(old);
  else
    allowed := allowed || '|id';
  end if;
  for refused in select key from jsonb_each(after) where key !~ ('^(' || allowed || ')$') and value is distinct from before -> key
  loop
    if tg_op = 'UPDATE' or after -> refused is distinct from access.default_of(tg_relid, refused) then
      raise exception 'Vous ne pouvez pas modifier ce champ : %.%', tg_table_name, refused using errcode = '42501';
    end if;
  end loop;
  return new;
end $$;

create function access.default_of(t oid, column_name text) returns jsonb language plpgsql stable set search_path = public, pg_temp as $$
declare
  value jsonb;
begin
  execute 'select to_jsonb(' || coalesce((
    select pg_get_expr(d.adbin, d.adrelid) from pg_attrdef d join pg_attribute a on a.attrelid = d.adrelid and a.attnum = d.adnum
    where a.attrelid = t and a.attname = column_name), 'null::text') || ')' into value;
  return coalesce(value, 'null');
end $$;

grant select on access.rights to authenticated;

do $$
declare
  t regclass;
  r access.rights;
  allowed text;
begin
  for t in select oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' loop
    execute format('alter table %s enable row level security', t);
    execute format($q$create policy office on %s to authenticated using ((select access.side()) = 'office')$q$, t);
    -- The app signs a suspended account out again: for this it reads the own profile, and nothing else.
    execute format('create policy active on %s as restrictive to authenticated using ((select access.me()) is not null%s)',
      t, case when t = 'profiles'::regclass then ' or id = (select auth.uid())' else '' end);
  end loop;

  for r in select * from access.rights loop
    allowed := format('(%s)', r.rows);
    allowed := case r.side when 'student' then '(select access.is_family()) and '
      when 'teacher' then '(select access.side()) = ''teacher'' and ' else '' end || allowed;
    execute format('create policy %I on %I for %s to authenticated', r.side || ' ' || r.verb, r.name, r.verb)
      || case when r.verb <> 'insert' then format(' using (%s)', allowed) else '' end
      || case when r.verb = 'insert' or r.becomes is not null then format(' with check (%s)',
        -- A changed row need not fulfil the condition on its former state, such as "pending".
        case when r.verb = 'insert' then concat_ws(' and ', allowed, r.becomes) else r.becomes end) else '' end;
  end loop;

  -- Its name puts it before the other triggers, which may set what the caller may not.
  for t in select distinct name::regclass from access.rights where verb in ('insert', 'update') loop
    execute format('create trigger access before insert or update on %s for each row execute function access.check_columns()', t);
  end loop;
end $$;

grant select, insert, update, delete on all tables in schema public to authenticated, service_role;
-- A hosted service grants everything to "anon" by name; without signing in nobody gets anything here.
revoke all on all tables in schema public from anon;
revoke execute on all functions in schema public from public, anon;
grant execute on all functions in schema public to authenticated, service_role;
grant usage on schema public to authenticated, anon, service_role;

-- The service in front of the tables keeps a list of their columns and functions: it has to read it again.
notify pgrst, 'reload schema';
