import { trueNow } from './true-time';

/** The centre runs on Paris time: weekly times are Paris wall-clock times, days and months are Paris ones. */
export const FUSEAU_REFERENCE = 'Europe/Paris';

/** As notices and the record of changes name the days, whatever the language of the app. */
export const JOURS_FRANCAIS = ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi'];

/** Weekday 0 = Sunday … 6 = Saturday. */
export interface HoraireHebdo {
  dow: number;
  hour: number;
  minute: number;
}

export interface DateCivile {
  year: number;
  /** 1 to 12 */
  month: number;
  day: number;
}

export interface PartiesDate extends DateCivile {
  hour: number;
  minute: number;
}

const MINUTE = 60_000;
const JOUR = 1440;

const formats = new Map<string, Intl.DateTimeFormat>();

function formatDe(zone: string): Intl.DateTimeFormat {
  let format = formats.get(zone);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat('en-US', {
        timeZone: zone,
        hourCycle: 'h23',
        year: 'numeric',
        month: 'numeric',
        day: 'numeric',
        hour: 'numeric',
        minute: 'numeric',
      });
    } catch {
      format = formatDe(FUSEAU_REFERENCE); // zones of profiles are free text: better Paris time than none
    }
    formats.set(zone, format);
  }
  return format;
}

/** The wall clock of a zone, as a date whose UTC reading it is. */
function horloge(instant: Date, zone: string): Date {
  if (Number.isNaN(instant.getTime())) return instant;
  const lu: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
  for (const { type, value } of formatDe(zone).formatToParts(instant)) lu[type] = Number(value);
  const { year = 0, month = 1, day = 1, hour = 0, minute = 0 } = lu;
  return new Date(Date.UTC(year, month - 1, day, hour % 24, minute));
}

/** The UTC offset of a zone at an instant, in minutes, east positive. */
export function decalageUtcMinutes(zone: string, instant: Date): number {
  const debutMinute = Math.floor(instant.getTime() / MINUTE) * MINUTE;
  return (horloge(instant, zone).getTime() - debutMinute) / MINUTE || 0;
}

export function parisOffsetMinutes(instant: Date): number {
  return decalageUtcMinutes(FUSEAU_REFERENCE, instant);
}

export function parisDateParts(instant: Date): PartiesDate {
  const paris = horloge(instant, FUSEAU_REFERENCE);
  return {
    year: paris.getUTCFullYear(),
    month: paris.getUTCMonth() + 1,
    day: paris.getUTCDate(),
    hour: paris.getUTCHours(),
    minute: paris.getUTCMinutes(),
  };
}

export function parisDayOfWeek(instant: Date): number {
  return horloge(instant, FUSEAU_REFERENCE).getUTCDay() || 0;
}

/** "2025-12-13": the day of an instant in a zone; days compare as text. */
export function jourCivil(instant: Date, zone: string): string {
  return Number.isNaN(instant.getTime()) ? '' : horloge(instant, zone).toISOString().slice(0, 10);
}

export function jourParis(instant: Date): string {
  return jourCivil(instant, FUSEAU_REFERENCE);
}

export function partiesHoraires(instant: Date, zone: string): HoraireHebdo {
  const lu = horloge(instant, zone);
  return { dow: lu.getUTCDay() || 0, hour: lu.getUTCHours() || 0, minute: lu.getUTCMinutes() || 0 };
}

/**
 * The instant at which a zone's wall clock shows a date and time. Where the clock changes, an hour that comes twice is
 * the second one, and one that is left out is the same minute an hour later. Days beyond the month roll over.
 */
export function heureMuraleVersInstant(zone: string, date: DateCivile, hour: number, minute: number): Date {
  const lecture = Date.UTC(date.year, date.month - 1, date.day, hour, minute);
  const candidats = [-JOUR, JOUR]
    .map((ecart) => lecture - decalageUtcMinutes(zone, new Date(lecture + ecart * MINUTE)) * MINUTE)
    .sort((a, b) => b - a)
    .map((instant) => new Date(instant));
  return candidats.find((instant) => horloge(instant, zone).getTime() === lecture) ?? candidats[0]!;
}

export function makeParisDate(year: number, month: number, day: number, hour: number, minute: number): Date {
  return heureMuraleVersInstant(FUSEAU_REFERENCE, { year, month, day }, hour, minute);
}

/** The same Paris wall-clock time so many calendar days later. */
export function addDaysParis(instant: Date, days: number): Date {
  const { year, month, day, hour, minute } = parisDateParts(instant);
  return makeParisDate(year, month, day + days, hour, minute);
}

const estParis = (zone: string | null | undefined) => !zone || zone === FUSEAU_REFERENCE;

/** How many minutes a zone is ahead of Paris. */
export function ecartAvecParis(zone: string, instant = new Date(trueNow())): number {
  return estParis(zone) ? 0 : decalageUtcMinutes(zone, instant) - parisOffsetMinutes(instant);
}

export function decalerHoraireHebdo(
  dow: number,
  minuteOfDay: number,
  delta: number,
): { dow: number; minuteOfDay: number; dayDelta: number } {
  if (delta === 0) return { dow, minuteOfDay, dayDelta: 0 };
  const dayDelta = Math.floor((minuteOfDay + delta) / JOUR);
  return {
    dow: (((dow + dayDelta) % 7) + 7) % 7,
    minuteOfDay: minuteOfDay + delta - JOUR * dayDelta,
    dayDelta,
  };
}

