create schema access;
grant usage on schema public, access to authenticated, anon, service_role;
grant select, insert, update, delete on all tables in schema public to authenticated, service_role;
