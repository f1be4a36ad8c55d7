import { ArrowRight, ChevronRight, ListChecks } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { boutonTexte, carte, ligne } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { CadrePageDuSite } from '../../ui/site-frame';
import { useDonnees } from '../../ui/use-donnees';
import { SessionActionsDialog } from './session-actions-dialog';
import { lastSessionSteps, loadSessionSteps, type SessionSteps } from './session-steps-data';
import { textesAccueilEleve } from './steps-texts';

const TABLES = ['sessions', 'courses', 'course_reports', 'session_stop_requests'];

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
  const langue = useLangueAppli();
  const t = textesAccueilEleve[langue];
  const matiere = useSubjectLabel(langue);
  const { donnees, recharger } = useDonnees(() => loadSessionSteps(eleve.id), [eleve.id], TABLES);
  const [choix, setChoix] = useState(false);
  const [ouverte, setOuverte] = useState<SessionSteps['lignes'][number] | null>(null);

  const { lignes, signales } = donnees ?? lastSessionSteps(eleve.id) ?? { lignes: [], signales: {} };
  // A session that ends while its requests are open stays until they are closed.
  const session = ouverte && (lignes.find(({ s }) => s.id === ouverte.s.id) ?? ouverte);
  const [premiere] = lignes;
  if (!premiere && !session) return null;

  return (
    <div className="@container">
      {premiere && (
        <section
          className={`${carte} flex items-center gap-x-2.5 ps-4 pe-1 text-sm @max-[16rem]:flex-wrap ${compacte ? 'py-1' : 'py-3'}`}
        >
          <ListChecks className="text-blue max-[24rem]:hidden" />
          <div className="min-w-0 flex-1 @max-[16rem]:basis-full">
            <h2 className="font-semibold">{t.stepsTitle}</h2>
            <p className="text-muted">{lignes.length > 1 ? t.stepsPick : matiere(premiere.s.subject)}</p>
          </div>
          <button
            type="button"
            onClick={() => (lignes.length > 1 ? setChoix(true) : setOuverte(premiere))}
            className={`${boutonTexte} shrink-0 @max-[16rem]:shrink`}
          >
            <span className="text-sm">{t.stepsCta}</span>
            <ArrowRight className="rtl:-scale-x-100" />
          </button>
        </section>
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
                  setChoix(false);
                  setOuverte(proposee);
                }}
              >
                <span className="min-w-0 flex-1">
                  <b>{matiere(proposee.s.subject)}</b>
                  {proposee.s.ref && ' · '}
                  <bdi>{proposee.s.ref}</bdi>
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
            studentId={eleve.id}
            onClose={() => setOuverte(null)}
            onChanged={recharger}
          />
        </CadrePageDuSite>
      )}
    </div>
  );
}
