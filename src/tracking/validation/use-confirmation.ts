import { useState } from 'react';
import type { Role } from '../../core/auth/auth-user';
import { refusal } from '../../core/client/failure';
import type { Course } from '../../core/lessons/course';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useEnvoi } from '../../ui/use-envoi';
import { confirmerCours, type Essais, type Issue } from './confirm-lesson';
import { donnerLesSuites, oublierLesSuites, type Suite, type SuiteManquee } from './follow-ups';
import { COURSE_VALIDATION_TEXTS } from './validation-texts';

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
type Refus = Extract<Issue, { success: false }>;

/** By lesson: one whose answer was lost may be opened again from a list that doesn't know it is confirmed. */
const essais = new Map<string, Essais>();

/** The sending of a confirmation, as often as it takes; then what its record asks for. */
export function useConfirmation({ course, actorId, actorRole, onValidated }: ValidationProps) {
  const t = textPicker(COURSE_VALIDATION_TEXTS, useLangueAppli());
  const envoi = useEnvoi();
  /** The lesson is confirmed, with this status; what its record asks for may have failed. */
  const [fait, setFait] = useState<{ statut: Course['status']; manquees: SuiteManquee[] } | null>(null);

  async function suivre(statut: Course['status'], suites: readonly Suite[]): Promise<Issue> {
    const manquees = await donnerLesSuites(course, actorId, suites);
    oublierLesSuites(course);
    setFait({ statut, manquees });
    return manquees.length === 0 ? { success: true } : { ...refusal(''), quoi: 'statut', eleve: null };
  }

  function texteDuRefus({ code, error, quoi, eleve }: Refus): string {
    if (code === 'confirmation_locked') return t.dayLockedDesc;
    const texte = error || (quoi === 'suivi' ? t.errSaveTracking : t.errSaveStatus);
    return eleve ? `${quoi === 'suivi' ? t.trackingFor : t.statusFor}${eleve.firstName}${t.sep}${texte}` : texte;
  }

  const envoyer = (statut: Course['status'], appel: () => Promise<Issue>) =>
    envoi.envoyer(appel, {
      dit: statut === 'done' ? t.successWithTracking : t.successCourse,
      lecture: statut === 'done' ? LECTURE_MS.done : LECTURE_MS.autre,
      reussi: onValidated,
      echec: texteDuRefus,
    });

  return {
    envoi,
    fait,
    confirmer(confirmation: Confirmation) {
      const { statut, suites = [] } = confirmation;
      return envoyer(statut, async () => {
        const acteur = { id: actorId, role: actorRole };
        const siens = essais.get(course.id) ?? { statut: false, suivis: [] };
        essais.set(course.id, siens);
        const issue = await confirmerCours(course, acteur, confirmation, siens);
        return issue.success ? suivre(statut, suites) : issue;
      });
    },
    /** Tries again what failed after the lesson was confirmed. */
    reprendre: () => fait && envoyer(fait.statut, () => suivre(fait.statut, fait.manquees)),
  };
}
