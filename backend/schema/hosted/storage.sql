create schema storage;
grant usage on schema storage to public;

create table storage.buckets (
  id text primary key,
  public boolean not null default false,
  file_size_limit bigint, -- bytes; null: no limit
  allowed_mime_types text[] -- null: all
);

create table storage.objects (
  bucket text not null references storage.buckets,
  name text not null,
  owner uuid,
  content_type text not null default 'application/octet-stream',
  size bigint not null,
  data bytea not null,
  created_at timestamptz not null default now(),
  primary key (bucket, name)
);

-- A place for one upload: it serves once, for its own path.
create table storage.upload_slots (
  token text primary key,
  bucket text not null references storage.buckets,
  name text not null,
  owner uuid,
  content_type text,
  created_at timestamptz not null default now(),
  expires_at timestamptz not null,
  used_at timestamptz
);

grant all on all tables in schema storage to service_role;
