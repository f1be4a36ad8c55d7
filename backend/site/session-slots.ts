/*
 * Moves a running session to new weekly times and replans its coming lessons on them. The route
 * reads the request, holds it against the session's state, other lessons and the teacher's hours,
 * and only then writes. The move gathers the lessons of the session and its renewal chain, sets
 * aside those that must stay, and lets a pure planner place the minutes of the rest; the places
 * are then matched to lesson rows in order of time. The steps share one `tx`, and the `Session`
 * read at the start keeps the old times for the stored request and the notice.
 */
import type { SessionStatus } from '../../src/core/sessions/session-states';
import {
  FUSEAU_REFERENCE,
  JOURS_FRANCAIS,
  addDaysParis,
  jourParis,
  makeParisDate,
  parisDateParts,
  parisDayOfWeek,
  partiesHoraires,
} from '../../src/core/time/paris';
import {
  type AvailabilityWindow,
  type PrayerSlot,
  NON_BLOCKING_KINDS,
  overlapsPrayer,
  windowsByDay,
} from '../../src/sessions/slots/free-slots';
import {
  type CoursAilleurs,
  type WeeklySlot,
  creneauxSeChevauchent,
  memeHeure,
  memesCreneaux,
  minutesOfDay,
  normalizeWeeklySlots,
  refusDesCreneaux,
  resteCreneau,
  toDbSlots,
  trierCreneaux,
} from '../../src/sessions/slots/weekly-slots';
import type { Queryable } from '../server/database';
import { tellOfLessons } from './lesson-notices';
import { actedFor, type Person } from './people';
import { refuse, text, type Routes } from './route';
import { followRenewal } from './subscriptions';

/**
 * In milliseconds. The route adds it to the current time, so lessons that start within the next 24
 * hours are left alone.
 */
const JOUR = 24 * 3_600_000;

/**
 * A scheduled lesson. The query in `move` reads a missing or zero duration as 60, so `minutes`
 * isn't zero here.
 */
interface Lesson {
  id: string;
  at: Date;
  minutes: number;
}

/**
 * A stretch of time without an id: a planned lesson, or something that a planned lesson must not
 * overlap.
 */
type Place = Omit<Lesson, 'id'>;

/**
 * The same minutes as before on the new weekly times, beginning in the week of the first lesson that moves, round the
 * lessons that stay.
 */
export function replan(
  lessons: readonly Lesson[],
  slots: readonly WeeklySlot[],
  after: Date,
  stay: readonly Place[] = [],
): Place[] {
  const planned: Place[] = [];
  // The minutes are kept, not the number of lessons. Three lessons of 60 make 180, which on slots
  // of 120 gives one lesson of 120 and one of 60.
  let left = lessons.reduce((sum, { minutes }) => sum + minutes, 0);
  // The lessons have to come in order of time, because the first one sets the week in which the
  // search starts.
  const [first] = lessons;
  if (!first) return planned;
  // Sunday is 0, so the shift goes back to Monday: a Wednesday (3) moves (3 + 6) % 7 = 2 days, a
  // Sunday 6.
  const monday = addDaysParis(first.at, -((parisDayOfWeek(first.at) + 6) % 7));
  // Runs until all minutes are placed, so `slots` must not be empty or the loop has no end;
  // readSlots refuses an empty list.
  for (let day = monday; left > 0; day = addDaysParis(day, 1)) {
    const { year, month, day: date } = parisDateParts(day);
    for (const { dow, hour, minute, durationMin } of slots) {
      // Built from the Paris calendar date of each day, so a slot at 14h00 stays at 14h00 when the
      // clocks change.
      const at = makeParisDate(year, month, date, hour, minute);
      // `left` is tested again because a day can have several slots, and the first of them may use
      // up the rest. A place exactly at `after` is too early.
      if (dow !== parisDayOfWeek(day) || at <= after || left <= 0) continue;
      const place = { at, minutes: Math.min(durationMin, left) };
      // Places may touch: one that ends at 15h00 doesn't block one that begins then. A blocked
      // slot leaves its minutes in `left`, so the plan runs on into later weeks.
      if (stay.some((other) => end(other) > at.getTime() && other.at.getTime() < end(place))) continue;
      planned.push(place);
      // Takes off the whole slot, even when the place was cut short, so `left` can end below zero;
      // that is why the tests are for more than zero and not for equality.
      left -= durationMin;
    }
  }
  return planned;
}

