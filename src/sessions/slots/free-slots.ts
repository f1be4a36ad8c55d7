import { type Intervalle, decouperAMinuit, intervalleHoraire, seChevauchent, timeToMinutes } from './weekly-slots';

/** A weekly window in which a teacher may teach. An end before the start lies after midnight. */
export interface AvailabilityWindow {
  dayOfWeek: number;
  startHour: number;
  startMin: number;
  endHour: number;
  endMin: number;
}

/** One taken time of a teacher, on its weekday. A time taken in one week counts for all. */
export interface BusySlot {
  dayOfWeek: number;
  /** "HH:MM" */
  startTime: string;
  durationMin: number;
  /** Some take no time of other weeks; whatever else, or nothing, does. */
  kind?: string;
  label?: string;
}

/** The same every day. */
export interface PrayerSlot {
  time: string;
  durationMin: number;
}

/** Keeps `bufferMin` free beside a lesson wherever that costs no lesson of `brickMin`. */
export interface SmartBuffer {
  bufferMin: number;
  brickMin: number;
}

export type BusyBand = Intervalle;

export interface InfoBand extends Intervalle {
  label?: string;
}

/** A lesson that fits (`ok`), or what is too short for one. Its end may lie after midnight, above 1440. */
interface Morceau extends Intervalle {
  ok: boolean;
}

/** Ready to be drawn. */
export interface GridChunk extends Morceau {
  /** Its place among those that overlap it. */
  lane: number;
  lanes: number;
}

export interface DayGrid {
  availRanges: Intervalle[];
  prayerBands: Intervalle[];
  busyBands: BusyBand[];
  infoBands: InfoBand[];
  chunks: GridChunk[];
}

interface DayWindow extends Intervalle {
  /** The end of a window that goes on after midnight: lessons may begin before midnight and end after it. */
  bookableEndMin?: number;
}

const JOUR = 1440;
const MIN_CHUNK_STEP_MIN = 5;
export const MAX_CHUNK_STEP_MIN = 30;
/** A make-up lesson and a day off are of their own week alone. */
export const NON_BLOCKING_KINDS: readonly string[] = ['makeup', 'absence'];

const parDebut = (a: Intervalle, b: Intervalle) => a.start - b.start || a.end - b.end;
const lendemain = ({ start, end }: Intervalle): Intervalle => ({ start: start + JOUR, end: end + JOUR });

/** What runs past midnight also takes the beginning of the next day. */
function avecLendemain<I extends Intervalle>(intervalle: I): I[] {
  const { start, end } = intervalle;
  if (!(end > start)) return []; // an unreadable time is never later
  return end > JOUR ? [intervalle, { ...intervalle, start: 0, end: end - JOUR }] : [intervalle];
}

// --- What takes a teacher's time

export function toPrayerIntervals(prayers: readonly PrayerSlot[]): Intervalle[] {
  return prayers
    .flatMap(({ time, durationMin }) => {
      const start = timeToMinutes(time);
      return avecLendemain({ start, end: start + (durationMin || 30) });
    })
    .sort(parDebut);
}

export function overlapsPrayer(start: number, end: number, prayers: readonly PrayerSlot[]): boolean {
  return toPrayerIntervals(prayers).some(
    (priere) => seChevauchent({ start, end }, priere) || seChevauchent({ start, end }, lendemain(priere)),
  );
}

/** The times of each weekday, from Sunday on. */
function parJour(busy: readonly BusySlot[]): InfoBand[][] {
  const jours: InfoBand[][] = Array.from({ length: 7 }, () => []);
  for (const { dayOfWeek, startTime, durationMin, label } of busy) {
    const start = timeToMinutes(startTime);
    avecLendemain({ start, end: start + (durationMin || 60), label }).forEach((pris, ecart) =>
      jours[(dayOfWeek + ecart) % 7]?.push(pris),
    );
  }
  return jours.map((jour) => jour.sort(parDebut));
}

