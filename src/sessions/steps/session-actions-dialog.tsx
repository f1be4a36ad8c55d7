/*
 * Shows the hub of one session: a dialog with the possible requests, from which the view of the
 * chosen one opens. Two states drive it, the chosen action and the lesson to be missed. Absence
 * and pause or stop replace the list of choices inside the dialog, while the other views open over
 * it. The views come from ACTION_VIEWS and share one `hub` object, through which they go back,
 * close everything or have the steps read again.
 */
import { CalendarClock, CalendarX, CirclePause, CirclePlay, Flag, Gauge, type LucideIcon } from 'lucide-react';
import { Suspense, useEffect, useState } from 'react';
import type { Course } from '../../core/lessons/course';
import { coursAVenir } from '../../core/lessons/lesson-window';
import { trueNow } from '../../core/time/true-time';
import { formatCourseSlot } from '../../l10n/lesson-times';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { Dialogue } from '../../ui/dialog';
import { Noms } from '../../ui/isolated';
import { PartieAttendue } from '../../ui/list-state';
import { rienAPrecharger } from '../../ui/on-demand';
import { Suite } from '../../ui/sequence';
import { parisWeekBounds, teacherAbsenceParentDateOf } from '../absences/absence-quota';
import { UnpaidSession } from '../stops/unpaid-renewal-notice';
import { ACTION_VIEWS, type Action, type Hub } from './action-views';
import { SessionActionTile } from './session-action-tile';
import type { StudentSessionRow } from './session-rows';
import type { SessionSteps } from './session-steps-data';
import { textesAccueilEleve, type TextesDesDemarches } from './steps-texts';

/**
 * The most lessons offered for an absence: with 12 to come, the first 8 are listed.
 */
const COURS_PROPOSES = 8;

interface Choix {
  action: Action;
  icon: LucideIcon;
  label: string;
  desc: string;
  /**
   * Null means that the action can be chosen.
   */
  disabledReason: string | null;
}

/** What can be asked for a session, in the order of the hub, and why not. */
function choixDe(session: StudentSessionRow, aVenir: boolean, t: TextesDesDemarches): Choix[] {
  const enPause = session.state === 'paused';
  const mode = session.mode === 'groupe' ? t.groupe : t.binome;
  // Without an asker the user has no say in this session. This reason goes before all others, so a
  // group member reads it even when the session is also paused.
  const tiers = session.asker ? null : t.whyNotResponsible(mode);
  const pause = tiers ?? (enPause ? t.whyPaused : null);
  // The reasons are tried in turn and the first one stands: not responsible, then paused, then no
  // lesson to come. Other times and frequency end with the missing teacher instead.
  const absence = pause ?? (aVenir ? null : t.whyNoCourse);
  const creneau = pause ?? (session.teacherId ? null : t.whyNoTeacher);
  // Resuming, reporting and pausing or stopping depend on the asker alone, so they stay open
  // during a pause.
  const choix: Choix[] = [
    { action: 'resume', icon: CirclePlay, label: t.aResume, desc: t.aResumeDesc, disabledReason: tiers },
    { action: 'absence', icon: CalendarX, label: t.aAbsenceOnly, desc: t.aAbsenceDesc, disabledReason: absence },
    { action: 'report', icon: Flag, label: t.aReport, desc: t.aReportDesc, disabledReason: tiers },
    { action: 'slot', icon: CalendarClock, label: t.aSlot, desc: t.aSlotDesc, disabledReason: creneau },
    { action: 'frequency', icon: Gauge, label: t.aFrequency, desc: t.aFrequencyDesc, disabledReason: creneau },
    { action: 'pauseOrStop', icon: CirclePause, label: t.aPauseOrStop, desc: t.aPauseStopDesc, disabledReason: tiers },
  ];
  // Resuming is offered only while the session is paused; an action without a view is dropped.
  return choix.filter(({ action }) => ACTION_VIEWS[action] && (action !== 'resume' || enPause));
}

/** Whether a lesson was added for one that the teacher missed, and can still be held in that one's week. */
function semaineOuverte(cours: Course): boolean {
  // Null for a lesson that makes up for no absence of the teacher. Otherwise the week is that of
  // the missed lesson, in Paris time, not that of the added one: if the missed lesson was last
  // week, this is false.
  const manque = teacherAbsenceParentDateOf(cours);
  return manque !== null && parisWeekBounds(new Date(manque)).end.getTime() > trueNow();
}

/** " · Ilyes Amrani", for a session that the user only pays. */
export function Learners({ session }: { session: StudentSessionRow }) {
  // The double negation matters: with an empty list, a bare length would print 0.
  return (
    !!session.learners?.length && (
      <>
        {' · '}
        <Noms noms={session.learners} />
      </>
    )
  );
}

interface Props {
  session: StudentSessionRow;
  /** Every loaded lesson of the session. */
  courses: Course[];
  reportedTypes: SessionSteps['signales'];
  studentId: string;
  learnerId: string;
  onClose: () => void;
  /** Something was asked: the steps may be others now. */
  onChanged: () => void;
}

