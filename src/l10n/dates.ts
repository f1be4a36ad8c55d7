import { jourParis } from '../core/time/paris';
import { trueNow } from '../core/time/true-time';
import { LOCALES_INTL, textPicker, type Langue } from './langue';

/** The locale in which dates and numbers are written for a language code. */
export function intlLocale(lang: string | null | undefined): string {
  return textPicker(LOCALES_INTL, lang?.toLowerCase().slice(0, 2));
}

const JOURS: Record<Langue, readonly string[]> = {
  fr: ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
  ar: ['الأحد', 'الإثنين', 'الثلاثاء', 'الأربعاء', 'الخميس', 'الجمعة', 'السبت'],
  ru: ['воскресенье', 'понедельник', 'вторник', 'среда', 'четверг', 'пятница', 'суббота'],
  es: ['Domingo', 'Lunes', 'Martes', 'Miércoles', 'Jueves', 'Viernes', 'Sábado'],
};

/** The names of the days, Sunday first. */
export function fullDayNames(lang: string): readonly string[] {
  return textPicker(JOURS, lang);
}

/** At the beginning of January, April or July, zones differ that have the same hour today. */
const MOIS_TEMOINS = [0, 3, 6];

/**
 * A way to write dates, in the device's zone. A calendar date alone is that day in every zone; a missing or unreadable
 * date is written as "".
 *
 *   const formatJour = dateFormat({ weekday: 'long', day: 'numeric' });
 *   formatJour(course.date, langue);
 *
 * `localeDe` is for texts that write their dates in other locales than the rest of the app.
 */
export function dateFormat(options: Intl.DateTimeFormatOptions, localeDe: (lang: string) => string = intlLocale) {
  // Building a format takes three hundred times as long as using it. A device that changes zone needs a new one.
  const formats = new Map<string, Intl.DateTimeFormat>();
  return (value: string | null | undefined, lang: string): string => {
    // Midnight UTC would be the day before in America.
    const date = new Date(value?.length === 10 ? `${value}T12:00:00` : (value ?? ''));
    if (Number.isNaN(date.getTime())) return '';
    const cle = [lang, ...MOIS_TEMOINS.map((mois) => new Date(date.getFullYear(), mois).getTimezoneOffset())].join();
    let format = formats.get(cle);
    if (!format) formats.set(cle, (format = new Intl.DateTimeFormat(localeDe(lang), options)));
    const ecrite = format.format(date);
    return localeDe(lang).startsWith('fr') ? ecrite.replace(/\b1 (?=\p{L})/u, '1er ') : ecrite;
  };
}

/** "dim. 13 décembre 2026" */
export const formatDateLongue = dateFormat({ weekday: 'short', day: 'numeric', month: 'long', year: 'numeric' });

/** "16 décembre 2025", and "16 December 2025": a day that people speak of, such as an exam's */
export const formatFullDate = dateFormat({ day: 'numeric', month: 'long', year: 'numeric' }, (lang) =>
  lang === 'en' ? 'en-GB' : intlLocale(lang),
);

/** "16 décembre" */
export const formatDayAndMonth = dateFormat({ day: 'numeric', month: 'long' });

/** "16 déc. 2025" */
export const formatMediumDate = dateFormat({ day: '2-digit', month: 'short', year: 'numeric' });

/** "16/12/2025" */
export const formatShortDate = dateFormat({ day: '2-digit', month: '2-digit', year: 'numeric' });

/** "16/12 13:52" */
export const formatShortDateTime = dateFormat({ day: '2-digit', month: '2-digit', hour: '2-digit', minute: '2-digit' });

/** "dim. 13 déc., 13:05" */
export const formatDateHeure = dateFormat({
  weekday: 'short',
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
});

/** "mar. 16 déc., 17:30", with a day of two figures: when something was handed in, or its lesson. */
export const formatRemise = dateFormat({
  weekday: 'short',
  day: '2-digit',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
});

/** "13:05" */
export const formatHeure = dateFormat({ hour: '2-digit', minute: '2-digit' });

/** "16/12/2025": an instant that stands for a day of the centre is that day everywhere. */
export function formatParisDay(value: string | null | undefined, lang: string): string {
  return value ? formatShortDate(jourParis(new Date(value)), lang) : '';
}

const formatMoisEtAnnee = dateFormat({ month: 'long', year: 'numeric' });

/** "décembre 2025" for "2025-12" */
export function formatMois(mois: string, lang: string): string {
  return formatMoisEtAnnee(`${mois}-01`, lang);
}

const formatJourCourt = dateFormat({ weekday: 'short', day: 'numeric', month: 'short' });

/** The day that an instant has on the device, as a heading: "today", "yesterday", else weekday, day and month. */
export function formatJour(value: string, lang: string, maintenant = trueNow()): string {
  const minuit = (jour: Date) => Date.UTC(jour.getFullYear(), jour.getMonth(), jour.getDate());
  const jours = (minuit(new Date(value)) - minuit(new Date(maintenant))) / 86_400_000;
  if (jours === 0 || jours === -1) {
    return new Intl.RelativeTimeFormat(intlLocale(lang), { numeric: 'auto' }).format(jours, 'day');
  }
  return formatJourCourt(value, lang);
}
