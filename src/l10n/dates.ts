import { jourParis } from '../core/time/paris';
import { textPicker, type Langue } from './langue';

const LOCALES_INTL: Record<string, string> = { fr: 'fr-FR', en: 'en-US', ar: 'ar-EG', ru: 'ru-RU', es: 'es-ES' };

/** The locale in which dates and numbers are written for a language code. */
export function intlLocale(lang: string | null | undefined): string {
  return LOCALES_INTL[(lang || 'fr').toLowerCase().slice(0, 2)] ?? 'fr-FR';
}

const JOURS: Record<Langue, readonly string[]> = {
  fr: ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
  ar: ['الأحد', 'الإثنين', 'الثلاثاء', 'الأربعاء', 'الخميس', 'الجمعة', 'السبت'],
  ru: ['воскресенье', 'понедельник', 'вторник', 'среда', 'четверг', 'пятница', 'суббота'],
  es: ['domingo', 'lunes', 'martes', 'miércoles', 'jueves', 'viernes', 'sábado'],
};

/** The names of the days, Sunday first. */
export function fullDayNames(lang: string): readonly string[] {
  return textPicker(JOURS, lang);
}

const formats = new Map<string, Intl.DateTimeFormat>();

function ecrire(date: Date, lang: string, options: Intl.DateTimeFormatOptions): string {
  if (Number.isNaN(date.getTime())) return '';
  // Building a format takes three hundred times as long as using it. A device that changes zone needs a new one.
  const cle = [lang, ...Object.entries(options), new Date().getTimezoneOffset()].join();
  let format = formats.get(cle);
  if (!format) formats.set(cle, (format = new Intl.DateTimeFormat(intlLocale(lang), options)));
  return format.format(date);
}

/** A calendar date alone would be midnight UTC, which is the day before in America. */
const lireDate = (value: string) => new Date(value.length === 10 ? `${value}T12:00:00` : value);

/** Weekday, day, month and year in the device's zone; "" for a missing or unreadable date. */
export function formatDateLongue(value: string | null | undefined, lang: string): string {
  if (!value) return '';
  return ecrire(lireDate(value), lang, { weekday: 'short', day: 'numeric', month: 'long', year: 'numeric' });
}

/** "16/12/2025", in the device's zone; "" for a missing or unreadable date. */
export function formatShortDate(value: string | null | undefined, lang: string): string {
  if (!value) return '';
  return ecrire(lireDate(value), lang, { day: '2-digit', month: '2-digit', year: 'numeric' });
}

/** "16/12/2025": an instant that stands for a day of the centre is that day everywhere. */
export function formatParisDay(value: string | null | undefined, lang: string): string {
  return value ? formatShortDate(jourParis(new Date(value)), lang) : '';
}

/** "16/12 13:52", in the device's zone; "" for a missing or unreadable date. */
export function formatShortDateTime(value: string | null | undefined, lang: string): string {
  if (!value) return '';
  return ecrire(new Date(value), lang, { day: '2-digit', month: '2-digit', hour: '2-digit', minute: '2-digit' });
}

/** Weekday, day, month and time in the device's zone; "" for a missing or unreadable date. */
export function formatDateHeure(value: string | null | undefined, lang: string): string {
  if (!value) return '';
  return ecrire(new Date(value), lang, {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
}

/** The time in the device's zone; "" for an unreadable date. */
export function formatHeure(value: string, lang: string): string {
  return ecrire(new Date(value), lang, { hour: '2-digit', minute: '2-digit' });
}

/** The day that an instant has on the device, as a heading: "today", "yesterday", else weekday, day and month. */
export function formatJour(value: string, lang: string, maintenant = Date.now()): string {
  const date = new Date(value);
  const minuit = (jour: Date) => Date.UTC(jour.getFullYear(), jour.getMonth(), jour.getDate());
  const jours = (minuit(date) - minuit(new Date(maintenant))) / 86_400_000;
  if (jours === 0 || jours === -1) {
    return new Intl.RelativeTimeFormat(intlLocale(lang), { numeric: 'auto' }).format(jours, 'day');
  }
  return ecrire(date, lang, { weekday: 'short', day: 'numeric', month: 'short' });
}
