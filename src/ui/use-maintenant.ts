import { useEffect, useState } from 'react';
import { trueNow } from '../core/time/true-time';

/** The present instant, read again every `periodeMs`. */
export function useMaintenant(periodeMs: number): number {
  const [maintenant, setMaintenant] = useState(trueNow);
  useEffect(() => {
    const minuteur = setInterval(() => setMaintenant(trueNow()), periodeMs);
    return () => clearInterval(minuteur);
  }, [periodeMs]);
  return maintenant;
}
