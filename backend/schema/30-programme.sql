-- The office's catalogue of subjects with their names.
create table managed_subjects (
  id uuid primary key default gen_random_uuid(),
  key text not null,
  name_fr text not null,
  name_en text,
  name_ar text,
  name_ru text,
  name_es text,
  duration_min integer, -- missing reads as 30
  sort_order integer,
  is_active boolean default true, -- inactive subjects are read too
  created_at timestamptz not null default now()
);

-- A level of a programme; kept by the office.
create table program_levels (
  id uuid primary key default gen_random_uuid(),
  program_type text not null check (program_type in ('general', 'avance', 'enfant')),
  cursus text default 'nuvrel' check (cursus in ('nuvrel', 'medine', 'riyad', 'other', 'lughati')), -- missing reads as nuvrel
  code text not null, -- named by books.level_codes, level_lessons, level_test_attempts, sessions.program_book_level
  label_fr text not null,
  label_ar text,
  position integer default 0,
  scale_value integer, -- the level in profiles.program_level
  modules text[], -- subject modules
  unique (program_type, cursus, code)
);

-- The ordered lessons of a level; kept by the office.
create table level_lessons (
  id uuid primary key default gen_random_uuid(),
  program_type text not null check (program_type in ('general', 'avance', 'enfant')),
  level_code text not null, -- a program_levels.code of that type; no foreign key
  position integer,
  title text not null, -- Arabic
  title_fr text
);

-- Exists exactly while a level's lesson counts as done for a student.
create table lesson_progress (
  student_id uuid not null references profiles,
  lesson_id uuid not null references level_lessons,
  done_at timestamptz not null,
  done_by uuid references profiles,
  course_id uuid references courses, -- lesson during which it was ticked
  primary key (student_id, lesson_id)
);

-- A folder of the teaching library; kept by the office.
create table library_folders (
  id uuid primary key default gen_random_uuid(),
  institute_id uuid,
  parent_id uuid references library_folders, -- null: root
  name text not null,
  position integer,
  created_at timestamptz not null default now(),
  created_by uuid references profiles
);

-- One document of the centre's library (manual or test paper); kept by the office.
create table books (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  description text,
  category text, -- free label; decides the kind of rows without kind
  level text, -- niveau_3, tamhidi_a or free text
  kind text check (kind in ('manual', 'test')),
  cover_url text, -- public address in book-covers
  download_url text, -- public address in book-files, or an outside share link
  uploaded_by uuid references profiles,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  page_count integer,
  folder_id uuid references library_folders, -- null: filed nowhere
  institute_id uuid,
  program_type text check (program_type in ('general', 'avance', 'enfant')), -- missing reads as general
  collection text check (collection in ('nuvrel', 'medine', 'riyad', 'other', 'lughati')),
  level_codes text[], -- codes of program_levels
  subject text check (subject in ('nahw', 'sarf', 'balagha', 'adab', 'aroudh', 'imla')), -- advanced programme only
  method text check (method in ('contemporary', 'ancient', 'reference')),
  test_type text check (test_type in ('placement', 'start_level', 'mid_level', 'final_level', 'retake')),
  book_part text check (book_part in ('first_half', 'second_half')),
  attempt_no integer, -- 2: retake paper
  doc_role text check (doc_role in ('main', 'rules', 'explanation', 'board', 'daily_plan', 'word_table', 'complementary')),
  module_label text, -- one of the level's modules
  lesson_no integer,
  page_label text,
  is_primary boolean default false,
  translations jsonb -- {lang: {title, description, lessonLabel, pageLabel}}, each optional
);

-- One book given to one student.
create table book_assignments (
  id uuid primary key default gen_random_uuid(),
  book_id uuid not null references books,
  student_id uuid not null references profiles,
  assigned_by uuid references profiles, -- who gave it
  assigned_at timestamptz not null default now(),
  is_read boolean not null default false, -- the student's own mark
  read_at timestamptz,
  role text check (role in ('main', 'complementary', 'other')), -- missing reads as main
  unique (book_id, student_id)
);

-- One attempt of a student at a level test paper.
create table level_test_attempts (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null references profiles,
  book_id uuid not null references books, -- the test paper
  program_type text not null check (program_type in ('general', 'avance', 'enfant')),
  level_code text not null,
  test_type text not null check (test_type in ('placement', 'start_level', 'mid_level', 'final_level', 'retake')),
  attempt_no integer not null default 1,
  taken_at date not null,
  score numeric, -- out of 20
  passed boolean, -- null while not marked
  teacher_note text,
  recorded_by uuid references profiles,
  created_at timestamptz not null default now()
);

