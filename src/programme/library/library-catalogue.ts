/*
 * Defines the codes, labels and record shapes that the library is built on, and turns them into
 * text for a reader. Each catalogue maps stored codes to labels, with French required and the
 * other languages optional. The functions at the end read either a catalogue or a record: a book's
 * own translation comes first, then its base text or a word from a catalogue. The order of keys in
 * `TEST_TYPES` and `DOC_ROLES` is significant, because the level library makes its groups from
 * them in that order.
 */
import { type Langue, textPicker } from '../../l10n/langue';
import type { BookMethod } from '../catalogues/study-catalogues';
import type { LevelScale } from '../levels/study-programs';

/** What the library calls a thing. Spanish stands where a student may read it. */
export type CatalogueLabel = Partial<Record<Langue, string>> & { fr: string };
/**
 * Every code of `K` needs an entry, so a code added to a union doesn't compile until it has its
 * label and icon.
 */
type Catalogue<K extends string> = Readonly<Record<K, CatalogueLabel & { icon: string }>>;

export type ProgramType = 'general' | 'avance' | 'enfant';
/**
 * Has no icons, so it is typed apart from `Catalogue`.
 */
export const PROGRAM_TYPES: Readonly<Record<ProgramType, CatalogueLabel>> = {
  general: {
    fr: 'Programme général',
    en: 'General programme',
    ar: 'البرنامج العام',
    ru: 'Общая программа',
    es: 'Programa general',
  },
  avance: {
    fr: 'Programme avancé',
    en: 'Advanced programme',
    ar: 'البرنامج المتقدم',
    ru: 'Продвинутая программа',
    es: 'Programa avanzado',
  },
  enfant: { fr: 'Programme enfants', en: "Children's programme", ar: 'برنامج الأطفال', ru: 'Детская программа' },
};

/** The series of books that a level follows. */
export type Collection = 'nuvrel' | 'medine' | 'riyad' | 'other' | 'lughati';
export const COLLECTIONS: Catalogue<Collection> = {
  nuvrel: {
    icon: '🏛️',
    fr: "Livres de l'Institut Nuvrel",
    en: 'Nuvrel Institute books',
    ar: 'كتب معهد نوفريل',
    ru: 'Книги института Nuvrel',
    es: 'Libros del Instituto Nuvrel',
  },
  medine: {
    icon: '🕌',
    fr: 'Livres de Médine',
    en: 'Madinah books',
    ar: 'كتب المدينة',
    ru: 'Мединские книги',
    es: 'Libros de Medina',
  },
  riyad: {
    icon: '📗',
    fr: 'Livres de Riyad',
    en: 'Riyadh books',
    ar: 'كتب الرياض',
    ru: 'Книги Эр-Рияда',
    es: 'Libros de Riad',
  },
  other: {
    icon: '📘',
    fr: 'Autres manuels',
    en: 'Other textbooks',
    ar: 'كتب أخرى',
    ru: 'Другие учебники',
    es: 'Otros manuales',
  },
  lughati: {
    icon: '🎒',
    fr: 'Lughati (primaire saoudien)',
    en: 'Lughati (Saudi primary)',
    ar: 'لغتي (المرحلة الابتدائية)',
    ru: 'Лугати (начальная школа)',
  },
};

/**
 * A level's status depends on `mid_level` and `final_level` papers alone. The other types are
 * listed with the level but change nothing in it.
 */
export type TestType = 'start_level' | 'mid_level' | 'final_level' | 'retake' | 'placement';
/** One that isn't in the catalogue counts as the level's last test. */
export const testTypeOf = (stored: string | null): TestType =>
  stored && Object.hasOwn(TEST_TYPES, stored) ? (stored as TestType) : 'final_level';

/** In the order of a level's tests. */
export const TEST_TYPES: Catalogue<TestType> = {
  start_level: {
    icon: '🚩',
    fr: 'Examen de début de niveau',
    en: 'Start-of-level exam',
    ar: 'اختبار بداية المستوى',
    ru: 'Экзамен начала уровня',
    es: 'Examen de inicio de nivel',
  },
  mid_level: {
    icon: '📝',
    fr: 'Examen de milieu de niveau',
    en: 'Mid-level exam',
    ar: 'اختبار منتصف المستوى',
    ru: 'Экзамен середины уровня',
    es: 'Examen de mitad de nivel',
  },
  final_level: {
    icon: '🏁',
    fr: 'Examen de fin de niveau',
    en: 'End-of-level exam',
    ar: 'اختبار نهاية المستوى',
    ru: 'Экзамен конца уровня',
    es: 'Examen de fin de nivel',
  },
  retake: {
    icon: '🔁',
    fr: 'Examen de rattrapage',
    en: 'Retake exam',
    ar: 'اختبار التعويض',
    ru: 'Пересдача',
    es: 'Examen de recuperación',
  },
  placement: {
    icon: '🎯',
    fr: 'Test de niveau',
    en: 'Placement test',
    ar: 'اختبار تحديد المستوى',
    ru: 'Тест на определение уровня',
    es: 'Prueba de nivel',
  },
};

