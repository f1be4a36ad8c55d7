import { Inbox, LoaderCircle, WifiOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { EmptyState } from './empty-state';
import type { EtatDonnees } from './use-donnees';

/** Something is on its way; the words say what. What comes within a moment comes without them. */
export function Chargement({ texte }: { texte?: string }) {
  const t = useTextesAppli();
  return (
    <p
      role="status"
      className="flex animate-fade items-center gap-2.5 py-4 text-muted"
      style={{ animationDelay: '300ms' }}
    >
      <LoaderCircle className="animate-spin text-blue" />
      {texte ?? t.chargement}
    </p>
  );
}

/** The data below may be old, or there are none. */
export function LigneErreur({ texte }: { texte?: string }) {
  const t = useTextesAppli();
  return (
    <p role="status" className="flex items-center gap-2.5 py-2 text-sm text-amber-ink">
      <WifiOff />
      {texte ?? t.majImpossible}
    </p>
  );
}

/** The states of a list that `useDonnees` reads: loading, failed, empty, filled. */
export function EtatListe<T>({ etat, vide, children }: { etat: EtatDonnees<T>; vide?: boolean; children: ReactNode }) {
  const t = useTextesAppli();
  return (
    <>
      {etat.erreur && <LigneErreur />}
      {etat.donnees === null && !etat.erreur && <Chargement />}
      {etat.donnees !== null && (vide ? <EmptyState icon={Inbox} title={t.rien} /> : children)}
    </>
  );
}
