import { TriangleAlert } from 'lucide-react';
import { forgetProfile } from '../core/auth/stored-profile';
import { forgetCopies, keep, readKept } from '../core/device-storage';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { EmptyState } from '../ui/empty-state';
import { BoutonRecharger } from '../ui/missing-part';

const REPARTIE = 'nuvrel:restarted';

/**
 * Nothing can be drawn any more. The fault may lie in a copy that the device keeps: without them the app starts once more
 * by itself. What the user has written stays. False when it has done so already.
 */
export function repartir(): boolean {
  forgetCopies();
  forgetProfile();
  if (readKept(REPARTIE, 'sessionStorage') || !keep(REPARTIE, 'true', 'sessionStorage')) return false;
  location.reload();
  return true;
}

export function Panne() {
  const t = useTextesAppli();
  return (
    <main className="flex min-h-dvh flex-col justify-center p-4">
      <EmptyState icon={TriangleAlert} title={t.pagePanne} action={<BoutonRecharger />} />
    </main>
  );
}
