import { LANGUES_APPLI, type Langue } from '../langue';

type Textes = Readonly<Record<string, string>>;

/** The texts of the hosted pages, by dotted key; a text that a language lacks is French. */
const DICTIONNAIRE_SITE: Record<Langue, () => Promise<Textes>> = {
  fr: () => import('./dictionary-fr').then((m) => m.fr),
  en: () => import('./dictionary-en').then((m) => m.en),
  ar: () => import('./dictionary-ar').then((m) => m.ar),
  ru: () => import('./dictionary-ru').then((m) => m.ru),
  es: () => import('./dictionary-es').then((m) => m.es),
};

const lus = new Map<Langue, Textes>();
const chargements = new Map<Langue, Promise<void>>();

async function lire(langue: Langue): Promise<void> {
  lus.set(langue, await DICTIONNAIRE_SITE[langue]());
}

/** Loads a language's texts once; the same promise is given to everyone who asks. */
export function chargerDictionnaire(langue: Langue): Promise<void> {
  let chargement = chargements.get(langue);
  if (!chargement) {
    chargement = lire(langue);
    chargements.set(langue, chargement);
    // The page that waits has to see its own failure; a page opened later tries again.
    chargement.catch(() => setTimeout(() => chargements.delete(langue), 5_000));
  }
  return chargement;
}

let nonLus: typeof import('./dictionary-unread').nonLus = {};

/** The texts that no screen reads: they come when somebody asks for one after all. */
export async function chargerNonLus(): Promise<void> {
  ({ nonLus } = await import('./dictionary-unread'));
}

/** The text of a key, as far as it is loaded: in the language, else in French. */
export function texteDuSite(cle: string, langue: Langue): string | undefined {
  return lus.get(langue)?.[cle] ?? nonLus[cle]?.[LANGUES_APPLI.indexOf(langue)] ?? nonLus[cle]?.[0];
}
