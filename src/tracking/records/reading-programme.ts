import { textPicker } from '../../l10n/langue';
import { TRACKING_PROGRAMMES } from '../../programme/catalogues/study-catalogues';

interface Choix {
  id: string;
  fr: string;
  en: string;
  ar: string;
}

/** The programmes of lessons that are written as pages read, in the order of the form. */
export const READING_PROGRAMMES: readonly Choix[] = [
  ...TRACKING_PROGRAMMES.map(({ key, fr, en, ar }) => ({ id: key, fr, en, ar })),
  { id: 'avance', fr: 'Programme avancé (ouvrage)', en: 'Advanced programme (book)', ar: 'البرنامج المتقدم (كتاب)' },
];

/** Stored by older lessons, and no longer offered. */
const ANCIENS: readonly Choix[] = [
  {
    id: 'saoudien_enfants',
    fr: 'Programme saoudien pour enfants',
    en: 'Saudi children program',
    ar: 'البرنامج السعودي للأطفال',
  },
];

export const EXAM_RESULTS: readonly Choix[] = [
  { id: 'reussi', fr: 'Réussi', en: 'Passed', ar: 'ناجح' },
  { id: 'a_revoir', fr: 'À revoir', en: 'To review', ar: 'بحاجة لمراجعة' },
  { id: 'non_valide', fr: 'Non validé', en: 'Not validated', ar: 'غير مُجتاز' },
];

/** The words of a stored id; what is no id of the list stays as it is. */
const motDe = (choix: readonly Choix[], id: string, lang: string): string => {
  const connu = choix.find((un) => un.id === id);
  return connu ? textPicker<string>({ fr: connu.fr, en: connu.en, ar: connu.ar }, lang) : id;
};

export function programmeLabel(id: string | null | undefined, lang: string): string {
  return motDe([...READING_PROGRAMMES, ...ANCIENS], id ?? '', lang);
}

export function examResultLabel(id: string, lang: string): string {
  return motDe(EXAM_RESULTS, id, lang);
}
