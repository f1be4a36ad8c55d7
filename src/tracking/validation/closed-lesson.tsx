/*
 * Shows two dialogs for a lesson that the teacher can no longer confirm; neither writes anything.
 * One says that the time has passed and links to support. The other states the recorded outcome
 * and, for a lesson that was held, loads the class's record and shows it with its template.
 */
import type { Course } from '../../core/lessons/course';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { SectionCard } from '../../ui/cards';
import { boutonTexte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { LienAppli } from '../../ui/links';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { TrackingView } from '../list/tracking-view';
import { fetchCourseTrackings, fetchTemplates } from '../records/tracking-service';
import { LessonHeading } from './lesson-heading';
import { suiviRempli } from './validation-rules';
import { COURSE_VALIDATION_TEXTS } from './validation-texts';

interface Props {
  cours: Course;
  fermer: () => void;
}

/** It is too late to confirm this lesson; the office may reopen it. */
export function LockedLesson({ cours, fermer }: Props) {
  // Serves twice: it picks the texts and begins the support address, as in /fr/my-support.
  const langue = useLangueAppli();
  const t = textPicker(COURSE_VALIDATION_TEXTS, langue);
  return (
    <Dialogue titre={t.dayLockedTitle} sousTitre={<LessonHeading cours={cours} />} fermer={fermer} annuler={t.close}>
      <div className="flex flex-col gap-3">
        <Message ton="rose">
          <p className="flex flex-wrap items-center gap-2">
            <b>{t.dayLockedTitle}</b>
            <Badge color="danger">{t.dayLockedBadge}</Badge>
          </p>
          <p className="mt-1">{t.dayLockedDesc}</p>
        </Message>
        <Message ton="amber">
          <p>{t.dayLockedHelp}</p>
          <LienAppli href={`/${langue}/my-support`} className={`${boutonTexte} -ms-2`}>
            {t.dayLockedCta}
          </LienAppli>
        </Message>
      </div>
    </Dialogue>
  );
}

async function lireSuiviDeLaClasse({ id, status }: Course) {
  // A lesson with another status has no summary to show, so neither request is made.
  if (status !== 'done') return null;
  // The two readings do not depend on each other and go out together; if either rejects, the
  // dialog shows the retry line in place of the summary.
  const [suivis, modeles] = await Promise.all([fetchCourseTrackings(id), fetchTemplates()]);
  // A record without studentId is the one for the whole class. Students' own records and an
  // unfilled class record are passed over, so a lesson that has nothing else gives null.
  const suivi = suivis.find(({ studentId, data }) => !studentId && suiviRempli(data));
  // The template may be undefined when its id is not among those fetched; the record is shown all
  // the same.
  return suivi ? { suivi, modele: modeles.find((modele) => modele.id === suivi.templateId) } : null;
}

/** The teacher has said already what became of it; only the office can change that. */
export function ConfirmedLesson({ cours, fermer }: Props) {
  const t = textPicker(COURSE_VALIDATION_TEXTS, useLangueAppli());
  // Null hides the summary without an error, and the message above it does not wait for this
  // reading.
  const suivi = useDonnees(() => lireSuiviDeLaClasse(cours), [cours.id], ['daily_tracking']);
  return (
    <Dialogue titre={t.lockedTitle} sousTitre={<LessonHeading cours={cours} />} fermer={fermer} annuler={t.close}>
      <Message ton="emerald">
        <b>{t.alreadyValidated}</b>
        <p className="mt-1">{t.alreadyValidatedDesc(cours.status)}</p>
      </Message>
      {suivi.erreur && <LigneErreur recharger={suivi.recharger} />}
      {suivi.donnees && (
        <div className="mt-4">
          <SectionCard title={t.trackingSummary}>
            <TrackingView {...suivi.donnees} />
          </SectionCard>
        </div>
      )}
    </Dialogue>
  );
}