/** Lessons that only touch stay two: a lesson beside them keeps its distance from each. */
export function buildBusyBands(busy: readonly BusySlot[]): BusyBand[][] {
  return parJour(busy.filter(({ kind }) => !NON_BLOCKING_KINDS.includes(kind ?? 'course'))).map((jour) =>
    fusionner(jour, (band, suivante) => suivante.start < band.end),
  );
}

export function buildInfoBands(busy: readonly BusySlot[]): InfoBand[][] {
  return parJour(busy.filter(({ kind }) => kind === 'makeup')).map((jour) => {
    const bands: InfoBand[] = [];
    for (const band of jour) {
      const meme = bands.find(({ start, end }) => start === band.start && end === band.end);
      if (meme) meme.label ||= band.label;
      else bands.push({ ...band });
    }
    return bands;
  });
}

// --- Intervals

function fusionner(
  intervalles: readonly Intervalle[],
  suit: (dernier: Intervalle, suivant: Intervalle) => boolean,
): Intervalle[] {
  const reunis: Intervalle[] = [];
  for (const { start, end } of [...intervalles].sort(parDebut)) {
    const dernier = reunis.at(-1);
    if (dernier && suit(dernier, { start, end })) dernier.end = Math.max(dernier.end, end);
    else reunis.push({ start, end });
  }
  return reunis;
}

export function mergeRanges(intervalles: readonly Intervalle[]): Intervalle[] {
  return fusionner(intervalles, (dernier, suivant) => suivant.start <= dernier.end);
}

/** The free pieces that the obstacles leave of a range. */
export function subtractRanges(range: Intervalle, obstacles: readonly Intervalle[]): Intervalle[] {
  return obstacles.reduce<Intervalle[]>(
    (pieces, obstacle) =>
      pieces.flatMap((piece) => {
        if (!seChevauchent(piece, obstacle)) return piece;
        const reste = [
          { start: piece.start, end: obstacle.start },
          { start: obstacle.end, end: piece.end },
        ];
        return reste.filter(({ start, end }) => end > start);
      }),
    [{ start: range.start, end: range.end }],
  );
}

export function applySmartBuffer(
  piece: Intervalle,
  busyBands: readonly BusyBand[],
  { bufferMin, brickMin }: SmartBuffer,
): Intervalle {
  const buffer = Math.max(0, bufferMin);
  const brick = brickMin > 0 ? brickMin : 60;
  const avant = busyBands.some(({ end }) => end === piece.start) ? buffer : 0;
  const apres = busyBands.some(({ start }) => start === piece.end) ? buffer : 0;
  const cours = (minutes: number) => Math.floor(minutes / brick);
  const length = piece.end - piece.start;
  if (cours(length - avant - apres) !== cours(length)) return piece;
  return { start: piece.start + avant, end: piece.end - apres };
}

/** Chunks that overlap stand side by side, each in the first lane that is free. They come sorted. */
export function assignLanes(chunks: readonly Morceau[]): GridChunk[] {
  const places: GridChunk[] = [];
  let groupe: GridChunk[] = [];
  /** Where each lane of the group ends. */
  let fins: number[] = [];
  const fermer = () => {
    for (const chunk of groupe) chunk.lanes = fins.length;
    places.push(...groupe);
    [groupe, fins] = [[], []];
  };
  for (const chunk of chunks) {
    if (chunk.start >= Math.max(...fins)) fermer();
    const libre = fins.findIndex((fin) => fin <= chunk.start);
    const lane = libre < 0 ? fins.length : libre;
    fins[lane] = chunk.end;
    groupe.push({ ...chunk, lane, lanes: 1 });
  }
  fermer();
  return places;
}

// --- Free times

interface Jour {
  dayAvailability: readonly DayWindow[];
  busyBands: readonly BusyBand[];
  infoBands: readonly InfoBand[];
  prayerIntervals: readonly Intervalle[];
  slotDuration: number;
  smartBuffer?: SmartBuffer | null;
  /** What takes the next day, counted from this one's midnight. */
  obstaclesApresMinuit: readonly Intervalle[];
}

