import { useState } from 'react';
import { mayBeDone } from '../../core/client/failure';
import { trueNow } from '../../core/time/true-time';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useEnvoi } from '../../ui/use-envoi';
import { usePlanningDuProf } from './planning-choice';
import type { SessionAChanger } from './session-lines';
import {
  type Choix,
  type Depart,
  choixInitial,
  choixReporte,
  compter,
  manque,
  planningDemande,
  semaineLibre,
} from './slot-change-draft';
import { createSlotChangeRequest } from './slot-change-service';
import { SLOT_CHANGE_TEXTS } from './slot-change-texts';
import { normalizeWeeklySlots } from './weekly-slots';

const LECTURE_MS = 2_500;

export interface SlotChange {
  kind: Depart['kind'];
  session: SessionAChanger & {
    /** Lessons that are still to come. */
    remainingCourses: number;
    /** How long they are together. */
    remainingMinutes: number;
    /** When they are: as they move, they stand in nobody's way. */
    lessonDates: readonly string[];
    /** How long its lessons are, and were in the last months. */
    lessonLengths: readonly number[];
  };
  studentId: string;
  /** The lessons have moved, and the user has read so. */
  onSent: () => void;
}

function departDe(kind: Depart['kind'], { weeklySlots, courseDurationMin }: SessionAChanger): Depart {
  const current = normalizeWeeklySlots(weeklySlots, courseDurationMin);
  return { kind, current, lengthNow: current[0]?.durationMin || courseDurationMin || 60 };
}

/** What is chosen for a session's weekly times, what that makes of them, and how it is asked for. */
export function useSlotChange({ kind, session, studentId, onSent }: SlotChange) {
  const { error } = textPicker(SLOT_CHANGE_TEXTS, useLangueAppli());
  const { faitGeneral } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  const [maintenant] = useState(() => new Date(trueNow()));
  // From the first choice on, news of the session change nothing under the student's hands.
  const [commence, setCommence] = useState<{ depart: Depart; choix: Choix } | null>(null);
  const [motif, setMotif] = useState('');
  const [sansReponse, setSansReponse] = useState(false);
  const envoi = useEnvoi();
  const planning = usePlanningDuProf(session.teacherId, session.id);

  const depart = commence?.depart ?? departDe(kind, session);
  const choix = commence?.choix ?? choixInitial(depart);
  const comptes = compter(depart, choix);
  const demande = planningDemande(depart, choix, tz, maintenant);
  const siens = { creneaux: depart.current, cours: session.lessonDates };

  function changer(suite: Partial<Choix>) {
    envoi.dire(null);
    setCommence({ depart, choix: { ...choix, ...suite } });
  }

  async function envoyer() {
    const change = {
      sessionId: session.id,
      studentId,
      kind,
      currentSlots: [...depart.current],
      lessonDates: session.lessonDates,
      requestedSlots: demande,
      currentDaysPerWeek: comptes.perWeekNow,
      requestedDaysPerWeek: comptes.target,
      reason: motif,
    };
    const resultat = await envoi.envoyer(() => createSlotChangeRequest(change, sansReponse), {
      dit: faitGeneral,
      lecture: LECTURE_MS,
      reussi: onSent,
      echec: error,
      entreTemps: (weeklySlots) => {
        const apres = departDe(kind, { ...session, weeklySlots });
        setCommence({ depart: apres, choix: choixReporte(choix, depart, apres) });
      },
    });
    if (resultat.success) return;
    setSansReponse(mayBeDone(resultat));
    void planning.recharger(); // somebody else may have taken the time
  }

  return {
    /** When the dialog opened: its times go by one clock until it closes. */
    maintenant,
    depart,
    choix,
    changer,
    comptes,
    demande,
    /** What is missing before it can be sent. */
    probleme: manque(depart, choix, demande),
    planning: { ...planning, donnees: planning.donnees && semaineLibre(planning.donnees, siens, demande) },
    motif,
    setMotif,
    envoi,
    envoyer,
  };
}
