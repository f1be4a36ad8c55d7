/*
 * Shows one session in a dialog: its teacher, absences left, dates, progress, price and lessons.
 * The session and its lessons come in as props, while the student's opinions and the absence quota
 * are loaded here, each on its own, so that a failure of one leaves the rest readable. The lesson
 * list reports a lesson to rate through noter, which opens a second dialog beside the first. Once
 * the rating is made, the opinions are loaded again and the list follows.
 */
import { useState, type ReactNode } from 'react';
import type { Course } from '../../core/lessons/course';
import { coursEffectifs } from '../../core/lessons/moved-lessons';
import { contactZoomVisible } from '../../core/people/zoom-contact';
import { formatMediumDate } from '../../l10n/dates';
import { ecrireMontantCourt } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { CourseRatingDialog } from '../../support/ratings/course-rating-dialog';
import { Badge } from '../../ui/badge';
import { Dialogue } from '../../ui/dialog';
import { Isole } from '../../ui/isolated';
import { Progression } from '../../ui/progress-bar';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { getSessionQuotaInfo } from '../absences/make-up-service';
import { SESSIONS_TABLE_TEXTS } from './compact-sessions-texts';
import { Periode } from './period';
import { AvisDeLaSession } from './renewal-notices';
import { CoursDeLaSession } from './session-lessons';
import { pourCent, type SessionEtCours } from './session-overview';
import { libelleGratuitRenouvellement } from './session-pills';
import { loadLessonOpinions } from './student-sessions-data';
import { SESSIONS_PAGE_TEXTS } from './student-sessions-texts';

interface Props extends SessionEtCours {
  eleveId: string;
  /**
   * Handed down by the caller, so that the sheet judges which lessons can be rated by the same
   * clock as the page behind it.
   */
  maintenant: number;
  fermer: () => void;
}

/** Everything about one session, with all its lessons. */
export function FicheDeSession({ eleveId, session, cours, maintenant, fermer }: Props) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const t = SESSIONS_PAGE_TEXTS[langue];
  const { thTeacher } = SESSIONS_TABLE_TEXTS[langue];
  const { ref, subject, teacher, teacherName, start_date, end_date, free_by_office, price, currency } = session;
  // The whole state goes to the lesson list, which shows its error and retry line. Its recharger
  // also serves as onRated of the rating dialog; without that, a lesson just rated would keep its
  // button until some other reload.
  const avis = useDonnees(() => loadLessonOpinions(eleveId), [eleveId], ['course_reports', 'course_ratings']);
  // The lesson being rated, or null while no rating dialog is open. The dialog takes its course,
  // teacher, date and subject from this object, so the whole lesson is kept and not just its id.
  const [aNoter, noter] = useState<Course | null>(null);
  // Progress counts on this selection alone, while the list below gets all of cours, since it
  // needs the moved lessons to build its chains. With 3 done out of 8 the bar gets 38, rounded
  // from 37.5; with no lessons pourCent gives 0 and doesn't divide.
  const comptes = coursEffectifs(cours);
  const faits = comptes.filter(({ status }) => status === 'done').length;
  // Spanish is written out here because the table behind libelleGratuitRenouvellement has no entry
  // for it.
  const gratuite = langue === 'es' ? 'Gratis — renovación automática' : libelleGratuitRenouvellement(langue);

  // A session made free by the office shows that text even when it has a price. A null price shows
  // a dash, since Number(null) would turn it into 0.
  return (
    <>
      <Dialogue
        titre={matiere(subject ?? '')}
        sousTitre={
          <Suite
            parties={[
              <bdi key="ref">{ref}</bdi>,
              teacherName && (
                <>
                  {thTeacher} : <bdi>{teacherName}</bdi>
                </>
              ),
            ]}
          />
        }
        fermer={fermer}
      >
        <div className="flex flex-col gap-4">
          {teacher?.zoom_email && contactZoomVisible() && (
            <p className="flex items-center gap-2 text-sm">
              <Badge color="blue">Z</Badge>
              <Isole>{teacher.zoom_email}</Isole>
            </p>
          )}
          <Quota sessionId={session.id} />
          <dl className="flex flex-wrap gap-x-6 gap-y-4">
            <Fait nom={t.period} large>
              <Periode
                debut={formatMediumDate(start_date, langue) || '-'}
                fin={formatMediumDate(end_date, langue) || '-'}
              />
              <AvisDeLaSession session={session} />
            </Fait>
            <Fait nom={t.progress}>
              <Isole>
                {faits} / {comptes.length}
              </Isole>{' '}
              {t.courses}
              <Progression pourCent={pourCent(faits, comptes.length)} />
            </Fait>
            <Fait nom={t.price}>
              {free_by_office ? (
                gratuite
              ) : (
                <bdi>{price === null ? '—' : ecrireMontantCourt(Number(price), currency)}</bdi>
              )}
            </Fait>
          </dl>
          <CoursDeLaSession cours={cours} avis={avis} maintenant={maintenant} noter={noter} />
        </div>
      </Dialogue>
      {aNoter && (
        <CourseRatingDialog
          courseId={aNoter.id}
          studentId={eleveId}
          teacherId={aNoter.teacherId}
          teacherName={aNoter.teacherName}
          courseDate={aNoter.date}
          subject={matiere(aNoter.subject)}
          onClose={() => noter(null)}
          onRated={avis.recharger}
        />
      )}
    </>
  );
}

/**
 * With large the fact takes a full row of the wrapping list; the others share a row and wrap when
 * they fall short of their basis.
 */
function Fait({ nom, large = false, children }: { nom: string; large?: boolean; children: ReactNode }) {
  return (
    <div className={large ? 'w-full' : 'flex-1 basis-32'}>
      <dt className="text-xs font-semibold text-muted">{nom}</dt>
      <dd>{children}</dd>
    </div>
  );
}

/** How many absences are left. Its place is kept until that is known: the lessons below don't move under the finger. */
function Quota({ sessionId }: { sessionId: string }) {
  const t = SESSIONS_PAGE_TEXTS[useLangueAppli()];
  const { donnees: quota, erreur } = useDonnees(
    () => getSessionQuotaInfo(sessionId),
    [sessionId],
    ['courses', 'course_reports', 'rattrapage_requests'],
  );
  // An error hides the block only as long as there is no quota to show. A quota that is held stays
  // on screen even if an error is set.
  if (!quota && erreur) return null;
  // The badge is neutral with an ellipsis until the quota is known, then green while at least one
  // absence remains and red from 0 down.
  return (
    <div>
      <Badge color={!quota ? 'neutral' : quota.remaining > 0 ? 'success' : 'danger'}>
        <span>
          {t.absenceQuota}{' '}
          {quota ? (
            <>
              <Isole>
                {quota.used}/{quota.quota}
              </Isole>{' '}
              · {t.absencesLeft(quota.remaining)}
            </>
          ) : (
            '…'
          )}
        </span>
      </Badge>
      <p className="mt-1 text-xs text-muted">{t.absenceQuotaHint}</p>
    </div>
  );
}
