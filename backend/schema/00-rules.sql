-- access: who may see and change what (91-access.sql, 92-rights.sql). rules: what changes by itself, or is refused.
create schema access;
create schema rules;

create function rules.touch() returns trigger language plpgsql set search_path = public as $$
begin
  new.updated_at := now();
  return new;
end $$;