const end = ({ at, minutes }: Place) => at.getTime() + minutes * 60_000;

/** Lessons keep their ids as far as they go; what is left over goes. */
async function writeLessons(
  tx: Queryable,
  session: string,
  lessons: readonly Lesson[],
  planned: readonly Place[],
): Promise<void> {
  // Pairs lessons and places by position. With 5 lessons and 3 places, the first 3 rows get new
  // dates, and whatever refers to their ids stays with them.
  await tx.query(
    `update courses c set course_date = n.at, duration_min = n.minutes
     from json_to_recordset($1) as n(id uuid, at timestamptz, minutes integer) where c.id = n.id`,
    [JSON.stringify(planned.slice(0, lessons.length).map((place, i) => ({ ...place, id: lessons[i]!.id })))],
  );
  // Shorter slots split the same minutes into more lessons than there were; the surplus gets new
  // rows. An empty list inserts nothing.
  await tx.query(
    `insert into courses (session_id, course_date, duration_min)
     select $1, at, minutes from json_to_recordset($2) as n(at timestamptz, minutes integer)`,
    [session, JSON.stringify(planned.slice(lessons.length))],
  );
  // With 5 lessons and 3 places the last 2 end up here. One that has homework is cancelled and
  // keeps its row.
  await tx.query('select site.drop_lessons($1)', [lessons.slice(planned.length).map(({ id }) => id)]);
}

/** Weekly times that a request asks for. */
export function readSlots(value: unknown): WeeklySlot[] {
  const slots = trierCreneaux(normalizeWeeklySlots(value));
  if (slots.length === 0) refuse(400, 'Choisis au moins un créneau.');
  // The integer test comes first because NaN would pass the limits on the length: NaN < 15 and NaN
  // > 240 are both false.
  const possible = slots.every(
    ({ dow, hour, minute, durationMin }) =>
      [dow, hour, minute, durationMin].every(Number.isInteger) && hour >= 0 && hour < 24 && minute >= 0 && minute < 60,
  );
  if (!possible || slots.length > 7 || slots.some(({ durationMin }) => durationMin < 15 || durationMin > 240)) {
    refuse(400, 'Demande invalide');
  }
  // Compares each pair once, within the request alone; clashes with lessons elsewhere are looked
  // for in the route.
  if (slots.some((slot, i) => slots.slice(i + 1).some((other) => creneauxSeChevauchent(slot, other)))) {
    refuse(409, 'Deux de tes créneaux se chevauchent : choisis une autre heure ou une autre durée.');
  }
  return slots;
}

/** The other lessons of the teacher and of those who learn in the session in the coming weeks, as weekly times. */
export async function taken(tx: Queryable, { teacher, id }: Pick<Session, 'teacher' | 'id'>): Promise<CoursAilleurs[]> {
  // Four weeks ahead show each weekday four times. The kinds that don't block are left out,
  // because a single date shouldn't forbid a weekly time; `move` plans round those. The session's
  // own chain is left out too, since its lessons would clash with the times that replace them.
  const busy = await tx.query<{ at: Date; minutes: number; learners: boolean }>(
    `select busy_start as at, coalesce(nullif(duration_min, 0), 60) as minutes, learners
     from (select *, false as learners from access.busy_slots($1, now(), now() + interval '28 days')
       union all select *, true from access.learners_busy($2, now(), now() + interval '28 days')) b
     where kind <> all ($3) and source_id <> $2 and not exists (select from access.session_chain($2) own
       where own.id = b.source_id or own.id = (select session_id from courses c where c.id = b.source_id))`,
    [teacher, id, NON_BLOCKING_KINDS],
  );
  // The date is dropped here, so a lesson held on four Tuesdays appears four times.
  return busy.map(({ at, minutes, learners }) => ({
    ...partiesHoraires(at, FUSEAU_REFERENCE),
    durationMin: minutes,
    learners,
  }));
}

interface TeachingHours {
  availability: AvailabilityWindow[];
  prayers: PrayerSlot[];
}

