import { textPicker } from '../../l10n/langue';
import { TRACKING_PROGRAMMES } from '../../programme/catalogues/study-catalogues';
import type { LibraryBook, ProgramLevel } from '../../programme/library/library-catalogue';
import { libraryLevelLabel } from '../../programme/library/library-catalogue';
import type { PageRange, TrackingData } from '../records/tracking-record';

/** The pages that were read of each book. */
export interface ReadingSection {
  text?: PageRange[] | null;
  rules?: PageRange[] | null;
}

export type PagesLues = 'study' | 'revision' | 'homework';
export type SectionLecture = PagesLues | 'exam_done' | 'exam_next' | 'comments';
export type ExamResult = (typeof EXAM_RESULTS)[number]['id'];

/** The record of a lesson in a reading programme. Only the parts in `sections` were meant to be filled in. */
export interface SuiviLecture extends Partial<Record<PagesLues, ReadingSection | null>> {
  program?: string | null;
  /** In the centre's own programme */
  level?: string | number | null;
  /** In the others */
  book_number?: string | number | null;
  sections?: Partial<Record<SectionLecture, boolean>> | null;
  exam_done?: {
    level?: string;
    result?: ExamResult;
    next_text_book_id?: string;
    next_text_book_title?: string;
    next_rules_book_id?: string;
    next_rules_book_title?: string;
  } | null;
  exam_next?: { level?: string; book_id?: string; book_title?: string } | null;
  /** The teacher's word to the student, in Arabic. */
  consigne_ar?: string | null;
  comments?: string | null;
}

interface Libelle {
  fr: string;
  en: string;
  ar: string;
}

export const READING_PROGRAMMES: readonly (Libelle & { key: string })[] = [
  ...TRACKING_PROGRAMMES,
  {
    key: 'avance',
    fr: 'Programme avancé (ouvrage)',
    en: 'Advanced programme (book)',
    ar: 'البرنامج المتقدم (كتاب)',
  },
];

/** No longer offered; older records name it. */
const ENFANTS_SAOUDIEN = {
  key: 'saoudien_enfants',
  fr: 'Programme saoudien pour enfants',
  en: 'Saudi children program',
  ar: 'البرنامج السعودي للأطفال',
};

export const EXAM_RESULTS = [
  { id: 'reussi', fr: 'Réussi', en: 'Passed', ar: 'ناجح' },
  { id: 'a_revoir', fr: 'À revoir', en: 'To review', ar: 'بحاجة لمراجعة' },
  { id: 'non_valide', fr: 'Non validé', en: 'Not passed', ar: 'غير مُجتاز' },
] as const;

/** Arabic or English; every other language reads French. */
export const motDe = ({ fr, en, ar }: Libelle, lang: string) => textPicker({ fr, en, ar }, lang);

export function programmeLabel(id: string | null | undefined, lang: string): string {
  const connu = [...READING_PROGRAMMES, ENFANTS_SAOUDIEN].find(({ key }) => key === id);
  return connu ? motDe(connu, lang) : (id ?? '');
}

export function sectionsDuProgramme(program: string): SectionLecture[] {
  return ['study', 'revision', 'homework', ...(program === 'nuvrel' ? EXAMENS : (['comments'] as const))];
}
const EXAMENS = ['exam_done', 'exam_next'] as const;

/** The parts of a record belong to its programme: with another one it begins anew. */
export function changerProgramme(suivi: TrackingData, program: string): TrackingData {
  return suivi.program ? { program, sections: {} } : { ...suivi, program };
}

/** In Arabic, what is missing before the record can be saved. */
export function validerSuiviLecture(data: TrackingData): string | null {
  const { program, level, book_number, sections, exam_done, exam_next } = data as SuiviLecture;
  if (!program) return 'اختر البرنامج المدروس.';
  if (program === 'nuvrel') {
    if (!level) return 'اختر المستوى.';
  } else if (!String(book_number ?? '').trim()) return 'أدخل رقم الكتاب.';
  if (sections?.exam_done && !exam_done?.result) return 'أدخل نتيجة الامتحان.';
  if (sections?.exam_next && !exam_next?.level) return 'اختر مستوى الامتحان المبرمج.';
  return null;
}

// --- The books of the next stage

const CURSUS: Partial<Record<string, string>> = { nuvrel: 'Nuvrel', medine: 'Médine', riyad: 'Riyad', other: 'Autres' };

export interface GroupeDeLivres {
  /** Null: classified under no level. */
  niveau: string | null;
  livres: LibraryBook[];
}

/** The manuals for one use, under each level that has some; a book of several levels stands under each. */
export function livresParNiveau(
  books: readonly LibraryBook[],
  levels: readonly ProgramLevel[],
  role: 'main' | 'rules',
  lang: string,
): GroupeDeLivres[] {
  const duRole = books.filter(({ docRole, isPrimary }) => (docRole ?? (isPrimary ? 'main' : null)) === role);
  const parNiveau = levels
    .toSorted((a, b) => (a.cursus === b.cursus ? a.position - b.position : a.cursus < b.cursus ? -1 : 1))
    .map((level) => ({
      niveau: `${CURSUS[level.cursus] ?? ''} ${libraryLevelLabel(level, lang)}`.trim(),
      livres: duRole.filter(({ levelCodes }) => levelCodes.includes(level.code)),
    }));
  const sansNiveau = { niveau: null, livres: duRole.filter(({ levelCodes }) => levelCodes.length === 0) };
  return [...parNiveau, sansNiveau].filter(({ livres }) => livres.length > 0);
}
