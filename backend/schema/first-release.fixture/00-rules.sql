-- The files load in this order: tables, who may see what (91), the functions that the app calls, rights (99).
-- access: who may see and change what (91-access.sql, 99-rights.sql). rules: what changes by itself, or is refused.
create schema access;
create schema rules;

-- For rules that refuse a new row: "before insert … when (rules.is_new('level_test_attempts', new.id))". A row sent a
-- second time, because its answer was lost, then reaches its key, by which the app knows that the first one arrived.
create function rules.is_new(t regclass, id uuid) returns boolean
language plpgsql stable security definer set search_path = public as $$
declare
  found boolean;
begin
  execute format('select exists (select from %s t where t.id = $1)', t) into found using id;
  return not found;
end $$;

create function rules.touch() returns trigger language plpgsql set search_path = public as $$
begin
  new.updated_at := now();
  return new;
end $$;