/** When a teacher gives lessons at all, on the Paris clock. */
export async function hoursOf(tx: Queryable, teacher: string): Promise<TeachingHours> {
  // The outer select has no table, so one row comes back even for a teacher without hours or
  // prayers. jsonb_agg gives null over no rows, hence the empty lists.
  const [hours] = await tx.query<TeachingHours>(
    `select (select coalesce(jsonb_agg(jsonb_build_object('dayOfWeek', day_of_week, 'startHour', start_hour,
          'startMin', start_min, 'endHour', end_hour, 'endMin', end_min)), '[]')
        from teacher_availability where teacher_id = $1 and not is_unavailable) as availability,
       (select coalesce(jsonb_agg(jsonb_build_object('time', prayer -> 'time', 'durationMin', prayer -> 'duration')), '[]')
        from teachers t, jsonb_each(t.prayer_times) as named(name, prayer) where t.id = $1) as prayers`,
    [teacher],
  );
  return hours!;
}

/** Whether these times lie in the teacher's hours. The app offers no others, but the lessons are planned without asking. */
export async function inHours(tx: Queryable, teacher: string, slots: readonly WeeklySlot[]): Promise<boolean> {
  const { availability, prayers } = await hoursOf(tx, teacher);
  const windows = windowsByDay(availability);
  // True for an empty list, which is what the route passes when no time is new.
  return slots.every(({ dow, hour, minute, durationMin }) => {
    const start = minutesOfDay(hour, minute);
    // Not wrapped at midnight: 20h30 for 60 minutes runs from 1230 to 1290, and 23h30 for 60 ends
    // at 1470.
    const end = start + durationMin;
    // The whole lesson must fit into one window; two windows that meet don't add up.
    // `bookableEndMin`, where given, replaces the end of the window.
    const open = windows[dow]!.some((window) => start >= window.start && end <= (window.bookableEndMin ?? window.end));
    return open && !overlapsPrayer(start, end, prayers);
  });
}

interface Session {
  id: string;
  teacher: string;
  subject: string | null;
  /** On the weekly times before the change. */
  slots: WeeklySlot[];
}

/** A running session whose changes this student decides on. */
async function openSession(tx: Queryable, id: string, student: string): Promise<Session> {
  // A session that doesn't exist and one for which access.asker gives null both yield no row, and
  // so the same refusal. A pause outranks the stored status, and a session that awaits payment
  // counts as active if it has a parent session.
  const [row] = await tx.query<{
    teacher: string | null;
    subject: string | null;
    slots: unknown;
    length: number;
    state: SessionStatus;
    renewed: boolean;
  }>(
    `select teacher_id as teacher, subject, weekly_slots as slots, coalesce(nullif(course_duration_min, 0), 60) as length,
       access.renewed(id) as renewed,
       case when is_paused then 'paused' when status = 'pending_payment' and parent_session_id is not null then 'active'
         else status end as state
     from sessions where id = $1 and access.asker(sessions, array[$2::uuid]) is not null`,
    [id, student],
  );
  if (!row) return refuse();
  const { teacher, subject, slots, length, state, renewed } = row;
  if (renewed) refuse(409, 'Cette session est renouvelée : la demande se fait pour la nouvelle.');
  if (state === 'paused') refuse(409, "Session en pause : demandez d'abord la reprise.");
  if (state !== 'active') refuse(409, "Cette session n'est pas en cours.");
  // `refuse` doesn't come back, which is also what makes `teacher` a plain string in the result.
  if (!teacher) refuse(409, "Aucun professeur attribué pour l'instant.");
  return { id, teacher, subject, slots: trierCreneaux(normalizeWeeklySlots(slots, length)) };
}

/**
 * Puts the session, those that it renews and their lessons on the new times; gives the lessons that moved. A make-up
 * lesson stays at the time that was agreed for it, and what a colleague gives where it is: nobody has asked them. No lesson
 * is put where the teacher has a day off or one lesson with others, where one of those who learn here is in another, or where
 * one of this session has fallen out: somebody has said not to come then.
 */
