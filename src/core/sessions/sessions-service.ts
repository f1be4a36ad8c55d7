/*
 * Reads a student's sessions and a teacher's students from the backend, and works out weekly hours
 * and weekly times from what was agreed and which lessons are planned. For a student, the sessions
 * come first, then their renewals and teachers side by side, joined in memory by id. For a
 * teacher, one query brings sessions, people and lessons, which are then grouped by student. Hours
 * are counted for each chain from chainesDe, so that a session and its renewal are not added
 * together, and are rounded only after the chains are summed.
 */
import { backendClient } from '../backend-client';
import { dedupeFetch } from '../cache/query-cache';
import type { Row } from '../client/database';
import { distincts, lignesAnnexes, lignesOuEchec, parTranches } from '../client/read-rows';
import { fullName } from '../people/full-name';
import { FUSEAU_REFERENCE, jourParis, partiesHoraires } from '../time/paris';
import { trueNow } from '../time/true-time';
import { type HeureDeCours, heuresDeCours, SEMAINES_DITES } from '../time/weekly-times';
import { fuseauAppareil } from '../timezone/display-timezone';
import { chainesDe } from './session-chains';
import type { SessionStatus } from './session-states';

export type SessionRow = Row<'sessions'>;

export interface StudentSessionWithRenewal extends SessionRow {
  /** The newest session that renews this one. */
  renewed_child_id?: string;
  renewed_child_ref?: string | null;
  renewed_child_start_date?: string | null;
  renewed_child_end_date?: string | null;
  renewed_child_status?: SessionStatus;
  renewed_child_payment_status?: SessionRow['payment_status'];
  teacher?: {
    id: string;
    first_name: string | null;
    last_name: string | null;
    email: string | null;
    zoom_email: string | null;
  };
  teacherName?: string;
}

export interface TeacherStudent {
  id: string;
  firstName: string;
  lastName: string;
  email: string;
  zoomEmail: string | null;
  phone: string | null;
  subjects: string[];
  hoursPerWeek: number;
  status: 'trial' | 'active';
  startDate: string | null;
  /** At most four weekly times, on the device's clock. */
  slots: HeureDeCours[][];
  mode: string | null;
}

/**
 * All sessions that a student takes part in, the newest first, with their latest renewal and their teacher. Rejects
 * when they could not be read.
 */
export function fetchStudentSessions(studentId: string): Promise<StudentSessionWithRenewal[]> {
  // The key holds the student's id, so that requests for two students are never taken for the same
  // one.
  return dedupeFetch(`sessions:student:${studentId}`, () => loadStudentSessions(studentId));
}

async function loadStudentSessions(studentId: string): Promise<StudentSessionWithRenewal[]> {
  // Builds a new query at each call, because it is needed twice with different filters: by
  // student, then by ids.
  const sessions = () => backendClient.from('sessions').select('*').order('created_at', { ascending: false });
  const [propres, liens] = await Promise.all([
    lignesOuEchec(sessions().eq('student_id', studentId)),
    lignesOuEchec(backendClient.from('session_students').select('session_id').eq('student_id', studentId)),
  ]);
  const connues = new Set(propres.map(({ id }) => id));
  // A student can be both the session's own student and listed in session_students. Without this
  // filter such a session would appear twice.
  const partagees = liens.map(({ session_id }) => session_id).filter((id) => !connues.has(id));
  const autres = await parTranches(partagees, (ids) => lignesOuEchec(sessions().in('id', ids)));
  // Each query sorts its own rows only, so the joined list has to be sorted again.
  const toutes = [...propres, ...autres].sort((a, b) => creeeA(b) - creeeA(a));

  const [renouvellements, profs] = await Promise.all([
    parTranches(
      toutes.map(({ id }) => id),
      (ids) =>
        lignesAnnexes(
          backendClient
            .from('sessions')
            .select('id, ref, start_date, end_date, status, payment_status, parent_session_id, created_at')
            .in('parent_session_id', ids)
            .order('created_at', { ascending: false }),
        ),
    ),
    parTranches(
      toutes.map(({ teacher_id }) => teacher_id),
      (ids) =>
        lignesAnnexes<NonNullable<StudentSessionWithRenewal['teacher']>>(
          backendClient.from('profiles').select('id, first_name, last_name, email, zoom_email').in('id', ids),
        ),
    ),
  ]);
  return toutes.map((session) => {
    // The renewals were asked for newest first, so the first match is the latest one.
    const suite = renouvellements.find(({ parent_session_id }) => parent_session_id === session.id);
    const teacher = profs.find(({ id }) => id === session.teacher_id);
    // Spreading undefined adds nothing: a session without a renewal, or whose teacher wasn't
    // found, lacks these keys altogether instead of having them as null.
    return {
      ...session,
      ...(suite && {
        renewed_child_id: suite.id,
        renewed_child_ref: suite.ref,
        renewed_child_start_date: suite.start_date,
        renewed_child_end_date: suite.end_date,
        renewed_child_status: suite.status,
        renewed_child_payment_status: suite.payment_status,
      }),
      ...(teacher && { teacher, teacherName: fullName(teacher.first_name, teacher.last_name) }),
    };
  });
}

