/** "2" of "Niveau 2": the sentences have the word already. */
const sansMot = (niveau: string) => niveau.replace(/^(?:niveau|level|nivel|уровень|المستوى)\s+/i, '');

/**
 * The reference for the other languages: its keys and the parameters of its functions set the type
 * that they must satisfy.
 */
const fr = {
  titre: 'Fiche de préparation',
  // Takes the full label and removes its leading word: "Niveau 2" gives "Leçons du niveau 2", not
  // "niveau Niveau 2". A label without one of the known words goes in whole.
  sousTitre: (niveau: string) => `Leçons du niveau ${sansMot(niveau)}, dans l'ordre — cochez au fur et à mesure.`,
  lecture: (niveau: string) => `Leçons du niveau ${sansMot(niveau)} — avancement.`,
  aucune: "Le bureau n'a pas encore défini les leçons de ce niveau.",
  prochaine: 'Prochaine leçon',
  termine: 'Toutes les leçons sont faites.',
  // Done first, total second. Both are numbers, so the compiler won't notice if a caller swaps
  // them.
  faites: (faites: number, total: number) => `${faites} / ${total} leçons faites`,
  le: 'le',
  erreur: 'Enregistrement impossible, réessayez.',
};
/**
 * The functions below get their parameter types from here, which is why they carry none.
 */
type Textes = typeof fr;

const en: Textes = {
  titre: 'Preparation sheet',
  sousTitre: (niveau) => `Lessons of level ${sansMot(niveau)}, in order — tick as you go.`,
  lecture: (niveau) => `Lessons of level ${sansMot(niveau)} — progress.`,
  aucune: 'The office has not defined the lessons of this level yet.',
  prochaine: 'Next lesson',
  termine: 'All lessons are done.',
  faites: (faites, total) => `${faites} / ${total} lessons done`,
  le: 'on',
  erreur: 'Could not save, please retry.',
};

const ar: Textes = {
  titre: 'ورقة التحضير',
  sousTitre: (niveau) => `دروس المستوى ${sansMot(niveau)} بالترتيب — ضع علامة بعد كل درس.`,
  // The label may be in Arabic here; its word for level is among those that `sansMot` removes, so
  // it isn't said twice.
  lecture: (niveau) => `دروس المستوى ${sansMot(niveau)} — التقدم.`,
  aucune: 'لم تحدد الإدارة دروس هذا المستوى بعد.',
  prochaine: 'الدرس التالي',
  termine: 'أُنجزت جميع الدروس.',
  faites: (faites, total) => `${faites} / ${total} درسًا منجزًا`,
  le: 'في',
  erreur: 'تعذّر الحفظ، أعد المحاولة.',
};

const ru: Textes = {
  titre: 'Лист подготовки',
  sousTitre: (niveau) => `Уроки уровня ${sansMot(niveau)} по порядку — отмечайте по мере прохождения.`,
  lecture: (niveau) => `Уроки уровня ${sansMot(niveau)} — прогресс.`,
  aucune: 'Офис ещё не определил уроки этого уровня.',
  prochaine: 'Следующий урок',
  termine: 'Все уроки пройдены.',
  faites: (faites, total) => `${faites} / ${total} уроков пройдено`,
  le: '',
  erreur: 'Не удалось сохранить, повторите.',
};

/**
 * The keys are the language codes by which `textPicker` looks up the texts.
 */
export const TEXTES_FICHE = { fr, en, ar, ru };
