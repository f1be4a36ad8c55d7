begin;
set local client_min_messages = warning;

-- Who may open a private file: whoever sent it, in whose folder it lies, and whoever may read a row that stores its
-- address. The storage service signs an address for those who see the file's row.

create or replace function access.is_private(bucket text) returns boolean language sql immutable as
$$ select bucket in ('corrections', 'homework-submissions', 'support-attachments') $$;

-- The site chooses where a file lies, and its folder is all that tells here who has sent it. Each of its forms may have a
-- place of its own, so that the newest file isn't enough. An older one may lie in the folder of somebody who has left.
do $$
declare
  mended_at timestamptz := coalesce(nullif(current_setting('access.site_mended_at', true), ''), '-infinity');
  file record;
begin
  select newest.* into file from (
    select bucket_id, name, created_at, row_number() over (partition by bucket_id order by created_at desc nulls last) as place
    from storage.objects where access.is_private(bucket_id)) newest
  left join profiles sender on sender.id::text = split_part(newest.name, '/', 1)
  where (sender.id is null or bucket_id = 'corrections' and sender.role in ('student', 'parent'))
    and (place = 1 or place <= 100 and newest.created_at > mended_at
      and (sender.id is not null or newest.name !~ '^[0-9a-f-]{36}/'))
  order by place limit 1;
  if found then
    raise exception 'Files sent to "%" would be refused from now on, so nothing is loaded. "%", sent at %, lies in no folder named by the id of who sent it (for corrections, a teacher).',
      file.bucket_id, file.name, file.created_at
      using hint = 'Have the site put new files into such folders, and send one. Then load the files again, with the moment since when it does so before the first "-f": -c "set access.site_mended_at = ''2027-01-31 14:00''"';
  end if;
end $$;

-- Every column that stores addresses of files: as text, in a list, or in JSON.
create table if not exists access.stored_addresses (
  name text not null, -- the table; its key is "id"
  column_name text not null,
  primary key (name, column_name)
);
delete from access.stored_addresses;
insert into access.stored_addresses values
  ('book_homework_submissions', 'attachment_url'),
  ('book_homework_submissions', 'attachment_urls'),
  ('book_homework_submissions', 'reviewer_attachment_url'),
  ('book_homeworks', 'attachments'),
  ('books', 'cover_url'),
  ('books', 'download_url'),
  ('corrected_exams', 'photo_urls'),
  ('document_corrections', 'corrected_url'),
  ('document_corrections', 'original_urls'),
  ('info_messages', 'image_url'),
  ('registration_requests', 'test_files'),
  ('registration_requests', 'test_url'),
  ('student_testimonials', 'photo_url'),
  ('support_messages', 'attachments'),
  ('teacher_penalties', 'attachment_url');
-- A database that lacks one of them has no files to find there.
delete from access.stored_addresses where not exists (select from pg_attribute
  where attrelid = to_regclass(name) and attname = column_name and not attisdropped);

do $$
declare
  tables regclass[] := array(select distinct name::regclass from access.stored_addresses);
begin
  call rules.hold('share row exclusive', variadic tables);
  perform set_config('access.files_in', (select prosrc from pg_proc where oid = to_regproc('access.files_in')), true);
end $$;

-- "bucket/path" of the files that a value of such a column names.
create or replace function access.files_in(addresses anyelement) returns text[] language plpgsql immutable strict
set search_path = public, pg_temp as $$
begin
  return array(
    select path[1] from regexp_matches(addresses::text, '/storage/v1/object/(?:public|sign|authenticated)/([^"?,}]+)', 'g') path);
end $$;

do $$
declare
  places text;
  place access.stored_addresses;
  index_name text;
  old record;
