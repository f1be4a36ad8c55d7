import { useState } from 'react';
import { useActingFor } from '../../core/parents/acting-for';
import { maybeAway } from '../../core/sessions/asker';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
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
import { exclusionsDe, type SessionAbsences } from './make-up-refusals';
import { declareCountedAbsence, fetchSessionAbsences, requestRattrapage } from './make-up-service';

export interface Eleve {
  id: string;
  nom: string;
}

export interface AbsenceToDeclare {
  courseId: string;
  courseDate: string;
  courseDurationMin: number;
  sessionId: string;
  /** "" when the session has none. */
  teacherId: string;
  /** In whose name it is asked. */
  studentId: string;
  /** Who learns in the lesson. */
  eleves: readonly Eleve[];
  /** Whose space is open. */
  espace: string;
  /** The start of the lesson that the teacher missed, when this one was added for it. */
  teacherAbsenceParentDate: string | null;
  /** It is done, and the user has read so. */
  onDone: () => void;
}

const TABLES = ['sessions', 'courses', 'course_reports', 'rattrapage_requests'] as const;

/** What can be sent: another time for the lesson, or that it is lost. */
type Envoyable = ModeDeReport | 'quota_blocked';

/** What is known of the lesson, and what may still be done about it. */
function leconManquee(absence: AbsenceToDeclare, donnees: SessionAbsences | null, maintenant: Date) {
  const { courseId, studentId, teacherAbsenceParentDate } = absence;
  const manque = teacherAbsenceParentDate ? new Date(teacherAbsenceParentDate) : null;
  const attente = donnees && getPendingRescheduleRequest(donnees.demandes, studentId);
  const demandee = attente?.original_course_id === courseId;
  // Another phone of the family may have moved the lesson, or given it up.
  const lue = donnees?.lessons.find(({ id }) => id === courseId);
  const debut = lue?.course_date ?? absence.courseDate;
  const fin = donnees && computeEndOfSessionDate(donnees.session, donnees.lessons, new Date(debut));
  const quota = donnees?.quota ?? null;
  return {
    /** The start of the lesson that the teacher missed, for which this one was added. */
    manque,
    debut,
    annulee: lue !== undefined && lue.status !== 'scheduled',
    /** The form may have stood open for days. */
    commencee: new Date(debut) <= maintenant,
    /** The request that the office has yet to decide on; `demandee`: it is about this very lesson. */
    attente,
    demandee,
    /** Why the lesson can only be lost. */
    exclusions: exclusionsDe({ debut: new Date(debut), manque, quota, demandee, maintenant }),
    /** The start of a lesson that is added at the end of the session. */
    fin,
    /** The latest start of a moved lesson. */
    limite: manque ? null : limiteDeReport(fin),
  };
}

/** What the student chooses for a lesson that will be missed, and how it is sent. */
export function useAbsenceDeclaration(absence: AbsenceToDeclare) {
  const { courseId, sessionId, studentId, eleves, espace } = absence;
  const personnes = useActingFor();
  const t = textesDeclarationAbsence[useLangueAppli()];
  const maintenant = new Date(useMaintenant(60_000));
  const lue = useDonnees(() => fetchSessionAbsences(sessionId), [sessionId], TABLES);
  const lecon = leconManquee(absence, lue.donnees, maintenant);

  const [designes, setDesignes] = useState<readonly Eleve[] | null>(null);
  const [choisie, setChoisie] = useState<'choose' | Envoyable>('choose');
  const [creneau, setCreneau] = useState('');
  const [motif, setMotif] = useState('');
  const [envoyee, setEnvoyee] = useState<{ etape: Envoyable; voulu: string } | null>(null);
  const envoi = useEnvoi();
  const [idPour, oublierIds] = useIds(`absence:${studentId}:${courseId}`);

  const raison = lecon.annulee ? t.notPlanned : lecon.commencee ? t.begun : null;
  /** Why nothing can be done about the lesson any more. */
  const plusPrevu = envoyee ? null : raison;
  const bloque = !plusPrevu && lecon.exclusions.length > 0;
  const choix = bloque ? 'quota_blocked' : choisie;
  // What is sent counts in the quota and moves the session's end: all stays until the answer is read.
  const { etape, voulu } = envoyee ?? {
    etape: choix,
    voulu: choix === 'end_of_session' ? (lecon.fin?.toISOString() ?? '') : creneau,
  };

  const possibles = maybeAway(eleves, personnes, espace);
  const absents = possibles.length > 1 ? designes : possibles;
  // Nobody is absent from a lesson that makes up for the teacher's absence, unless it is lost.
  const quiSera = !absents && !plusPrevu && (!lecon.manque || etape === 'quota_blocked') ? possibles : null;
  const absentId = absents?.length === 1 ? absents[0]!.id : undefined;
  /** The names of those who will be away; none, where that is the user alone. */
  const nommes = absents?.some(({ id }) => id !== personnes[0]) ? absents.map(({ nom }) => nom) : [];

  const reason = motif.trim() || undefined;
  const suite = {
    reussi: () => {
      oublierIds();
      absence.onDone();
    },
    echec: t.genericError,
  };
  const declarer = () =>
    envoi.envoyer(() => declareCountedAbsence({ courseId, courseDate: lecon.debut, studentId: absentId, reason }), {
      ...suite,
      dit: (lecon.manque ? t.addedCountedOk : t.countedOk)(nommes.length === 0),
      lecture: 4_000,
    });
  const demander = (mode: ModeDeReport) => {
    const demande = {
      id: idPour(mode + voulu),
      sessionId,
      originalCourseId: courseId,
      originalCourseDate: lecon.debut,
      studentId,
      absentId,
      requestedDate: voulu,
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

  async function envoyer() {
    if (etape === 'choose') return;
    setEnvoyee({ etape, voulu });
    const { success } = await (etape === 'quota_blocked' ? declarer() : demander(etape));
    if (success) return;
    setEnvoyee(null);
    void lue.recharger(); // what stands in the way is shown
  }

  return {
    lue,
    lecon,
    plusPrevu,
    /** Of whom one will be away, or several: the user has yet to say. */
    quiSera,
    /** All of them may be, where they are the user's own. */
    peutEtreTous: possibles.every(({ id }) => personnes.includes(id)),
    designer: setDesignes,
    /** Back to that question, where there was one. */
    redemander: designes && (() => setDesignes(null)),
    nommes,
    etape,
    aller: (suivante: typeof choisie) => {
      envoi.dire(null);
      setChoisie(suivante);
    },
    /** The start that is asked for; empty while none is chosen, and where the session has no end. */
    voulu,
    choisirCreneau: (start: string) => {
      envoi.dire(null);
      setCreneau(start);
    },
    motif,
    setMotif,
    envoi,
    envoyer,
  };
}
