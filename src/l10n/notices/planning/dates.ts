import { addDaysParis, FUSEAU_REFERENCE } from '../../../core/time/paris';
import { type HeureDeCours, heuresHebdo } from '../../../core/time/weekly-times';
import { ecrireHebdo } from '../../weekly-times';
import { HEURE_NOMMEE } from '../whose-hours';
import { type CreneauStocke, liste } from './metadata';
import { JOURS_NOTICE, type LangueNotice, TEXTES_NOTICE_PLANNING } from './planning-texts';

/** Where nothing can be said. */
export const RIEN = '—';

export function instant(valeur: string | null | undefined): Date | null {
  const date = new Date(valeur || Number.NaN);
  return Number.isNaN(date.getTime()) ? null : date;
}

export interface Lecteur {
  langue: LangueNotice;
  zone: string;
  maintenant: Date;
}

export function langueNotice(lang: string): LangueNotice {
  return lang === 'ar' || lang === 'en' ? lang : 'fr';
}

/** Digits stay Latin in Arabic, as in the weekly times beside them. */
const LOCALES_NOTICE: Record<LangueNotice, string> = { fr: 'fr-FR', en: 'en-GB', ar: 'ar-EG-u-nu-latn' };

const JOUR: Intl.DateTimeFormatOptions = { weekday: 'long', day: 'numeric', month: 'long' };
const DATE_HEURE: Intl.DateTimeFormatOptions = { ...JOUR, hour: '2-digit', minute: '2-digit', hourCycle: 'h23' };

const formats = new Map<string, Intl.DateTimeFormat>();

function formatDe(langue: LangueNotice, zone: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const cle = [langue, zone, options.hour].join();
  let format = formats.get(cle);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat(LOCALES_NOTICE[langue], { ...options, timeZone: zone });
    } catch {
      format = formatDe(langue, FUSEAU_REFERENCE, options); // a zone that this device doesn't know
    }
    formats.set(cle, format);
  }
  return format;
}

export function formatDateHeureNotice(valeur: string | null | undefined, { langue, zone }: Lecteur): string {
  const date = instant(valeur);
  return date ? formatDe(langue, zone, DATE_HEURE).format(date) + HEURE_NOMMEE : RIEN;
}

export function formatJourNotice(valeur: string | null | undefined, { langue, zone }: Lecteur): string {
  const date = instant(valeur);
  return date ? formatDe(langue, zone, JOUR).format(date) : RIEN;
}

export const virgule = (langue: LangueNotice) => (langue === 'ar' ? '، ' : ', ');

/** The first `max` dates in order of time, and how many there are besides. */
export function listeDatesNotice(valeurs: (string | null | undefined)[], max: number, lecteur: Lecteur): string {
  const dates = valeurs.filter(Boolean).sort();
  const ecrites = dates.slice(0, max).map((date) => formatDateHeureNotice(date, lecteur));
  const reste = dates.length - ecrites.length;
  const suite = reste > 0 ? TEXTES_NOTICE_PLANNING[lecteur.langue].listMore(reste) : '';
  return ecrites.join(virgule(lecteur.langue)) + suite || RIEN;
}

/** "mardi 17:30", "mardi 20:05 (21:05 dès le 4 mai)" */
export function libelleHebdo(heures: readonly HeureDeCours[], langue: LangueNotice): string {
  return ecrireHebdo(heures, langue, '', JOURS_NOTICE[langue]) + HEURE_NOMMEE;
}

/** A weekly time as its lessons are from `debut` on; `ancien`: it is given up then, and was so the week before. */
function libelleCreneauNotice(
  { dow, hour, minute }: CreneauStocke,
  { langue, zone }: Lecteur,
  debut: Date,
  ancien: boolean,
): string {
  if (![dow, hour, minute].every(Number.isInteger)) throw new TypeError('créneau illisible');
  const heures = heuresHebdo({ dow: dow % 7, hour, minute }, zone, ancien ? addDaysParis(debut, -7) : debut);
  return libelleHebdo(ancien ? heures.slice(0, 1) : heures, langue);
}

/** Weekly times from their first lesson on, whenever that is read. */
export function libelleCreneauxNotice(
  creneaux: unknown,
  lecteur: Lecteur,
  premier?: string | null,
  anciens = false,
): string {
  const debut = instant(premier) ?? lecteur.maintenant;
  return liste<CreneauStocke>(creneaux)
    .map((creneau) => libelleCreneauNotice(creneau, lecteur, debut, anciens))
    .join(virgule(lecteur.langue));
}
