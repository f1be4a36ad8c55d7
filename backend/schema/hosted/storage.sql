create schema storage;
grant usage on schema storage to public;

-- The buckets and their limits stand in backend/server/storage/buckets.ts; who may open a file, in 97-files.sql.
create table storage.objects (
  bucket_id text not null,
  name text not null,
  owner uuid,
  content_type text not null default 'application/octet-stream',
  size bigint not null,
  etag text not null, -- changes with the content
  data bytea not null,
  created_at timestamptz not null default now(),
  primary key (bucket_id, name)
);
alter table storage.objects enable row level security;
grant select on storage.objects to authenticated;

-- A place for one upload, on its own path.
create table storage.upload_slots (
  token text primary key,
  bucket_id text not null,
  name text not null,
  owner uuid,
  created_at timestamptz not null default now(),
  expires_at timestamptz not null
);

grant all on all tables in schema storage to service_role;