export type DocRole = 'main' | 'rules' | 'explanation' | 'board' | 'daily_plan' | 'word_table';
/** In the order of a level's documents. */
export const DOC_ROLES: Catalogue<DocRole> = {
  main: {
    icon: '📖',
    fr: 'Livre principal du niveau',
    en: 'Main book of the level',
    ar: 'الكتاب الأساسي للمستوى',
    ru: 'Основная книга уровня',
  },
  rules: { icon: '📐', fr: 'Livre des règles', en: 'Rules book', ar: 'كتاب القواعد', ru: 'Книга правил' },
  explanation: {
    icon: '🗂️',
    fr: "Tableau d'explication du niveau",
    en: 'Level explanation board',
    ar: 'جدول شرح المستوى',
    ru: 'Таблица разъяснения уровня',
  },
  board: { icon: '🧩', fr: 'Tableau pédagogique', en: 'Teaching board', ar: 'جدول تربوي', ru: 'Учебная таблица' },
  daily_plan: {
    icon: '🗓️',
    fr: 'Répartition des cours par jour',
    en: 'Day-by-day course plan',
    ar: 'توزيع الحصص على الأيام',
    ru: 'Распределение занятий по дням',
  },
  word_table: { icon: '📝', fr: 'Tableau de mots', en: 'Word table', ar: 'جدول الكلمات', ru: 'Таблица слов' },
};

/** What a book is for the student who was given it. */
export type AssignmentRole = 'main' | 'complementary' | 'other';
/**
 * `main` and `complementary` are also values of a book's `docRole`, but with another meaning: here
 * they tell what the book is for one student.
 */
export const ASSIGNMENT_ROLES: Catalogue<AssignmentRole> = {
  main: {
    icon: '📖',
    fr: 'Manuel principal',
    en: 'Main textbook',
    ar: 'الكتاب الأساسي',
    ru: 'Основной учебник',
    es: 'Manual principal',
  },
  complementary: {
    icon: '📚',
    fr: 'Manuel complémentaire',
    en: 'Complementary textbook',
    ar: 'كتاب مكمّل',
    ru: 'Дополнительный учебник',
    es: 'Manual complementario',
  },
  other: {
    icon: '📄',
    fr: 'Autre support',
    en: 'Other material',
    ar: 'دعم آخر',
    ru: 'Другой материал',
    es: 'Otro material',
  },
};

/** The attempts that a student has at one test paper. */
export const MAX_TENTATIVES = 2;

/** A level of a programme, as the office keeps it. */
export interface ProgramLevel {
  id: string;
  programType: ProgramType;
  /**
   * A level of `other` also takes the books that have no collection.
   */
  cursus: Collection;
  /** Named by the level's books, lessons and attempts. */
  code: string;
  labelFr: string;
  /**
   * Null or empty: Arabic readers get `labelFr`.
   */
  labelAr: string | null;
  position: number;
  /**
   * Several levels may share a place; `findLevelByScale` then prefers the general programme. Null
   * keeps the level out of that search.
   */
  scaleValue: LevelScale | null;
  /** The subjects taught in it. */
  modules: string[];
}