/** "18:05". It doesn't wrap: 24:30 is half an hour after midnight. */
export function hhmm(hour: number, minute: number): string {
  return [hour, minute].map((n) => String(n).padStart(2, '0')).join(':');
}

/** A time of the day so many minutes later: "23:50" and 15 give "00:05". */
export function decalerHeure(heure: string, minutes: number): string {
  return heureDuJour(minutesDe(heure) + minutes);
}

/** A week of a teacher; other fields of the items are kept as they are. */
export interface GrilleHebdo {
  /** An end before the start runs past midnight. */
  availability: { dayOfWeek: number; startHour: number; startMin: number; endHour: number; endMin: number }[];
  booked: { dayOfWeek: number; startTime: string }[];
  prayers: { time: string }[];
  highlight: HoraireHebdo[];
}

function minutesDe(heure: string): number {
  const [heures, minutes] = heure.split(':');
  return (Number.parseInt(heures ?? '', 10) || 0) * 60 + (Number.parseInt(minutes ?? '', 10) || 0);
}

/** The time of the day so many minutes after a midnight, whichever day that is. */
export function heureDuJour(minutes: number): string {
  const duJour = ((minutes % JOUR) + JOUR) % JOUR;
  return hhmm(Math.floor(duJour / 60), duJour % 60);
}

/** Moves a whole week from Paris time to a zone, by the difference of the two at one instant. */
export function decalerGrilleHebdo<G extends GrilleHebdo>(
  zone: string,
  grille: G,
  maintenant = new Date(trueNow()),
): Pick<G, keyof GrilleHebdo> {
  const delta = ecartAvecParis(zone, maintenant);
  if (delta === 0) return grille;
  const decalee: GrilleHebdo = {
    availability: grille.availability.map((plage) => {
      const debut = plage.startHour * 60 + plage.startMin;
      const finLue = plage.endHour * 60 + plage.endMin;
      const { dow, minuteOfDay, dayDelta } = decalerHoraireHebdo(plage.dayOfWeek, debut, delta);
      let fin = (finLue < debut ? finLue + JOUR : finLue) + delta - JOUR * dayDelta;
      if (fin > JOUR && fin - JOUR !== minuteOfDay) fin -= JOUR; // a whole day would else be an empty one
      return {
        ...plage,
        dayOfWeek: dow,
        startHour: Math.floor(minuteOfDay / 60),
        startMin: minuteOfDay % 60,
        endHour: Math.floor(fin / 60),
        endMin: fin % 60,
      };
    }),
    booked: grille.booked.map((pris) => {
      const { dow, minuteOfDay } = decalerHoraireHebdo(pris.dayOfWeek, minutesDe(pris.startTime), delta);
      return { ...pris, dayOfWeek: dow, startTime: heureDuJour(minuteOfDay) };
    }),
    prayers: grille.prayers.map((priere) => ({ ...priere, time: decalerHeure(priere.time, delta) })),
    highlight: grille.highlight.map((marque) => {
      const { dow, minuteOfDay } = decalerHoraireHebdo(marque.dow, marque.hour * 60 + marque.minute, delta);
      return { ...marque, dow, hour: Math.floor(minuteOfDay / 60), minute: minuteOfDay % 60 };
    }),
  };
  return decalee as Pick<G, keyof GrilleHebdo>; // the items kept their other fields
}

// --- No screen calls these yet

export const parisTime = { addDaysParis, makeParisDate, parisDateParts, parisDayOfWeek };

/** Noon on the device, on the next such weekday, or on that weekday in the Sunday-to-Saturday week of `ref`. */
export function dateDuJourSemaine(dow: number, ref?: Date): Date {
  const date = new Date(ref ?? trueNow());
  date.setHours(12, 0, 0, 0);
  const ecart = dow - date.getDay();
  date.setDate(date.getDate() + (ref ? ecart : (ecart + 7) % 7));
  return date;
}

function convertir({ dow, hour, minute }: HoraireHebdo, de: string, vers: string, ref?: Date): HoraireHebdo {
  const jour = dateDuJourSemaine(dow, ref);
  const date = { year: jour.getFullYear(), month: jour.getMonth() + 1, day: jour.getDate() };
  return partiesHoraires(heureMuraleVersInstant(de, date, hour, minute), vers);
}

/** A weekly Paris time on the clock of a zone, with the offsets of one real date. */
export function creneauParisVersLocal(
  dow: number,
  hour: number,
  minute: number,
  zone: string,
  ref?: Date,
): HoraireHebdo {
  const creneau = { dow, hour, minute };
  return estParis(zone) ? creneau : convertir(creneau, FUSEAU_REFERENCE, zone, ref);
}

export function creneauLocalVersParis(
  dow: number,
  hour: number,
  minute: number,
  zone: string,
  ref?: Date,
): HoraireHebdo {
  const creneau = { dow, hour, minute };
  return estParis(zone) ? creneau : convertir(creneau, zone, FUSEAU_REFERENCE, ref);
}
