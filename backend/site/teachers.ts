import { AVERTISSEMENT_ABSENCES } from '../../src/l10n/notices/absence-warning';
import { salaryPeriodFor, startOfParisDay } from '../../src/teacher/salary/salary-period';
import { writeNotices } from './notices';
import { refuse, type Routes } from './route';

/** The office's warning as it is stored: in French, which the app finds again word for word. */
export const avertissementAbsences = AVERTISSEMENT_ABSENCES.map(([francais]) => francais).join('\n\n');

/**
 * Sessions whose two latest lessons were both missed without a word, and not yet warned of, with those who missed them: where
 * attendance was noted, it says who.
 */
const MISSED_TWICE = `
  with held as (
    select c.id, c.session_id, c.status, row_number() over (partition by c.session_id order by c.course_date desc) as rank
    from courses c join sessions s on s.id = c.session_id
    where ($2 or coalesce(c.teacher_id, s.teacher_id) = $1) and c.course_date <= now()
      and c.status in ('done', 'absent_unjustified', 'absent_justified')
      and s.status = 'active' and c.absence_kind is distinct from 'teacher')
  select last.id as lesson, s.subject, array_agg(m.student_id) as students
  from held last
  join held before on before.session_id = last.session_id and before.rank = 2
  join sessions s on s.id = last.session_id
  join site.members m on m.session_id = s.id and not exists (
    select from course_student_absences a where a.course_id in (last.id, before.id)
    group by a.course_id having not bool_or(a.student_id = m.student_id and a.status = 'absent_unjustified'))
  where last.rank = 1 and last.status = 'absent_unjustified' and before.status = 'absent_unjustified'
    and not exists (select 1 from notifications n where n.metadata->>'attendance_alert' = last.id::text)
  group by last.id, s.subject`;

/**
 * The ranking of the salary month, which began at $2, men and women apart: 50 points for the students' ratings, 30 for
 * being there, 20 for the hours (all of them from 60 hours on). Ratings and lessons are gone through once, not once for
 * each teacher.
 */
const RANKING = `
  with rated as (
    select teacher_id, avg((punctuality + pedagogy + patience + connection) / 4.0) as note, count(*) as avis
    from course_ratings group by teacher_id),
  taught as (
    select coalesce(c.teacher_id, s.teacher_id) as teacher_id,
      sum(coalesce(nullif(c.duration_min, 0), 60)) filter (where c.status = 'done') / 60.0 as hours,
      count(*) filter (where c.absence_kind = 'teacher') as missed, count(*) as planned
    from courses c join sessions s on s.id = c.session_id
    where c.course_date between $2 and now() group by 1),
  figures as (
    select t.id, case when p.gender = 'female' then 'female' else 'male' end as genre,
      coalesce(r.note, 0) as note, coalesce(r.avis, 0) as avis, coalesce(l.hours, 0) as hours,
      round(30 * (1 - coalesce(l.missed::numeric / l.planned, 0)), 1) as assiduite
    from teachers t
    join profiles p on p.id = t.id
    left join rated r on r.teacher_id = t.id
    left join taught l on l.teacher_id = t.id),
  scored as (
    select *, avis > 0 and hours > 0 as classe,
      round(note * 10 + assiduite + least(hours, 60) / 3, 1) as score
    from figures),
  ranked as (
    select *, rank() over (partition by genre, classe order by score desc) as rang,
      count(*) filter (where classe) over (partition by genre) as total
    from scored)
  select round(note, 2)::float as note, avis::int, classe, case when classe then rang::int else 0 end as rang,
    total::int, genre, case when classe then score::float end as score, round(hours, 1)::float as heures,
    assiduite::float
  from ranked where id = $1`;

export const teacherRoutes: Routes = {
  'POST attendance/absences-consecutives': async ({ person, tx }) => {
    if (!person.office && person.role !== 'teacher') refuse();
    const missed = await tx.query<{ lesson: string; subject: string | null; students: string[] }>(MISSED_TWICE, [
      person.id,
      person.office,
    ]);
    for (const { lesson, subject, students } of missed) {
      await writeNotices(tx, students, {
        category: 'course',
        severity: 'warning',
        title: `📩 Deux absences consécutives${subject ? ` — ${subject}` : ''}`,
        body: avertissementAbsences,
        link: '/my-tracking',
        metadata: { attendance_alert: lesson },
      });
    }
    return { ok: true, alerts: missed.length };
  },

  'GET teacher/my-rank': async ({ person, tx, clock }) => {
    const { periodStart } = salaryPeriodFor(new Date(clock()));
    const [rank] = await tx.query(RANKING, [person.id, startOfParisDay(periodStart)]);
    return rank ? { ok: true, ...rank } : refuse();
  },
};
