import type { Role } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import { type Failure, failureOf, mayBeDone, refusal } from '../../core/client/failure';
import { rowsNow } from '../../core/client/write-now';
import type { Course } from '../../core/lessons/course';
import { COURS_MODIFIE, setCourseStatus } from '../../core/lessons/course-edits';
import { sameValue } from '../../core/offline/merge';
import { announceMutation } from '../../core/offline/mutation-event';
import { trueNow } from '../../core/time/true-time';
import { emptyTrackingV2, type TrackingData, trackingKindForSubject } from '../records/tracking-record';
import {
  type CourseStudentAbsence,
  type DailyTracking,
  fetchCourseAbsences,
  fetchCourseTrackings,
  saveStudentAbsence,
  saveTracking,
} from '../records/tracking-service';
import { garderLesSuites, oublierLesSuites, type Suite } from './follow-ups';
import { type AEcrire, type Membre, suiviRempli } from './validation-rules';

export interface Acteur {
  id: string;
  role: Role;
}

interface Confirmation {
  statut: Course['status'];
  /** Null leaves the lesson's note as it is. */
  note: string | null;
  templateId: string | null;
  /** Nothing for a lesson that did not take place. */
  suivis: readonly AEcrire[];
  /** What follows once it is confirmed. */
  suites?: readonly Suite[];
}

/** What the tries of one lesson have sent: it may stand there although the answer was lost. */
export interface Essais {
  statut: boolean;
  suivis: TrackingData[];
}

export type Issue =
  | { success: true }
  /** `quoi` was not stored, of this student. */
  | (Failure & { quoi: 'suivi' | 'presence' | 'statut'; eleve: Membre | null });

interface Stocke {
  statut: Course['status'] | undefined;
  date: string | undefined;
  suivis: DailyTracking[];
  presences: CourseStudentAbsence[];
}

async function lireStocke(courseId: string): Promise<Stocke> {
  const [[cours], suivis, presences] = await Promise.all([
    rowsNow(backendClient.from('courses').select('status, course_date').eq('id', courseId)),
    fetchCourseTrackings(courseId),
    fetchCourseAbsences(courseId),
  ]);
  return { statut: cours?.status, date: cours?.course_date, suivis, presences };
}

type Echec = Extract<Issue, { success: false }>;

/**
 * An earlier try, or a confirmation that the office took back, may have left what is no longer said: the record of a
 * student who was absent after all is emptied, in silence, and nobody was present at a lesson that wasn't held.
 */
async function reprendre(
  { id: courseId, subject }: Course,
  acteur: Acteur,
  statut: Course['status'],
  dits: readonly AEcrire[],
  stocke: Stocke,
): Promise<Echec | null> {
  const data = { ...emptyTrackingV2(trackingKindForSubject(subject)) };
  const dit = (eleve: string | null) => dits.some((ecrit) => ecrit.data && (ecrit.eleve?.id ?? null) === eleve);
  for (const suivi of stocke.suivis) {
    const { studentId, templateId } = suivi;
    if (dit(studentId) || !suiviRempli(suivi.data)) continue;
    const vide = await saveTracking({ courseId, studentId, templateId, data, actorId: acteur.id, silent: true }, suivi);
    if (!vide.success) return { ...vide, quoi: 'suivi', eleve: null };
  }
  if (statut !== 'absent_unjustified') return null;
  for (const presence of stocke.presences.filter(({ status }) => status === 'present')) {
    const absent = { courseId, studentId: presence.studentId, status: statut, declaredBy: acteur.id } as const;
    const dite = await saveStudentAbsence(absent, presence);
    if (!dite.success) return { ...dite, quoi: 'presence', eleve: null };
  }
  return null;
}

/**
 * Says what became of a lesson, now or not at all: its records first, each followed by the notice to the family, then
 * its status. Stops at the first failure. What is there already stays as it is, and a lesson that somebody else has
 * confirmed meanwhile is left alone. `essais` is one object for all tries of a lesson.
 */
export async function confirmerCours(
  cours: Course,
  acteur: Acteur,
  { statut, note, templateId, suivis, suites = [] }: Confirmation,
  essais: Essais,
): Promise<Issue> {
  const echec = (quoi: 'suivi' | 'presence' | 'statut', raison: Failure, eleve: Membre | null = null): Issue => ({
    ...raison,
    quoi,
    eleve,
  });
  const estDUnEssai = ({ data }: DailyTracking) =>
    !suiviRempli(data) || essais.suivis.some((suivi) => sameValue(suivi, data));
  let stocke: Stocke;
  try {
    stocke = await lireStocke(cours.id);
  } catch (erreur) {
    return echec('statut', failureOf(erreur));
  }
  const dejaDit = essais.statut && stocke.statut === statut && stocke.suivis.every(estDUnEssai);
  const reporte = Date.parse(stocke.date ?? '') > Math.max(trueNow(), Date.parse(cours.date)); // it is still to come
  const modifie = stocke.statut !== cours.status;
  if (modifie || reporte) announceMutation({ table: 'courses' }); // the lists don't know it yet
  if (!dejaDit && modifie) return echec('statut', refusal(COURS_MODIFIE));
  if (reporte) return echec('statut', refusal('changed', 'changed'));

  for (const { eleve, data, presence } of suivis) {
    const place = { courseId: cours.id, studentId: eleve?.id ?? null };
    if (data) {
      const avant = stocke.suivis.find((suivi) => suivi.studentId === place.studentId) ?? null;
      const personne = !eleve && suivis.length > 1; // of a group to which nobody came
      essais.suivis.push(data);
      const suivi = { ...place, templateId, data, actorId: acteur.id, silent: personne };
      const ecrit = await saveTracking(suivi, avant);
      if (!ecrit.success) return echec('suivi', ecrit, eleve);
    }
    if (eleve && presence) {
      const avant = stocke.presences.find((connue) => connue.studentId === eleve.id) ?? null;
      const dite = { courseId: cours.id, studentId: eleve.id, status: presence, declaredBy: acteur.id };
      const ecrite = await saveStudentAbsence(dite, avant);
      if (!ecrite.success) return echec('presence', ecrite, eleve);
    }
  }

  const reprise = await reprendre(cours, acteur, statut, suivis, stocke);
  if (reprise) return reprise;

  essais.statut = true;
  garderLesSuites(cours, suites); // the phone may end the app before they are seen to
  const resultat = await setCourseStatus(cours.id, statut, note, {
    actorId: acteur.id,
    actorRole: acteur.role,
    previousStatus: stocke.statut,
    entityLabel: `${cours.subject} - ${cours.studentName}`,
  });
  if (resultat.success || dejaDit) return { success: true };
  if (!mayBeDone(resultat)) oublierLesSuites(cours);
  return echec('statut', resultat);
}
