/*
 * Answers two requests: one says that a student won't come, the other accepts a make-up without
 * waiting for the office. Both load the lesson through decidedLesson, which also settles whether
 * the person may decide on it, then let awayFrom work out whose absence it is. Refusals end the
 * request, and they come before the first write in either route. After that missedBy records the
 * loss, an audit entry is written and tellOfLessons informs the people concerned, all on the
 * visit's transaction.
 */
import type { LessonStatus } from '../../src/core/lessons/course';
import { FUSEAU_REFERENCE, partiesHoraires } from '../../src/core/time/paris';
import { tropProche } from '../../src/sessions/absences/absence-deadline';
import {
  type ModeDeReport,
  getAbsenceQuotaUsage,
  limiteDeReport,
  sessionQuota,
} from '../../src/sessions/absences/absence-quota';
import {
  PLUS_PREVU,
  type SessionAbsences,
  examinerDemande,
  refusDeLaLimite,
} from '../../src/sessions/absences/make-up-refusals';
import type { Queryable } from '../server/database';
import { writeAudit } from './audit';
import { momentFr } from './french-times';
import { tellOfLessons } from './lesson-notices';
import { refuse, text, type Routes, type Visit } from './route';
import { inHours } from './session-slots';
import { followRenewal } from './subscriptions';

/**
 * planned is true only for the status 'scheduled'. teacher is the lesson's own one where it has
 * one, else the session's.
 */
interface Lesson {
  id: string;
  at: Date;
  minutes: number;
  planned: boolean;
  session: string;
  subject: string | null;
  teacher: string;
}

/** A lesson, if the person decides on it. */
async function decidedLesson({ tx, person }: Visit, id: string): Promise<Lesson> {
  // A length of 0 or null counts as 60 minutes. The column own says whether access.asker finds
  // someone for this session among the people for whom the person acts.
  const [lesson] = await tx.query<Lesson & { own: boolean }>(
    `select c.id, course_date as at, coalesce(nullif(duration_min, 0), 60) as minutes, c.status = 'scheduled' as planned,
       s.id as session, subject, coalesce(c.teacher_id, s.teacher_id) as teacher,
       access.asker(s, array(select site.people($2))) is not null as own
     from courses c join sessions s on s.id = c.session_id where c.id = $1`,
    [id, person.id],
  );
  if (!lesson) return refuse(404, 'Cours introuvable');
  // The office may decide on any lesson; others get the refusal only after the lesson was found.
  return lesson.own || person.office ? lesson : refuse();
}

interface Member {
  id: string;
  name: string;
}

/**
 * Whose absence it is, of all who learn in the lesson: who is named, else all for whom the person acts there. Who only pays may
 * name anybody; who then names nobody has said that a lesson falls out, not who was away.
 */
async function awayFrom({ tx, person }: Visit, { session }: Lesson, named: string): Promise<Member[]> {
  // For the office $3 is true, so each member counts as its own.
  const members = await tx.query<Member & { own: boolean }>(
    `select p.id, trim(concat_ws(' ', first_name, last_name)) as name, $3 or p.id in (select site.people($2)) as own
     from site.members m join profiles p on p.id = m.student_id where session_id = $1`,
    [session, person.id, person.office],
  );
  const own = members.filter((member) => member.own);
  // Somebody who acts for no member here, such as a payer, may choose among all of them.
  const maybe = own.length > 0 ? own : members;
  const one = maybe.length === 1 ? maybe : maybe.filter(({ id }) => id === named);
  // A parent of two who names one gets that one; naming nobody, or an id that isn't among them,
  // gives both. For a payer who names nobody, own is empty and so is the result. A single
  // candidate is taken whatever was named.
  return one.length > 0 ? one : own;
}

/**
 * The lesson is lost or moved for everybody, but only these were absent from it. Of one with others, the attendance says who:
 * it stays true when somebody leaves them.
 */
async function missedBy(tx: Queryable, lesson: Lesson, away: readonly Member[], status: LessonStatus): Promise<void> {
  // This status is the lesson's and holds for the whole group; who was really away stands in the
  // attendance below.
  await tx.query(`update courses set status = $2, absence_kind = 'student' where id = $1`, [lesson.id, status]);
  // A session with one member gets no attendance rows, as the lesson's status says it all. In a
  // group of four with one away, that one gets the status and three become 'present'; with nobody
  // away, all four do. Rows that exist already are overwritten.
  await tx.query(
    `insert into course_student_absences (course_id, student_id, status)
     select $1, student_id, case when student_id = any ($2::uuid[]) then $3 else 'present' end
     from site.members where session_id = $4 and (select count(*) from site.members where session_id = $4) > 1
     on conflict (course_id, student_id) do update set status = excluded.status, updated_at = now()`,
    [lesson.id, away.map(({ id }) => id), status, lesson.session],
  );
}