create function rules.count_attempts() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
begin
  perform pg_advisory_xact_lock(hashtext(new.student_id::text || new.book_id));
  select count(*) + 1 into new.attempt_no
  from level_test_attempts where student_id = new.student_id and book_id = new.book_id;
  if new.attempt_no > 2 then
    raise exception 'Deux tentatives ont déjà été enregistrées pour ce test.';
  end if;
  return new;
end $$;
create trigger count_attempts before insert on level_test_attempts for each row
  when (rules.is_new('level_test_attempts', new.id)) execute function rules.count_attempts();

-- One graded exam of a student.
create table student_evaluations (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null references profiles,
  teacher_id uuid not null references profiles,
  session_id uuid references sessions,
  program_id text not null, -- a programme's key, other, or any text
  program_label text, -- free name for other
  level text, -- tamhidi_a, tamhidi_b, niveau_N, medina_livre_N or free text
  exam_date date not null,
  written_score numeric check (written_score between 0 and 20),
  oral_score numeric check (oral_score between 0 and 20),
  comment text,
  is_level_exam boolean not null default false,
  exam_part text check (exam_part in ('first_half', 'second_half', 'full')), -- book_homeworks says level_exam for full
  level_validated boolean not null default false,
  score numeric, -- mean of the marks given
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create function rules.mean_and_level() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
declare
  scale constant text[] := '{tamhidi_a, tamhidi_b, niveau_1, niveau_2, niveau_3, niveau_4, niveau_5, niveau_6, niveau_7,
    niveau_8, niveau_9, niveau_10, niveau_11, niveau_12}';
  next_level integer := array_position(scale, new.level) - 1; -- the two preparatory levels count as -2 and -1
begin
  select avg(mark) into new.score from unnest(array[new.written_score, new.oral_score]) mark;
  if not new.level_validated and next_level is not null and new.is_level_exam and new.program_id = 'nuvrel'
    and new.exam_part in ('second_half', 'full') and new.score >= 16 then
    new.level_validated := true;
    -- An exam taken again below the present level takes nothing away.
    update profiles set program_level = greatest(program_level, case next_level when 0 then -1 else next_level end)
    where id = new.student_id;
  end if;
  return new;
end $$;
create trigger mean_and_level before insert or update on student_evaluations
  for each row execute function rules.mean_and_level();
create trigger touch before update on student_evaluations for each row execute function rules.touch();

-- Words that a teacher wrote on the board for one student; a draft until sent.
create table course_boards (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  student_id uuid not null references profiles,
  course_id uuid references courses, -- null on boards made in the app
  course_date timestamptz, -- midnight UTC of the chosen day
  title text,
  entries jsonb default '[]', -- list of {ar, fr, note}
  notes text,
  sent_at timestamptz, -- null: draft
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create trigger touch before update on course_boards for each row execute function rules.touch();

-- A student's request for a certificate; the office handles it.
create table attestation_requests (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null references profiles,
  type text not null check (type in ('etudes', 'niveau', 'scolarite', 'suivi_formation', 'langue_arabe', 'coran')),
  language text not null check (language in ('fr', 'ar', 'en')), -- language of the document
  motif text, -- reason
  message text,
  status text not null default 'pending' check (status in ('pending', 'done', 'rejected', 'cancelled')),
  attestation_id uuid, -- the document made
  reject_reason text,
  handled_at timestamptz,
  created_at timestamptz not null default now()
);

-- An official document issued by the office.
create table attestations (
  id uuid primary key default gen_random_uuid(),
  serial text not null, -- number of the document
  share_token text, -- opens the site's view page
  student_id uuid not null references profiles,
  type text not null check (type in ('etudes', 'niveau', 'scolarite', 'suivi_formation', 'langue_arabe', 'coran')),
  language text not null check (language in ('fr', 'ar', 'en')),
  doc_date date, -- date of issue
  remarks text,
  options jsonb, -- booleans showLevels, showGrades, showAverage, showExams, showDates, showTeacherComments, showBirthDate
  snapshot jsonb, -- content stored with the document
  status text not null default 'active', -- only active ones are shown to the student
  created_by uuid references profiles, -- office member
  created_at timestamptz not null default now(),
  validated_by uuid references profiles,
  validated_at timestamptz,
  request_id uuid references attestation_requests -- the request it answers
);
alter table attestation_requests add foreign key (attestation_id) references attestations;

create index on book_assignments (student_id);
create index on lesson_progress (lesson_id);
create index on student_evaluations (student_id);
create index on level_test_attempts (student_id);
