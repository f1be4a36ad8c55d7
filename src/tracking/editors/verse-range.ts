import { chiffresLatins } from '../../core/text/digits';
import { HIZB_LABELS, JUZ_LABELS } from '../../l10n/quran';
import { SURAHS } from '../../programme/catalogues/surahs';
import { surahVerseCount } from '../records/tracking-record';
import { surahLabel } from '../records/tracking-sections';
import { type VersetsFaux, versetsFaux } from './quran-passage';

export type PortionKind = 'sourate' | 'juz' | 'hizb';

/** A portion of the Quran in a template's record: its label stands under the name of its kind. */
export type VerseRangeRow = Partial<Record<PortionKind, string>> & {
  /** Older rows lack it. */
  kind?: PortionKind;
  from?: string;
  to?: string;
};

export const PORTION_LABELS: Record<PortionKind, readonly string[]> = {
  sourate: SURAHS.map(({ number }) => surahLabel(number)),
  juz: JUZ_LABELS,
  hizb: HIZB_LABELS,
};

const genre = (row: VerseRangeRow): PortionKind => row.kind ?? (row.juz ? 'juz' : 'sourate');

export function quranRowLabel(row: VerseRangeRow): string {
  return row[genre(row)] ?? '';
}

export function quranRowKey(row: VerseRangeRow): string {
  return `${genre(row)}:${quranRowLabel(row)}`;
}

/** Takes a portion off the list, or puts it at the end. */
export function togglePortion(rows: readonly VerseRangeRow[], kind: PortionKind, label: string): VerseRangeRow[] {
  const portion: VerseRangeRow = { kind, [kind]: label };
  const autres = rows.filter((row) => quranRowKey(row) !== quranRowKey(portion));
  return autres.length < rows.length ? autres : [...rows, portion];
}

/** "الناس (114)" has six; a juz' or a hizb has none of its own. */
export function verseCountOfSurahLabel(label: string | undefined): number | null {
  const numero = /\((\d+)\)\s*$/.exec(label ?? '')?.[1];
  return numero ? surahVerseCount(numero) : null;
}

export function rowFaux({ sourate, from, to }: VerseRangeRow): VersetsFaux | null {
  const versets = verseCountOfSurahLabel(sourate);
  return versetsFaux(from, to, [versets, versets]);
}

export function findPortions(labels: readonly string[], search: string): readonly string[] {
  const cherche = chiffresLatins(search.trim());
  return labels.filter((label) => label.includes(cherche));
}