/**
 * One without a date counts as the oldest and so ends up last.
 */
const creeeA = (session: SessionRow) => (session.created_at ? Date.parse(session.created_at) : 0);

// --- A teacher's students

interface CoursPrevu {
  course_date: string;
  original_date: string | null;
  duration_min: number | null;
}

interface Profil {
  id: string;
  first_name: string | null;
  last_name: string | null;
  email: string | null;
  zoom_email: string | null;
  phone: string | null;
  status: string | null;
  created_at: string | null;
}

interface SessionDuProf extends RythmeConvenu {
  id: string;
  parent_session_id: string | null;
  subject: string | null;
  mode: string | null;
  student: Profil | null;
  session_students: { student: Profil | null }[];
  /** Those planned, some of them in the past. */
  courses: CoursPrevu[];
}

/**
 * Used twice in the same query, for the session's own student and for each member of its group, so
 * that both arrive as a Profil under the name student.
 */
const ELEVE =
  'student:profiles!student_id(id, first_name, last_name, email, zoom_email, phone, status, created_at)' as const;

/** The students of a teacher's current sessions, by name. Rejects when they could not be read. */
export async function fetchTeacherStudents(teacherId: string): Promise<TeacherStudent[]> {
  return (await fetchStudentsAndHours(teacherId)).students;
}

/** With them the teacher's own hours a week: one with several students is one hour. */
export async function fetchStudentsAndHours(
  teacherId: string,
): Promise<{ students: TeacherStudent[]; hoursPerWeek: number }> {
  if (!teacherId) return { students: [], hoursPerWeek: 0 };
  // The condition on courses.status narrows the lessons inside each session, not the sessions: one
  // with nothing scheduled still comes, with an empty list, and its student is still shown.
  const sessions = await lignesOuEchec<SessionDuProf>(
    backendClient
      .from('sessions')
      .select(
        `id, parent_session_id, subject, status, start_date, end_date, mode, days_per_week, course_duration_min, ${ELEVE},
        session_students(${ELEVE}), courses(course_date, original_date, duration_min)`,
      )
      .eq('teacher_id', teacherId)
      .in('status', ['active', 'pending_payment'])
      .eq('courses.status', 'scheduled'),
  );
  const eleves = new Map<string, { profil: Profil; sessions: Set<SessionDuProf> }>();
  // The Set keeps a session once for a student who is reached both directly and as a member of the
  // group. A profile that came back null is passed over.
  const ajouter = (profil: Profil | null, session: SessionDuProf) => {
    if (!profil) return;
    const eleve = eleves.get(profil.id) ?? { profil, sessions: new Set() };
    eleves.set(profil.id, eleve);
    eleve.sessions.add(session);
  };
  for (const session of sessions) ajouter(session.student, session);
  // This second pass must stay after the first: a student's own sessions then come before those
  // shared as a member, and eleveDuProf takes the start date and the mode from the earliest in
  // that order that fits.
  for (const session of sessions) for (const { student } of session.session_students) ajouter(student, session);
  const students = [...eleves.values()]
    .map((eleve) => eleveDuProf(eleve.profil, [...eleve.sessions]))
    .sort((a, b) => `${a.firstName} ${a.lastName}`.localeCompare(`${b.firstName} ${b.lastName}`));
  // Students on trial add nothing to the teacher's hours, but a session they share with another
  // student still counts through that one. The Set below then reduces a session found through
  // several students to one.
  const suivies = [...eleves.values()].flatMap((eleve) => (estALEssai(eleve.profil) ? [] : [...eleve.sessions]));
  return { students, hoursPerWeek: heuresDes([...new Set(suivies)]) };
}

/** Each with its renewals: one ends on the day of its last lesson, the next begins on that of its first. */
function heuresDes(sessions: readonly SessionDuProf[]): number {
  const heures = chainesDe(sessions).map((chaine) => heuresParSemaine(chaine, coursAVenir(chaine)));
  // Rounded to a tenth only at the end: chains of 2.25 and 0.75 hours make 3, while rounding each
  // first would give 2.3 and 0.8, so 3.1.
  return Math.round(10 * heures.reduce((somme, une) => somme + une, 0)) / 10;
}

const estALEssai = ({ status }: Profil) => status === 'trial';

/** The planned lessons from now on, in their order: the others were never confirmed. */
function coursAVenir(sessions: readonly SessionDuProf[]): CoursPrevu[] {
  return sessions
    .flatMap(({ courses }) => courses)
    .filter(({ course_date }) => Date.parse(course_date) >= trueNow())
    .sort((a, b) => Date.parse(a.course_date) - Date.parse(b.course_date));
}

