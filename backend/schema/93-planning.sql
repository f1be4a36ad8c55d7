-- What the planning screens ask for in one call.

-- Which lesson replaces which: the new one carries the start of the missed one. Only lessons that the caller may read.
create function rpc_course_links(p_session_ids uuid[])
returns table (child_id uuid, parent_id uuid, parent_date timestamptz, child_date timestamptz,
  parent_status text, parent_note text, parent_absence_kind text)
language sql stable set search_path = public, pg_temp as $$
  select distinct on (child.id) child.id, parent.id, parent.course_date, child.course_date,
    parent.status, parent.note, parent.absence_kind
  from courses child
  join courses parent on parent.session_id = child.session_id and parent.course_date = child.original_date
    and parent.status in ('absent_justified', 'platform_issue', 'reported', 'cancelled')
  where child.session_id = any (p_session_ids) and child.original_date <> child.course_date
$$;

-- The lessons of these sessions between two instants, with all that belongs to them: only those that `given_by` gives, if
-- told.
create function access.courses_bundle(session_ids uuid[], p_start timestamptz, p_end timestamptz,
  given_by uuid default null) returns jsonb
language plpgsql stable set search_path = public, pg_temp as $$
begin
  return (with lessons as materialized (
    select id, session_id, teacher_id, course_date, duration_min, status, note, original_date, original_duration,
      validation_unlocked_until, unlock_requested_at, validated_at, cancelled_counted, absence_kind, suspended_at,
      cancelled_for_pause_id
    from courses c where session_id = any (session_ids) and course_date between p_start and p_end
      and (given_by is null or given_by = coalesce(teacher_id, (select s.teacher_id from sessions s where s.id = session_id)))),
  concerned as materialized (
    select id, subject, student_id, teacher_id, status, payment_status, start_date, end_date, suspended_at,
      auto_suspended_at, parent_session_id
    from sessions where id in (select session_id from lessons)),
  members as materialized (
    select session_id, student_id from session_students where session_id in (select id from concerned)),
  earlier as materialized ( -- for the teacher: a student reads nobody else's attendance
    select * from access.earlier_students(array(select id from lessons where given_by is not null))),
  people as (
    select id, first_name, last_name, gender from profiles where id in (
      select student_id from concerned union select teacher_id from concerned
      union select teacher_id from lessons union select student_id from members
      union select unnest(student_ids) from earlier)),
  makeups as materialized (
    select original_course_id, new_course_id, requested_date, mode, status from rattrapage_requests
    where status = 'accepted' and id in (
      select r.id from rattrapage_requests r join lessons l on l.id = r.original_course_id
      union all select r.id from rattrapage_requests r join lessons l on l.id = r.new_course_id)),
  missed as (
    select id, course_date from courses where id in (select original_course_id from makeups))
  select jsonb_build_object(
    'courses', (select coalesce(jsonb_agg(l order by course_date, id), '[]') from lessons l),
    'sessions', (select coalesce(jsonb_agg(s), '[]') from concerned s),
    'session_students', (select coalesce(jsonb_agg(m), '[]') from members m),
    'earlier_students', (select coalesce(jsonb_agg(e), '[]') from earlier e),
    'profiles', (select coalesce(jsonb_agg(p), '[]') from people p),
    'links', (select coalesce(jsonb_agg(l), '[]') from rpc_course_links(array(select id from concerned)) l),
    'rattrapages', (select coalesce(jsonb_agg(m), '[]') from makeups m),
    'orig_courses', (select coalesce(jsonb_agg(m), '[]') from missed m),
    'session_courses', '[]'::jsonb));
end
$$;

create function rpc_teacher_courses_bundle(p_start timestamptz, p_end timestamptz) returns jsonb
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return access.courses_bundle(array(select access.taught()), p_start, p_end, access.me());
end
$$;

create function rpc_student_courses_bundle(p_start timestamptz, p_end timestamptz) returns jsonb
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  return access.courses_bundle(array(
    select id from sessions where student_id = access.me()
    union select session_id from session_students where student_id = access.me()), p_start, p_end);
end
$$;

