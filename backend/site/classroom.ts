/*
 * Decides whether a caller may enter a virtual classroom now, and hands out the address of the
 * room. The form of the id picks the check: a trial has to belong to the calling teacher, a lesson
 * goes through membership, status, completeness and time. A check gives null to let the caller in,
 * or a reason that goes back as the error. A second route lists a teacher's trials that haven't
 * ended.
 */
import type { LessonStatus } from '../../src/core/lessons/course';
import type { Claims } from '../server/context';
import type { Queryable } from '../server/database';
import { json } from '../server/http';
import { personOf } from './people';
import { text, type Routes } from './route';

const OPENS_BEFORE_MIN = 15;
const CLOSES_AFTER_MIN = 5;
const TRIAL = 'essai:';
const FREE_TRIAL = 'essai-libre';

/** Why a lesson can't be entered; the app has a text for each. */
type Reason =
  | 'forbidden'
  | 'course_not_found'
  | 'course_cancelled'
  | 'course_incomplete'
  | 'cours_reporte'
  | 'hors_horaire';

/**
 * A status that isn't listed here goes on to the remaining checks.
 */
const CLOSED: Partial<Record<LessonStatus, Reason>> = {
  cancelled: 'course_cancelled',
  paused: 'course_cancelled',
  reported: 'cours_reporte',
};

interface Lesson {
  status: LessonStatus;
  starts: Date;
  minutes: number;
  /**
   * There is a teacher, from the lesson or its session, and at least one member.
   */
  complete: boolean;
  own: boolean;
}

async function lessonRefusal(tx: Queryable, caller: Claims, id: string, now: number): Promise<Reason | null> {
  const [lesson] = await tx.query<Lesson>(
    `select c.status, c.course_date as starts, coalesce(nullif(c.duration_min, 0), 60) as minutes,
       coalesce(c.teacher_id, s.teacher_id) is not null
         and exists (select 1 from site.members m where m.session_id = s.id) as complete,
       coalesce($2 in (c.teacher_id, s.teacher_id), false) or exists (
         select 1 from site.members m where m.session_id = s.id and (m.student_id in (select site.people($2)))) as own
     from courses c left join sessions s on s.id = c.session_id where c.id::text = $1`,
    [id, caller.sub],
  );
  if (!lesson) return 'course_not_found';
  // Comes before the status, so someone who doesn't belong to the lesson learns nothing of its
  // state.
  if (!lesson.own) return 'forbidden';
  const closed = CLOSED[lesson.status];
  if (closed) return closed;
  if (!lesson.complete) return 'course_incomplete';
  // A lesson of 60 minutes at 18:00 can be entered from 17:45 to 19:05, both included.
  const opens = lesson.starts.getTime() - OPENS_BEFORE_MIN * 60_000;
  const closes = lesson.starts.getTime() + (lesson.minutes + CLOSES_AFTER_MIN) * 60_000;
  return now < opens || now > closes ? 'hors_horaire' : null;
}

/** A trial is a teacher's own, open at any time. */
async function trialRefusal(tx: Queryable, caller: Claims, id: string): Promise<Reason | null> {
  const own =
    id === FREE_TRIAL
      ? await tx.query(`select 1 from profiles where id = $1 and role = 'teacher'`, [caller.sub])
      : await tx.query(`select 1 from site.trial_lessons where id::text = $1 and teacher_id = $2`, [
          id.slice(TRIAL.length),
          caller.sub,
        ]);
  return own.length > 0 ? null : 'forbidden';
}

export const classroomRoutes: Routes = {
  'POST didazoz/rejoindre': {
    async anybody({ caller, body, db, clock, settings: { classroomUrl = 'https://classe.nuvrel.test' } }) {
      if (!caller) return json({ error: 'missing_auth' }, 401);
      if (!classroomUrl.startsWith('https://')) return json({ error: 'didazoz_non_configuree' }, 503);
      const id = text(body.courseId);
      const reason = await db.full(async (tx) => {
        // A failed lookup of the person counts as forbidden, whatever made it fail.
        if (!(await personOf(tx, caller.sub).catch(() => null))) return 'forbidden';
        return id === FREE_TRIAL || id.startsWith(TRIAL)
          ? trialRefusal(tx, caller, id)
          : lessonRefusal(tx, caller, id, clock());
      });
      if (reason) return json({ error: reason }, reason === 'course_not_found' ? 404 : 403);
      // Those who join a lesson share the room of its id. The free trial has one fixed id, so the
      // caller's own is added to give each teacher a separate room.
      return { url: `${classroomUrl}/salle/${encodeURIComponent(id === FREE_TRIAL ? `${id}-${caller.sub}` : id)}` };
    },
  },

  'GET classes-test': async ({ person, tx }) => ({
    liste: await tx.query(
      `select id, starts_at as debut, duration_min as "dureeMin" from site.trial_lessons
       where teacher_id = $1 and starts_at + duration_min * interval '1 minute' > now() order by starts_at`,
      [person.id],
    ),
  }),
};
