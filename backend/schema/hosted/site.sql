-- Loaded after the schema: what the web site keeps for itself, beside the tables that it shares with the app.
create schema site;

create table site.password_resets (
  token_hash text primary key,
  user_id uuid not null,
  expires_at timestamptz not null
);

-- Lessons that a teacher gives to try out the virtual classroom.
create table site.trial_lessons (
  id uuid primary key,
  teacher_id uuid not null,
  starts_at timestamptz not null,
  duration_min integer not null
);

-- What teachers have handed out in the virtual classroom.
create table site.classroom_files (
  id uuid primary key default gen_random_uuid(),
  student_id uuid not null,
  teacher text,
  lesson text, -- its title
  name text not null,
  type text not null,
  data bytea not null,
  received_at timestamptz not null,
  viewed_at timestamptz -- first opening by the student
);

-- Payments that were begun: who opens the page of one pays it.
create table site.checkouts (
  id uuid primary key default gen_random_uuid(),
  kind text not null,
  data jsonb not null
);

-- Notices on their way to the phones.
create table site.waiting_pushes (notification_id uuid primary key);

-- Who has asked for each stop: the request names the student alone. When somebody else takes it back, the asker is told.
create table site.stop_askers (request_id uuid primary key, asker uuid not null);

create function site.heed_stop() returns trigger language plpgsql security definer set search_path = public, pg_temp as $$
begin
  if tg_op = 'INSERT' then
    insert into site.stop_askers select new.id, auth.uid() where auth.uid() is not null;
  elsif new.kind = 'stop' and old.status = 'pending' and new.status = 'cancelled' then
    with written as (
      insert into notifications (user_id, category, severity, title, body, link)
      select asker, 'request', 'info', 'Votre demande d''arrêt a été annulée',
        trim(concat_ws(' ', first_name, last_name)) || ' a annulé votre demande d''arrêt de la session ' || ref
          || ' : elle continue à se renouveler.',
        '/parent-dashboard?enfant=' || new.student_id || '&vers=/my-rattrapages'
      from site.stop_askers join profiles p on p.id = auth.uid() join sessions s on s.id = new.session_id
      where request_id = new.id and asker <> p.id
      returning id)
    insert into site.waiting_pushes select id from written;
  end if;
  return null;
end $$;
create trigger heed_stop after insert or update on public.session_stop_requests for each row
  execute function site.heed_stop();

create view site.members as
  select id as session_id, student_id from public.sessions where student_id is not null
  union select session_id, student_id from public.session_students;
create view site.session_teachers as
  select id as session_id, teacher_id from public.sessions where teacher_id is not null
  union select session_id, teacher_id from public.courses where teacher_id is not null and session_id is not null;
-- Who has to do with whom: by a session, or by work that was handed in.
create view site.taught as
  select teacher_id, student_id from site.session_teachers join site.members using (session_id)
  union select h.teacher_id, s.student_id from public.book_homework_submissions s join public.book_homeworks h on h.id = s.homework_id;

-- Whom a person acts for: the own account, and a parent's children.
create function site.people(person uuid) returns setof uuid language sql stable as
$$ select person union select child_id from public.parent_children where parent_id = person $$;

-- The card subscriptions that charge for a session and its renewals, or will: one at a time.
create function site.live_subscriptions(session uuid) returns setof public.subscriptions language sql stable as $$
  select * from public.subscriptions
  where session_id in (select id from access.session_chain(session))
    and status in ('pending_request', 'pending_payment', 'active', 'trialing', 'past_due')
$$;

-- Whether a card subscription that the student begins now has something to charge: the latest renewal goes on, and is the
-- student's to pay. The app has the same rule.
create function site.can_subscribe(student uuid, session uuid) returns boolean language sql stable as $$
  select (s.status in ('active', 'pending_payment') and s.is_paused is not true and s.auto_renew is distinct from false
    and s.stop_after_renewal is not true and s.free_by_office is not true
    and student in (coalesce(s.payer_student_id, s.student_id), s.pending_payer_student_id)) is true
  from access.session_chain(session) c join public.sessions s using (id) order by c.place desc, s.created_at desc limit 1
$$;

-- Takes lessons out of the planning. What homework, a request or a report speaks of stays, as cancelled.
create function site.drop_lessons(lessons uuid[]) returns void language plpgsql as $$
declare
  lesson uuid;
begin
  foreach lesson in array lessons loop
    begin
      delete from public.courses where id = lesson;
    exception when foreign_key_violation then
      update public.courses set status = 'cancelled' where id = lesson;
    end;
  end loop;
end $$;

create view site.devices as
  select user_id, jeton as device from public.appareils_push
  union all select user_id, endpoint from public.push_subscriptions;

grant usage on schema site to service_role;
grant select, insert, update, delete on all tables in schema site to service_role;
