/*
 * Turns a structured record into titled sections of text lines in the language asked for.
 * buildTrackingSections is the entry: it gathers the general lines, then the passages of a Quran
 * record or the page blocks and exam of an Arabic one, then the remarks, and drops sections that
 * ended up without a line. Passages, blocks, marks and exams all go through `ligne`, which keeps
 * the pieces apart and also joins them into one text. Blank values are trimmed away on the way, so
 * half-filled records give shorter lines, not empty labels.
 */
import { SURAHS } from '../../programme/catalogues/surahs';
import { trackingLevelLabel } from '../../programme/levels/program-levels';
import { appreciationLabel, trackingLabel } from './tracking-labels';
import {
  type ArabicTracking,
  blockHasContent,
  examHasContent,
  filledQuranEntries,
  isSurahRange,
  type PageBlock,
  type QuranEntry,
  type TrackingV2,
  usesMainBook,
} from './tracking-record';

export interface TrackingLine {
  titre: string;
  /** The whole line as one text. */
  valeur: string;
  /**
   * The pieces of the line without its mark. Remarks leave this empty and carry their text in
   * `valeur`, so a reader of `parts` alone would miss them.
   */
  parts: string[];
  appreciation?: { cle: string; libelle: string };
}

export interface TrackingSection {
  partie: 'general' | 'today' | 'homework' | 'exam' | 'remarks';
  /** Empty for the general lines at the top. */
  section: string;
  lignes: TrackingLine[];
}

type Valeur = string | number | null | undefined;

/**
 * A number 0 survives as '0', because ?? replaces null and undefined but not other falsy values.
 */
const propre = (valeur: Valeur) => String(valeur ?? '').trim();

function ligne(titre: string, parts: string[], appreciation: string | null | undefined, lang: string): TrackingLine {
  const mention = appreciation ? { cle: appreciation, libelle: appreciationLabel(appreciation, lang) } : undefined;
  // The label of the mark joins the text but not `parts`: parts ['a', 'b'] with a mark labelled
  // 'c' give 'a · b · c', and `parts` still has two pieces.
  const valeur = [...parts, ...(mention ? [mention.libelle] : [])].join(' · ');
  return { titre, valeur, parts, ...(mention && { appreciation: mention }) };
}

/** "الفاتحة (1)": Arabic in every language. */
export function surahLabel(n: Valeur): string {
  // Surah '1' reads index 0. Null becomes index -1 and a word becomes NaN; neither finds an entry,
  // so the label is empty.
  const surah = SURAHS[Number(n) - 1];
  return surah ? `${surah.name} (${surah.number})` : '';
}

export function rangeText(from: Valeur, to: Valeur): string {
  // The Set folds equal ends: 4 and 4 give '4', 4 and 7 give '4 → 7', and a lone end stands by
  // itself without an arrow.
  return [...new Set([propre(from), propre(to)].filter(Boolean))].join(' → ');
}

export function trackingBlockLine(
  block: PageBlock | null | undefined,
  titre: string,
  lang: string,
): TrackingLine | null {
  if (!block || !blockHasContent(block)) return null;
  const regle = propre(block.rule);
  const pages = (block.pages ?? []).map(({ from, to }) => rangeText(from, to)).filter(Boolean);
  // The word for pages stands before the first range alone; later ranges follow as bare numbers.
  const parts = [
    ...(regle ? [`${trackingLabel('rule', lang)} : ${regle}`] : []),
    ...pages.map((plage, rang) => (rang === 0 ? `${trackingLabel('pages', lang)} ${plage}` : plage)),
  ];
  return ligne(titre, parts, null, lang);
}

