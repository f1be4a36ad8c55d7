begin;
set local client_min_messages = warning;

-- What another user loads would be that one's: the next release couldn't replace it.
do $$
declare
  owner name := (select pg_get_userbyid(relowner) from pg_class where oid = to_regclass('public.profiles'));
begin
  if owner <> current_user then
    raise exception 'Nothing is loaded: the tables are those of %. Load the files as that user, or after "set role %".', owner, quote_ident(owner);
  end if;
end $$;

-- The files load in this order: tables, who may see what (91), the functions that the app calls, rights (99).
-- access: who may see and change what (91-access.sql, 99-rights.sql). rules: what changes by itself, or is refused.
create schema if not exists access;
create schema if not exists rules;

-- Whoever signs in to the database may make temporary tables, and Postgres looks there first unless a search path names
-- "pg_temp": a function with its owner's rights would read, and run, what its caller has put there. So each path ends with
-- it, also that of a function which another one calls. This mends those that are loaded already; an empty path finds nothing.
do $$
declare
  f record;
begin
  for f in
    select p.oid::regprocedure as signature, substr(setting, length('search_path=') + 1) as path
    from pg_proc p, unnest(p.proconfig) setting
    where p.pronamespace::regnamespace::text in ('public', 'access', 'rules') and pg_has_role(p.proowner, 'usage')
      and setting like 'search\_path=%' and setting !~ 'pg_temp|""'
  loop
    execute format('alter routine %s set search_path = %s, pg_temp', f.signature, f.path);
  end loop;
end $$;

-- For rules that refuse a new row: "before insert … when (rules.is_new('level_test_attempts', new.id))". A row sent a
-- second time, because its answer was lost, then reaches its key, by which the app knows that the first one arrived.
create or replace function rules.is_new(t regclass, id uuid) returns boolean
language plpgsql stable security definer set search_path = public, pg_temp as $$
declare
  found boolean;
begin
  execute format('select exists (select from %s t where t.id = $1)', t) into found using id;
  return not found;
end $$;

-- Locks tables that a file is about to change, all of them or none. Whoever writes to one of them and then to another would
-- else be refused, to end a deadlock: nobody waits here as long as Postgres does before it looks for one.
create or replace procedure rules.hold(mode text, variadic tables regclass[])
language plpgsql set lock_timeout = '50ms' set search_path = public, pg_temp as $$
begin
  for attempt in 1..200 loop
    begin
      execute format('lock table %s in %s mode', array_to_string(tables, ', '), mode);
      return;
    exception when lock_not_available then
      perform pg_sleep(0.1);
    end;
  end loop;
  raise lock_not_available using message = format('One of these tables is in use all the time, by a backup for instance: %s', tables);
end $$;

create or replace function rules.touch() returns trigger language plpgsql set search_path = public, pg_temp as $$
begin
  new.updated_at := now();
  return new;
end $$;

commit;
