import type { DisplayTimezone } from '../core/timezone/display-timezone';
import { estLangue, type Langue } from './langue';

/** Whether times are those of France or of the place, in words. */
const LIBELLES: Record<Langue, { france: string; local: string }> = {
  fr: { france: 'heure de France', local: 'heure locale' },
  en: { france: 'France time', local: 'local time' },
  ar: { france: 'بتوقيت فرنسا', local: 'بالتوقيت المحلي' },
  ru: { france: 'время Франции', local: 'местное время' },
  es: { france: 'hora de Francia', local: 'hora local' },
};

export function timezoneLabel({ isReference }: Pick<DisplayTimezone, 'isReference'>, lang: string): string {
  return estLangue(lang) ? LIBELLES[lang][isReference ? 'france' : 'local'] : '';
}