/** Everything that a student can ask for one session. */
export function SessionActionsDialog(props: Props) {
  const { session, courses, reportedTypes, studentId, learnerId, onClose, onChanged } = props;
  const langue = useLangueAppli();
  const t = textesAccueilEleve[langue];
  const matiere = useSubjectLabel();
  // Null shows the choices.
  const [action, setAction] = useState<Action | null>(null);
  /** The lesson to be missed. It is kept here, so that a reload that drops it from the list closes nothing. */
  const [absence, setAbsence] = useState<Course | null>(null);

  // Starts loading the views as soon as the hub opens, so that a choice seldom has to wait for its
  // code.
  useEffect(() => {
    for (const vue of Object.values(ACTION_VIEWS)) vue?.precharger();
  }, []);

  // Whether this list is empty also decides if an absence can be chosen at all. The views still
  // get every lesson through `hub.courses`.
  const aVenir = coursAVenir(courses).slice(0, COURS_PROPOSES);
  const retour = () => setAction(null);
  // Inside a view, onClose means back to the choices; it is not the onClose of this dialog, which
  // closes the hub.
  const hub: Hub = {
    session,
    subjectLabel: matiere(session.subject),
    courses,
    reported: reportedTypes,
    studentId,
    learnerId,
    onClose: retour,
    // Closes the hub and then has the steps read again. A view that should leave the hub open uses
    // onChanged, as resuming does.
    onSent: () => {
      onClose();
      onChanged();
    },
    onChanged,
  };
  // An absence takes two steps: the action shows the list of lessons, and a lesson picked there
  // opens this view. It is therefore rendered from `absence`, not from `action`.
  const Absence = ACTION_VIEWS.absence;
  const Reprise = ACTION_VIEWS.resumeInShort!;
  const PauseOuArret = ACTION_VIEWS.pauseOrStop;
  // These two take the place of the choices; all others stand over them.
  const volet = action === 'absence' || action === 'pauseOrStop' ? action : 'choix';
  // Holds a view only for actions that open over the hub; the two that are shown inside it are
  // left out here, or they would appear twice.
  const DessusDuHub = action && action !== 'absence' && action !== 'pauseOrStop' ? ACTION_VIEWS[action] : null;

  // One heading for each content of the dialog. The absence list has no tiles when no lesson is
  // left, so its subtitle has to say so.
  const entete = {
    absence: { titre: t.chooseCourseTitle, sousTitre: aVenir.length > 0 ? t.chooseCourseHint : t.noUpcoming },
    pauseOrStop: { titre: t.aPauseStop, sousTitre: t.aPauseStopDesc },
    choix: { titre: t.actionsTitle, sousTitre: t.modalSubtitle },
  };

  // The views over the hub have a Suspense of their own beside the dialog, so that the hub stays
  // visible while one loads. Closing the waiting dialog undoes just the last step: with a lesson
  // picked it returns to the list, otherwise to the choices. The absence view gets its own onClose
  // after the spread of `hub` for the same reason; in the other order, closing it would reset the
  // action and leave the lesson set.
  return (
    <>
      <Dialogue {...entete[volet]} fermer={onClose} retour={volet === 'choix' ? undefined : retour}>
        <div className="flex flex-col gap-3">
          {volet === 'absence' &&
            aVenir.map((cours) => (
              <SessionActionTile
                key={cours.id}
                icon={CalendarX}
                label={
                  <Suite
                    parties={formatCourseSlot(cours.date, cours.durationMin || session.durationMin, langue).split(
                      ' · ',
                    )}
                  />
                }
                desc={
                  <>
                    <Suite parties={[matiere(cours.subject), cours.teacherName && <bdi>{cours.teacherName}</bdi>]} />
                    {semaineOuverte(cours) && (
                      <span className="mt-1 block">
                        <Badge color="blue">{t.moveSameWeek}</Badge>
                      </span>
                    )}
                  </>
                }
                onClick={() => setAbsence(cours)}
              />
            ))}
          {volet === 'pauseOrStop' && PauseOuArret && (
            <Suspense
              fallback={
                <div className="min-h-51.75">
                  <PartieAttendue />
                </div>
              }
            >
              <PauseOuArret {...hub} />
            </Suspense>
          )}
          {volet === 'choix' && (
            <>
              <p>
                <Badge color="blue">
                  <span>
                    {hub.subjectLabel}
                    {session.ref && ' · '}
                    <bdi>{session.ref}</bdi>
                    <Learners session={session} />
                  </span>
                </Badge>
              </p>
              {session.unpaid && <UnpaidSession session={session} />}
              {choixDe(session, aVenir.length > 0, t).map(({ action: choisie, ...choix }) => (
                <SessionActionTile
                  key={choisie}
                  {...choix}
                  desc={
                    choisie === 'resume' && !rienAPrecharger() ? (
                      <Suspense fallback={choix.desc}>
                        <Reprise {...hub} />
                      </Suspense>
                    ) : (
                      choix.desc
                    )
                  }
                  unavailableLabel={t.unavailable}
                  highlighted={choisie === 'resume' && !choix.disabledReason}
                  onClick={() => setAction(choisie)}
                />
              ))}
            </>
          )}
        </div>
      </Dialogue>
      <Suspense
        fallback={
          <Dialogue titre={hub.subjectLabel} fermer={absence ? () => setAbsence(null) : retour}>
            <PartieAttendue />
          </Dialogue>
        }
      >
        {DessusDuHub && <DessusDuHub {...hub} />}
        {Absence && absence && <Absence {...hub} course={absence} onClose={() => setAbsence(null)} />}
      </Suspense>
    </>
  );
}
