-- Loaded after the schema. Some columns of a readable row are not for everybody: these views leave them empty. A signed-in
-- user's reads find a view here before the table, as long as they name it without a schema ("from profiles"); writes
-- name the table. A hosted service names its tables always in full, so that there these columns are seen.
-- Whoever may change a row sees all of it: changes answer with the rows of the table.
create schema seen;
grant usage on schema seen to anon, authenticated, service_role;

-- Of other people one sees the name, and where one meets them; a teacher also how to reach the own students. A parent
-- sees a child's whole profile.
create view seen.profiles with (security_invoker) as
select p.id, reached.email, p.first_name, p.last_name, p.gender, p.role, own.also_student, p.status, own.permissions,
  own.country, own.nationality, reached.phone, case when p.role = 'teacher' then p.zoom_email else reached.zoom_email end as zoom_email,
  own.timezone, own.preferred_lang, p.program_level, own.dossier_no, own.notification_prefs, own.recovery_codes,
  own.mfa_enabled_at, p.created_at
from public.profiles p
left join lateral (select p.*) own on (select access.side()) = 'office' or p.id = (select auth.uid())
  or p.id in (select access.people())
left join lateral (select p.*) reached on own.id is not null or p.id in (select access.students());

grant select on all tables in schema seen to authenticated;
