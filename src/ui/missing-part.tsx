import { RotateCw, TriangleAlert } from 'lucide-react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonPrincipal } from './classes';
import { EmptyState } from './empty-state';

/** Loads the whole page anew. */
export function BoutonRecharger({ className = boutonPrincipal }: { className?: string }) {
  const t = useTextesAppli();
  return (
    <button type="button" className={className} onClick={() => location.reload()}>
      <RotateCw />
      {t.reessayer}
    </button>
  );
}

/** Stands where a part of the app would be whose code can't be had. */
export function PartieManquante() {
  const t = useTextesAppli();
  return <EmptyState icon={TriangleAlert} title={t.partieManquante} action={<BoutonRecharger />} />;
}
