-- No text or list is longer than anybody means it to be: a phone number of 20 MB would come with every list that shows it.

-- Null: as long as it likes.
create function rules.longest(column_name text, is_list boolean) returns integer language sql immutable as $$
  select case
    when is_list then case when column_name not in ('annotations', 'detail', 'snapshot') then 100000 end
    when column_name ~ '(name|phone|email|country|nationality|location)$' then 200
    else 20000
  end
$$;

create function rules.too_long() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
declare
  before jsonb := case tg_op when 'UPDATE' then to_jsonb(old) else '{}' end;
  longest integer;
begin
  -- What was stored long ago stays as it is.
  select min(most) into longest from jsonb_each(to_jsonb(new)), rules.longest(key, jsonb_typeof(value) in ('array', 'object')) most
  where length(value #>> '{}') > most and value is distinct from before -> key;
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
      string_agg(format('length(new.%I::text) > %s', attname, most), ' or ') as too_long
    from pg_attribute join pg_class c on c.oid = attrelid, rules.longest(attname, atttypid <> 'text'::regtype) most
    where c.relnamespace = 'public'::regnamespace and c.relkind = 'r' and attnum > 0
      and atttypid in ('text'::regtype, 'text[]'::regtype, 'jsonb'::regtype) and most is not null
    group by attrelid
  loop
    execute format('create trigger too_long before insert or update on %s for each row when (%s) execute function rules.too_long()',
      t.name, t.too_long);
  end loop;
end $$;
