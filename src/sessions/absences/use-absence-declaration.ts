import { useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { confirmer } from '../../ui/confirm';
import { useIds } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useMaintenant } from '../../ui/use-maintenant';
import {
  type ModeDeReport,
  computeEndOfSessionDate,
  getPendingRescheduleRequest,
  limiteDeReport,
} from './absence-quota';
import { textesDeclarationAbsence } from './absence-texts';
import { exclusionsDe } from './make-up-refusals';
import { declareCountedAbsence, fetchSessionAbsences, requestRattrapage } from './make-up-service';

export interface AbsenceToDeclare {
  courseId: string;
  courseDate: string;
  courseDurationMin: number;
  sessionId: string;
  /** "" when the session has none. */
  teacherId: string;
  /** In whose name it is asked. */
  studentId: string;
  /** Who will be away. */
  absentId: string;
  /** Others learn in the lesson, too. */
  shared: boolean;
  /** The start of the lesson that the teacher missed, when this one was added for it. */
  teacherAbsenceParentDate: string | null;
  /** It is done, and the user has read so. */
  onDone: () => void;
}

const TABLES = ['sessions', 'courses', 'course_reports', 'rattrapage_requests'] as const;

/** What can be sent: another time for the lesson, or that it is lost. */
type Envoyable = ModeDeReport | 'quota_blocked';

/** What may still be done about a lesson that a student will miss, what is chosen of it, and how that is sent. */
export function useAbsenceDeclaration(absence: AbsenceToDeclare) {
  const { courseId, courseDate, sessionId, studentId, absentId, shared } = absence;
  const t = textesDeclarationAbsence[useLangueAppli()];
  const maintenant = new Date(useMaintenant(60_000));
  const lue = useDonnees(() => fetchSessionAbsences(sessionId), [sessionId], TABLES);

  const [choisie, setChoisie] = useState<'choose' | Envoyable>('choose');
  const [creneau, setCreneau] = useState('');
  const [motif, setMotif] = useState('');
  const [envoyee, setEnvoyee] = useState<{ de: Envoyable; requestedDate: string } | null>(null);
  const envoi = useEnvoi();
  const [idPour, oublierIds] = useIds(`absence:${studentId}:${courseId}`);

  const { donnees } = lue;
  const manque = absence.teacherAbsenceParentDate ? new Date(absence.teacherAbsenceParentDate) : null;
  const attente = donnees && getPendingRescheduleRequest(donnees.demandes, studentId);
  // Another phone of the family may have moved the lesson, or given it up.
  const lecon = donnees?.lessons.find(({ id }) => id === courseId);
  const debut = lecon?.course_date ?? courseDate;
  const plusPrevu = !envoyee && !!lecon && lecon.status !== 'scheduled';
  const fin = donnees && computeEndOfSessionDate(donnees.session, donnees.lessons, new Date(debut));
  const quota = donnees?.quota ?? null;
  const demandee = attente?.original_course_id === courseId;
  const exclusions = exclusionsDe({ debut: new Date(debut), manque, quota, demandee, maintenant });
  const bloque = !plusPrevu && exclusions.length > 0;
  // What is sent counts in the quota and moves the session's end: all stays until the answer is read.
  const etape = envoyee?.de ?? (bloque ? 'quota_blocked' : choisie);
  const voulu = envoyee?.requestedDate ?? (etape === 'end_of_session' ? fin?.toISOString() : creneau);

  const reason = motif.trim() || undefined;
  const suite = {
    reussi: () => {
      oublierIds();
      absence.onDone();
    },
    echec: t.genericError,
  };
  const declarer = () =>
    envoi.envoyer(() => declareCountedAbsence({ courseId, courseDate: debut, studentId: absentId, reason }), {
      ...suite,
      dit: manque ? t.addedCountedOk : t.countedOk,
      lecture: 4_000,
    });
  const demander = (mode: ModeDeReport, requestedDate: string) => {
    const demande = {
      id: idPour(mode + requestedDate),
      sessionId,
      originalCourseId: courseId,
      originalCourseDate: debut,
      studentId,
      absentId,
      requestedDate,
      requestedDurationMin: absence.courseDurationMin,
      reason,
      mode,
    };
    return envoi.envoyer(() => requestRattrapage(demande), {
      ...suite,
      dit: ({ accepted }) => (accepted ? t.requestAcceptedOk : t.requestSentOk),
      lecture: 1_800,
    });
  };

  async function envoyer(de: Envoyable, requestedDate = '') {
    const texte = shared ? `${t.sharedLost} ${t.loseText}` : t.loseText;
    const question = { titre: t.loseTitle, texte, bouton: t.declareNoMakeup };
    if (de === 'quota_blocked' && !(await confirmer(question))) return;
    setEnvoyee({ de, requestedDate });
    const { success } = await (de === 'quota_blocked' ? declarer() : demander(de, requestedDate));
    if (success) return;
    setEnvoyee(null);
    void lue.recharger(); // what stands in the way is shown
  }

  return {
    lue,
    /** The start of the lesson that the teacher missed, for which this one was added. */
    manque,
    /** When the lesson begins, as far as is known. */
    debut,
    plusPrevu,
    /** The request that the office has yet to decide on; `demandee`: it is about this very lesson. */
    attente,
    demandee,
    /** Why the lesson can only be lost. */
    exclusions,
    /** The latest start of a moved lesson. */
    limite: manque ? null : limiteDeReport(fin),
    etape,
    aller: (suite: typeof choisie) => {
      envoi.dire(null);
      setChoisie(suite);
    },
    creneau,
    choisirCreneau: (start: string) => {
      envoi.dire(null);
      setCreneau(start);
    },
    /** The start that is asked for; none where the session has no end. */
    voulu,
    motif,
    setMotif,
    envoi,
    envoyer,
  };
}
