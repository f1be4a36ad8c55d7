/*
 * Turns the stored ids of programmes, levels and exam parts into words for a reader, and level ids
 * into ranks that can be compared. A level id takes one of two paths: `localizeLevel` gives its
 * name, `rangNiveau` its number, and both try the preparatory levels first, then the numbered
 * series. `niveauNuvrelNumerique` narrows that rank to the centre's own scale, and
 * `niveauNuvrelDe` goes back from a place on it to an id. The tables are constants, so the
 * functions keep no state and need no order of calls.
 */
import { langueConnue, textPicker } from '../../l10n/langue';

export interface StudyProgram {
  id: string;
  /**
   * Absent from `other`, which belongs to neither subject.
   */
  matiere?: 'arabic' | 'quran';
  fr: string;
  en: string;
  ar: string;
  ru: string;
}

/**
 * `localizeProgram` takes the first entry with a given id, so ids must stay unique.
 */
export const STUDY_PROGRAMS: readonly StudyProgram[] = [
  {
    id: 'bayna_yadayk',
    matiere: 'arabic',
    fr: 'Al-Arabia bayna yadayk',
    en: 'Al-Arabia bayna yadayk',
    ar: 'العربية بين يديك',
    ru: 'Аль-Арабия байна ядайк',
  },
  {
    id: 'medina',
    matiere: 'arabic',
    fr: 'Méthode Médine',
    en: 'Medina method',
    ar: 'برنامج المدينة',
    ru: 'Мединский курс',
  },
  {
    id: 'nuvrel',
    matiere: 'arabic',
    fr: 'Programme Nuvrel',
    en: 'Nuvrel program',
    ar: 'برنامج نوفريل',
    ru: 'Программа Нуврел',
  },
  {
    id: 'riyad',
    matiere: 'arabic',
    fr: 'Programme Ar-Riyad',
    en: 'Ar-Riyad program',
    ar: 'برنامج الرياض',
    ru: 'Программа Ар-Рияд',
  },
  {
    id: 'asasi',
    matiere: 'arabic',
    fr: 'Al-Kitâb al-asâsi',
    en: 'Al-Kitab al-asasi',
    ar: 'الكتاب الأساسي',
    ru: 'Аль-Китаб аль-асаси',
  },
  {
    id: 'durus',
    matiere: 'arabic',
    fr: 'Durus al-lugha',
    en: 'Durus al-lugha',
    ar: 'دروس اللغة العربية',
    ru: 'Дурус аль-люга',
  },
  { id: 'fasih', matiere: 'arabic', fr: 'Al-Fasih', en: 'Al-Fasih', ar: 'الفصيح', ru: 'Аль-Фасих' },
  {
    id: 'silsila',
    matiere: 'arabic',
    fr: 'Silsilat al-lisan',
    en: 'Silsilat al-lisan',
    ar: 'سلاسل اللسان',
    ru: 'Сильсилят аль-лисан',
  },
  {
    id: 'tuhfa',
    matiere: 'quran',
    fr: 'Tuhfatul Atfal',
    en: 'Tuhfatul Atfal',
    ar: 'تحفة الأطفال',
    ru: 'Тухфатуль-атфаль',
  },
  { id: 'jazariyya', matiere: 'quran', fr: 'Al-Jazariyya', en: 'Al-Jazariyya', ar: 'الجزرية', ru: 'Аль-Джазария' },
  {
    id: 'quran_memo',
    matiere: 'quran',
    fr: 'Mémorisation Coran',
    en: 'Quran memorization',
    ar: 'حفظ القرآن',
    ru: 'Заучивание Корана',
  },
  {
    id: 'quran_revision',
    matiere: 'quran',
    fr: 'Révision Coran',
    en: 'Quran review',
    ar: 'مراجعة القرآن',
    ru: 'Повторение Корана',
  },
  { id: 'tajweed', matiere: 'quran', fr: 'Tajweed', en: 'Tajweed', ar: 'التجويد', ru: 'Таджвид' },
  { id: 'other', fr: 'Autre', en: 'Other', ar: 'أخرى', ru: 'Другое' },
];

/** The programmes that a teacher's mark may be for. */
export const PROGRAMMES_PROPOSES_NOTE: readonly string[] = ['nuvrel', 'medina', 'other'];

/**
 * `LIVRES_AR` holds one Arabic name for each of these numbers; the two lists grow together.
 */
export const LIVRES_MEDINE = [1, 2, 3, 4] as const;

/**
 * `ExamPart` is derived from this list, so a part added here doesn't compile until `PARTIES` names
 * it too.
 */
export const EXAM_PARTS = ['first_half', 'second_half', 'full'] as const;
export type ExamPart = (typeof EXAM_PARTS)[number];

const PARTIES: Record<ExamPart, { fr: string; en: string; ar: string; ru: string }> = {
  first_half: {
    fr: '1re moitié du niveau',
    en: 'First half of the level',
    ar: 'النصف الأول من المستوى',
    ru: 'Первая половина уровня',
  },
  second_half: {
    fr: '2e moitié du niveau',
    en: 'Second half of the level',
    ar: 'النصف الثاني من المستوى',
    ru: 'Вторая половина уровня',
  },
  full: { fr: 'Examen complet', en: 'Full exam', ar: 'اختبار كامل', ru: 'Полный экзамен' },
};

