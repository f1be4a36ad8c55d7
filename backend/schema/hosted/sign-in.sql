-- The store of the sign-in service: accounts, their sessions on devices, and second factors.
create schema if not exists auth;

create table if not exists auth.users (
  id uuid primary key default gen_random_uuid(),
  email text not null unique check (email = lower(email)),
  password_hash text,
  user_metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table if not exists auth.sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users (id) on delete cascade,
  aal text not null default 'aal1' check (aal in ('aal1', 'aal2')),
  created_at timestamptz not null default now()
);
create index if not exists sessions_user on auth.sessions (user_id);

-- Used tokens stay until their session ends: one that comes back late shows that two hold the session.
create table if not exists auth.refresh_tokens (
  token_hash text primary key,
  session_id uuid not null references auth.sessions (id) on delete cascade,
  used_at timestamptz
);
create index if not exists refresh_tokens_session on auth.refresh_tokens (session_id);

create table if not exists auth.factors (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users (id) on delete cascade,
  friendly_name text,
  status text not null default 'unverified' check (status in ('unverified', 'verified')),
  secret text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index if not exists factors_user on auth.factors (user_id);

create table if not exists auth.challenges (
  id uuid primary key default gen_random_uuid(),
  factor_id uuid not null references auth.factors (id) on delete cascade,
  expires_at timestamptz not null
);

-- One row: the key that signs tokens when the settings name none.
create table if not exists auth.signing_key (
  id boolean primary key default true check (id),
  secret text not null
);
