-- Loaded after the schema: the change feed, and the clock for functions with a search path of their own.

-- Every change of a published row raises a notice on the channel "feed":
--   {"type": "INSERT" | "UPDATE" | "DELETE", "table": "session_students", "key": {"session_id": "…", "student_id": "…"}}
-- "key" is the primary key by column name, as JSON values. The row itself is never in it (a notice holds 8000 bytes):
-- whoever passes the change on reads the row again with the listener's rights. Notices leave when the transaction
-- commits; the same change of one row made twice in a transaction gives one notice.
create schema feed;

create function feed.announce() returns trigger language plpgsql security definer set search_path = pg_catalog, pg_temp as $$
declare
  changed jsonb := to_jsonb(coalesce(new, old));
begin
  perform pg_notify('feed', jsonb_build_object(
    'type', tg_op,
    'table', tg_table_name,
    'key', (select jsonb_object_agg(k, changed -> k) from unnest(tg_argv) k)
  )::text);
  return null;
end $$;

do $$
declare
  published record;
begin
  for published in
    select p.prrelid::regclass as name, string_agg(quote_literal(a.attname), ', ') as key
    from pg_publication_rel p
    join pg_index i on i.indrelid = p.prrelid and i.indisprimary
    join pg_attribute a on a.attrelid = i.indrelid and a.attnum = any (i.indkey)
    group by p.prrelid
  loop
    execute format(
      'create trigger feed after insert or update or delete on %s for each row execute function feed.announce(%s)',
      published.name, published.key);
  end loop;
end $$;

-- "set search_path" puts the built-in now() first again: name the clock before it. "pg_temp" stays last.
do $$
declare
  f record;
begin
  for f in
    select p.oid::regprocedure as signature, replace(substr(setting, length('search_path=') + 1), ', pg_temp', '') as path
    from pg_proc p, unnest(p.proconfig) setting
    where p.pronamespace::regnamespace::text in ('public', 'access', 'rules') and setting like 'search\_path=%'
  loop
    execute format('alter routine %s set search_path = %s, clock, pg_catalog, pg_temp', f.signature, f.path);
  end loop;
end $$;