/** The scale of the centre's own programme: -2 and -1 prepare, 1 to 12 are its levels, 13 is its end. */
export type LevelScale = number;
/**
 * `NIVEAUX_NUVREL` stops at 12, so this place has a number but no id: `niveauNuvrelDe(13)` gives
 * null.
 */
export const PROGRAMME_COMPLETE: LevelScale = 13;

/** Names a level: "tamhidi_a", "niveau_3", "medina_livre_2", or the free text of another programme. */
export type LevelId = string;

/**
 * The order of the keys counts, as `NIVEAUX_NUVREL` begins with them. The scale has no 0: it goes
 * from -1 to 1.
 */
const TAMHIDI: Record<string, { rang: LevelScale; latin: string; ar: string }> = {
  tamhidi_a: { rang: -2, latin: 'Tamhidi A', ar: 'تمهيدي أ' },
  tamhidi_b: { rang: -1, latin: 'Tamhidi B', ar: 'تمهيدي ب' },
};
const LIVRES_AR = ['الكتاب الأول', 'الكتاب الثاني', 'الكتاب الثالث', 'الكتاب الرابع'];
const LIVRE = { fr: 'Livre', en: 'Book', ar: 'الكتاب', ru: 'Книга' };
const NIVEAU = { fr: 'Niveau', en: 'Level', ar: 'المستوى' };

/** Those of the centre's own programme, in their order. */
export const NIVEAUX_NUVREL: readonly LevelId[] = [
  ...Object.keys(TAMHIDI),
  ...Array.from({ length: 12 }, (_, rang) => `niveau_${rang + 1}`),
];

/**
 * A level may be free text, and `hasOwn` keeps a word such as "constructor" from finding what
 * every object inherits.
 */
const tamhidi = (level: string) => (Object.hasOwn(TAMHIDI, level) ? TAMHIDI[level] : undefined);

/**
 * "medina_livre_2" gives a book with number 2, "niveau_3" a level with number 3. The whole id must
 * fit, otherwise the result is null. The number's range isn't checked: "niveau_40" reads as 40.
 */
function lireNumero(level: string): { livre: boolean; numero: number } | null {
  const [, serie, numero] = /^(niveau|medina_livre)_(\d+)$/.exec(level) ?? [];
  return serie ? { livre: serie === 'medina_livre', numero: Number(numero) } : null;
}

export function localizeLevel(level: LevelId | null | undefined, lang = 'fr'): string {
  if (!level) return '';
  const preparatoire = tamhidi(level);
  if (preparatoire) return lang === 'ar' ? preparatoire.ar : preparatoire.latin;
  const lu = lireNumero(level);
  if (!lu) return level;
  const { livre, numero } = lu;
  // Arabic spells out the books it has names for: `medina_livre_2` takes the entry at index 1. A
  // fifth book finds none and falls through to the word and its number, as does `niveau_3`, "Level
  // 3" in English.
  return (lang === 'ar' && livre && LIVRES_AR[numero - 1]) || `${textPicker(livre ? LIVRE : NIVEAU, lang)} ${numero}`;
}

export function localizeProgram(
  programId: string | null | undefined,
  label: string | null | undefined,
  lang = 'fr',
): string {
  // Only `other` lets the label win over the catalogue. A known id ignores its label, and an
  // unknown one shows the label, else the id itself.
  if (programId === 'other' && label) return label;
  const programme = STUDY_PROGRAMS.find(({ id }) => id === programId);
  return programme ? textPicker(programme, lang) : label || programId || '';
}

export function partieDExamen(part: unknown): ExamPart | null {
  // Gives back the list's own entry, so any stored value is narrowed to an `ExamPart` without a
  // cast.
  return EXAM_PARTS.find((connue) => connue === part) ?? null;
}

export function localizeExamPart(part: string | null | undefined, lang = 'fr'): string {
  const connue = partieDExamen(part);
  return connue ? textPicker(PARTIES[connue], langueConnue(lang)) : '';
}

/** The parts that close a level. */
export function partieCloture(part: string | null | undefined): boolean {
  // The first half alone leaves the level open, and so does null or an unknown part.
  return part === 'second_half' || part === 'full';
}

/** The place of a level among those of its programme; null for a free text. */
export function rangNiveau(level: LevelId | null | undefined): number | null {
  const propre = (level ?? '').trim();
  // "tamhidi_a" gives -2, "niveau_3" and "medina_livre_3" both give 3: ranks compare only within
  // one series.
  return tamhidi(propre)?.rang ?? lireNumero(propre)?.numero ?? null;
}

/** The place of a level on the centre's own scale. */
export function niveauNuvrelNumerique(level: LevelId | null | undefined): LevelScale | null {
  // "medina_livre_2" has a rank but no place here, so it gives null. A preparatory level isn't
  // read by `lireNumero` and passes on: "tamhidi_b" gives -1.
  return level && !lireNumero(level)?.livre ? rangNiveau(level) : null;
}

/** The level at a place of that scale. */
export function niveauNuvrelDe(scale: LevelScale | null): LevelId | null {
  // Searches by rank, so it stays the inverse of the function above: -1 gives "tamhidi_b", 0 and
  // null match nothing.
  return NIVEAUX_NUVREL.find((level) => niveauNuvrelNumerique(level) === scale) ?? null;
}
