import { sansRelache } from '../../core/client/essential-code';
import { LANGUES_APPLI, type Langue } from '../langue';
import type { TextesSite } from './dictionary-fr';
import type { nonLus as TEXTES_NON_LUS } from './dictionary-unread';

export type CleDuSite = keyof TextesSite | keyof typeof TEXTES_NON_LUS;

type Textes = ReadonlyMap<string, string>;

/** The texts of the hosted pages, by dotted key; a text that a language lacks is French. Called as it is, nobody waits for it. */
export const DICTIONNAIRE_SITE: Record<Langue, () => Promise<TextesSite>> = {
  fr: () => import('./dictionary-fr').then((m) => m.fr),
  en: () => import('./dictionary-en').then((m) => m.en),
  ar: () => import('./dictionary-ar').then((m) => m.ar),
  ru: () => import('./dictionary-ru').then((m) => m.ru),
  es: () => import('./dictionary-es').then((m) => m.es),
};

const lus = new Map<Langue, Textes>();
const chargements = new Map<Langue, Promise<void>>();

async function lire(langue: Langue): Promise<void> {
  lus.set(langue, new Map(Object.entries(await sansRelache(DICTIONNAIRE_SITE[langue])())));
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

let nonLus: ReadonlyMap<string, readonly string[]> = new Map();

/** The texts that no screen reads: they come when somebody asks for one after all. */
export async function chargerNonLus(): Promise<void> {
  const module = await import('./dictionary-unread');
  nonLus = new Map(Object.entries(module.nonLus));
}

/** The text of a key, as far as it is loaded: in the language, else in French. */
export function texteDuSite(cle: string, langue: Langue): string | undefined {
  const nonLu = nonLus.get(cle);
  return lus.get(langue)?.get(cle) ?? nonLu?.[LANGUES_APPLI.indexOf(langue)] ?? nonLu?.[0];
}
