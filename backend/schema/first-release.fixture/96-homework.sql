-- Pages that come later are news again, whatever the clock of the phone that sends them.
create function rules.unread_again() returns trigger language plpgsql set search_path = public as $$
begin
  new.read_at := null;
  return new;
end $$;
create trigger unread_again before update on book_homework_submissions for each row
  when ((new.submitted_at, new.attachment_urls) is distinct from (old.submitted_at, old.attachment_urls))
  execute function rules.unread_again();
