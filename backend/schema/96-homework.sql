begin;
set local client_min_messages = warning;

call rules.hold('share row exclusive', 'book_homework_submissions', 'book_homeworks', 'document_corrections');

-- Pages that come later are news again, whatever the clock of the phone that sends them.
create or replace function rules.unread_again() returns trigger language plpgsql set search_path = public, pg_temp as $$
begin
  new.read_at := null;
  return new;
end $$;
create or replace trigger unread_again before update on book_homework_submissions for each row
  when ((new.submitted_at, new.attachment_urls) is distinct from (old.submitted_at, old.attachment_urls))
  execute function rules.unread_again();

-- For each paper that is sent back, the change feed asks which teachers may read it.
create index if not exists book_homeworks_created_by_idx on book_homeworks (created_by);
-- Whoever opens a hand-in asks for its corrections.
create index if not exists document_corrections_source_id_idx on document_corrections (source_id);
-- Each hand-in is read with the papers that answer it, and each exam with those from class.
create index if not exists corrected_exams_submission_id_idx on corrected_exams (submission_id);
create index if not exists corrected_exams_homework_id_idx on corrected_exams (homework_id);

commit;