/** One line for each passage that says something. */
export function quranEntryLines(entries: QuranEntry[] | null | undefined, titre: string, lang: string): TrackingLine[] {
  const mot = (cle: 'surah' | 'surahs' | 'verse' | 'verses' | 'juz') => trackingLabel(cle, lang);
  return filledQuranEntries(entries).map((entree) => {
    const [debut, fin] = [surahLabel(entree.surah), surahLabel(entree.surahTo)];
    const [de, a] = [propre(entree.verseFrom), propre(entree.verseTo)];
    const juz = propre(entree.juz) && `${mot('juz')} ${propre(entree.juz)}`;
    let parts: string[];
    // A last surah that is unknown or the same as the first falls through to the single form, so
    // 18 to 18 reads as one surah with its verses.
    if (isSurahRange(entree) && fin && fin !== debut) {
      const avecVerset = (sourate: string, verset: string) =>
        sourate && verset ? `${sourate} ${mot('verse')} ${verset}` : sourate;
      // In a range, each verse belongs to its own surah: the first verse goes with the start, the
      // last with the end. A start without a known surah shows as '…'.
      parts = [`${mot('surahs')} : ${avecVerset(debut, de) || '…'} → ${avecVerset(fin, a)}`, juz];
    } else {
      const versets = rangeText(de, a);
      parts = [debut && `${mot('surah')} : ${debut}`, juz, versets && `${mot('verses')} ${versets}`];
    }
    // A passage that has just a mark passes the content check with no pieces at all; its line then
    // consists of the mark's label.
    return ligne(titre, parts.filter(Boolean), entree.appreciation, lang);
  });
}

/** What a structured record says, section by section; a section without a line is left out. */
export function buildTrackingSections(record: TrackingV2, lang: string): TrackingSection[] {
  const mot = (cle: Parameters<typeof trackingLabel>[0]) => trackingLabel(cle, lang);
  const general: TrackingLine[] = record.appreciation
    ? [ligne(mot('appreciation'), [], record.appreciation, lang)]
    : [];
  // This section holds the `general` array itself, not a copy, so the programme and level pushed
  // further down still appear in it.
  const sections: TrackingSection[] = [{ partie: 'general', section: '', lignes: general }];

  if (record.kind === 'coran') {
    const passages = (partie: typeof record.today | undefined) => [
      ...quranEntryLines(partie?.memo, mot('memo'), lang),
      ...quranEntryLines(partie?.review, mot('review'), lang),
    ];
    sections.push({ partie: 'today', section: mot('todayCoran'), lignes: passages(record.today) });
    sections.push({ partie: 'homework', section: mot('homeworkCoran'), lignes: passages(record.homework) });
  } else {
    if (record.program) general.push(ligne(mot('program'), [record.program], null, lang));
    if (record.level) general.push(ligne(mot('level'), [trackingLevelLabel(record.level, lang)], null, lang));
    sections.push(...sectionsArabe(record, lang));
  }
  const remarques = [record.remarks, record.studentMessage].map(propre).filter(Boolean);
  sections.push({
    partie: 'remarks',
    section: mot('remarks'),
    lignes: remarques.map((valeur) => ({ titre: '', valeur, parts: [] })),
  });
  return sections.filter(({ lignes }) => lignes.length > 0);
}

function sectionsArabe(record: ArabicTracking, lang: string): TrackingSection[] {
  const mot = (cle: Parameters<typeof trackingLabel>[0]) => trackingLabel(cle, lang);
  const { today, homework, review, exam } = record;
  const texte = mot(usesMainBook(record) ? 'mainBook' : 'text');
  // A block without content gives null, which ?? [] turns into nothing for flatMap to add.
  const blocs = (...paires: [PageBlock | undefined, string][]) =>
    paires.flatMap(([bloc, titre]) => trackingBlockLine(bloc, titre, lang) ?? []);
  const titreExamen = propre(exam?.title);
  // An exam with a mark but no title still gets its line, with empty `parts`.
  const examen = examHasContent(exam)
    ? [ligne(mot('examTitle'), titreExamen ? [titreExamen] : [], exam?.appreciation, lang)]
    : [];
  return [
    {
      partie: 'today',
      section: mot('todayArabe'),
      lignes: blocs([today?.text, texte], [today?.rules, mot('rules')], [review, mot('review')]),
    },
    {
      partie: 'homework',
      section: mot('homeworkArabe'),
      lignes: blocs([homework?.text, texte], [homework?.rules, mot('rules')]),
    },
    { partie: 'exam', section: mot('exam'), lignes: examen },
  ];
}
