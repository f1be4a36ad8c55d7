-- A teacher's pay settings; kept by the office.
create table teacher_payroll (
  teacher_id uuid primary key references teachers,
  hourly_rate numeric, -- EGP an hour
  salary_transfer_phone text
);

-- A loan repaid from the salary.
create table teacher_loans (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  status text default 'active', -- only the first active one counts
  monthly_installment numeric,
  remaining numeric
);

-- A penalty recorded by the office.
create table teacher_penalties (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  infraction_date date not null,
  infraction_time text,
  reason_key text not null,
  deduction_minutes integer,
  comment text,
  attachment_url text,
  status text not null default 'active' check (status in ('active', 'cancelled')),
  created_by uuid references profiles,
  created_at timestamptz default now(),
  cancelled_by uuid references profiles,
  cancelled_at timestamptz,
  cancel_note text
);

-- A bonus added to every month of a span.
create table teacher_recurring_bonuses (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  category text,
  amount numeric,
  currency text default 'EGP',
  note text,
  debut text, -- YYYY-MM, compared as text
  fin text, -- YYYY-MM
  active boolean not null default true
);

-- A bonus or deduction of a salary month.
create table teacher_salary_adjustments (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  month integer not null check (month between 1 and 12),
  year integer not null,
  type text not null check (type in ('bonus', 'deduction')),
  category text, -- free text; known value teacher_of_month
  amount numeric not null,
  note text,
  created_at timestamptz default now()
);

-- One payment of a teacher's month.
create table teacher_salary_payments (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  month integer not null check (month between 1 and 12),
  year integer not null,
  hours_worked numeric,
  hourly_rate numeric,
  gross_salary numeric,
  total_bonuses numeric,
  total_deductions numeric,
  loan_deduction numeric,
  net_salary numeric,
  loan_id uuid references teacher_loans,
  paid_at timestamptz,
  paid_by uuid references profiles,
  notes text
);

-- The office's frozen copy of one teacher's salary month.
create table teacher_salary_snapshots (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  year integer not null,
  month integer not null check (month between 1 and 12),
  status text not null,
  teacher_name text,
  teacher_email text,
  hourly_rate numeric,
  hours_worked numeric,
  penalty_minutes numeric,
  penalty_amount numeric,
  gross_salary numeric,
  total_bonuses numeric,
  total_deductions numeric,
  net_salary numeric,
  courses_total integer,
  courses_done integer,
  courses_absent_unjustified integer,
  courses_cancelled integer,
  courses_unconfirmed integer,
  detail jsonb, -- {courses, adjustments, penalties}, each may be missing
  computed_at timestamptz,
  validated_at timestamptz,
  paid_at timestamptz,
  closed_at timestamptz,
  unique (teacher_id, year, month)
);

-- The state of a salary month; kept by the office.
create table salary_periods (
  year integer not null,
  month integer not null check (month between 1 and 12),
  status text not null default 'open' check (status in ('open', 'closed')),
  period_start date,
  period_end date, -- first day of the next period
  opened_at timestamptz,
  closed_at timestamptz,
  closed_by uuid references profiles,
  notes text,
  primary key (year, month)
);

-- A teacher asks for a day or a lesson off.
create table teacher_absence_requests (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  kind text not null check (kind in ('full_day', 'course')),
  absence_date date not null,
  course_id uuid references courses,
  reason text not null check (char_length(reason) >= 3),
  status text not null default 'pending' check (status in ('pending', 'approved', 'rejected')),
  reviewer_id uuid references profiles,
  reviewer_note text,
  reviewed_at timestamptz,
  created_at timestamptz not null default now()
);

-- A teacher asks to move one daily prayer.
create table prayer_change_requests (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  prayer text not null check (prayer in ('fajr', 'dhor', 'asr', 'maghreb', 'icha')),
  previous_time text, -- HH:MM on the Paris clock, as text: it must come back in this form
  previous_duration integer,
  proposed_time text not null, -- HH:MM, Paris clock
  proposed_duration integer,
  reason text,
  status text not null default 'pending' check (status in ('pending', 'approved', 'rejected')),
  reviewed_by uuid references profiles,
  reviewed_at timestamptz,
  review_note text,
  effective_date date,
  applied_at timestamptz,
  created_at timestamptz not null default now()
);
