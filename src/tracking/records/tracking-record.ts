import { normalizeSearchText } from '../../core/text/search-match';
import { CHILDREN_PROGRAMME_NAME } from '../../programme/catalogues/study-catalogues';
import { SURAHS } from '../../programme/catalogues/surahs';
import { isSaffLevel } from '../../programme/levels/program-levels';

export type TrackingKind = 'coran' | 'arabe';

/** A passage of the Quran. Numbers are kept as they were typed, as text; old records also hold numbers. */
export interface QuranEntry {
  surah?: string | number | null;
  /** The last surah of a passage over several. */
  surahTo?: string | number | null;
  juz?: string | null;
  verseFrom?: string | number | null;
  verseTo?: string | number | null;
  appreciation?: string | null;
}

export interface PageRange {
  from?: string | number | null;
  to?: string | number | null;
}

export interface PageBlock {
  rule?: string | null;
  pages?: PageRange[];
}

export interface TrackingExam {
  title?: string | null;
  appreciation?: string | null;
}

interface Commun {
  v: 2;
  appreciation?: string | null;
  remarks?: string | null;
  /** Of a lesson with others: what the teacher says to this student alone. */
  studentMessage?: string | null;
}

export interface QuranPassages {
  memo: QuranEntry[];
  review: QuranEntry[];
}

export interface QuranTracking extends Commun {
  kind: 'coran';
  today: QuranPassages;
  homework: QuranPassages;
}

export interface ArabicPages {
  text: PageBlock;
  rules: PageBlock;
}

export interface ArabicTracking extends Commun {
  kind: 'arabe';
  program?: string | null;
  level?: string | null;
  today: ArabicPages;
  homework: ArabicPages;
  review?: PageBlock;
  exam?: TrackingExam;
}

export type TrackingV2 = QuranTracking | ArabicTracking;

/** A record of any format: structured, of a reading programme, or the values of a template's fields. */
export type TrackingData = Record<string, unknown>;

export const JUZ_LIST: readonly string[] = Array.from({ length: 30 }, (_, rang) => String(rang + 1));

export function isTrackingV2(data: unknown): data is TrackingV2 {
  const record = data as { v?: unknown; kind?: unknown } | null | undefined;
  return typeof record === 'object' && record?.v === 2 && (record.kind === 'arabe' || record.kind === 'coran');
}

const SUJETS_CORAN = new RegExp(
  ['coran', 'qur', 'قرآن', 'tajwid', 'tajweed', 'تجويد'].map(normalizeSearchText).join('|'),
);

export function trackingKindForSubject(subject: string | null | undefined): TrackingKind {
  return SUJETS_CORAN.test(normalizeSearchText(subject)) ? 'coran' : 'arabe';
}

export function emptyTrackingV2(kind: TrackingKind): TrackingV2 {
  const passages = (): QuranPassages => ({ memo: [{}], review: [{}] });
  const pages = (): ArabicPages => ({ text: { pages: [{}] }, rules: { pages: [{}] } });
  return kind === 'coran'
    ? { v: 2, kind, today: passages(), homework: passages() }
    : { v: 2, kind, today: pages(), homework: pages() };
}

const estRempli = (value: unknown) => String(value ?? '').trim() !== '';

export function quranEntryHasContent(entry: QuranEntry | null | undefined): boolean {
  return (
    !!entry &&
    [entry.surah, entry.surahTo, entry.juz, entry.verseFrom, entry.verseTo, entry.appreciation].some(estRempli)
  );
}

export function filledQuranEntries(entries: QuranEntry[] | null | undefined): QuranEntry[] {
  return (entries ?? []).filter(quranEntryHasContent);
}

export function blockHasContent(block: PageBlock | null | undefined): boolean {
  return (
    !!block && (estRempli(block.rule) || (block.pages ?? []).some(({ from, to }) => estRempli(from) || estRempli(to)))
  );
}

export function examHasContent(exam: TrackingExam | null | undefined): boolean {
  return !!exam && (estRempli(exam.title) || Boolean(exam.appreciation));
}

/** Whether the teacher has written anything. The programme and the level alone say nothing of the lesson. */
export function hasTrackingContent(record: TrackingV2): boolean {
  if (estRempli(record.remarks) || record.appreciation) return true;
  const { today, homework } = record;
  if (record.kind === 'coran') {
    const passages = [today, homework] as Partial<QuranPassages>[];
    return passages.some((partie) =>
      [partie?.memo, partie?.review].some((liste) => filledQuranEntries(liste).length > 0),
    );
  }
  const parties = [today, homework] as Partial<ArabicPages>[];
  const blocs = [...parties.flatMap((partie) => [partie?.text, partie?.rules]), record.review];
  return blocs.some(blockHasContent) || examHasContent(record.exam);
}

/** What a new tracking takes over from an earlier one: what was planned, not how it went. */
export function trackingPlanCopy(data: unknown): TrackingV2 | null {
  if (!isTrackingV2(data)) return null;
  if (data.kind === 'coran') {
    const entree = ({ surah, surahTo, juz, verseFrom, verseTo }: QuranEntry): QuranEntry => ({
      surah,
      ...(surahTo !== undefined && { surahTo }),
      juz,
      verseFrom,
      verseTo,
    });
    const liste = (entrees: QuranEntry[] | undefined) => (entrees?.length ? entrees.map(entree) : [{}]);
    const passages = (partie: Partial<QuranPassages> | undefined) => ({
      memo: liste(partie?.memo),
      review: liste(partie?.review),
    });
    return { v: 2, kind: 'coran', today: passages(data.today), homework: passages(data.homework) };
  }
  const bloc = (source: PageBlock | undefined): PageBlock => ({
    rule: source?.rule,
    pages: source?.pages?.length ? source.pages.map((plage) => ({ ...plage })) : [{}],
  });
  const pages = (partie: Partial<ArabicPages> | undefined) => ({
    text: bloc(partie?.text),
    rules: bloc(partie?.rules),
  });
  const { program, level } = data;
  return { v: 2, kind: 'arabe', program, level, today: pages(data.today), homework: pages(data.homework) };
}

/** The children's series has one main book in place of a text book. */
export function usesMainBook(record: { program?: string | null; level?: string | null } | null | undefined): boolean {
  return !!record && (record.program === CHILDREN_PROGRAMME_NAME || isSaffLevel(record.level));
}

/**
 * What the teacher saw of a record: its form hides the rules book beside a main book, and revision and exam beside the
 * others. They may still hold what was written before the programme was changed.
 */
export function visibleParts(record: TrackingV2): TrackingV2 {
  if (record.kind === 'coran') return record;
  if (!usesMainBook(record)) {
    const { review: _, exam: __, ...shown } = record;
    return shown;
  }
  const { rules } = emptyTrackingV2('arabe').today as ArabicPages;
  return { ...record, today: { ...record.today, rules }, homework: { ...record.homework, rules } };
}

export function surahVerseCount(surah: string | number | null | undefined): number | null {
  return SURAHS[Number(surah) - 1]?.verses ?? null;
}

export function isSurahRange(entry: QuranEntry | null | undefined): boolean {
  return entry?.surahTo !== undefined && entry.surahTo !== null;
}
