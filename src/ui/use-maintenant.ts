import { useEffect, useState } from 'react';

/** The present instant, read again every `periodeMs`. */
export function useMaintenant(periodeMs: number): number {
  const [maintenant, setMaintenant] = useState(Date.now);
  useEffect(() => {
    const minuteur = setInterval(() => setMaintenant(Date.now()), periodeMs);
    return () => clearInterval(minuteur);
  }, [periodeMs]);
  return maintenant;
}