begin
  -- All rows that name a file are few and found at once; only then row access is asked, for each of them.
  select string_agg(format('select %L, id from %I where access.files_in(%I) && names', name, name, column_name), ' union all ')
  into places from access.stored_addresses;
  execute format($f$create or replace function access.rows_naming(names text[]) returns table (name text, id uuid)
    language sql stable security definer set search_path = public, pg_temp as %L$f$, places);
  -- An index keeps what its function said when it was made. While one is made nobody can hand in, which takes half a minute
  -- at a large centre: only another function needs it again. The first release gave them other names.
  for place in select * from access.stored_addresses loop
    index_name := concat_ws('_', place.name, place.column_name, 'files');
    for old in select indexrelid::regclass as name from pg_index
      where indrelid = place.name::regclass and pg_get_indexdef(indexrelid) like format('%%files_in(%I))', place.column_name)
    loop
      if current_setting('access.files_in') <> (select prosrc from pg_proc where oid = 'access.files_in'::regproc) then
        execute format('drop index %s', old.name);
      elsif old.name::text <> index_name then
        execute format('alter index %s rename to %I', old.name, index_name);
      end if;
    end loop;
    execute format('create index if not exists %I on %I using gin (access.files_in(%I))', index_name, place.name, place.column_name);
  end loop;
end $$;

create or replace function access.reads_address(file text) returns boolean language plpgsql stable set search_path = public, pg_temp as $$
declare
  place record;
  visible boolean;
begin
  for place in select * from access.rows_naming(array[file, replace(file, ' ', '%20')]) loop
    execute format('select exists (select from %I where id = $1)', place.name) into visible using place.id;
    if visible then
      return true;
    end if;
  end loop;
  return false;
end $$;

-- In whose folders the pages of a student lie. One that was taken out of a hand-in may come back with it, and a correction
-- goes with the pages that were corrected, which the student may have replaced since.
create or replace function access.family(student uuid) returns setof uuid language sql stable security definer set search_path = public, pg_temp as
$$ select student union select parent_id from parent_children where child_id = student $$;

-- A row opens the files that it names. So nobody names a private one who may not open it: its address is in every link
-- that was ever passed on.
create or replace function access.check_files() returns trigger language plpgsql set search_path = public, pg_temp as $$
declare
  has_pages boolean := tg_argv[0] in ('attachment_url', 'attachment_urls', 'original_urls');
  written jsonb := to_jsonb(new);
  address text;
  file text;
begin
  if current_user <> 'authenticated' or access.side() = 'office' then
    return new;
  end if;
  for address in select value #>> '{}' from jsonb_path_query(written -> tg_argv[0], '$[*]') value where value <> 'null' loop
    -- Whoever opens a hand-in is led to no other site.
    if tg_table_name = 'book_homework_submissions'
      and access.is_private(split_part((access.files_in(address))[1], '/', 1)) is not true then
      raise exception 'Ce fichier n''est pas au centre.' using errcode = '42501';
    end if;
    foreach file in array access.files_in(address) loop
      if access.is_private(split_part(file, '/', 1)) and split_part(file, '/', 2) <> auth.uid()::text
        and not (has_pages and file like 'homework-submissions/%'
          and split_part(file, '/', 2) in (select f::text from access.family((written ->> 'student_id')::uuid) f))
        and not access.reads_address(file) then
        raise exception 'Ce fichier est celui d''une autre personne.' using errcode = '42501';
      end if;
    end loop;
  end loop;
  return new;
end $$;

do $$
declare
  place access.stored_addresses;
begin
  for place in select * from access.stored_addresses loop
    execute format('create or replace trigger %I before insert or update of %I on %I for each row execute function access.check_files(%L)',
      'files_' || place.column_name, place.column_name, place.name, place.column_name);
  end loop;
end $$;

commit;

-- For this nobody may read there: by itself, it takes a moment.
begin;
set local client_min_messages = warning;
call rules.hold('access exclusive', 'storage.objects');
drop policy if exists "private files" on storage.objects;
create policy "private files" on storage.objects for select to authenticated using (
  access.is_private(bucket_id) and (select access.me()) is not null
  and (name like (select auth.uid()) || '/%' or (select access.side()) = 'office'
    or access.reads_address(bucket_id || '/' || name)));
commit;

-- The service in front of the tables keeps a list of their columns and functions: it has to read it again.
notify pgrst, 'reload schema';
