import { keep, readKept } from '../device-storage';
import { elapsedSince } from '../time/true-time';
import { Failed, refusal } from './failure';
import { wait } from './query';

const REPRISE_MS = 3_000;
const RELANCE = 'nuvrel:loaded-anew';
/** A file may be missing for good: the page isn't loaded anew again and again. */
const ENTRE_RELANCES_MS = 24 * 3_600_000;
/** While nothing could be drawn yet, it costs nobody anything. */
const PAGE_VIDE_MS = 20_000;

/**
 * For code that somebody waits for: on a bad network it is asked for until it comes. Most browsers take a file that failed
 * once, such as one of the release before, for missing until the page is loaded anew. That happens by itself, once, where
 * nothing is lost with it; else this fails with "incomplete", and the screen offers it.
 */
export function sansRelache<M>(importer: () => Promise<M>): () => Promise<M> {
  const encore = async (): Promise<M> => {
    await wait(REPRISE_MS);
    return importer().catch(async () => {
      const joignable = await fetch('/', { method: 'HEAD' }).then(
        ({ ok }) => ok,
        () => false,
      );
      if (joignable && !relancer() && !rienDeDessine()) throw new Failed(refusal('incomplete', 'incomplete'));
      return encore();
    });
  };
  return () => importer().catch(encore);
}

/** Then there is no screen to offer anything, either. */
const rienDeDessine = () => !document.querySelector('#racine > *');

function relancer(): boolean {
  const pause = rienDeDessine() ? PAGE_VIDE_MS : ENTRE_RELANCES_MS;
  const permis = !quelqueChoseEstCommence() && elapsedSince(Number(readKept(RELANCE, 'sessionStorage'))) > pause;
  if (!permis || !keep(RELANCE, Date.now(), 'sessionStorage')) return false;
  location.reload();
  return true;
}

/** What would go with the page: the choices and drawings of a dialog, and what stands in a field. */
function quelqueChoseEstCommence(): boolean {
  const champs = document.querySelectorAll<HTMLInputElement>('main :is(input, textarea, select)');
  return document.querySelector('dialog[open]') !== null || [...champs].some(({ value }) => value !== '');
}
