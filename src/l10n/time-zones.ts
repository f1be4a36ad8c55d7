import { ecartAvecParis } from '../core/time/paris';
import { trueNow } from '../core/time/true-time';
import { type DisplayTimezone, fuseauAppareil } from '../core/timezone/display-timezone';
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

/** Algiers has the hour of Paris in winter only. */
export function autreHeureQueParis(zone: string, maintenant: Date): boolean {
  const annee = maintenant.getUTCFullYear();
  return [0, 6].some((mois) => ecartAvecParis(zone, new Date(Date.UTC(annee, mois, 15))) !== 0);
}

/** For a day that decides about lessons: one near midnight may be on another day of the reader's. */
export function jourDeFrance(jour: string, langue: Langue): string {
  const ailleurs = jour && autreHeureQueParis(fuseauAppareil(), new Date(trueNow()));
  return ailleurs ? `${jour} (${LIBELLES[langue].france})` : jour;
}
