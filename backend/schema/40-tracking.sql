-- Form templates of older trackings; kept by the office.
create table tracking_templates (
  id uuid primary key default gen_random_uuid(),
  name text, -- older single name
  name_fr text,
  name_en text,
  name_ar text,
  name_ru text,
  name_es text,
  subject_match text, -- regular expression for the lesson's subject
  fields jsonb default '[]', -- list of fields
  is_active boolean default true,
  is_default boolean default false,
  display_order integer default 100,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- The teacher's tracking record of one lesson: one row for the whole class (student_id null) or one a student.
create table daily_tracking (
  id uuid primary key default gen_random_uuid(),
  course_id uuid not null references courses,
  student_id uuid references profiles, -- null: whole class
  template_id uuid references tracking_templates,
  data jsonb, -- three shapes: v = 2 with kind, program with sections, else the template's fields
  created_by uuid not null references profiles, -- first author; later saves keep it
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  is_read boolean not null default false, -- false again after every save
  read_at timestamptz,
  unique nulls not distinct (course_id, student_id)
);
