import { keep, readKept } from '../device-storage';
import { elapsedSince } from '../time/true-time';
import { Failed, refusal } from './failure';
import { wait } from './query';

/** Without network, and while the server answers: then the next request may get through. */
const REPRISE_MS = 3_000;
const REPRISE_EN_LIGNE_MS = 500;
/** What fails so often while the server answers isn't lost on the line. */
const ESSAIS_EN_LIGNE = 6;
const RELANCE = 'nuvrel:loaded-anew';
/** A file may be missing for good: the page isn't loaded anew again and again. */
const ENTRE_RELANCES_MS = 24 * 3_600_000;
/** While nothing could be drawn yet, it costs nobody anything. */
const PAGE_VIDE_MS = 20_000;

/**
 * For code that somebody waits for: on a bad network it is asked for until it comes. A file of the release before is gone,
 * and older browsers take one that failed once for missing, until the page is loaded anew. That happens by itself, once,
 * where nothing is lost with it; else this fails with "incomplete", and the screen offers it.
 */
export function sansRelache<M>(importer: () => Promise<M>): () => Promise<M> {
  return async () => {
    for (let manques = 0; ;) {
      try {
        return await importer();
      } catch {
        const enLigne = await siteRepond();
        if (enLigne) manques += 1;
        const manquant = enLigne && manques >= ESSAIS_EN_LIGNE;
        if (manquant && !relancer() && !rienDeDessine()) throw new Failed(refusal('incomplete', 'incomplete'));
        await wait(enLigne && !manquant ? REPRISE_EN_LIGNE_MS : REPRISE_MS);
      }
    }
  };
}

function siteRepond(): Promise<boolean> {
  return fetch('/', { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  );
}

/** Then there is no screen to offer anything, either. */
const rienDeDessine = () => !document.querySelector('#racine > *');

function relancer(): boolean {
  const pause = rienDeDessine() ? PAGE_VIDE_MS : ENTRE_RELANCES_MS;
  const permis = !quelqueChoseEstCommence() && elapsedSince(Number(readKept(RELANCE, 'sessionStorage'))) > pause;
  if (!permis || !keep(RELANCE, Date.now(), 'sessionStorage')) return false;
  chargerANeuf();
  return true;
}

/** What would go with the page: the choices and drawings of a dialog, and what stands in a field. */
function quelqueChoseEstCommence(): boolean {
  const champs = document.querySelectorAll<HTMLInputElement>('main :is(input, textarea, select)');
  return document.querySelector('dialog[open]') !== null || [...champs].some(({ value }) => value !== '');
}

/** Raised before the page is loaded anew for a part of the app: the shell keeps where the user is. */
export const AVANT_DE_CHARGER = 'before-loading-anew';

export function chargerANeuf(): void {
  window.dispatchEvent(new Event(AVANT_DE_CHARGER));
  location.reload();
}
