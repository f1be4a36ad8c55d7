import { backendClient } from '../backend-client';
import { dedupeFetch, storedValue } from '../cache/query-cache';
import { isMissingColumnError } from '../client/failure';
import { distincts, lignesAnnexes, lignesOuEchec, parTranches } from '../client/read-rows';
import { storedUserId } from '../client/stored-sign-in';
import { fetchSlotReleases, type SessionEnding } from '../sessions/fetch-slot-releases';
import { jourParis, makeParisDate, parisDateParts, parisDayOfWeek } from '../time/paris';
import { trueNow } from '../time/true-time';
import { selonPresences } from './attendance';
import { type Course, type CourseBundle, type CourseLink, type CourseRow, mapCourses } from './course';

// --- Ranges that screens share

const DUREE_PARTAGE = 30_000;

interface Plage {
  debut: Date;
  fin: Date;
}

/** The planning weeks (Saturday to Friday, Paris) that hold a range, and one more: what is stored then serves next week. */
export function semainesPlanning({ debut, fin }: Plage): Plage {
  const premier = parisDateParts(debut);
  const dernier = parisDateParts(fin);
  const depuisSamedi = (parisDayOfWeek(debut) + 1) % 7;
  const avantSamedi = 7 - ((parisDayOfWeek(fin) + 1) % 7);
  const samediSuivant = makeParisDate(dernier.year, dernier.month, dernier.day + avantSamedi + 7, 0, 0);
  return {
    debut: makeParisDate(premier.year, premier.month, premier.day - depuisSamedi, 0, 0),
    fin: new Date(samediSuivant.getTime() - 1),
  };
}

const CLE = /^courses:range:(\d{4}-\d\d-\d\d):(\d{4}-\d\d-\d\d)(.*)$/;

/** What is stored for the same person and holds the range asked for, under whatever weeks it was read. */
function plageStockee(personne: string, { debut, fin }: Plage): Course[] | undefined {
  return storedValue<Course[]>((cle) => {
    const [, premierJour, dernierJour, qui] = CLE.exec(cle) ?? [];
    return qui === personne && premierJour! <= jourParis(debut) && dernierJour! >= jourParis(fin);
  });
}

/**
 * The ranges of teachers asked for of late: the blocks of their screens ask for parts of one, and share its load. What
 * was read stands in the shared cache alone.
 */
let demandees: (Plage & { teacherId: string; at: number })[] = [];

function plageDuProf(teacherId: string, { debut, fin }: Plage): Plage {
  const at = trueNow();
  demandees = demandees.filter((plage) => plage.at > at - DUREE_PARTAGE);
  const recente = demandees.find((plage) => plage.teacherId === teacherId && plage.debut <= debut && plage.fin >= fin);
  if (recente) return recente;
  const semaines = { ...semainesPlanning({ debut, fin }), teacherId, at };
  demandees.push(semaines);
  return semaines;
}

const dans = ({ debut, fin }: Plage, cours: readonly Course[]) =>
  cours.filter(({ date }) => Date.parse(date) >= debut.getTime() && Date.parse(date) <= fin.getTime());

const cleDe = (studentId?: string | null, teacherId?: string | null) =>
  (studentId ? `:s:${studentId}` : '') + (teacherId ? `:t:${teacherId}` : '');

/**
 * The lessons that start between two instants, both included: a student's, a teacher's, or all that the user may read.
 * Paused, cancelled and moved ones too: `chargerCours` gives those that the planning shows. Rejects when they could not be
 * read and none are stored.
 */
export async function getCoursesInRange(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  const demandee = { debut: new Date(from), fin: new Date(to) };
  const personne = cleDe(studentId, teacherId);
  const plage = teacherId ? plageDuProf(teacherId, demandee) : semainesPlanning(demandee);
  const cours = await dedupeFetch(
    `courses:range:${jourParis(plage.debut)}:${jourParis(plage.fin)}${personne}`,
    () => fetchCoursesInRange(plage.debut.toISOString(), plage.fin.toISOString(), studentId, teacherId),
    DUREE_PARTAGE,
    () => plageStockee(personne, demandee),
  ).catch((erreur: unknown) => {
    demandees = demandees.filter((autre) => autre !== plage); // a part of it may still be stored under its own key
    throw erreur;
  });
  return dans(demandee, cours);
}