function eleveDuProf(profil: Profil, sessions: SessionDuProf[]): TeacherStudent {
  // In order of time, as creneauxDes needs it: it keeps the first weekly times and the first dates
  // that it meets.
  const cours = coursAVenir(sessions);
  return {
    id: profil.id,
    firstName: profil.first_name ?? '',
    lastName: profil.last_name ?? '',
    email: profil.email ?? '',
    zoomEmail: profil.zoom_email ?? null,
    phone: profil.phone ?? null,
    subjects: distincts(sessions.map(({ subject }) => subject)),
    hoursPerWeek: heuresDes(sessions),
    status: estALEssai(profil) ? 'trial' : 'active',
    startDate: sessions[0]?.start_date ?? profil.created_at ?? null,
    slots: creneauxDes(cours),
    mode: sessions.find(({ mode }) => mode)?.mode ?? null,
  };
}

/** The weekly times of lessons, each with its hours; one that replaces another tells none. */
export function creneauxDes(cours: readonly Pick<CoursPrevu, 'course_date' | 'original_date'>[]): HeureDeCours[][] {
  // The key is the lesson's time in the reference zone, not in UTC or on the device. A lesson at
  // 18:00 in Paris is at 17:00 UTC in winter and 16:00 in summer, and must stay one weekly time.
  const horaires = new Map<string, Date[]>();
  for (const { course_date, original_date } of cours) {
    if (original_date && original_date !== course_date) continue;
    const date = new Date(course_date);
    const horaire = Object.values(partiesHoraires(date, FUSEAU_REFERENCE)).join();
    const dates = horaires.get(horaire) ?? [];
    // Further dates of a known weekly time are dropped once SEMAINES_DITES are kept.
    if (dates.length < SEMAINES_DITES) horaires.set(horaire, [...dates, date]);
  }
  const zone = fuseauAppareil();
  // A Map keeps the order in which its keys were added, so these are the four weekly times that
  // come up soonest when the lessons are given in order.
  return [...horaires.values()].slice(0, 4).map((dates) => heuresDeCours(dates, zone));
}

interface RythmeConvenu {
  status: SessionStatus;
  start_date: string | null;
  end_date: string | null;
  /** 2.5 are two and three lessons in turn. */
  days_per_week: number | null;
  course_duration_min: number | null;
}

type CoursDuRythme = Pick<CoursPrevu, 'course_date' | 'duration_min'> & { original_date?: string | null };

/** The hours of an ordinary week: what was agreed for the running sessions, or what the planned lessons show. */
export function heuresParSemaine(
  sessions: readonly RythmeConvenu[],
  cours: readonly CoursDuRythme[],
  aujourdhui = jourParis(new Date(trueNow())),
): number {
  // With no lesson planned there are no hours, whatever was agreed. minutesDUneSemaine also relies
  // on this, as it needs at least one lesson.
  if (cours.length === 0) return 0;
  const convenues = sessions
    // A session and its renewal may both be active already.
    .filter(({ status, start_date, end_date }) => {
      // Days are compared as text, which works for the form year-month-day. The first and the last
      // day both count, and a missing date sets no limit on its side.
      const commencee = !start_date || start_date <= aujourdhui;
      return status === 'active' && commencee && (!end_date || end_date >= aujourdhui);
    })
    .map(({ days_per_week, course_duration_min }) => (days_per_week ?? 0) * (course_duration_min ?? 0));
  // One running session without an agreed rhythm or duration makes the whole sum useless, so the
  // lessons are used instead. The length is tested because every is true of an empty list.
  const connues = convenues.length > 0 && convenues.every((minutes) => minutes > 0);
  const minutes = connues ? convenues.reduce((somme, n) => somme + n, 0) : minutesDUneSemaine(cours);
  return minutes / 60;
}

const JOUR = 86_400_000;

/** The middle one of the weeks with lessons, so that a last half week doesn't count. A moved lesson counts where it was. */
function minutesDUneSemaine(cours: readonly CoursDuRythme[]): number {
  // A day without a time is parsed as midnight UTC, so the division gives whole day numbers even
  // when the clocks change between two lessons.
  const jours = cours.map((c) => Date.parse(jourParis(new Date(c.original_date || c.course_date))) / JOUR);
  const premier = Math.min(...jours);
  const minutes = new Map<number, number>();
  for (const [i, { duration_min }] of cours.entries()) {
    // Weeks run from the day of the first lesson, not from Monday: days 0 to 6 after it are week
    // 0, day 7 opens week 1.
    const semaine = Math.floor((jours[i]! - premier) / 7);
    // A lesson whose duration is missing or 0 counts as 60 minutes.
    minutes.set(semaine, (minutes.get(semaine) ?? 0) + (duration_min || 60));
  }
  const semaines = [...minutes.values()].sort((a, b) => a - b);
  // Weeks of 60, 120 and 120 minutes give 120. Of an even number the higher middle one is taken:
  // 60 and 120 give 120. A week without lessons has no entry and doesn't pull the figure down.
  return semaines[Math.floor(semaines.length / 2)]!;
}
