-- No text is longer than anybody means it to be: a phone number of 20 MB would come with every list that shows it.

create function rules.longest(column_name text) returns integer language sql immutable as
$$ select case when column_name ~ '(name|phone|email|country|nationality|location)$' then 200 else 20000 end $$;

create function rules.too_long() returns trigger language plpgsql security definer set search_path = public as $$
declare
  before jsonb := case tg_op when 'UPDATE' then to_jsonb(old) else '{}' end;
  longest integer;
begin
  -- What was stored long ago stays as it is.
  select min(rules.longest(key)) into longest from jsonb_each(to_jsonb(new))
  where jsonb_typeof(value) = 'string' and length(value #>> '{}') > rules.longest(key) and value is distinct from before -> key;
  if longest is not null then
    raise exception 'Texte trop long : % caractères au plus.', longest using errcode = '22001';
  end if;
  return new;
end $$;

do $$
declare
  t record;
begin
  for t in
    select attrelid::regclass as name,
      string_agg(format('length(new.%I) > %s', attname, rules.longest(attname)), ' or ') as too_long
    from pg_attribute join pg_class c on c.oid = attrelid
    where c.relnamespace = 'public'::regnamespace and c.relkind = 'r' and attnum > 0 and atttypid = 'text'::regtype
    group by attrelid
  loop
    execute format('create trigger too_long before insert or update on %s for each row when (%s) execute function rules.too_long()',
      t.name, t.too_long);
  end loop;
end $$;