const sessionOf = ({ session, teacher, subject }: Lesson) => ({ id: session, teacher, subject });

/** What the rules for this request are told of; the request itself isn't in it. */
async function absencesOf(tx: Queryable, session: string, request: string): Promise<SessionAbsences> {
  // Collects everything in one query. The request itself is left out by its id, or it would count
  // against its own quota. Other requests may be none, hence the coalesce to an empty list;
  // lessons needs none, because the session has at least the lesson in question.
  const [found] = await tx.query<Omit<SessionAbsences, 'quota'> & { announced: string[] }>(
    `with own as (select * from courses where session_id = $1)
     select (select to_json(s) from sessions s where id = $1) as session, access.renewed($1) as renouvelee,
       (select json_agg(own) from own) as lessons,
       (select coalesce(json_agg(r order by created_at desc), '[]') from rattrapage_requests r
        where id <> $2 and original_course_id in (select id from own)) as demandes,
       array(select course_id from course_reports
        where type = 'student_absence_advance' and course_id in (select id from own)) as announced`,
    [session, request],
  );
  // A select without a from gives exactly one row, so found is there.
  const { announced, ...rows } = found!;
  // announced serves only to count the quota's use and isn't passed on.
  return { ...rows, quota: sessionQuota(rows.session, getAbsenceQuotaUsage(rows.lessons, announced, rows.demandes)) };
}

