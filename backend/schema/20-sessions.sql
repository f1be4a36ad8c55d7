-- A paid block of lessons of one subject; a renewal is a new row that names the old one.
create table sessions (
  id uuid primary key default gen_random_uuid(),
  ref text, -- number shown to people
  student_id uuid references profiles, -- main student
  teacher_id uuid references profiles,
  payer_student_id uuid references profiles, -- who pays; null: the main student
  pending_payer_student_id uuid references profiles, -- asked to take the payment over
  parent_session_id uuid references sessions, -- the session that this one renews
  subject text, -- usually the French name: Coran, Langue arabe, Tajwîd
  mode text check (mode in ('individuel', 'binome', 'groupe')), -- missing reads as individuel
  status text not null default 'active',
  payment_status text, -- pending, late, failed and debt block pause and stop requests
  is_paused boolean default false,
  start_date date,
  end_date date,
  weekly_slots jsonb, -- list of {dow, hour, minute, duration_min}, Paris clock, dow 0 = Sunday
  days_per_week numeric, -- 2.5 is possible
  course_duration_min integer,
  quota_courses integer, -- number of paid lessons
  price numeric,
  currency text default 'EUR',
  auto_renew boolean default true, -- false once a stop is validated
  stop_after_renewal boolean default false, -- the stop takes effect after the next renewal
  renouvellement_manuel boolean default false, -- paid by hand, does not renew by itself
  free_by_office boolean default false,
  renewed_at timestamptz,
  stop_requested_at timestamptz, -- set while a stop request waits
  suspended_at timestamptz,
  auto_suspended_at timestamptz,
  program_type text check (program_type in ('general', 'avance', 'enfant')),
  program_name text, -- nuvrel, medine, riyad or any name
  program_custom text,
  program_book_level text, -- a program_levels.code (children's programme)
  created_at timestamptz not null default now()
);
-- What the compiler knows of these texts ("npm run types"). No check: a database that has other words keeps them.
comment on column sessions.status is 'active, pending_payment, paused, suspended, ended, cancelled, completed';
comment on column sessions.payment_status is 'paid, pending, scheduled, late, failed, debt';

-- Members of pair and group sessions.
create table session_students (
  session_id uuid not null references sessions,
  student_id uuid not null references profiles,
  primary key (session_id, student_id)
);

-- A pause of one session, from request to resumption; written by the site and the office.
create table session_pause_requests (
  id uuid primary key default gen_random_uuid(),
  session_id uuid not null references sessions,
  student_id uuid not null references profiles, -- who asked
  status text not null default 'pending', -- neither pending nor approved: closed
  reason text,
  bureau_note text,
  requested_at timestamptz default now(),
  validated_at timestamptz,
  validated_by uuid references profiles,
  effective_at timestamptz, -- first day of the pause: 7 days after the request
  expires_at timestamptz, -- last instant to ask for the resumption: 90 days
  resume_requested_at timestamptz,
  resumed_at timestamptz,
  resumed_by uuid references profiles,
  cancelled_courses_count integer,
  resume_slot_day integer,
  resume_slot_time text,
  resume_slot_duration_min integer,
  resume_slots jsonb, -- weekly slots asked for
  created_at timestamptz not null default now()
);

-- A request to move weekly slots or change their number; inserted by the site.
create table session_slot_change_requests (
  id uuid primary key default gen_random_uuid(),
  session_id uuid not null references sessions,
  student_id uuid not null references profiles,
  kind text not null check (kind in ('slot_change', 'frequency_change')),
  current_slots jsonb,
  requested_slots jsonb,
  current_days_per_week integer,
  requested_days_per_week integer,
  reason text,
  status text not null default 'pending',
  created_at timestamptz not null default now(),
  decided_at timestamptz,
  decision_note text
);

-- Final stop of a session, or reactivation of its renewal; written by functions and the office.
create table session_stop_requests (
  id uuid primary key default gen_random_uuid(),
  session_id uuid not null references sessions,
  student_id uuid not null references profiles,
  kind text default 'stop' check (kind in ('stop', 'resume')), -- missing reads as stop
  status text not null default 'pending', -- neither pending nor approved: closed
  reason text,
  decision_reason text,
  requested_at timestamptz not null default now(),
  decided_at timestamptz
);

-- One lesson occurrence.
create table courses (
  id uuid primary key default gen_random_uuid(),
  session_id uuid references sessions,
  course_date timestamptz not null, -- start of the lesson
  duration_min integer, -- missing or 0 counts as 60
  status text not null default 'scheduled',
  -- Beginnings with a meaning: [Professeur absent], [Erreur du bureau], [Report exceptionnel], Report en fin de session.
  note text,
  original_date timestamptz, -- course_date of the lesson that this one replaces
  original_duration integer,
  absence_kind text check (absence_kind in ('teacher', 'student')),
  cancelled_counted boolean default false, -- cancelled, yet counted in the session
  teacher_id uuid references profiles, -- own teacher of this lesson; else the session's
  forced_overlap boolean default false, -- a slot conflict was forced
  payroll_excluded boolean default false, -- never paid
  suspended_at timestamptz,
  cancelled_for_pause_id uuid references session_pause_requests, -- the pause that took it out of the planning
  validation_unlocked_until timestamptz, -- the office reopened the confirmation until then
  unlock_requested_at timestamptz,
  unlock_requested_by uuid references profiles,
  validated_at timestamptz -- when the teacher confirmed it
);
-- Only older rows have the last two.
comment on column courses.status is 'scheduled, done, absent_unjustified, absent_justified, cancelled, platform_issue, reported, paused, rescheduled, rattrapage';

create function rules.lesson_change() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
declare
  by_whom text := access.role();
  session_status text := (select status from sessions where id = old.session_id);
  open_to_confirm boolean := coalesce(old.validation_unlocked_until > now(), false)
    or now() <= old.course_date + make_interval(mins => coalesce(nullif(old.duration_min, 0), 60)) + interval '6 hours';
  untouched text[] := '{unlock_requested_at, unlock_requested_by}';
begin
  if by_whom is null then -- the site and the automatic jobs
    return new;
  end if;
  if by_whom = 'teacher' then
    -- Paid lessons follow from this: what has been said of a lesson stays, and nothing is said early or late.
    if new.status <> old.status then
      if new.status not in ('done', 'absent_unjustified', 'absent_justified', 'cancelled', 'platform_issue', 'reported') then
        raise exception 'Statut inconnu : %', new.status;
      end if;
      if old.status <> 'scheduled' then
        raise exception 'Ce cours n''est plus à confirmer : seul le bureau peut changer son statut.';
      end if;
      if now() < old.course_date then
        raise exception 'Ce cours n''a pas encore commencé.';
      end if;
      if new.status = 'absent_unjustified' and now() < old.course_date + interval '15 minutes' then
        raise exception 'L''élève est attendu 15 minutes : l''absence se confirme ensuite.';
      end if;
      if not open_to_confirm then
        raise exception 'CONFIRMATION_LOCKED : le délai pour confirmer ce cours est dépassé.';
      end if;
      if new.status in ('done', 'absent_unjustified') then
        new.validated_at := now();
      end if;
    end if;
    if new.unlock_requested_by is distinct from old.unlock_requested_by and new.unlock_requested_by <> auth.uid() then
      raise exception 'La réouverture se demande en son propre nom.' using errcode = '42501';
    end if;
  end if;
  if by_whom <> 'admin' and session_status in ('ended', 'cancelled')
    and not (session_status = 'ended' and old.status = 'scheduled' and open_to_confirm)
    and to_jsonb(new) - untouched <> to_jsonb(old) - untouched
    and not access.forced('session_terminee_figee') then
    raise exception 'Session terminée — ses cours ne peuvent plus être modifiés (seul un administrateur peut corriger).'
      using hint = 'FORCABLE:session_terminee_figee';
  end if;
  return new;
end $$;
create trigger lesson_change before update on courses for each row
  when (pg_trigger_depth() = 0) execute function rules.lesson_change();

-- A lesson that has begun stays with who gave it when the session goes to another teacher. Nobody gave a paused one: it
-- comes back with the session.
create function rules.keep_teacher() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
begin
  update courses set teacher_id = old.teacher_id
  where session_id = old.id and teacher_id is null and course_date <= now() and status <> 'paused';
  return new;
end $$;
create trigger keep_teacher before update of teacher_id on sessions for each row
  when (old.teacher_id is distinct from new.teacher_id) execute function rules.keep_teacher();

-- Who learned alone has no attendance: the lessons and their records would be those of the next main student, who would also
-- be asked to rate them.
create function rules.keep_student() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
declare
  alone uuid[] := array(select id from courses c where session_id = old.id
    and not exists (select from course_student_absences a where a.course_id = c.id));
begin
  if old.student_id is not null then
    update daily_tracking t set student_id = old.student_id where student_id is null and course_id = any (alone)
      and not exists (select from daily_tracking own where own.course_id = t.course_id and own.student_id = old.student_id);
    insert into course_student_absences (course_id, student_id, status)
    select id, old.student_id, case status when 'done' then 'present' else status end from courses
    where id = any (alone) and status in ('done', 'absent_unjustified');
  end if;
  insert into avis_annules (course_id, student_id)
  select id, new.student_id from courses c where session_id = new.id and status = 'done' and new.student_id is not null
    and not exists (select from course_student_absences a where (a.course_id, a.student_id) = (c.id, new.student_id))
  on conflict do nothing;
  return new;
end $$;
create trigger keep_student before update of student_id on sessions for each row
  when (old.student_id is distinct from new.student_id) execute function rules.keep_student();

-- One make-up request for one missed lesson.
create table rattrapage_requests (
  id uuid primary key default gen_random_uuid(),
  original_course_id uuid not null references courses, -- the lesson missed
  student_id uuid not null references profiles,
  requested_date timestamptz, -- new start
  requested_duration_min integer,
  reason text,
  mode text check (mode in ('reschedule', 'end_of_session', 'no_makeup')), -- missing reads as reschedule
  status text not null default 'pending' check (status in ('pending', 'accepted', 'cancelled', 'refused')),
  new_course_id uuid references courses, -- the lesson made by an accepted request
  handled_by uuid references profiles,
  handled_at timestamptz,
  handled_note text,
  created_at timestamptz not null default now()
);

-- Attendance of one student at one pair or group lesson (present ones too).
create table course_student_absences (
  id uuid primary key default gen_random_uuid(),
  course_id uuid not null references courses,
  student_id uuid not null references profiles,
  status text not null check (status in ('present', 'absent_justified', 'absent_unjustified')),
  reason text,
  declared_by uuid references profiles, -- the teacher; replaced by later saves
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (course_id, student_id)
);

-- A student's report about a lesson.
create table course_reports (
  id uuid primary key default gen_random_uuid(),
  course_id uuid not null references courses,
  student_id uuid not null references profiles,
  -- The last one counts in the absence quota.
  type text not null check (type in ('teacher_absent', 'teacher_late', 'student_absence_advance')),
  late_minutes integer,
  comment text,
  status text not null default 'pending' check (status in ('pending', 'handled', 'dismissed')),
  handled_by uuid references profiles,
  handled_at timestamptz,
  handled_note text,
  created_at timestamptz not null default now(),
  unique (course_id, student_id, type)
);

-- One student's rating of one lesson.
create table course_ratings (
  id uuid primary key default gen_random_uuid(),
  course_id uuid not null references courses,
  student_id uuid not null references profiles,
  teacher_id uuid references profiles, -- the lesson's teacher
  punctuality integer not null check (punctuality between 1 and 5),
  pedagogy integer not null check (pedagogy between 1 and 5),
  patience integer not null check (patience between 1 and 5),
  connection integer not null check (connection between 1 and 5),
  comment text,
  created_at timestamptz not null default now(),
  unique (course_id, student_id)
);

create function rules.rating_in_time() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
declare
  lesson courses := (select c from courses c where id = new.course_id);
begin
  if auth.uid() is null then -- the office's own imports
    return new;
  end if;
  if lesson.status <> 'done' then
    raise exception 'Ce cours n''est pas encore terminé.';
  end if;
  if now() >= lesson.course_date + interval '168 hours' then
    raise exception 'La période de notation de ce cours est expirée.';
  end if;
  return new;
end $$;
create trigger rating_in_time before insert on course_ratings for each row
  when (rules.is_new('course_ratings', new.id)) execute function rules.rating_in_time();

-- A lesson that a student may no longer rate; made by the office.
create table avis_annules (
  course_id uuid not null references courses,
  student_id uuid not null references profiles,
  primary key (course_id, student_id)
);

create index on sessions (student_id);
create index on sessions (teacher_id);
create index on sessions (payer_student_id);
create index on sessions (pending_payer_student_id);
create index on sessions (parent_session_id);
create index on session_students (student_id);
create index on courses (course_date);
create index on courses (session_id, course_date);
create index on courses (teacher_id, course_date) where teacher_id is not null;
create index on courses (session_id) where teacher_id is not null;
create index on courses (session_id, original_date) where original_date is not null;
create index on courses (session_id) where validation_unlocked_until is not null;
create index on course_student_absences (student_id);
create index on rattrapage_requests (original_course_id);
create index on rattrapage_requests (original_course_id, created_at) where status = 'pending';
create index on rattrapage_requests (new_course_id);
create index on session_pause_requests (session_id);
create index on session_slot_change_requests (session_id);
create index on session_stop_requests (session_id);
