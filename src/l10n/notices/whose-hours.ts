import type { Metadata } from '../../core/notifications/focus-links';
import { autreHeureQueParis } from '../time-zones';
import { traduireMotsDate } from './vocabulary';

/** Stands behind an hour while a notice is put into words: no text has it, and every rule lets it pass. */
export const HEURE_NOMMEE = '\uE000';

/** "18:00", "à 9h00", "mardi 9h00" */
const HEURE = /(?<!\d)(?:(?:[01]\d|2[0-3])|(?<=(?: à|di|dimanche) )\d)[h:][0-5]\d(?!\d)/g;
/** The day of a lesson near midnight may be another one for the reader. */
const JOUR_DE_COURS = /(?<=(?:suivi du cours|en pause à partir) du ).+(?=\.$)/;
/** The office sometimes answers by the clock of the family. */
const DEJA_DIT =
  /heure (?:d(?:e |u |['’])\p{Lu}|locale)|à (?:votre|ton) heure|chez (?:vous|toi)|à Paris|بتوقيت|بالتوقيت/u;

/** What people typed keeps its words: an hour in it may be anybody's. */
const TAPE = ['homework', 'book', 'document_correction', 'support_thread'];

/** Marks the hours of a notice that the site has written, unless it says already whose they are. */
export function marquerHeures(textes: string[], metadata: Metadata | null): string[] {
  const dit = TAPE.includes(String(metadata?.focus_kind)) || textes.some((texte) => DEJA_DIT.test(texte));
  const marque = `$&${HEURE_NOMMEE}`;
  return dit ? textes : textes.map((texte) => texte.replace(HEURE, marque).replace(JOUR_DE_COURS, marque));
}

/**
 * Takes the marks away again. A reader whose clock isn't that of Paris learns once whose hours they are: behind the last
 * one of the first text that has any.
 */
export function direHeures(
  textes: string[],
  { langue, zone, maintenant, locales }: { langue: string; zone: string; maintenant: Date; locales: boolean },
): string[] {
  const ou = textes.findIndex((texte) => texte.includes(HEURE_NOMMEE));
  if (ou < 0) return textes;
  const mention = autreHeureQueParis(zone, maintenant)
    ? traduireMotsDate(locales ? '(heure locale)' : '(heure de Paris)', langue)
    : '';
  return textes.map((ecrit, rang) => {
    const texte = ecrit.replaceAll(`)${HEURE_NOMMEE}`, `${HEURE_NOMMEE})`);
    const fin = texte.lastIndexOf(HEURE_NOMMEE);
    if (rang !== ou || !mention) return texte.replaceAll(HEURE_NOMMEE, '');
    const suite = texte.slice(fin + 1);
    // "(lundi 3 mars à 18h00, heure de Paris)", "3 марта (среда, по парижскому времени)"
    const dite = suite.startsWith(')') ? `${langue === 'ar' ? '،' : ','} ${mention.slice(1, -1)}` : ` ${mention}`;
    return texte.slice(0, fin).replaceAll(HEURE_NOMMEE, '') + dite + suite;
  });
}
