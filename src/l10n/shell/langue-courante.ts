import { sansRelache } from '../../core/client/essential-code';
import { keep, readKept } from '../../core/device-storage';
import { estLangue, type Langue } from '../langue';
import type { TextesAppli } from './textes-fr';

/** Each table is a file of its own, loaded when its language is first shown. */
const DICTIONNAIRES_APPLI: Record<Langue, () => Promise<TextesAppli>> = {
  fr: sansRelache(() => import('./textes-fr').then((m) => m.fr)),
  en: sansRelache(() => import('./textes-en').then((m) => m.en)),
  ar: sansRelache(() => import('./textes-ar').then((m) => m.ar)),
  ru: sansRelache(() => import('./textes-ru').then((m) => m.ru)),
  es: sansRelache(() => import('./textes-es').then((m) => m.es)),
};

export interface LangueCourante {
  langue: Langue;
  textes: TextesAppli;
}

/** The language of the last run, else the device's, else French. */
export function langueInitiale(stockee: string | null, langueAppareil: string | undefined): Langue {
  if (estLangue(stockee)) return stockee;
  const appareil = (langueAppareil ?? '').slice(0, 2).toLowerCase();
  return estLangue(appareil) ? appareil : 'fr';
}

/** The language of the first screen, with its texts. */
export async function chargerPremiereLangue(): Promise<LangueCourante> {
  const langue = langueInitiale(readKept('appli_langue'), navigator.language);
  return { langue, textes: await DICTIONNAIRES_APPLI[langue]() };
}

/** The page follows the language: its language attribute and direction, and the choice of the next start. */
export function marquerPage(langue: Langue): void {
  document.documentElement.lang = langue;
  document.documentElement.dir = langue === 'ar' ? 'rtl' : 'ltr';
  keep('appli_langue', langue);
}

export interface ChoixLangue {
  /** Switches to a language once its texts are there; until then the present ones stay. The last choice wins. */
  choisir: (langue: Langue) => Promise<void>;
  /** Switches to the account's language when it is known, unless a language was chosen in the meantime. */
  choisirSelonCompte: (lecture: PromiseLike<Langue | null>) => Promise<void>;
}

export function creerChoixLangue(montrer: (courante: LangueCourante) => void): ChoixLangue {
  let dernierChoix = 0;

  async function choisir(langue: Langue): Promise<void> {
    const choix = ++dernierChoix;
    const textes = await DICTIONNAIRES_APPLI[langue]().catch((panne: unknown) => {
      keep('appli_langue', langue); // its texts come once the page is loaded anew
      throw panne;
    });
    if (choix === dernierChoix) montrer({ langue, textes });
  }

  async function choisirSelonCompte(lecture: PromiseLike<Langue | null>): Promise<void> {
    const choix = dernierChoix;
    const langue = await lecture;
    if (langue && choix === dernierChoix) await choisir(langue);
  }

  return { choisir, choisirSelonCompte };
}
