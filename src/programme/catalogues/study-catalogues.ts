/*
 * Holds the fixed lists that reading trackings and the advanced Arabic programme choose from, with
 * their labels in five languages. Programmes and subjects carry the five texts on the object
 * itself next to a stable key, while methods have theirs in a separate table. The label functions
 * pick the text for a language, and an unknown method gets the label of the reference works.
 */
import { fiveLangs, type FiveLangLabel, textPicker } from '../../l10n/langue';

/**
 * The texts sit beside the key, so an entry can be passed wherever a five-language label is
 * expected.
 */
export interface TrackingProgramme extends FiveLangLabel {
  /** What a reading-programme tracking stores. */
  key: string;
  /**
   * Present or left out, as the type has no false; the same goes for `custom`.
   */
  recommended?: true;
  custom?: true;
}

/**
 * `fiveLangs` takes its texts by position: French, English, Arabic, Russian, Spanish. Two swapped
 * texts would still compile. Labels can be reworded freely, but a changed key no longer matches
 * the trackings that have stored the old one.
 */
export const TRACKING_PROGRAMMES: readonly TrackingProgramme[] = [
  {
    key: 'nuvrel',
    ...fiveLangs('Programme Nuvrel', 'Nuvrel programme', 'برنامج نوفريل', 'Программа Нуврел', 'Programa Nuvrel'),
    recommended: true,
  },
  {
    key: 'medine',
    ...fiveLangs(
      'Programme de Médine',
      'Madinah programme',
      'برنامج المدينة',
      'Мединская программа',
      'Programa de Medina',
    ),
  },
  {
    key: 'riyad',
    ...fiveLangs(
      "Programme de l'Université de Riyad",
      'Riyadh University programme',
      'برنامج جامعة الرياض',
      'Программа университета Эр-Рияда',
      'Programa de la Universidad de Riad',
    ),
  },
  {
    key: 'autre',
    ...fiveLangs('Autre programme', 'Another programme', 'برنامج آخر', 'Другая программа', 'Otro programa'),
    custom: true,
  },
];

/** The children's programme, built on the Saudi primary-school series. */
export const CHILDREN_PROGRAMME_NAME = 'برنامج الأطفال (لغتي)';

/** Trackings store the name itself: these texts must not change. */
export const ARABIC_PROGRAMME_NAMES: readonly string[] = [
  'الكتاب الأساسي',
  'دروس اللغة العربية',
  'برنامج نوفريل',
  'برنامج المدينة',
  'برنامج الرياض',
  'سلسلة اللسان',
  CHILDREN_PROGRAMME_NAME,
  'برنامج آخر',
];

/**
 * Adding a method here makes the compiler ask for its label in `METHODES`, but `methodLabel` has
 * to be told about it by hand, or it shows the new one as a reference work.
 */
export type BookMethod = 'contemporary' | 'ancient' | 'reference';

export interface AdvancedSubject extends FiveLangLabel {
  /**
   * Identifies the subject whatever the language; the labels are for display.
   */
  key: string;
  /**
   * The methods in which the subject has books: either both teaching methods or reference works
   * alone in the list below.
   */
  methods: readonly BookMethod[];
}

/**
 * Several subjects share this same array, so it is readonly: a change made through one of them
 * would reach the others.
 */
const LES_DEUX: readonly BookMethod[] = ['contemporary', 'ancient'];
const REFERENCES: readonly BookMethod[] = ['reference'];

/** The six sciences of the advanced Arabic programme. */
export const ADVANCED_SUBJECTS: readonly AdvancedSubject[] = [
  {
    key: 'nahw',
    ...fiveLangs(
      'An-Nahwou (la grammaire)',
      'An-Nahw (grammar)',
      'النحو',
      'Ан-нахв (грамматика)',
      'An-Nahw (la gramática)',
    ),
    methods: LES_DEUX,
  },
  {
    key: 'sarf',
    ...fiveLangs(
      'As-Sarf (la morphologie)',
      'As-Sarf (morphology)',
      'الصرف',
      'Ас-сарф (морфология)',
      'As-Sarf (la morfología)',
    ),
    methods: LES_DEUX,
  },
  {
    key: 'balagha',
    ...fiveLangs(
      'Al-Balâgha (la rhétorique)',
      'Al-Balâgha (rhetoric)',
      'البلاغة',
      'Аль-баляга (риторика)',
      'Al-Balâgha (la retórica)',
    ),
    methods: LES_DEUX,
  },
  {
    key: 'adab',
    ...fiveLangs(
      'Ach-Chi`r Wa Al-Adab (la poésie et la littérature)',
      'Ach-Chi`r wa Al-Adab (poetry and literature)',
      'الشعر والأدب',
      "Аш-ши'р ва аль-адаб (поэзия и литература)",
      'Ach-Chi`r wa Al-Adab (la poesía y la literatura)',
    ),
    methods: REFERENCES,
  },
  {
    key: 'aroudh',
    ...fiveLangs(
      "Al-`Aroûdh (règles d'écriture de la poésie)",
      'Al-`Aroûdh (prosody)',
      'العروض',
      "Аль-'аруд (стихосложение)",
      'Al-`Aroûdh (la métrica)',
    ),
    methods: REFERENCES,
  },
  {
    key: 'imla',
    ...fiveLangs(
      "Al-Imlâ (règles d'écriture – dictée)",
      'Al-Imlâ (spelling rules)',
      'الإملاء',
      'Аль-имля (правила письма)',
      'Al-Imlâ (reglas de escritura – dictado)',
    ),
    methods: REFERENCES,
  },
];

/**
 * The `Record` type requires a label for each method, so the lookup in `methodLabel` can't miss.
 */
const METHODES: Record<BookMethod, FiveLangLabel> = {
  contemporary: fiveLangs(
    'Méthode contemporaine',
    'Contemporary method',
    'المنهج المعاصر',
    'Современный метод',
    'Método contemporáneo',
  ),
  ancient: fiveLangs('Méthode ancienne', 'Classical method', 'المنهج القديم', 'Классический метод', 'Método clásico'),
  reference: fiveLangs('Ouvrages de référence', 'Reference works', 'مراجع', 'Справочные труды', 'Obras de referencia'),
};

/**
 * Accepts whatever was stored: null, undefined, an empty text and unknown names all give the label
 * of the reference works. "ancient" in English gives "Classical method", and "" in French gives
 * "Ouvrages de référence".
 */
export function methodLabel(method: string | null | undefined, lang?: string): string {
  // The two names are compared one by one instead of looking `method` up in the table, where
  // inherited names such as "constructor" would also be found. "reference" needs no test of its
  // own, since the fallback is the same entry.
  const connue = method === 'contemporary' || method === 'ancient';
  return textPicker(METHODES[connue ? method : 'reference'], lang);
}

/**
 * The subject is itself the set of labels, so it goes to the picker as it is. A language outside
 * the five falls back on French: "de" gives "An-Nahwou (la grammaire)" for the first subject.
 */
export function advancedSubjectLabel(subject: AdvancedSubject, lang?: string): string {
  return textPicker<string>(subject, lang);
}
