-- Who did what to sessions, lessons, payments and accounts.
create table audit_log (
  id uuid primary key default gen_random_uuid(),
  actor_id uuid references profiles, -- null for automatic actions
  actor_role text check (actor_role in ('student', 'parent', 'teacher', 'admin', 'agent_male', 'agent_female', 'system')),
  action_type text not null, -- course_update, user_login, session_renewed ...
  entity_type text not null,
  entity_id uuid,
  entity_label text,
  details jsonb, -- its shape follows from action_type
  created_at timestamptz not null default now()
);

-- Business rules that the office may force.
create table regles_forcables (
  code text primary key, -- session_terminee_figee, creneau_prof_occupe …
  niveau text,
  forcable boolean not null default true
);
