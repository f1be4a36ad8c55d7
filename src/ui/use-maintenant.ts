import { useEffect, useState } from 'react';
import { onAppResume } from '../core/client/app-resume';
import { trueNow } from '../core/time/true-time';

/** The present instant, read again every `periodeMs`, and at once when the app comes back: timers sleep with the phone. */
export function useMaintenant(periodeMs: number): number {
  const [maintenant, setMaintenant] = useState(trueNow);
  useEffect(() => {
    const relire = () => setMaintenant(trueNow());
    const minuteur = setInterval(relire, periodeMs);
    const oublier = onAppResume(relire);
    return () => {
      clearInterval(minuteur);
      oublier();
    };
  }, [periodeMs]);
  return maintenant;
}
