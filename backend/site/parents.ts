/*
 * Answers a signed-in parent with the linked children, each with figures on lessons, payments and
 * grades, from a single query.
 */
import { paymentStatusesWhere } from '../../src/core/sessions/payment-states';
import { jourParis } from '../../src/core/time/paris';
import type { Routes } from './route';

/** A deferred instalment is unpaid from its day on. */
const UNPAID = paymentStatusesWhere(({ unpaid }) => unpaid);

/**
 * The lateral join counts each child's lessons once for several columns. `held` takes lessons
 * done, unjustified absences and justified ones put down to the student; without an
 * `absence_kind`, the note decides. With 3 done, 1 unjustified absence and 1 cancelled by the
 * teacher, `held` is 4 and the rate 75.0. `nullif` turns a `held` of 0 into null, so a child
 * without lessons gets 0 and no division error. The average grade stays null without evaluations.
 */
const CHILDREN = `
  select p.id, coalesce(p.first_name, '') as "firstName", coalesce(p.last_name, '') as "lastName",
    coalesce(p.email, '') as email, p.gender,
    coalesce(nullif(l.relationship, ''), 'parent') as relationship, coalesce(l.is_primary, false) as "isPrimary",
    (select count(*)::int from site.members m join sessions s on s.id = m.session_id
      where m.student_id = p.id and s.status = 'active') as "activeSessions",
    lessons.done as "totalCoursesDone", lessons.planned as "totalCoursesPlanned",
    coalesce(round(lessons.done * 100.0 / nullif(lessons.held, 0), 1), 0)::float as "attendanceRate",
    (select count(*)::int from payments y where y.student_id = p.id
      and (y.status = any($2) or (y.status = 'scheduled' and y.due_date <= $3))) as "unpaidPayments",
    lessons.last as "lastCourseDate",
    (select round(avg(e.score), 1)::float from student_evaluations e where e.student_id = p.id)
      as "averageGrade"
  from parent_children l
  join profiles p on p.id = l.child_id
  cross join lateral (
    select count(*)::int as planned, count(*) filter (where c.status = 'done')::int as done,
      count(*) filter (where c.status in ('done', 'absent_unjustified')
        or c.status = 'absent_justified' and 'student' = coalesce(c.absence_kind,
          case when c.note ~* 'absence professeur' then 'teacher' else 'student' end)) as held,
      max(c.course_date) filter (where c.status = 'done') as last
    from courses c join site.members m using (session_id) where m.student_id = p.id
  ) lessons
  where l.parent_id = $1
  order by l.is_primary desc nulls last, p.first_name`;

export const parentRoutes: Routes = {
  'POST parent/my-children': async ({ person, tx, clock }) => ({
    ok: true,
    children: await tx.query(CHILDREN, [person.id, UNPAID, jourParis(new Date(clock()))]),
  }),
};
