-- The database's clock follows the backend's: each transaction sets "local.now", and everything that says now()
-- finds this function before the built-in one. Without the setting (psql) it is the real time.
create schema clock;
grant usage on schema clock to public;

create function clock.now() returns timestamptz language sql stable as
$$ select coalesce(nullif(current_setting('local.now', true), '')::timestamptz, pg_catalog.now()) $$;

alter database postgres set timezone = 'UTC';
set search_path = public, clock, pg_catalog;
set timezone = 'UTC';
