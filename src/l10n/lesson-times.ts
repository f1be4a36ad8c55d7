import { dateFormat } from './dates';
import { textPicker, type Langue } from './langue';

/** The dates of the dialogs in which something is asked for a lesson: English ones have the British order and 24 hours. */
const STEPS_LOCALES: Record<Langue, string> = { fr: 'fr-FR', en: 'en-GB', ar: 'ar-EG', ru: 'ru-RU', es: 'es-ES' };
const format = (options: Intl.DateTimeFormatOptions) => dateFormat(options, (lang) => textPicker(STEPS_LOCALES, lang));

const HEURE = { hour: '2-digit', minute: '2-digit' } as const;
const JOUR = { weekday: 'long', day: 'numeric', month: 'long' } as const;
const jour = format(JOUR);
const heure = format(HEURE);

/** "jeudi 18 décembre à 17:30", on the device's clock. */
export const formatCourseStart = format({ ...JOUR, ...HEURE });

/** "jeudi 18 décembre · 17:30 – 18:30", on the device's clock. */
export function formatCourseSlot(start: string, durationMin: number, lang: string): string {
  const fin = new Date(Date.parse(start) + durationMin * 60_000).toISOString();
  return `${jour(start, lang)} · ${heure(start, lang)} – ${heure(fin, lang)}`;
}
