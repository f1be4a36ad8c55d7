/*
 * Supplies the fixed choices for Quran lessons, as numbered labels and goals in five languages,
 * and tells whether a subject's name means the Quran. The lists and the search fragments are built
 * once, when the module loads. Fragments and subject go through the same normalizeSearchText, so
 * that both sides of the comparison are spelled alike.
 */
import { normalizeSearchText } from '../core/text/search-match';
import type { FiveLangLabel } from './langue';

/**
 * Ranks start at 0 and labels at 1: a nombre of 30 runs from "Juz' 1" to "Juz' 30".
 */
const numerotes = (mot: string, nombre: number) => Array.from({ length: nombre }, (_, rang) => `${mot} ${rang + 1}`);

// Both are stored as they stand, in every language.
export const JUZ_LABELS: readonly string[] = numerotes("Juz'", 30);
/**
 * Two hizb make one juz', hence 60 against 30.
 */
export const HIZB_LABELS: readonly string[] = numerotes('Hizb', 60);

/** What a student may want to learn; profiles store the ids. */
export const OBJECTIFS_CORAN: readonly (FiveLangLabel & { id: string })[] = [
  {
    id: 'read',
    fr: 'Apprendre à lire le Coran',
    en: 'Learn to read the Quran',
    ar: 'تعلّم قراءة القرآن',
    ru: 'Научиться читать Коран',
    es: 'Aprender a leer el Corán',
  },
  {
    id: 'improve',
    fr: 'Améliorer ma lecture',
    en: 'Improve my reading',
    ar: 'تحسين القراءة',
    ru: 'Улучшить своё чтение',
    es: 'Mejorar mi lectura',
  },
  {
    id: 'pronunciation',
    fr: 'Corriger ma prononciation',
    en: 'Correct my pronunciation',
    ar: 'تصحيح النطق',
    ru: 'Исправить произношение',
    es: 'Corregir mi pronunciación',
  },
  {
    id: 'tajwid',
    fr: 'Étudier les règles du tajwid',
    en: 'Study the rules of tajwid',
    ar: 'دراسة أحكام التجويد',
    ru: 'Изучить правила таджвида',
    es: 'Estudiar las reglas del taywid',
  },
  {
    id: 'memorize',
    fr: 'Mémoriser le Coran',
    en: 'Memorise the Quran',
    ar: 'حفظ القرآن',
    ru: 'Заучивать Коран',
    es: 'Memorizar el Corán',
  },
  {
    id: 'review',
    fr: 'Réviser les passages déjà mémorisés',
    en: 'Review already memorised passages',
    ar: 'مراجعة المحفوظ',
    ru: 'Повторять уже выученные отрывки',
    es: 'Repasar los pasajes ya memorizados',
  },
  {
    id: 'ijaza',
    fr: 'Préparer une ijâza',
    en: 'Prepare an ijazah',
    ar: 'التحضير للإجازة',
    ru: 'Подготовиться к иджазе',
    es: 'Prepararme para una iyaza',
  },
  {
    id: 'contest',
    fr: 'Préparer un concours',
    en: 'Prepare for a competition',
    ar: 'التحضير لمسابقة',
    ru: 'Подготовиться к конкурсу',
    es: 'Prepararme para un concurso',
  },
  {
    id: 'teach',
    fr: "Enseigner le Coran à l'avenir",
    en: 'Teach the Quran in the future',
    ar: 'تعليم القرآن مستقبلا',
    ru: 'В будущем преподавать Коран',
    es: 'Enseñar el Corán en el futuro',
  },
];

/**
 * No fragment may become empty when normalised: includes('') is true of every string, and each
 * subject would then count as the Quran.
 */
const FRAGMENTS = ['قرآن', 'قران', 'coran', 'quran', 'تجويد', 'tajwid', 'tajweed'].map(normalizeSearchText);

/** Whether a lesson's subject is the Quran, whatever the language and spelling of its name. */
export function estMatiereCoran(matiere: string | null | undefined): boolean {
  const cherchee = normalizeSearchText(matiere);
  // A fragment may stand anywhere, even inside a longer word: "coranique" matches through "coran".
  return FRAGMENTS.some((fragment) => cherchee.includes(fragment));
}
