import { useEffect } from 'react';
import { keepValue, storedValue } from '../../core/cache/query-cache';
import { pageHidden } from '../../core/client/app-resume';
import { isLoading } from '../../core/client/timed-request';
import { getOfflineSnapshot, isBrowserOffline } from '../../core/offline/offline-status';
import type { Langue } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { DICTIONNAIRE_SITE } from '../../l10n/site/dictionary';

/** For so many seconds nothing else was loaded. */
const CALME = 5;

const PAGES = [
  async (eleveId: string) => (await import('../../homework/hand-in/my-homework-page')).lireDevoirs(eleveId),
  async (eleveId: string) => (await import('../../programme/books/my-books-page')).lireLivres(eleveId),
];

/** Goes with all that was read: at a sign-out, an update, after two weeks. */
const marque = (eleveId: string) => `read-ahead:${eleveId}`;

/**
 * Where there is a network in the evening only, the day's homework and books must be on the device, though nobody has
 * opened them since the sign-in. They are read once, one student's after the other's, when nobody waits for anything else.
 */
export function useLectureAvance(eleves: readonly string[]): void {
  const langue = useLangueAppli();
  const ids = eleves.join();
  useEffect(() => {
    const aLire = ids.split(',').filter((id) => !storedValue((cle) => cle === marque(id)));
    if (aLire.length === 0) return;
    let calme = 0;
    const minuteur = setInterval(() => {
      calme = isLoading() || isBrowserOffline() || pageHidden() ? 0 : calme + 1;
      if (calme < CALME) return;
      calme = 0;
      const id = aLire.shift();
      if (id) void lireAvance(id, langue).catch(() => {}); // the next start tries again
      else clearInterval(minuteur);
    }, 1000);
    return () => clearInterval(minuteur);
  }, [ids, langue]);
}

async function lireAvance(eleveId: string, langue: Langue): Promise<void> {
  const copies = getOfflineSnapshot().servedFromCacheAt;
  await DICTIONNAIRE_SITE[langue]();
  for (const lire of PAGES) await lire(eleveId);
  if (getOfflineSnapshot().servedFromCacheAt === copies) keepValue(marque(eleveId), { lu: true }); // else some are old
}
