-- One row per account: name, role, settings.
create table profiles (
  id uuid primary key, -- the sign-in user's id
  email text,
  first_name text,
  last_name text,
  gender text check (gender in ('male', 'female')), -- also decides the office side: female sisters, anything else brothers
  role text default 'student' check (role in ('student', 'parent', 'teacher', 'admin', 'agent_male', 'agent_female')),
  also_student boolean default false, -- a parent who also studies
  status text default 'active', -- active, suspended, trial ...
  permissions jsonb, -- list of texts
  country text, -- free text, upper-cased: a name in any language or a code
  nationality text,
  phone text,
  zoom_email text,
  timezone text, -- a name of the tz database
  preferred_lang text, -- fr, en, ar, ru or es
  program_level integer, -- -2, -1, 1 to 12; 13 means completed
  dossier_no integer, -- file number
  notification_prefs jsonb, -- one boolean a key
  recovery_codes text[], -- new ones are moved as they are written: 98-recovery-codes.sql
  mfa_enabled_at timestamptz,
  created_at timestamptz not null default now()
);

create function rules.own_profile() returns trigger language plpgsql set search_path = public, pg_temp as $$
begin
  if current_user = 'authenticated' and access.side() is distinct from 'office' then
    -- A parent keeps a child's contact data, not the child's sign-in.
    if new.id <> auth.uid() and (new.preferred_lang, new.recovery_codes, new.mfa_enabled_at)
        is distinct from (old.preferred_lang, old.recovery_codes, old.mfa_enabled_at)
      or new.zoom_email is distinct from old.zoom_email and (new.id <> auth.uid() or new.role <> 'student') then
      raise exception 'Vous ne pouvez pas modifier ce champ.' using errcode = '42501';
    end if;
  end if;
  return new;
end $$;
create trigger own_profile before update on profiles for each row execute function rules.own_profile();

-- The children linked to a parent; made by the office.
create table parent_children (
  parent_id uuid not null references profiles,
  child_id uuid not null references profiles,
  relationship text, -- missing reads as parent
  is_primary boolean default false,
  primary key (parent_id, child_id)
);

-- A parent asks the office to add a child.
create table parent_add_requests (
  id uuid primary key default gen_random_uuid(),
  parent_id uuid not null references profiles,
  first_name text not null,
  last_name text not null,
  gender text check (gender in ('male', 'female')),
  birth_date date,
  note text,
  status text not null default 'pending',
  created_student_id uuid references profiles,
  handled_at timestamptz,
  created_at timestamptz not null default now()
);

-- A teacher's record; kept by the office.
create table teachers (
  id uuid primary key references profiles,
  subjects text[], -- labels shown as written
  ijaza jsonb, -- {riwayat: [keys], note}, a list of keys, or either as a JSON text
  home_country text,
  prayer_times jsonb, -- fajr, dhor, asr, maghreb, icha, each {time: 'HH:MM' in Paris, duration: minutes}
  status text
);

-- Weekly windows in which a teacher may teach, Paris clock; kept by the office.
create table teacher_availability (
  id uuid primary key default gen_random_uuid(),
  teacher_id uuid not null references profiles,
  day_of_week integer not null check (day_of_week between 0 and 6), -- 0 = Sunday
  start_hour integer not null,
  start_min integer not null default 0,
  end_hour integer not null, -- end before start: past midnight; equal: empty
  end_min integer not null default 0,
  is_unavailable boolean not null default false,
  note text,
  created_at timestamptz default now(),
  updated_at timestamptz default now()
);

-- A registration waiting for validation, with its placement test.
create table registration_requests (
  id uuid primary key default gen_random_uuid(),
  first_name text,
  last_name text,
  student_id uuid references profiles,
  teacher_id uuid references profiles,
  weekly_slots jsonb, -- the slots booked
  duration_min integer,
  paid boolean not null default false,
  test_state text check (test_state in ('todo', 'sent', 'done')), -- null: no test asked
  test_url text,
  test_title text,
  test_files jsonb default '[]',
  test_message text,
  submitted_at timestamptz,
  slot_released_at timestamptz,
  slot_reclaimed_at timestamptz,
  created_at timestamptz not null default now()
);

-- Who is online, one row a tab; written by functions and the site.
create table user_presence (
  user_id uuid not null references profiles,
  tab_id text not null,
  role text,
  path text,
  device text check (device in ('mobile', 'tablet', 'desktop', 'unknown')),
  started_at timestamptz not null default now(),
  last_seen_at timestamptz not null default now(),
  left_at timestamptz,
  primary key (user_id, tab_id)
);

-- One device subscribed to web push.
create table push_subscriptions (
  endpoint text primary key,
  user_id uuid not null references profiles,
  keys jsonb, -- {p256dh, auth}
  created_at timestamptz not null default now()
);

-- The secret of a user's calendar feed.
create table calendar_tokens (
  user_id uuid primary key references profiles,
  token text not null unique default gen_random_uuid()::text,
  updated_at timestamptz default now()
);

-- Phones that take push messages. One owner a phone: whoever signs in on it takes it over.
create table appareils_push (
  jeton text primary key,
  user_id uuid not null references profiles,
  created_at timestamptz not null default now()
);

create function enregistrer_appareil_push(p_jeton text) returns void
language sql security definer set search_path = public, pg_temp as $$
  insert into appareils_push (jeton, user_id) values (p_jeton, auth.uid())
  on conflict (jeton) do update set user_id = excluded.user_id, created_at = excluded.created_at
$$;

create function retirer_appareil_push(p_jeton text) returns void
language sql security definer set search_path = public, pg_temp as
$$ delete from appareils_push where jeton = p_jeton and user_id = auth.uid() $$;

create function rpc_presence_heartbeat(p_tab_id text, p_path text default null, p_device text default 'unknown') returns void
language sql security definer set search_path = public, pg_temp as $$
  insert into user_presence (user_id, tab_id, role, path, device)
  select id, p_tab_id, role, p_path, p_device from profiles where id = auth.uid()
  on conflict (user_id, tab_id) do update
  set role = excluded.role, path = excluded.path, device = excluded.device, last_seen_at = now()
$$;

create function rpc_presence_offline() returns void
language sql security definer set search_path = public, pg_temp as
$$ update user_presence set left_at = now() where user_id = auth.uid() $$;
