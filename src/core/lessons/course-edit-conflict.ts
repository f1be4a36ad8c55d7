/*
 * Finds out whether a teacher is already taken at the time wanted for a lesson, and words the
 * answer in French. The search settles on a teacher, fetches the busy times around the wanted one,
 * keeps those that overlap, and reports the first that isn't a lesson the teacher may hold
 * together with this one. It only reads, and a failure on the way ends as "no conflict".
 */
import { backendClient } from '../backend-client';
import { fullName } from '../people/full-name';
import { momentDuBureau } from '../time/office-dates';
import { creneauxGenants, type CreneauOccupe, type DemandeCreneau, estOccupe } from './course-edit-overlap';
import { sessionsShareStudent } from './courses-service';

export type CourseConflict =
  | { conflict: false }
  | { conflict: true; conflictWith: string | null; conflictWhen: string; message: string };

const HEURE = 3_600_000;

/**
 * Each beginning runs straight into the Paris date, hence the space at its end. Kinds without an
 * entry, such as "course" and "makeup", take DEBUT_COURS.
 */
const DEBUTS_DE_MESSAGE: Record<string, string> = {
  pending_request: 'Conflit de créneau : une demande de report en attente vise déjà ',
  pre_booked: 'Conflit de créneau : ce créneau est réservé par une inscription payée, en attente de validation, ',
  absence: 'Conflit de créneau : le professeur est absent à partir du ',
  weekly_slot: 'Conflit de créneau : ce créneau hebdomadaire est réservé à un autre élève, ',
};
const DEBUT_COURS = 'Conflit de créneau : le professeur a déjà un cours ';

/**
 * What source_id points to depends on the kind: a weekly time names its session directly, a
 * request leads there through the missed lesson, and the rest are lessons. A registration gives
 * null.
 */
async function sessionDuCreneau({ kind, source_id }: CreneauOccupe): Promise<string | null> {
  if (kind === 'weekly_slot') return source_id;
  if (kind === 'pre_booked') return null;
  let coursId = source_id;
  if (kind === 'pending_request') {
    const demandes = backendClient.from('rattrapage_requests').select('id,original_course_id').eq('id', source_id);
    const { data } = await demandes.maybeSingle();
    if (!data?.original_course_id) return null;
    coursId = data.original_course_id;
  }
  const cours = backendClient.from('courses').select('id,session_id').eq('id', coursId);
  return (await cours.maybeSingle()).data?.session_id ?? null;
}

interface Personne {
  first_name: string | null;
  last_name: string | null;
}

async function personneDuCreneau({ kind, source_id }: CreneauOccupe, sessionId: string | null): Promise<string | null> {
  let personne: Personne | null = null;
  if (kind === 'pre_booked') {
    const inscription = backendClient
      .from('registration_requests')
      .select('id,first_name,last_name')
      .eq('id', source_id);
    personne = (await inscription.maybeSingle()).data;
  } else if (sessionId) {
    const session = backendClient
      .from('sessions')
      .select('id,student:profiles!student_id(first_name,last_name)')
      .eq('id', sessionId);
    personne = (await session.maybeSingle()).data?.student ?? null;
  }
  return fullName(personne?.first_name, personne?.last_name) || null;
}

async function chercher(demande: DemandeCreneau): Promise<CourseConflict> {
  const debut = Date.parse(demande.dateISO);
  // Must come before the search window is built: toISOString throws on an invalid date.
  if (Number.isNaN(debut)) return { conflict: false };
  let professeur = demande.teacherId;
  if (!professeur && demande.sessionId) {
    const session = backendClient.from('sessions').select('id,teacher_id').eq('id', demande.sessionId);
    professeur = (await session.maybeSingle()).data?.teacher_id;
  }
  if (!professeur) return { conflict: false };

  // For 10:00 this asks for 04:00 to 16:00, a rough window; creneauxGenants decides what really
  // overlaps.
  const { data } = await backendClient.rpc('rpc_teacher_busy_slots', {
    p_teacher_id: professeur,
    p_from: new Date(debut - 6 * HEURE).toISOString(),
    p_to: new Date(debut + 6 * HEURE).toISOString(),
  });
  const propre = demande.excludeSessionId ?? demande.sessionId;
  for (const creneau of creneauxGenants((data ?? []).filter(estOccupe), demande)) {
    const session = await sessionDuCreneau(creneau);
    // The same students in the same subject: the teacher may hold the two together.
    if (propre && session && session !== propre && (await sessionsShareStudent(session, propre))) continue;
    const conflictWhen = momentDuBureau(new Date(creneau.busy_start));
    // A failed search for the name becomes null here. Otherwise it would reach the catch in
    // findCourseConflict and turn a conflict already found into a free time.
    return {
      conflict: true,
      conflictWith: await personneDuCreneau(creneau, session).catch(() => null),
      conflictWhen,
      message: `${DEBUTS_DE_MESSAGE[creneau.kind] ?? DEBUT_COURS}${conflictWhen} (heure de Paris). Choisissez une autre date/heure.`,
    };
  }
  return { conflict: false };
}

/** What else the teacher has at the wanted time; any doubt counts as free, the backend has the last word. */
export async function findCourseConflict(demande: DemandeCreneau): Promise<CourseConflict> {
  try {
    // The await is needed: a promise returned as it is would reject outside this try.
    return await chercher(demande);
  } catch (erreur) {
    console.error('[courses] findCourseConflict:', erreur instanceof Error ? erreur.message : erreur);
    return { conflict: false };
  }
}
