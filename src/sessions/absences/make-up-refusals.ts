import { enFrancais } from '../../core/client/refusals';
import { jourDuBureau, momentDuBureau } from '../../core/time/office-dates';
import { tropProche } from './absence-deadline';
import {
  type LessonRow,
  type ModeDeReport,
  type RattrapageRow,
  type SessionQuotaInfo,
  type SessionRow,
  computeEndOfSessionDate,
  getPendingRescheduleRequest,
  getTeacherAbsenceParent,
  libelleSemaine,
  sameParisWeek,
} from './absence-quota';

/** It was moved, cancelled or made up for on another phone. */
export const PLUS_PREVU = enFrancais("Ce cours n'est plus prévu.", 'gone');

interface Lecon {
  /** Its start. */
  debut: Date;
  /** The start of the one that the teacher missed, for which this one was added. */
  manque: Date | null;
  /** Null when it could not be read: then it refuses nothing. */
  quota: SessionQuotaInfo | null;
  /** The student has asked about it and waits for the answer: that request may be what the quota went on. */
  demandee?: boolean;
  maintenant: Date;
}

/** Why an absence can only be declared, not made up for: it is too late, or the quota is used up. */
export type Exclusion = 'tard' | 'quota';

/** All reasons that apply; none for a lesson that was added for one that the teacher missed. */
export function exclusionsDe({ debut, manque, quota, demandee, maintenant }: Lecon): Exclusion[] {
  if (manque || demandee) return [];
  return [
    ...(tropProche(debut, maintenant) ? ['tard' as const] : []),
    ...(quota?.allowed === false ? ['quota' as const] : []),
  ];
}

const REFUS: Record<Exclusion, (quota: SessionQuotaInfo | null) => string> = {
  tard: () =>
    enFrancais(
      "Vous ne pouvez pas annuler ou reporter ce cours : la règle des 24 heures n'est pas respectée. Une demande doit être faite au moins 24h avant le cours.",
      'too_late',
    ),
  quota: (quota) =>
    enFrancais(
      `Vous ne pouvez plus faire de demande : votre quota d'absences/reports est atteint (${quota?.used}/${quota?.quota} pour cette session). Contactez le bureau si nécessaire.`,
      'no_absence_left',
    ),
};

/** The first lessons of the renewal stand where one would be added. */
const DEJA_RENOUVELEE = enFrancais(
  'Cette session est déjà renouvelée : aucun cours ne peut être ajouté à sa fin. Demandez un rattrapage.',
  'taken',
);

interface Situation extends Lecon {
  mode: ModeDeReport;
  /** The start that is asked for. */
  voulu: Date;
  enAttente: boolean;
  renouvelee: boolean;
}

/** Why a lesson can't be made up for; the first reason that applies. */
export function refusDeReport(situation: Situation): string | null {
  const { mode, voulu, manque, enAttente, renouvelee, quota } = situation;
  if (manque) {
    if (mode !== 'reschedule') {
      return enFrancais(
        "Ce cours a été ajouté suite à l'absence de votre professeur : vous pouvez seulement le reporter à un autre jour de la même semaine.",
        'other_week',
      );
    }
    if (!sameParisWeek(voulu, manque)) {
      return enFrancais(
        `Le report doit rester dans la même semaine que le cours manqué (${libelleSemaine(manque, 'fr', '2-digit')}).`,
        'other_week',
      );
    }
  }
  if (enAttente) {
    return enFrancais(
      "Vous avez déjà une demande de report en attente de traitement pour cette session. Merci d'attendre la réponse du bureau avant d'en faire une nouvelle.",
      'waiting',
    );
  }
  const [exclusion] = exclusionsDe(situation);
  if (exclusion) return REFUS[exclusion](quota);
  return mode === 'end_of_session' && renouvelee ? DEJA_RENOUVELEE : null;
}

export function refusDuCreneau(voulu: Date): string {
  return enFrancais(
    `Ce créneau n'est pas disponible : le ${momentDuBureau(voulu)} (heure de Paris) est déjà réservé — par un cours, par le créneau hebdomadaire d'un autre élève, ou par une demande en attente. Choisissez un autre horaire.`,
    'taken',
  );
}

export function refusDeLaLimite(limite: Date): string {
  return enFrancais(
    `Ce report tombe après la fin de votre session. Choisissez une date au plus tard le ${jourDuBureau(limite)}, ou « Ajouter le cours en fin de session ».`,
    'after_the_end',
  );
}

/** What decides on the absences of a session. */
export interface SessionAbsences {
  session: SessionRow;
  /** Another session goes on where this one ends. */
  renouvelee: boolean;
  lessons: LessonRow[];
  /** Of all its students, the newest first. */
  demandes: RattrapageRow[];
  /** Null when it could not be read. */
  quota: SessionQuotaInfo | null;
}

interface Demande {
  originalCourseId: string;
  studentId: string;
  mode: ModeDeReport;
  voulu: Date;
}

/**
 * What the centre's rules say of a request: why it is refused, and the start that a lesson added to the session would have.
 * `ajoute`: the lesson was itself added for one that the teacher missed.
 */
export function examinerDemande(
  { originalCourseId, studentId, mode, voulu }: Demande,
  { session, renouvelee, lessons, demandes, quota }: SessionAbsences,
  maintenant: Date,
): { refus: string | null; fin: Date | null; ajoute: boolean } {
  const cours = lessons.find(({ id }) => id === originalCourseId);
  if (!cours) return { refus: enFrancais('Cours introuvable', 'gone'), fin: null, ajoute: false };
  if (cours.status !== 'scheduled') return { refus: PLUS_PREVU, fin: null, ajoute: false };
  const debut = new Date(cours.course_date);
  const manque = getTeacherAbsenceParent(cours, lessons);
  const refus = refusDeReport({
    mode,
    voulu,
    debut,
    manque: manque && new Date(manque.course_date),
    enAttente: getPendingRescheduleRequest(demandes, studentId) !== null,
    renouvelee,
    quota,
    maintenant,
  });
  return { refus, fin: manque ? null : computeEndOfSessionDate(session, lessons, debut), ajoute: manque !== null };
}