export const absenceRoutes: Routes = {
  'POST student/declare-absence': async (visit) => {
    const { person, tx, body, clock } = visit;
    const lesson = await decidedLesson(visit, text(body.courseId));
    // A second declaration for the same lesson stops here, because the first has changed its
    // status.
    if (!lesson.planned) refuse(409, PLUS_PREVU);
    // The very minute of the start already counts as begun.
    if (lesson.at.getTime() <= clock()) refuse(409, 'Ce cours a déjà commencé.');
    const status = 'absent_unjustified';
    const away = await awayFrom(visit, lesson, text(body.studentId));
    await missedBy(tx, lesson, away, status);
    // An empty reason is stored as null, in the audit entry as in the notice.
    const comment = text(body.reason) || null;
    await writeAudit(visit, 'student_absence_counted', { type: 'course', id: lesson.id }, { comment });
    const lost = `Le cours du ${momentFr(lesson.at)} n'aura pas lieu et ne sera pas rattrapé.`;
    // The main title and body are for those who lose the lesson through somebody else; away holds
    // the wording for the absent. When nobody was named, students is left out of the change
    // altogether.
    await tellOfLessons(tx, person, sessionOf(lesson), {
      title: "Pas de cours : absence d'un autre élève",
      body: `${lost} Ce n'est pas une absence de votre part.`,
      away: { who: away, title: 'Absence enregistrée', body: (name) => `Absence : ${name}. ${lost}`, lost: true },
      change: {
        kind: 'student_absent',
        ...(away.length > 0 && { students: away.map(({ name }) => ({ name })) }),
        date: lesson.at,
        status_after: status,
        declared_at: new Date(clock()),
        comment,
        items: [{ duration: lesson.minutes }],
      },
    });
    return { ok: true };
  },

  // What can't be accepted at once stays as it is, for the office to decide.
  'POST rattrapage/auto-accept': async (visit) => {
    const { person, tx, body, clock } = visit;
    // An unknown id, a request already handled, an infinite date and the mode 'no_makeup' all find
    // no row and get the same answer. A null mode passes "is distinct from" and is read as
    // 'reschedule'.
    const [asked] = await tx.query<{
      id: string;
      missed: string;
      student: string;
      at: Date;
      minutes: number | null;
      mode: ModeDeReport;
    }>(
      `select id, original_course_id as missed, student_id as student, requested_date as at,
         requested_duration_min as minutes, coalesce(mode, 'reschedule') as mode
       from rattrapage_requests
       where id = $1 and status = 'pending' and isfinite(requested_date) and mode is distinct from 'no_makeup'`,
      [text(body.requestId)],
    );
    if (!asked) return refuse(409, 'Cette demande ne peut pas être acceptée automatiquement.');
    const missed = await decidedLesson(visit, asked.missed);
    const atEnd = asked.mode === 'end_of_session';
    // No length, or 0, means as long as the lesson it replaces.
    const minutes = asked.minutes || missed.minutes;
    const away = await awayFrom(visit, missed, text(body.studentId));
    // The app has kept to the rules before it wrote the request, but others can write one too.
    const { refus, fin, ajoute } = examinerDemande(
      { originalCourseId: missed.id, studentId: asked.student, mode: asked.mode, voulu: asked.at },
      await absencesOf(tx, missed.session, asked.id),
      new Date(clock()),
    );
    if (refus) refuse(409, refus);
    // There may be no limit, and then only the other checks apply.
    const limite = limiteDeReport(fin);
    if (limite && asked.at > limite) refuse(409, refusDeLaLimite(limite));
    // For a lesson of 60 minutes, 45 can pass, while -45 and 600 wait for the office, as does a
    // time that is too near.
    if (minutes < 0 || minutes > missed.minutes || tropProche(asked.at, new Date(clock()))) {
      refuse(409, 'Le bureau décidera.');
    }
    const [slot] = await tx.query<{ free: boolean }>(`select access.slot_is_free($1, $2, $3, $4, $5) as free`, [
      missed.teacher,
      asked.at,
      minutes,
      missed.session,
      asked.id,
    ]);
    // Weekday and time are taken in the reference zone, so that the slot can be held against
    // weekly hours.
    const weekly = { ...partiesHoraires(asked.at, FUSEAU_REFERENCE), durationMin: minutes };
    // A move to the end must hit the computed end to the millisecond, and the teacher's hours
    // aren't asked then. Without a computed end the comparison is false and the request waits.
    const open = atEnd ? asked.at.getTime() === fin?.getTime() : await inHours(tx, missed.teacher, [weekly]);
    if (!slot!.free || !open) refuse(409, "Ce créneau n'est plus libre : le bureau décidera.");

    // A lesson that was added for one that the teacher missed moves itself: nobody is absent from it.
    const [held] = await tx.query<{ id: string }>(
      ajoute
        ? `update courses set course_date = $2, duration_min = $3, note = $4 where id = $1 returning id`
        : `insert into courses (session_id, course_date, duration_min, original_date, original_duration, teacher_id, note)
           select session_id, $2, $3, course_date, duration_min, teacher_id, $4 from courses where id = $1 returning id`,
      [missed.id, asked.at, minutes, atEnd ? 'Report en fin de session' : null],
    );
    // Skipped for a lesson that moved itself, which would otherwise be marked as missed at its new
    // time.
    if (!ajoute) await missedBy(tx, missed, away, 'absent_justified');
    await tx.query(
      `update rattrapage_requests set status = 'accepted', new_course_id = $2, handled_at = now() where id = $1`,
      [asked.id, held!.id],
    );
    // Has to come after the lesson was moved or added, so that the latest date includes it. Paris
    // time decides the day: 23:30 UTC on 10 March is already 11 March there.
    await tx.query(
      `update sessions set end_date = (select max(course_date at time zone 'Europe/Paris') from courses
         where session_id = $1 and status not in ('cancelled', 'reported')) where id = $1`,
      [missed.session],
    );
    // A later end moves the renewal along: a week more takes a charge from 18 to 25 March.
    await followRenewal(tx, missed.session, new Date(clock()));
    await writeAudit(visit, 'rattrapage_accepted', { type: 'course', id: missed.id });
    // The others read that the lesson moved at another student's request; those away read that
    // theirs was accepted, in words that depend on the mode.
    await tellOfLessons(tx, person, sessionOf(missed), {
      title: 'Cours déplacé',
      body: `Le cours du ${momentFr(missed.at)} est déplacé au ${momentFr(asked.at)}, à la demande d'un autre élève.`,
      away: {
        who: away,
        title: atEnd ? '✅ Demande de report en fin de session acceptée' : '✅ Demande de rattrapage acceptée',
        body: () => `Ton cours a été reprogrammé : ${momentFr(asked.at)}.`,
        lost: false,
      },
      change: {
        kind: 'course_reported',
        old_date: missed.at,
        new_date: asked.at,
        items: [{ op: 'replacement', old_date: missed.at, new_date: asked.at, duration: minutes }],
      },
    });
    return { ok: true };
  },
};
