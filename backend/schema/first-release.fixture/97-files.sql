-- Who may open a private file: whoever sent it, in whose folder it lies, and whoever may read a row that stores its
-- address. The storage service signs an address for those who see the file's row.

-- Every column that stores addresses of files: as text, in a list, or in JSON.
create table access.stored_addresses (
  name text not null, -- the table; its key is "id"
  column_name text not null,
  primary key (name, column_name)
);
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

-- "bucket/path" of the files that a value of such a column names.
create function access.files_in(addresses anyelement) returns text[] language plpgsql immutable strict
set search_path = public as $$
begin
  return array(
    select path[1] from regexp_matches(addresses::text, '/storage/v1/object/(?:public|sign|authenticated)/([^"?,}]+)', 'g') path);
end $$;

do $$
declare
  places text;
begin
  -- All rows that name a file are few and found at once; only then row access is asked, for each of them.
  select string_agg(format('select %L, id from %I where access.files_in(%I) && names', name, name, column_name), ' union all ')
  into places from access.stored_addresses;
  execute format($f$create function access.rows_naming(names text[]) returns table (name text, id uuid)
    language sql stable security definer set search_path = public as %L$f$, places);
  for places in
    select format('create index on %I using gin (access.files_in(%I))', name, column_name) from access.stored_addresses
  loop
    execute places;
  end loop;
end $$;

create function access.reads_address(file text) returns boolean language plpgsql stable set search_path = public as $$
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

create function access.is_private(bucket text) returns boolean language sql immutable as
$$ select bucket in ('corrections', 'homework-submissions', 'support-attachments') $$;

create policy "private files" on storage.objects for select to authenticated using (
  access.is_private(bucket_id) and (select access.me()) is not null
  and (name like (select auth.uid()) || '/%' or (select access.side()) = 'office'
    or access.reads_address(bucket_id || '/' || name)));

-- In whose folders the pages of a student lie. One that was taken out of a hand-in may come back with it, and a correction
-- goes with the pages that were corrected, which the student may have replaced since.
create function access.family(student uuid) returns setof uuid language sql stable security definer set search_path = public as
$$ select student union select parent_id from parent_children where child_id = student $$;

-- A row opens the files that it names. So nobody names a private one who may not open it: its address is in every link
-- that was ever passed on.
create function access.check_files() returns trigger language plpgsql set search_path = public as $$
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
    execute format('create trigger %I before insert or update of %I on %I for each row execute function access.check_files(%L)',
      'files_' || place.column_name, place.column_name, place.name, place.column_name);
  end loop;
end $$;
