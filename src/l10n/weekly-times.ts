import { hhmm } from '../core/time/paris';
import type { HeureDeCours } from '../core/time/weekly-times';
import { dateFormat, fullDayNames, intlLocale } from './dates';
import type { Langue } from './langue';

const DES_LE: Record<Langue, string> = { fr: 'dès le', en: 'from', ar: 'ابتداءً من', ru: 'с', es: 'desde el' };

/** Digits stay Latin in Arabic, as in the hours beside them. */
const LOCALES: Partial<Record<string, string>> = { en: 'en-GB', ar: 'ar-EG-u-nu-latn' };
const formatJour = dateFormat({ day: 'numeric', month: 'long' }, (lang) => LOCALES[lang] ?? intlLocale(lang));

/**
 * A weekly time as its lessons are: "Lundi 18:10 (17:10 dès le 29 mars)". `duree` stands behind the first hour; in brackets
 * the days have their names only where one is another.
 */
export function ecrireHebdo(
  [premiere, ...ensuite]: readonly HeureDeCours[],
  langue: Langue,
  duree = '',
  jours = fullDayNames(langue),
): string {
  const nom = ({ dow }: HeureDeCours) => (langue === 'en' ? jours[dow]! : jours[dow]!.toLowerCase());
  const memeJour = ensuite.every(({ dow }) => dow === premiere!.dow);
  const suite = ensuite.map(
    (heure) =>
      [!memeJour && nom(heure), hhmm(heure.hour, heure.minute), DES_LE[langue], formatJour(heure.jour, langue)]
        .filter(Boolean)
        .join(' ')
        .replaceAll(' ', '\u00a0'), // a line breaks between two of them
  );
  const { dow, hour, minute } = premiere!;
  return `${jours[dow]} ${hhmm(hour, minute)}${duree}${suite.length > 0 ? ` (${suite.join(' · ')})` : ''}`;
}
