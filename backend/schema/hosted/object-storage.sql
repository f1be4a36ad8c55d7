-- The store of the object storage. The buckets and their limits stand in server/storage/buckets.ts.
create schema if not exists storage;

create table if not exists storage.objects (
  bucket text not null,
  path text not null,
  owner uuid,
  content_type text not null,
  bytes bytea not null,
  created_at timestamptz not null default now(),
  primary key (bucket, path)
);

-- An address that takes one upload, for its path alone.
create table if not exists storage.upload_slots (
  token_hash text primary key,
  bucket text not null,
  path text not null,
  owner uuid not null,
  expires_at timestamptz not null
);