async function move(tx: Queryable, session: Session, slots: readonly WeeklySlot[], after: Date) {
  // Ordered by session and then by time, which the pairing in writeLessons and the first week in
  // `replan` rely on. A lesson's own teacher outranks the session's.
  const lessons = await tx.query<Lesson & { session: string; stays: boolean; colleague: boolean }>(
    `select *, colleague or exists (select from rattrapage_requests r
         where r.new_course_id = l.id and r.status = 'accepted' and coalesce(r.mode, 'reschedule') = 'reschedule') as stays
     from (select c.id, session_id as session, place, course_date as at, coalesce(nullif(duration_min, 0), 60) as minutes,
         coalesce(c.teacher_id, s.teacher_id) is distinct from $3 as colleague
       from courses c join access.session_chain($1) own on own.id = c.session_id join sessions s on s.id = own.id
       where c.status = 'scheduled' and course_date > $2) l
     order by place, at`,
    [session.id, after, session.teacher],
  );
  // Who is expected elsewhere at a lesson that keeps its time was so before: moved away for it, it would go weeks further.
  const kept = lessons.filter(({ at, minutes }) =>
    slots.some((slot) => resteCreneau(slot, [{ ...partiesHoraires(at, FUSEAU_REFERENCE), durationMin: minutes }])),
  );
  // Asks for just the kinds that `taken` leaves out, as dates over a year, so each one blocks the
  // places it overlaps and not the weekly time. The learners' range opens a day early for what is
  // still running at `after`. The last condition drops the lessons being replanned, which would
  // otherwise stand in their own way.
  const others = await tx.query<Place>(
    `select busy_start as at, coalesce(nullif(duration_min, 0), 60) as minutes from (
       select * from access.busy_slots($1, $2, $2::timestamptz + interval '1 year') where kind = any ($3)
       union all select * from access.learners_busy($4, $2::timestamptz - interval '1 day', $2::timestamptz + interval '1 year') l
         where not exists (select from courses own where own.id = any ($6)
           and own.course_date < l.busy_start + coalesce(nullif(l.duration_min, 0), 60) * interval '1 minute'
           and l.busy_start < own.course_date + coalesce(nullif(own.duration_min, 0), 60) * interval '1 minute')
       union all select course_date, duration_min, 'fallen out', c.id
         from courses c join access.session_chain($4) own on own.id = c.session_id
         where course_date > $2 and status not in ('scheduled', 'paused')
           and (status <> 'cancelled' or c.note is not null)) b -- one without a reason was left over from other times
     where source_id <> all ($5)`,
    [session.teacher, after, NON_BLOCKING_KINDS, session.id, lessons.map(({ id }) => id), kept.map(({ id }) => id)],
  );
  // A lesson that stays blocks places for all sessions of the chain, not just for its own.
  const stay = [...lessons.filter(({ stays }) => stays), ...others];
  // Sorts a copy, because the joined lists are not in order; undefined for an empty one.
  const latest = (places: readonly Place[]) => [...places].sort((a, b) => a.at.getTime() - b.at.getTime()).at(-1);
  const moved: Place[] = [];
  let begin = after;
  // A set keeps the order of first appearance, so the chain is walked in its own order. The
  // session itself is added in case it has no lesson ahead: its weekly times must change all the
  // same.
  for (const id of new Set([...lessons.map((lesson) => lesson.session), session.id])) {
    const own = lessons.filter((lesson) => lesson.session === id);
    const free = own.filter(({ stays }) => !stays);
    // A renewal begins where the session before it ends.
    const planned = replan(free, slots, begin, stay);
    await writeLessons(tx, id, free, planned);
    moved.push(...planned);
    // A make-up lesson is left out of this: agreed for a late date, it would push the whole
    // renewal back. Without planned or colleague's lessons, `begin` stays as it was.
    begin = latest([...planned, ...own.filter(({ colleague }) => colleague)])?.at ?? begin;
    // Here make-up lessons do count, as the session lasts until them. With no lesson at all,
    // coalesce keeps the old end date.
    const last = latest([...planned, ...own.filter(({ stays }) => stays)]);
    // The condition on the teacher spares a session of the chain that belongs to a colleague. The
    // stored course length is that of the first slot, even where slots differ.
    await tx.query(
      `update sessions set weekly_slots = $2::jsonb, days_per_week = $3, course_duration_min = $4,
         end_date = coalesce($5, end_date) where id = $1 and teacher_id = $6`,
      [
        id,
        JSON.stringify(toDbSlots(slots)),
        slots.length,
        slots[0]!.durationMin,
        last && jourParis(last.at),
        session.teacher,
      ],
    );
  }
  return moved;
}

