-- The Paris days of a salary month, up to the first one of the next: calendar months until September 2026, from then on
-- until the 25th.
create function access.salary_days(p_year integer, p_month integer) returns table (first_day date, next_day date)
language sql immutable set search_path = public, pg_temp as $$
  select case when first <= '2026-10-01' then first else (first - interval '1 month')::date + 25 end,
    case when first < '2026-10-01' then (first + interval '1 month')::date else first + 25 end
  from make_date(p_year, p_month, 1) first
$$;

-- All that a teacher's pay for a month is made of, but for the recurring bonuses.
create function rpc_salary_month_inputs(p_year integer, p_month integer, p_teacher_id uuid) returns jsonb
language plpgsql stable security definer set search_path = public, pg_temp as $$
begin
  if (p_teacher_id = access.me() and access.side() = 'teacher' or access.side() = 'office') is not true then
    raise exception 'Ce salaire est celui d’une autre personne.' using errcode = '42501';
  end if;
  return (
    with month as materialized (
      select first_day, next_day, first_day::timestamp at time zone 'Europe/Paris' as start,
        next_day::timestamp at time zone 'Europe/Paris' as finish
      from access.salary_days(p_year, p_month)),
    given as ( -- one by one: a condition on the one or the other teacher would read everybody's lessons
      select c.* from courses c join sessions s on s.id = c.session_id, month
      where s.teacher_id = p_teacher_id and c.teacher_id is null and course_date >= start and course_date < finish
      union all
      select c.* from courses c, month
      where c.teacher_id = p_teacher_id and course_date >= start and course_date < finish),
    earlier as materialized (select * from access.earlier_students(array(select id from given))),
    lessons as (
      select c.id, course_date, duration_min, c.status, coalesce(payroll_excluded, false) as payroll_excluded, session_id,
        p_teacher_id as teacher_id, s.subject, p.id as student_id,
        trim(concat(p.first_name, ' ', p.last_name)) as student_name, validation_unlocked_until, absence_kind,
        exists (select from daily_tracking t where t.course_id = c.id) as has_tracking
      from given c left join sessions s on s.id = c.session_id left join earlier e on e.course_id = c.id
        left join profiles p on p.id = coalesce(e.student_ids[1], s.student_id)),
    staff as (
      select t.id, hourly_rate, first_name, last_name, email, gender, subjects, t.status
      from teachers t join profiles p on p.id = t.id left join teacher_payroll r on r.teacher_id = t.id
      where t.id = p_teacher_id),
    changes as (
      select * from teacher_salary_adjustments where teacher_id = p_teacher_id and year = p_year and month = p_month),
    repaid as (
      select id, teacher_id, status, monthly_installment, remaining from teacher_loans
      where teacher_id = p_teacher_id and coalesce(status, 'active') = 'active'),
    faults as (
      select f.*, trim(concat(t.first_name, ' ', t.last_name)) as teacher_name, t.gender as teacher_gender,
        nullif(trim(concat(a.first_name, ' ', a.last_name)), '') as author_name,
        nullif(trim(concat(c.first_name, ' ', c.last_name)), '') as canceller_name
      from teacher_penalties f join month on infraction_date >= first_day and infraction_date < next_day
        join profiles t on t.id = f.teacher_id left join profiles a on a.id = f.created_by
        left join profiles c on c.id = f.cancelled_by
      where f.teacher_id = p_teacher_id)
    select jsonb_build_object(
      'teachers', (select coalesce(jsonb_agg(s), '[]') from staff s),
      'courses', (select coalesce(jsonb_agg(l order by course_date, id), '[]') from lessons l),
      'adjustments', (select coalesce(jsonb_agg(c order by created_at, id), '[]') from changes c),
      'loans', (select coalesce(jsonb_agg(r order by id), '[]') from repaid r),
      'penalties', (select coalesce(jsonb_agg(f order by infraction_date, id), '[]') from faults f)));
end $$;
