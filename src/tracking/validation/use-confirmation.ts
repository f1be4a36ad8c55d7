import { useEffect, useEffectEvent, useState } from 'react';
import type { Role } from '../../core/auth/auth-user';
import type { Course } from '../../core/lessons/course';
import { confirmerCours, type Issue } from './confirm-lesson';
import { donnerLesSuites, garderLesSuites, oublierLesSuites, type Suite, type SuiteManquee } from './follow-ups';

export interface ValidationProps {
  course: Course;
  actorId: string;
  actorRole: Role;
  onClose: () => void;
  /** It is confirmed, and the teacher has read so. */
  onValidated: () => void;
}

/** How long the teacher reads that it is done. */
const LECTURE_MS = { done: 1000, autre: 800 };

type Confirmation = Parameters<typeof confirmerCours>[2];

/** By lesson: one whose answer was lost may be opened again from a list that doesn't know it is confirmed. */
const essais = new Map<string, { statut: boolean }>();

/** The sending of a confirmation, as often as it takes; then what its record asks for. */
export function useConfirmation({ course, actorId, actorRole, onValidated }: ValidationProps) {
  const [occupe, setOccupe] = useState(false);
  const [refus, setRefus] = useState<Extract<Issue, { success: false }> | null>(null);
  /** The lesson is confirmed, with this status; what its record asks for may have failed. */
  const [fait, setFait] = useState<{ statut: string; manquees: SuiteManquee[] } | null>(null);

  const finir = useEffectEvent(onValidated);
  useEffect(() => {
    if (!fait || fait.manquees.length > 0) return;
    const minuteur = setTimeout(() => finir(), fait.statut === 'done' ? LECTURE_MS.done : LECTURE_MS.autre);
    return () => clearTimeout(minuteur);
  }, [fait]);

  async function suivre(statut: string, suites: readonly Suite[]) {
    setOccupe(true);
    const manquees = await donnerLesSuites(course, actorId, suites);
    oublierLesSuites(course);
    setFait({ statut, manquees });
    setOccupe(false);
  }

  return {
    occupe,
    refus,
    fait,
    oublierRefus: () => setRefus(null),
    async confirmer(confirmation: Confirmation, suites: readonly Suite[]) {
      setOccupe(true);
      setRefus(null);
      const acteur = { id: actorId, role: actorRole };
      const siens = essais.get(course.id) ?? { statut: false };
      essais.set(course.id, siens);
      garderLesSuites(course, suites);
      const issue = await confirmerCours(course, acteur, confirmation, siens);
      if (issue.success) return suivre(confirmation.statut, suites);
      setRefus(issue);
      setOccupe(false);
    },
    /** Tries again what failed after the lesson was confirmed. */
    reprendre: () => fait && suivre(fait.statut, fait.manquees),
  };
}
