import { fiveLangs, langueConnue } from '../../l10n/langue';

const TITRE = fiveLangs(
  'Fichiers de votre professeur',
  'Files from your teacher',
  'ملفات من أستاذك',
  'Файлы от преподавателя',
  'Archivos de tu profesor',
);
const A_RENDRE = fiveLangs('À rendre', 'To hand in', 'للتسليم', 'Нужно сдать', 'Por entregar');

/** What both homework and exams say of what a teacher has given. */
export function fichiersProfLabels(lang: string | null | undefined): { titre: string; aRendre: string } {
  const langue = langueConnue(lang);
  return { titre: TITRE[langue], aRendre: A_RENDRE[langue] };
}
