import { Inbox, LoaderCircle, RotateCw, WifiOff } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { isBrowserOffline } from '../core/offline/offline-status';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonTexte } from './classes';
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

/** In place of a part whose code is being loaded: in a browser without network, that may take long. */
export function PartieAttendue() {
  const t = useTextesAppli();
  return <Chargement texte={isBrowserOffline() ? t.chargeAuRetour : undefined} />;
}

/** A moment longer than it takes, so that even an instant answer is seen. */
const TOUR_MS = 800;

interface ErreurProps {
  texte?: string;
  /** Most often the `recharger` of `useDonnees`. */
  recharger?: () => unknown;
}

/** Something could not be read: the data below may be old, or there are none. */
export function LigneErreur({ texte, recharger }: ErreurProps) {
  const t = useTextesAppli();
  const [occupe, setOccupe] = useState(false);

  function reessayer() {
    setOccupe(true);
    recharger?.();
    setTimeout(() => setOccupe(false), TOUR_MS);
  }

  return (
    <div className="flex flex-wrap items-center gap-x-3">
      <p role="status" className="flex flex-1 basis-48 items-center gap-2.5 py-2 text-sm text-amber-ink">
        <WifiOff />
        {texte ?? t.majImpossible}
      </p>
      {recharger && (
        <button type="button" disabled={occupe} onClick={reessayer} className={boutonTexte}>
          <RotateCw className={occupe ? 'animate-spin' : ''} />
          {t.reessayer}
        </button>
      )}
    </div>
  );
}

interface ListeProps<T> {
  etat: EtatDonnees<T>;
  /** Nothing is in the list: true shows the usual words, an `EmptyState` the list's own. */
  vide?: ReactNode;
  children: ReactNode;
}

/** The states of what `useDonnees` reads: loading, failed with a way to try again, empty, filled. */
export function EtatListe<T>({ etat, vide, children }: ListeProps<T>) {
  const t = useTextesAppli();
  return (
    <>
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {etat.donnees === null && !etat.erreur && <Chargement />}
      {etat.donnees !== null && (vide === true ? <EmptyState icon={Inbox} title={t.rien} /> : vide || children)}
    </>
  );
}
