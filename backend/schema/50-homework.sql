-- One piece of work for a student: homework or exam, with or without a book.
create table book_homeworks (
  id uuid primary key default gen_random_uuid(),
  book_id uuid references books,
  title text not null, -- French
  instructions text,
  deadline date, -- must come back as the same calendar day
  created_by uuid not null references profiles, -- teacher, or the student for an own hand-in
  teacher_id uuid references profiles, -- teacher who receives the hand-in
  student_id uuid references profiles,
  page_from integer,
  page_to integer,
  course_id uuid references courses, -- lesson it belongs to; for a level exam the lesson at which it is sat
  subject text,
  course_at timestamptz, -- start of that lesson
  kind text default 'devoir' check (kind in ('devoir', 'examen')), -- missing reads as devoir
  attachments jsonb default '[]', -- list of {url, name}
  exam_program text, -- nuvrel, medine, riyad
  exam_level text, -- level number as text: -2, -1, 1 …
  exam_part text check (exam_part in ('first_half', 'second_half', 'level_exam')),
  created_at timestamptz not null default now()
);

-- A student's hand-in for one homework, with the teacher's reading, reception and correction.
create table book_homework_submissions (
  id uuid primary key default gen_random_uuid(),
  homework_id uuid not null references book_homeworks,
  student_id uuid not null references profiles,
  content text, -- typed answer
  attachment_url text, -- first file
  attachment_urls text[], -- all files; null without file
  submitted_at timestamptz not null default now(),
  reviewed_by uuid references profiles,
  reviewed_at timestamptz,
  reviewer_note text,
  reviewer_attachment_url text, -- corrected file
  reception_status text check (reception_status in ('complete', 'incomplete')),
  reception_at timestamptz,
  reception_by uuid references profiles,
  read_at timestamptz, -- first opening by the teacher since the latest pages came
  read_by uuid references profiles,
  score numeric check (score between 0 and 20),
  evaluation_id uuid references student_evaluations on delete set null, -- evaluation made from an exam's mark
  unique (homework_id, student_id)
);

-- Who reads, receives or reviews a hand-in does so in the own name.
create function rules.signed_review() returns trigger language plpgsql set search_path = public, pg_temp as $$
begin
  if current_user = 'authenticated' and access.side() is distinct from 'office' and (
    new.read_by is distinct from old.read_by and new.read_by <> auth.uid()
    or new.reception_by is distinct from old.reception_by and new.reception_by <> auth.uid()
    or new.reviewed_by is distinct from old.reviewed_by and new.reviewed_by <> auth.uid()
  ) then
    raise exception 'Action non autorisée' using errcode = '42501';
  end if;
  return new;
end $$;
create trigger signed_review before update on book_homework_submissions for each row execute function rules.signed_review();

-- An exam that nobody has handed in yet is for who teaches its lesson now. One whose lesson fell out, or was over when the
-- exam was set, is sat at the next; after the last lesson of a session that is the first of its renewal.
create function rules.pass_on_exams() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
begin
  update book_homeworks h set teacher_id = new.teacher_id
  from courses c
  where h.kind = 'examen' and (old.teacher_id is null or h.teacher_id = old.teacher_id) -- it may have had none for a while
    and case when h.course_id is null then c.course_date = h.course_at else c.id = h.course_id end
    and access.takes_part(h.student_id, c.id) -- another's exam may be at the time of a lesson that was moved away
    and (c.session_id = new.id or c.session_id = new.parent_session_id and not exists (select from courses later
      where later.session_id = c.session_id and later.status in ('scheduled', 'done') and later.course_date > h.created_at
        and greatest(later.course_date, later.original_date) >= c.course_date
        and not exists (select from course_student_absences a -- one with others is held though this student is away
          where (a.course_id, a.student_id) = (later.id, h.student_id) and a.status <> 'present')))
    and not exists (select from book_homework_submissions s where s.homework_id = h.id)
    and not exists (select from corrected_exams e where e.homework_id = h.id);
  return new;
end $$;
create trigger pass_on_exams before insert or update of teacher_id on sessions for each row
  when (new.teacher_id is not null) execute function rules.pass_on_exams();

-- A corrected exam paper sent back to a student; one row a send.
create table corrected_exams (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null references profiles,
  teacher_id uuid references profiles,
  teacher_name text, -- as when sent
  homework_id uuid references book_homeworks, -- null for an exam held on paper in class
  submission_id uuid references book_homework_submissions,
  subject text,
  title text,
  exam_date date,
  photo_urls jsonb default '[]', -- list of stored addresses
  teacher_note text,
  sent_at timestamptz not null default now(),
  viewed_at timestamptz -- first opening by the student
);

-- One annotated correction sent back for a handed-in work; one row a send.
create table document_corrections (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('homework', 'exam')), -- book_homeworks says devoir and examen
  source_id uuid references book_homework_submissions,
  student_id uuid not null references profiles,
  teacher_id uuid not null references profiles,
  teacher_name text,
  title text,
  original_urls jsonb default '[]', -- list of stored addresses of the student's files
  page_count integer,
  annotations jsonb, -- object: page index → list of marks
  corrected_url text, -- stored address of the annotated PDF
  note text,
  submitted_at timestamptz,
  corrected_at timestamptz,
  sent_at timestamptz,
  viewed_at timestamptz, -- first opening by the student
  created_at timestamptz not null default now()
);

-- Saved marks of a correction under way, one row a work.
create table correction_drafts (
  kind text not null,
  source_id uuid not null,
  annotations jsonb, -- object: page index → list of marks; old rows hold a list
  rotations jsonb, -- object: page index → degrees
  updated_by uuid references profiles,
  updated_at timestamptz,
  primary key (kind, source_id)
);

create index on book_homeworks (student_id);
create index on book_homeworks (teacher_id, student_id);
create index on book_homework_submissions (student_id);
-- What a teacher hasn't seen yet, counted at each start.
create index on book_homework_submissions (homework_id) where read_at is null;
create index on corrected_exams (student_id);
create index on document_corrections (student_id);