-- Every time at which the teacher is taken, whoever asks: for the site, and for what checks the caller.
create function access.busy_slots(p_teacher_id uuid, p_from timestamptz, p_to timestamptz)
returns table (busy_start timestamptz, duration_min integer, kind text, source_id uuid)
language sql stable set search_path = public, pg_temp as $$
  with booked as ( -- weekly slots, on the Paris clock
    select 'weekly_slot' as kind, id, weekly_slots from sessions
    where teacher_id = p_teacher_id and status in ('active', 'pending_payment')
    union all
    select 'pre_booked', id, weekly_slots from registration_requests
    where teacher_id = p_teacher_id and paid and (slot_released_at is null or slot_reclaimed_at > slot_released_at)),
  weekly as (
    select kind, id, (slot ->> 'duration_min')::integer as duration,
      (day + make_time((slot ->> 'hour')::integer, coalesce((slot ->> 'minute')::integer, 0), 0))
        at time zone 'Europe/Paris' as start
    from booked, jsonb_array_elements(case jsonb_typeof(weekly_slots) when 'array' then weekly_slots else '[]' end) slot,
      generate_series(date_trunc('day', p_from at time zone 'Europe/Paris'), p_to at time zone 'Europe/Paris', '1 day') day
    where extract(dow from day) = (slot ->> 'dow')::integer),
  busy as (
    select c.course_date as start, c.duration_min as duration,
      case when exists (select from rattrapage_requests r where r.new_course_id = c.id and r.status = 'accepted')
        then 'makeup' else 'course' end as kind, c.id
    from ( -- one by one: a condition on the one or the other teacher would read everybody's lessons
      select c.* from courses c join sessions s on s.id = c.session_id
      where s.teacher_id = p_teacher_id and c.teacher_id is null and c.course_date between p_from and p_to
      union all
      select * from courses where teacher_id = p_teacher_id and course_date between p_from and p_to) c
    where c.status = 'scheduled'
    union all
    select start, duration, kind, id from weekly
    where not exists (select from courses c where c.session_id = weekly.id and c.course_date = weekly.start)
    union all
    -- Nobody has looked at a request yet: it takes no more of the teacher's time than the lesson did, and once.
    select * from (
      select distinct on (c.id) r.requested_date, least(r.requested_duration_min, coalesce(nullif(c.duration_min, 0), 60)),
        'pending_request', r.id
      from rattrapage_requests r join courses c on c.id = r.original_course_id left join sessions s on s.id = c.session_id
      where coalesce(c.teacher_id, s.teacher_id) = p_teacher_id and r.status = 'pending' and c.status = 'scheduled'
      order by c.id, r.created_at desc, r.id) newest
    union all
    -- What the office has given the teacher off: a day in Paris, or one lesson.
    select coalesce(c.course_date, absence_date::timestamp at time zone 'Europe/Paris'),
      case when c.id is null then 1440 else c.duration_min end, 'absence', r.id
    from teacher_absence_requests r left join courses c on c.id = r.course_id
    where r.teacher_id = p_teacher_id and r.status = 'approved')
  -- A day off that began before p_from still goes on.
  select start, duration, kind, id from busy
  where start between case kind when 'absence' then p_from - interval '1 day' else p_from end and p_to order by start
$$;

-- The teacher's times are for the teacher, the teacher's students and their parents, and the office.
create function access.to_times_of(p_teacher_id uuid) returns boolean language sql stable set search_path = public, pg_temp as $$
  select p_teacher_id = access.me() or access.side() = 'office' or p_teacher_id in (select access.teachers())
$$;

create function rpc_teacher_busy_slots(p_teacher_id uuid, p_from timestamptz, p_to timestamptz)
returns table (busy_start timestamptz, duration_min integer, kind text, source_id uuid)
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  if not (isfinite(p_from) and isfinite(p_to)) or p_to > p_from + interval '1 year' then
    raise exception 'Les horaires d''un professeur se demandent pour un an au plus.';
  end if;
  if access.to_times_of(p_teacher_id) then
    return query select * from access.busy_slots(p_teacher_id, p_from, p_to);
  end if;
end $$;

-- Whether the teacher and those who learn in the session are free. Touching ends are free. The weekly slots of the session
-- itself don't count, its lessons do; of two requests for one time, the older is first. The week that an infinite date lies
-- in would never end.
create function access.slot_is_free(p_teacher_id uuid, p_date timestamptz, p_duration_min integer,
  p_exclude_session_id uuid, p_exclude_request_id uuid, with_learners boolean default true) returns boolean
language sql stable set search_path = public, pg_temp as $$
  select case when isfinite(p_date) then not exists (
    select from (
      select * from access.busy_slots(p_teacher_id, p_date - interval '1 day', p_date + interval '1 day')
      union all
      select * from access.learners_busy(p_exclude_session_id, p_date - interval '1 day', p_date + interval '1 day')
      where with_learners) busy
    where busy_start < p_date + make_interval(mins => coalesce(nullif(p_duration_min, 0), 60))
      and busy_start + make_interval(mins => coalesce(nullif(duration_min, 0), 60)) > p_date
      and not (kind = 'weekly_slot' and source_id is not distinct from p_exclude_session_id)
      and not exists (select from rattrapage_requests own, rattrapage_requests other
        where own.id = p_exclude_request_id and other.id = source_id
          and (other.created_at, other.id) >= (own.created_at, own.id))) else false end
$$;

-- Who may not ask for the session, its teacher for instance, hears of the teacher's times alone.
create function rpc_teacher_slot_is_free(p_teacher_id uuid, p_date timestamptz, p_duration_min integer,
  p_exclude_session_id uuid default null, p_exclude_request_id uuid default null) returns boolean
language sql stable security definer set search_path = public, pg_temp as $$
  select case when access.to_times_of(p_teacher_id) then access.slot_is_free(
    p_teacher_id, p_date, p_duration_min, p_exclude_session_id, p_exclude_request_id, access.may_ask(p_exclude_session_id)) end
$$;