/** What `getCoursesInRange` would find on the device: at once, for the first frame of a start. */
export function storedCoursesInRange(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Course[] {
  const demandee = { debut: new Date(from), fin: new Date(to) };
  return dans(demandee, plageStockee(cleDe(studentId, teacherId), demandee) ?? []);
}

// --- Reading them

const COURSE_COLUMNS =
  'id, session_id, teacher_id, course_date, duration_min, status, note, original_date, original_duration, validation_unlocked_until, unlock_requested_at, validated_at, cancelled_counted, absence_kind, suspended_at, cancelled_for_pause_id';

/** Once its hour has passed without an answer, the teacher can only say that the student wasn't there. */
const SANS_REPONSE: ReadonlySet<Course['status']> = new Set(['scheduled', 'absent_unjustified']);

/**
 * Reads the lessons without the shared cache; screens call getCoursesInRange. A student's are also those of a group that the
 * student has left, each as the student had it.
 */
export async function fetchCoursesInRange(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  if (!studentId) return lireCours(from, to, null, teacherId);
  const [cours, presences, demandes] = await Promise.all([
    lireCours(from, to, studentId),
    lirePresences(from, to, studentId),
    // Of all who learn in these lessons: they wait together.
    lignesAnnexes(backendClient.from('rattrapage_requests').select('original_course_id').eq('status', 'pending')),
  ]);
  const connus = new Set(cours.map(({ id }) => id));
  const quittes = await parTranches(
    [...presences.keys()].filter((id) => !connus.has(id)),
    (ids) =>
      lignesOuEchec<CourseRow>(backendClient.from('courses').select('*').in('id', ids).neq('status', 'scheduled')),
  );
  if (quittes.length > 0) cours.push(...mapCourses(quittes, await enrichCourseRows(quittes)));
  const enAttente = new Set(demandes.map(({ original_course_id }) => original_course_id));
  return selonPresences(cours, presences, studentId)
    .map((c) => ({ ...c, awaitsAnswer: SANS_REPONSE.has(c.status) && enAttente.has(c.id) }))
    .sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
}

/** What the teachers have noted of this student in lessons with others, by lesson. */
async function lirePresences(from: string, to: string, studentId: string): Promise<Map<string, string>> {
  const lues = await lignesAnnexes(
    backendClient
      .from('course_student_absences')
      .select('course_id, status, courses!inner(id)')
      .eq('student_id', studentId)
      .gte('courses.course_date', from)
      .lte('courses.course_date', to),
  );
  return new Map(lues.map(({ course_id, status }) => [course_id, status]));
}

async function lireCours(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  const moi = storedUserId();
  const fonction = studentId
    ? studentId === moi && 'rpc_student_courses_bundle'
    : teacherId && teacherId === moi && 'rpc_teacher_courses_bundle';
  const complet = fonction ? await loadCoursesBundle(fonction, from, to) : null;
  if (complet) return mapCourses(complet.courses, complet);

  /** Of a teacher: the lessons of the own sessions, or those given in place of a colleague. */
  const lire = async (sessions?: string[], remplacement = false) => {
    const requete = <const Colonnes extends typeof COURSE_COLUMNS | '*'>(colonnes: Colonnes) => {
      const cours = backendClient.from('courses');
      // A teacher's sessions are found by the backend: there are hundreds.
      const siens = sessions
        ? cours.select(colonnes).in('session_id', sessions)
        : teacherId
          ? remplacement
            ? cours.select(colonnes).eq('teacher_id', teacherId)
            : cours
                .select(`${colonnes}, sessions!inner(teacher_id)`)
                .eq('sessions.teacher_id', teacherId)
                .is('teacher_id', null)
          : cours.select(colonnes);
      return siens.gte('course_date', from).lte('course_date', to).order('course_date');
    };
    const reponse = await requete(COURSE_COLUMNS);
    const anciennes = isMissingColumnError(reponse.error);
    return lignesOuEchec<CourseRow>(anciennes ? requete('*') : Promise.resolve(reponse));
  };
  const rows = studentId
    ? await parTranches(await studentSessionIds(studentId), (sessions) => lire(sessions))
    : (await Promise.all([lire(), ...(teacherId ? [lire(undefined, true)] : [])])).flat();
  rows.sort((a, b) => Date.parse(a.course_date) - Date.parse(b.course_date));
  return rows.length === 0 ? [] : mapCourses(rows, await enrichCourseRows(rows));
}

/** The ids of all sessions that a student has, alone or with others. */
export async function studentSessionIds(studentId: string): Promise<string[]> {
  const [principales, partagees] = await Promise.all([
    lignesOuEchec(backendClient.from('sessions').select('id').eq('student_id', studentId)),
    lignesOuEchec(backendClient.from('session_students').select('session_id').eq('student_id', studentId)),
  ]);
  return distincts([...principales.map(({ id }) => id), ...partagees.map(({ session_id }) => session_id)]);
}

/** Everything in one call, for the signed-in teacher or student; null when the backend could not give it. */
export async function loadCoursesBundle(
  fonction: 'rpc_teacher_courses_bundle' | 'rpc_student_courses_bundle',
  from: string,
  to: string,
): Promise<CourseBundle | null> {
  const { data, error } = await backendClient.rpc(fonction, { p_start: from, p_end: to });
  if (error || !data || typeof data !== 'object') return null;
  const listes = data as Record<string, unknown>;
  const liste = <T>(nom: string) => (Array.isArray(listes[nom]) ? (listes[nom] as T[]) : []);
  return {
    courses: liste('courses'),
    sessions: liste('sessions'),
    profiles: liste('profiles'),
    sessionCourses: liste('session_courses'),
    links: Array.isArray(listes.links) ? listes.links : null,
    rattrapages: liste('rattrapages'),
    origCourses: liste('orig_courses'),
    sessionStudents: liste('session_students'),
    earlierStudents: liste('earlier_students'),
  };
}

/** All that belongs to lessons read from their table. */
export async function enrichCourseRows(rows: readonly CourseRow[]): Promise<Omit<CourseBundle, 'courses'>> {
  const idsSessions = distincts(rows.map((row) => row.session_id));
  const cours = () => backendClient.from('courses');
  const [sessions, liens, sessionStudents, rattrapages] = await Promise.all([
    parTranches(idsSessions, (ids) =>
      lignesOuEchec<CourseBundle['sessions'][number] & SessionEnding>(
        backendClient
          .from('sessions')
          .select(
            'id, subject, student_id, teacher_id, status, payment_status, start_date, end_date, suspended_at, auto_suspended_at, parent_session_id',
          )
          .in('id', ids),
      ),
    ),
    backendClient.rpc('rpc_course_links', { p_session_ids: idsSessions }),
    parTranches(idsSessions, (ids) =>
      lignesAnnexes(backendClient.from('session_students').select('session_id, student_id').in('session_id', ids)),
    ),
    rattrapagesDe(rows.map((row) => row.id)),
  ]);
  const links = Array.isArray(liens.data) ? (liens.data as CourseLink[]) : null;

  const personnes = [
    ...sessions.flatMap((session) => [session.student_id, session.teacher_id]),
    ...rows.map((row) => row.teacher_id),
    ...sessionStudents.map((membre) => membre.student_id),
  ];
  const [liberations, sessionCourses, profiles, origCourses] = await Promise.all([
    fetchSlotReleases(sessions),
    parTranches(links ? [] : idsSessions, (ids) =>
      lignesAnnexes(
        cours().select('id, session_id, course_date, original_date, status, note, absence_kind').in('session_id', ids),
      ),
    ),
    parTranches(personnes, (ids) =>
      lignesAnnexes(backendClient.from('profiles').select('id, first_name, last_name, gender').in('id', ids)),
    ),
    parTranches(
      rattrapages.map((demande) => demande.original_course_id),
      (ids) => lignesAnnexes(cours().select('id, course_date').in('id', ids)),
    ),
  ]);
  return { sessions, profiles, sessionCourses, links, rattrapages, origCourses, sessionStudents, liberations };
}

/** The accepted make-ups that touch the lessons. */
function rattrapagesDe(idsCours: readonly string[]): Promise<CourseBundle['rattrapages']> {
  const touchant = (ids: string[]) =>
    lignesAnnexes<CourseBundle['rattrapages'][number]>(
      backendClient
        .from('rattrapage_requests')
        .select('original_course_id, new_course_id, requested_date, mode, status')
        .eq('status', 'accepted')
        .or(`original_course_id.in.(${ids}),new_course_id.in.(${ids})`),
    );
  return parTranches(idsCours, touchant, 100); // each id stands in the address twice
}

/** Whether two sessions of one subject have a student in common. */
export async function sessionsShareStudent(sessionA: string, sessionB: string): Promise<boolean> {
  const ids = [sessionA, sessionB];
  try {
    const [sessions, membres] = await Promise.all([
      lignesAnnexes(backendClient.from('sessions').select('id, student_id, subject').in('id', ids)),
      lignesAnnexes(backendClient.from('session_students').select('session_id, student_id').in('session_id', ids)),
    ]);
    const [a, b] = sessions;
    if (!a || !b || (a.subject ?? '') !== (b.subject ?? '')) return false;
    const elevesDe = (session: typeof a) =>
      distincts([
        session.student_id,
        ...membres.filter((membre) => membre.session_id === session.id).map((membre) => membre.student_id),
      ]);
    const elevesB = elevesDe(b);
    return elevesDe(a).some((eleve) => elevesB.includes(eleve));
  } catch {
    return false;
  }
}
