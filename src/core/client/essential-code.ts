import { elapsedSince } from '../time/true-time';
import { keep, readKept } from './device-storage';
import { wait } from './query';

const REPRISE_MS = 3_000;
/** A file may be missing for good: the page isn't loaded anew without end. */
const ENTRE_RELANCES_MS = 20_000;
const RELANCE = 'nuvrel:loaded-anew';

/**
 * For code that nothing can stand in for: on a bad network it is asked for until it comes. Most browsers take a file that
 * failed once for missing until the page is loaded anew; this then happens by itself, but under nobody's typing hands.
 */
export function sansRelache<M>(importer: () => Promise<M>): () => Promise<M> {
  const encore = async (): Promise<M> => {
    await wait(REPRISE_MS);
    return importer().catch(async () => {
      const joignable = await fetch('/', { method: 'HEAD' }).then(
        ({ ok }) => ok,
        () => false,
      );
      if (joignable && !document.activeElement?.matches('input, textarea')) relancer();
      return encore();
    });
  };
  return () => importer().catch(encore);
}

function relancer(): void {
  const recemment = elapsedSince(Number(readKept(RELANCE, 'sessionStorage'))) < ENTRE_RELANCES_MS;
  if (!recemment && keep(RELANCE, Date.now(), 'sessionStorage')) location.reload();
}
