import { RotateCw, TriangleAlert } from 'lucide-react';
import { lazy } from 'react';
import { chargerANeuf } from '../core/client/essential-code';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonPrincipal } from './classes';
import { EmptyState } from './empty-state';

/** Loads the whole page anew. */
export function BoutonRecharger({ className = boutonPrincipal }: { className?: string }) {
  const t = useTextesAppli();
  return (
    <button type="button" className={className} onClick={chargerANeuf}>
      <RotateCw />
      {t.reessayer}
    </button>
  );
}

/** Whoever opens a dialog has its frame already; the sign-in does without. */
const Dialogue = lazy(() => import('./dialog').then((m) => ({ default: m.Dialogue })));

/** How a part that is a dialog would be closed. */
interface Fermeture {
  fermer?: () => void;
  onClose?: () => void;
}

/** Stands where a part of the app would be whose code can't be had: a dialog's over the one that opened it. */
export function PartieManquante({ onClose, fermer = onClose }: Fermeture) {
  const t = useTextesAppli();
  if (fermer) {
    return (
      <Dialogue titre={t.partieManquante} fermer={fermer}>
        <BoutonRecharger />
      </Dialogue>
    );
  }
  return <EmptyState icon={TriangleAlert} title={t.partieManquante} action={<BoutonRecharger />} />;
}
