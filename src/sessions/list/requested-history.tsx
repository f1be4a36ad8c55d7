/*
 * Waits for a window event and shows the history of the session that it carries in a dialog. The
 * event's detail becomes the state, and the state alone decides whether the dialog exists. The
 * panel is imported through surDemande, with a placeholder while it loads.
 */
import { Suspense, useEffect, useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Dialogue } from '../../ui/dialog';
import { PartieAttendue } from '../../ui/list-state';
import { surDemande } from '../../ui/on-demand';
import { SESSIONS_PAGE_TEXTS } from './student-sessions-texts';

/**
 * The module exports the panel by name, so it is wrapped as a default export here.
 */
const Panneau = surDemande(async () => {
  const { SessionHistoryPanel } = await import('../history/session-history-panel');
  return { default: SessionHistoryPanel };
});

interface Demande {
  sessionId: string;
  sessionRef?: string | null;
  subject?: string | null;
}

/** The history of the session that "open-session-history" names. */
export function HistoriqueDemande() {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const [demande, setDemande] = useState<Demande | null>(null);

  useEffect(() => {
    // A detail of null, which a CustomEvent has when none is given, closes the dialog.
    const entendre = (evenement: Event) => setDemande((evenement as CustomEvent<Demande | null>).detail);
    window.addEventListener('open-session-history', entendre);
    // Removal needs the very function that was added, hence the named constant.
    return () => window.removeEventListener('open-session-history', entendre);
  }, []);

  if (!demande) return null;
  return (
    <Dialogue
      titre={`${SESSIONS_PAGE_TEXTS[langue].historyOf} ${matiere(demande.subject ?? '')}`}
      sousTitre={<bdi>{demande.sessionRef}</bdi>}
      fermer={() => setDemande(null)}
    >
      <Suspense fallback={<PartieAttendue />}>
        <Panneau sessionId={demande.sessionId} lang="fr" audience="student" />
      </Suspense>
    </Dialogue>
  );
}