/** A book or a test paper, with its place in the programme. */
export interface LibraryBook {
  id: string;
  title: string;
  description: string | null;
  kind: 'manual' | 'test';
  /**
   * Null counts as `general` when books are matched to a level.
   */
  programType: ProgramType | null;
  collection: Collection | null;
  /**
   * Compared with `ProgramLevel.code`. One book may serve several levels; with an empty list it
   * appears in none.
   */
  levelCodes: string[];
  /** Of the advanced programme: the key of an `ADVANCED_SUBJECTS` entry. */
  subject: string | null;
  method: BookMethod | null;
  testType: TestType | null;
  bookPart: 'first_half' | 'second_half' | null;
  /** 2: the paper of a second attempt. */
  attemptNo: number | null;
  /**
   * `complementary` has no entry in `DOC_ROLES`: the level library files it under `word_table`.
   */
  docRole: DocRole | 'complementary' | null;
  /**
   * A book without one is shown whichever module is chosen.
   */
  moduleLabel: string | null;
  /**
   * Orders the word tables of a level; those without a number come last, and equal numbers go by
   * title.
   */
  lessonNo: number | null;
  pageLabel: string | null;
  /**
   * Read only when `docRole` is null: true files the book under `main`, false under `word_table`.
   */
  isPrimary: boolean;
  coverUrl: string | null;
  downloadUrl: string | null;
  pageCount: number | null;
  category: string | null;
  createdAt: string;
  /**
   * By language code. A language may be absent, so each lookup has to allow for undefined.
   */
  translations: Partial<Record<string, BookTranslation>>;
}

/**
 * Each field falls back by itself: a translated title can stand beside an untranslated
 * description.
 */
interface BookTranslation {
  title?: string;
  description?: string;
  lessonLabel?: string;
  pageLabel?: string;
}

// --- Labels

/** French where the language has none. */
export function catalogueLabel(labels: CatalogueLabel, lang: string): string {
  return textPicker(labels, lang);
}

export function docRoleLabel(role: DocRole, lang = 'fr'): string {
  return catalogueLabel(DOC_ROLES[role], lang);
}

/**
 * Keys are in lower case, as the lookup lowers the word it has read. Arabic is absent because
 * `libraryLevelLabel` answers it before coming here.
 */
const MOTS_DE_NIVEAU: Record<string, CatalogueLabel> = {
  niveau: { fr: 'Niveau', en: 'Level', ru: 'Уровень', es: 'Nivel' },
  tome: { fr: 'Tome', en: 'Volume', ru: 'Том', es: 'Tomo' },
};

/** "Niveau 3" and "Tome 3" exist in every language; other names are as the office has written them. */
export function libraryLevelLabel(level: Pick<ProgramLevel, 'labelFr' | 'labelAr'> | null, lang = 'fr'): string {
  if (!level) return '';
  if (lang === 'ar') return level.labelAr || level.labelFr;
  // "Tome 3" gives "Tome" and "3", whatever the case. The name must end after one word or number:
  // "Niveau 3 bis" doesn't match and stays as it is written.
  const [, mot, numero] = /^(niveau|tome)\s+(\S+)$/i.exec(level.labelFr.trim()) ?? [];
  if (!mot || lang === 'fr') return level.labelFr;
  // The `!` holds because the pattern lets through only the two words that are keys. "Niveau 3"
  // becomes "Level 3" in English.
  return `${catalogueLabel(MOTS_DE_NIVEAU[mot.toLowerCase()]!, lang)} ${numero}`;
}

/**
 * A blank translation becomes null, not "", so that the callers' `??` goes on to the fallback.
 */
const traduit = ({ translations }: LibraryBook, lang: string, champ: keyof BookTranslation) =>
  translations[lang]?.[champ]?.trim() || null;

export function localizedBookText(book: LibraryBook, lang: string): { title: string; description: string | null } {
  return {
    title: traduit(book, lang, 'title') ?? book.title,
    description: traduit(book, lang, 'description') ?? book.description,
  };
}

const COURS: CatalogueLabel = { fr: 'Cours', en: 'Lesson', ar: 'الحصة', ru: 'Урок' };
const PAGE: CatalogueLabel = { fr: 'Page', en: 'Page', ar: 'الصفحة', ru: 'Страница' };

/** Where a word table belongs: "Cours 4", "Page 12-14"; "" for what isn't known. */
export function bookLessonPageLabels(book: LibraryBook, lang: string): { lesson: string; page: string } {
  // Tests the text and not the number, so a lesson 0 would still read "Cours 0", while a null
  // lesson has become "" and gets no word. A translated label bypasses this and is shown whole,
  // without a word put before it.
  const avecMot = (mot: CatalogueLabel, valeur: string) => (valeur ? `${catalogueLabel(mot, lang)} ${valeur}` : '');
  return {
    lesson: traduit(book, lang, 'lessonLabel') ?? avecMot(COURS, String(book.lessonNo ?? '')),
    page: traduit(book, lang, 'pageLabel') ?? avecMot(PAGE, book.pageLabel?.trim() ?? ''),
  };
}
