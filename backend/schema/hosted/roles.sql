-- What the hosted service brings by itself: only the local stand-in loads this folder.

create role anon;
create role authenticated;
create role service_role bypassrls;

alter default privileges in schema public grant all on tables to service_role;
alter default privileges in schema public grant all on sequences to service_role;

-- The tables whose changes the feed sends out: the schema adds them.
create publication supabase_realtime;

-- A function that names what only a later file makes fails on a hosted service; here its own test says so.
set check_function_bodies = off;
