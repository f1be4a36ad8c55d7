/*
 * Shows one button that leads to the requests a student can make about a session. The steps are
 * loaded for the student, and what was read last stands in until they arrive. With a single
 * session the button opens its dialog directly; with several, a list comes first, and the choice
 * made there opens the same dialog. A change made in that dialog triggers a new read, from which
 * the open dialog takes its fresh row.
 */
import { ChevronRight, ListChecks } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { useActingFor } from '../../core/parents/acting-for';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { carte, ligne } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { LigneErreur } from '../../ui/list-state';
import { CadrePageDuSite } from '../../ui/site-frame';
import { useDonnees } from '../../ui/use-donnees';
import { Learners, SessionActionsDialog } from './session-actions-dialog';
import { lastSessionSteps, loadSessionSteps, type SessionSteps } from './session-steps-data';
import { textesAccueilEleve } from './steps-texts';

/**
 * Stands outside the component so that useDonnees gets the same array on each render.
 */
const TABLES = ['sessions', 'courses', 'course_reports', 'session_stop_requests'] as const;

/**
 * Takes the place of the usual row class when compacte is set; the second line of text is then
 * left out as well.
 */
const ligneBasse = 'flex min-h-11 w-full items-center gap-3 px-4 text-start';

interface Props {
  /** Whose steps they are. */
  eleve: AuthUser;
  /** A parent asks in this child's name. */
  pourEnfant: boolean;
  /** One line high. */
  compacte?: boolean;
}

/** The way to every request about a running session. */
export function SessionStepsBanner({ eleve, pourEnfant, compacte = false }: Props) {
  const t = textesAccueilEleve[useLangueAppli()];
  const matiere = useSubjectLabel();
  const personnes = useActingFor();
  // The persons are joined into one string because dependencies are compared by identity: a new
  // array with the same ids would otherwise count as a change.
  const { donnees, erreur, recharger } = useDonnees(
    () => loadSessionSteps(eleve.id, personnes),
    [eleve.id, personnes.join()],
    TABLES,
  );
  const [choix, setChoix] = useState(false);
  // Keeps the row as it was when it was clicked. What is shown is looked up again by id below, so
  // this copy only matters once the id is no longer in the list.
  const [ouverte, setOuverte] = useState<SessionSteps['lignes'][number] | null>(null);

  // Stored steps also cover a failed read: the error line appears only when there is nothing at
  // all to show.
  const connues = donnees ?? lastSessionSteps(eleve.id);
  if (!connues && erreur) return <LigneErreur recharger={recharger} />;
  // While the first read runs and nothing is stored, the empty lists make the component render
  // nothing.
  const { lignes, signales } = connues ?? { lignes: [], signales: {} };
  // A session that ends while its requests are open stays until they are closed.
  const session = ouverte && (lignes.find(({ s }) => s.id === ouverte.s.id) ?? ouverte);
  // Undefined when no session has a row. The button then goes, but a dialog that is already open
  // stays.
  const [premiere] = lignes;
  if (!premiere && !session) return null;

  // A row without an asker falls back on the student's id for studentId, while learnerId is the
  // student in either case. The frame gets an identity only when a parent acts for a child.
  return (
    <div className="@container">
      {premiere && (
        <div className={carte}>
          <button
            type="button"
            onClick={() => (lignes.length > 1 ? setChoix(true) : setOuverte(premiere))}
            className={`${compacte ? ligneBasse : ligne} -outline-offset-3`}
          >
            <ListChecks className="text-blue" />
            <span className="min-w-0 flex-1">
              <b className="block text-blue">{t.stepsCta}</b>
              {!compacte && (
                <span className="block text-sm text-muted">
                  {lignes.length > 1 ? t.stepsPick : matiere(premiere.s.subject)}
                  {lignes.length === 1 && <Learners session={premiere.s} />}
                </span>
              )}
            </span>
            <ChevronRight className="text-muted rtl:-scale-x-100" />
          </button>
        </div>
      )}
      {choix && (
        <Dialogue titre={t.stepsPick} fermer={() => setChoix(false)}>
          <div className={`${carte} divide-y divide-line`}>
            {lignes.map((proposee) => (
              <button
                key={proposee.s.id}
                type="button"
                className={ligne}
                onClick={() => {
                  // Both states change in the same render, so the list gives way to the session's
                  // dialog and the two are not open together.
                  setChoix(false);
                  setOuverte(proposee);
                }}
              >
                <span className="min-w-0 flex-1">
                  <b>{matiere(proposee.s.subject)}</b>
                  {proposee.s.ref && ' · '}
                  <bdi>{proposee.s.ref}</bdi>
                  <Learners session={proposee.s} />
                  {lignes.some(({ s }) => s !== proposee.s && s.subject === proposee.s.subject) && (
                    <span className="block text-sm text-muted">
                      <bdi>{proposee.s.teacherName}</bdi>
                    </span>
                  )}
                </span>
                <ChevronRight className="text-muted rtl:-scale-x-100" />
              </button>
            ))}
          </div>
        </Dialogue>
      )}
      {session && (
        <CadrePageDuSite identite={pourEnfant ? eleve : undefined}>
          <SessionActionsDialog
            session={session.s}
            courses={session.own}
            reportedTypes={signales}
            studentId={session.s.asker ?? eleve.id}
            learnerId={eleve.id}
            onClose={() => setOuverte(null)}
            onChanged={recharger}
          />
        </CadrePageDuSite>
      )}
    </div>
  );
}