/** The free time of one window, in lessons that begin every half hour at most. */
function decouper(window: DayWindow, obstacles: readonly Intervalle[], jour: Jour): Morceau[] {
  const { slotDuration, smartBuffer, busyBands } = jour;
  const step = Math.min(Math.max(slotDuration, MIN_CHUNK_STEP_MIN), MAX_CHUNK_STEP_MIN);
  const limite = window.bookableEndMin === undefined ? Infinity : JOUR;
  const range = { start: window.start, end: window.bookableEndMin ?? window.end };

  return subtractRanges(range, obstacles).flatMap<Morceau>((piece) => {
    const libre = smartBuffer ? applySmartBuffer(piece, busyBands, smartBuffer) : piece;
    const dernier = libre.end - slotDuration;
    if (dernier < libre.start) return [{ ...piece, ok: false }];
    const debuts: number[] = [];
    for (let debut = libre.start; debut <= dernier; debut += step) debuts.push(debut);
    // Where time is kept free beside a neighbour, one more lesson ends right before it.
    const ajuste = libre.start !== piece.start || libre.end !== piece.end;
    if (ajuste && !debuts.includes(dernier)) debuts.push(dernier);
    return debuts
      .filter((debut) => debut < limite)
      .map((debut) => ({ start: debut, end: debut + slotDuration, ok: true }));
  });
}

export function computeDayGrid(jour: Jour): DayGrid {
  const { dayAvailability, busyBands, infoBands, prayerIntervals, obstaclesApresMinuit } = jour;
  const availRanges = mergeRanges(dayAvailability);
  const visibles = <I extends Intervalle>(bands: readonly I[]): I[] =>
    availRanges.flatMap((range) =>
      bands
        .filter((band) => seChevauchent(band, range))
        .map((band) => ({ ...band, start: Math.max(band.start, range.start), end: Math.min(band.end, range.end) })),
    );

  const obstacles = [...prayerIntervals, ...busyBands, ...obstaclesApresMinuit].sort(parDebut);
  const chunks = new Map(
    dayAvailability
      .flatMap((window) => decouper(window, obstacles, jour))
      .map((chunk) => [`${chunk.start}-${chunk.end}-${chunk.ok}`, chunk]),
  );
  return {
    availRanges,
    prayerBands: visibles(prayerIntervals),
    busyBands: visibles(busyBands),
    infoBands: visibles(infoBands),
    chunks: assignLanes([...chunks.values()].sort(parDebut)),
  };
}

/** When a teacher is available on each weekday, from Sunday on. */
export function windowsByDay(availability: readonly AvailabilityWindow[]): DayWindow[][] {
  const windows: DayWindow[][] = Array.from({ length: 7 }, () => []);
  for (const { dayOfWeek, startHour, startMin, endHour, endMin } of availability) {
    const plage = intervalleHoraire(startHour, startMin, endHour, endMin);
    for (const { jour, debut, fin } of decouperAMinuit(dayOfWeek, startHour, startMin, endHour, endMin)) {
      const continuee = plage?.traverseMinuit && jour === dayOfWeek;
      windows[jour]?.push({ start: debut, end: fin, ...(continuee && { bookableEndMin: plage.fin }) });
    }
  }
  return windows;
}

/** A teacher's week by weekday, from Sunday on. All times are on one clock. */
export function computeWeekGrid({
  availability,
  busy,
  prayers,
  slotDuration,
  smartBuffer,
}: {
  availability: readonly AvailabilityWindow[];
  busy: readonly BusySlot[];
  prayers: readonly PrayerSlot[];
  slotDuration: number;
  smartBuffer?: SmartBuffer | null;
}): DayGrid[] {
  const prayerIntervals = toPrayerIntervals(prayers);
  const busyBands = buildBusyBands(busy);
  const infoBands = buildInfoBands(busy);
  return windowsByDay(availability).map((dayAvailability, jour) =>
    computeDayGrid({
      dayAvailability: dayAvailability.sort(parDebut),
      busyBands: busyBands[jour]!,
      infoBands: infoBands[jour]!,
      prayerIntervals,
      slotDuration,
      smartBuffer,
      obstaclesApresMinuit: [...busyBands[(jour + 1) % 7]!, ...prayerIntervals].map(lendemain),
    }),
  );
}