/** "lundi 14h00, jeudi 14h00" */
const timetable = (slots: readonly WeeklySlot[]) =>
  slots
    .map(({ dow, hour, minute }) => `${JOURS_FRANCAIS[dow]!.toLowerCase()} ${hour}h${String(minute).padStart(2, '0')}`)
    .join(', ');

/**
 * `session.slots` still holds the old times, since it was read before `move` wrote. With nothing
 * moved, the date and the count drop out of the text.
 */
async function tell(
  tx: Queryable,
  person: Person,
  title: string,
  session: Session,
  slots: WeeklySlot[],
  moved: Date[],
) {
  const [first] = moved;
  const day = first?.toLocaleDateString('fr-FR', {
    timeZone: 'Europe/Paris',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
  });
  const body = [
    `${session.subject ?? 'Cours'} — Ancien horaire : ${timetable(session.slots)}. Nouvel horaire : ${timetable(slots)}.`,
    day && `À partir du ${day}.`,
    moved.length > 1 && `${moved.length} cours ont été replacés sur tes nouveaux créneaux. Aucun cours n'a été perdu.`,
  ];
  await tellOfLessons(tx, person, session, {
    title,
    body: body.filter(Boolean).join(' '),
    change: { kind: 'slots_changed', old_slots: toDbSlots(session.slots), slots: toDbSlots(slots), first_date: first },
  });
}

export const slotRoutes: Routes = {
  'POST sessions/slot-change/create': async (visit) => {
    const { person, tx, body, clock } = visit;
    // Changes the title and the stored kind, not the checks or the planning. Whatever isn't
    // 'frequency_change' counts as a change of slot.
    const rhythm = text(body.kind) === 'frequency_change';
    const slots = readSlots(body.requestedSlots);
    const studentId = await actedFor(visit, body.studentId);
    const session = await openSession(tx, text(body.sessionId), studentId);
    // Optional. A client that sends the times it showed is refused if they have changed since, so
    // nobody replaces a timetable they haven't seen.
    if (body.currentSlots !== undefined && !memesCreneaux(body.currentSlots, session.slots)) {
      refuse(409, 'Les créneaux de cette session ont changé entre-temps.');
    }
    const refusal = refusDesCreneaux(slots, await taken(tx, session), session.slots);
    if (refusal) refuse(409, refusal);
    // Only new times are held against the teacher's hours: one that the session already has goes
    // through even if those hours have changed since.
    const added = slots.filter((slot) => !session.slots.some((own) => memeHeure(own, slot)));
    if (!(await inHours(tx, session.teacher, added))) {
      refuse(409, "Le professeur n'enseigne pas à cette heure. Choisis un créneau vert.");
    }
    // The first write of this route, so the checks above must stay above it.
    const moved = await move(tx, session, slots, new Date(clock() + JOUR));
    await followRenewal(tx, session.id, new Date(clock()));
    // Stored as approved at once: the row records a change already made and waits for no decision.
    const [request] = await tx.query<{ id: string }>(
      `insert into session_slot_change_requests (session_id, student_id, kind, current_slots, requested_slots,
         current_days_per_week, requested_days_per_week, reason, status, decided_at)
       values ($1, $2, $3, $4::jsonb, $5::jsonb, $6, $7, $8, 'approved', now()) returning id`,
      [
        session.id,
        studentId,
        rhythm ? 'frequency_change' : 'slot_change',
        JSON.stringify(toDbSlots(session.slots)),
        JSON.stringify(toDbSlots(slots)),
        session.slots.length,
        slots.length,
        text(body.reason) || null,
      ],
    );
    const title = rhythm ? '✅ Nouveau rythme appliqué' : '✅ Changement de créneau appliqué';
    const days = moved.map(({ at }) => at);
    await tell(tx, person, title, session, slots, days);
    return request;
  },
};
