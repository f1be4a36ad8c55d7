import { hhmm } from '../core/time/paris';
import type { HeureDeCours } from '../core/time/weekly-times';
import { dateFormat, fullDayNames, intlLocale } from './dates';
import type { Langue } from './langue';

const DES_LE: Record<Langue, string> = { fr: 'dès le', en: 'from', ar: 'ابتداءً من', ru: 'с', es: 'desde el' };

/** Digits stay Latin in Arabic, as in the hours beside them. */
const LOCALES: Partial<Record<string, string>> = { en: 'en-GB', ar: 'ar-EG-u-nu-latn' };
const formatJour = dateFormat({ day: 'numeric', month: 'long' }, (lang) => LOCALES[lang] ?? intlLocale(lang));

/** On one line: "lundi 17:10", "29 mars". More would be wider than a phone where letters are large. */
const ensemble = (...mots: (string | false)[]) => mots.filter(Boolean).join(' ').replaceAll(' ', '\u00a0');

/**
 * A weekly time as its lessons are: "Lundi 18:10 (17:10 dès le 29 mars)". `duree` stands behind the first hour; in brackets
 * the days have their names only where one is another.
 */
export function ecrireHebdo(
  heures: readonly HeureDeCours[],
  langue: Langue,
  duree = '',
  jours = fullDayNames(langue),
): string {
  const memeJour = heures.every(({ dow }) => dow === heures[0]!.dow);
  const [premiere, ...ensuite] = heures.map(({ dow, hour, minute, jour }, rang) => {
    const heure = hhmm(hour, minute);
    if (rang === 0) return ensemble(jours[dow]!, heure) + duree;
    const nom = langue === 'en' ? jours[dow]! : jours[dow]!.toLowerCase();
    return [ensemble(!memeJour && nom, heure), DES_LE[langue], ensemble(formatJour(jour, langue))].join(' ');
  });
  return ensuite.length > 0 ? `${premiere} (${ensuite.join(' · ')})` : premiere!;
}
