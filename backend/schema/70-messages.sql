-- A user's inbox and the office's tasks; rows are made by the site only.
create table notifications (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references profiles, -- recipient
  category text not null,
  severity text check (severity in ('info', 'success', 'warning', 'danger')),
  title text not null, -- French, a few Arabic: the app recognises it word for word
  body text,
  link text, -- in-app path, may carry focus= and a language segment
  metadata jsonb, -- tn = 1: a structured planning notice; focus_id, focus_kind: what to show
  is_read boolean not null default false,
  read_at timestamptz,
  created_at timestamptz not null default now(),
  task_key text, -- office tasks
  scope text check (scope in ('agents_male', 'agents_female', 'bureau')), -- office tasks
  status text check (status in ('pending', 'in_progress', 'done', 'cancelled')), -- missing: done when read, else pending
  handled_by uuid references profiles,
  handled_at timestamptz
);

create function set_notification_task_status(p_notification_id uuid, p_status text) returns jsonb
language plpgsql security definer set search_path = public, pg_temp as $$
declare
  task text := (select task_key from notifications where id = p_notification_id);
  affected integer;
begin
  if access.side() is distinct from 'office' then
    return jsonb_build_object('ok', false, 'affected', 0, 'error', 'Réservé au bureau.');
  end if;
  -- Each member of the office has an own row of the task: they move together.
  update notifications set status = p_status, handled_by = auth.uid(), handled_at = now()
  where id = p_notification_id or task_key = task;
  get diagnostics affected = row_count;
  return jsonb_build_object('ok', affected > 0, 'affected', affected,
    'error', case when affected = 0 then 'Notification introuvable.' end);
end $$;

-- One conversation between a student or teacher and the office.
create table support_threads (
  id uuid primary key default gen_random_uuid(),
  student_id uuid references profiles, -- student thread
  teacher_id uuid references profiles, -- teacher thread
  admin_id uuid references profiles, -- set on threads that the office opened
  ticket_number bigint generated always as identity,
  subject text not null, -- French label of a category, or own words
  category text,
  category_other text,
  initiated_by text,
  status text not null default 'open' check (status in ('open', 'in_progress', 'waiting_reply', 'task', 'closed')),
  priority text, -- missing reads as normal
  assigned_to uuid references profiles,
  assigned_at timestamptz,
  last_message_at timestamptz not null default now(), -- lists sort by it
  last_message_by text check (last_message_by in ('student', 'teacher', 'bureau')),
  last_message_role text,
  unread_for_student boolean default false, -- the requester's side, teachers included
  unread_for_bureau boolean default false,
  unread_for_admin boolean, -- null: unread_for_bureau counts; so for the next two
  unread_for_agent_male boolean,
  unread_for_agent_female boolean,
  scope_gender text check (scope_gender in ('male', 'female')), -- side of an office-opened thread
  closed_at timestamptz,
  closed_by uuid references profiles,
  created_at timestamptz not null default now(),
  updated_at timestamptz default now()
);

-- A requester's message asks the office to look, and reading one is all else that a requester does to a conversation.
create function rules.thread_by_requester() returns trigger language plpgsql set search_path = public, pg_temp as $$
declare
  asker text := case when new.teacher_id is null then 'student' else 'teacher' end;
  by_office boolean := new.admin_id is not null and new.teacher_id is null; -- the office began it: it has own flags
  before jsonb := '{"unread_for_student": false, "unread_for_bureau": false}'; -- as the table has them
  allowed jsonb := jsonb_build_object(
    'status', 'in_progress',
    'last_message_by', case when by_office then 'bureau' else asker end,
    'last_message_role', asker,
    'unread_for_student', false,
    'unread_for_bureau', not by_office,
    'unread_for_admin', true,
    'unread_for_agent_male', false,
    'unread_for_agent_female', false);
  field text;
begin
  if current_user <> 'authenticated' or access.side() = 'office' then
    return new;
  end if;
  if tg_op = 'UPDATE' then
    before := to_jsonb(old);
  else
    allowed := allowed || jsonb_build_object('status', 'open', 'initiated_by', asker);
  end if;
  for field in select jsonb_object_keys(allowed) loop
    if coalesce(to_jsonb(new) -> field, 'null') not in (coalesce(before -> field, 'null'), allowed -> field) then
      raise exception 'Seul le bureau peut faire cela : %', field using errcode = '42501';
    end if;
  end loop;
  return new;
end $$;
create trigger thread_of_requester before insert on support_threads
for each row when (rules.is_new('support_threads', new.id)) execute function rules.thread_by_requester();
create trigger thread_by_requester before update on support_threads
for each row execute function rules.thread_by_requester();

-- One message of a support conversation.
create table support_messages (
  id uuid primary key default gen_random_uuid(),
  thread_id uuid not null references support_threads,
  author_id uuid not null references profiles,
  author_role text not null check (author_role in ('student', 'teacher', 'admin', 'agent_male', 'agent_female')),
  body text not null, -- may be empty when there are attachments
  attachments jsonb, -- list of at most 4 {url, name, type, size}
  is_internal boolean not null default false, -- office note, never for the requester
  edited_at timestamptz,
  created_at timestamptz not null default now()
);

-- One row, id 1: hours, e-mail and closed messages of the brothers' and the sisters' office.
create table support_settings (
  id integer primary key default 1 check (id = 1),
  open_days integer[] default '{0,1,2,3,6}', -- brothers; 0 = Sunday
  open_hour integer default 8,
  close_hour integer default 17,
  email_brothers text,
  open_days_sisters integer[] default '{0,1,2,3,6}',
  open_hour_sisters integer default 8,
  close_hour_sisters integer default 17,
  email_sisters text,
  closed_message_fr_brothers text, -- null: the app has its own text
  closed_message_en_brothers text,
  closed_message_ar_brothers text,
  closed_message_ru_brothers text, -- null: empty text
  closed_message_fr_sisters text,
  closed_message_en_sisters text,
  closed_message_ar_sisters text,
  closed_message_ru_sisters text, -- null: empty text
  updated_at timestamptz default now(),
  updated_by uuid references profiles
);
create trigger touch before update on support_settings for each row execute function rules.touch();

-- An important message of the office.
create table info_messages (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  body text not null, -- several lines
  sent_at timestamptz,
  audience text, -- teacher marks a message to teachers
  lang text check (lang in ('fr', 'en', 'ar', 'ru')), -- missing: ar for teachers, else fr
  image_url text
);

-- Whom an important message is addressed to, and when they read it.
create table info_message_recipients (
  id uuid primary key default gen_random_uuid(),
  message_id uuid not null references info_messages,
  user_id uuid not null references profiles,
  read_at timestamptz,
  created_at timestamptz not null default now(),
  unique (message_id, user_id)
);

-- One testimonial per user, reviewed by the office.
create table student_testimonials (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null unique references profiles,
  author_name text not null,
  location text,
  quote text not null,
  gender text not null check (gender in ('male', 'female')),
  rating integer check (rating between 1 and 5),
  title text,
  photo_url text, -- stored address in homework-submissions
  consent boolean not null default false,
  status text not null default 'pending' check (status in ('pending', 'approved', 'rejected')),
  reviewed_at timestamptz,
  reviewed_by uuid references profiles,
  admin_note text,
  teacher_id uuid references profiles,
  created_at timestamptz not null default now(),
  updated_at timestamptz default now()
);

create index on notifications (user_id, created_at);
create index on notifications (task_key);
create index on support_threads (student_id);
create index on support_threads (teacher_id);
create index on support_messages (thread_id, created_at);
create index on info_message_recipients (user_id);
