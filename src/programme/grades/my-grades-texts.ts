/*
 * Holds the words of the student's grades page in five languages; the page picks one set by the
 * app's language and reads it by key. French sets the shape and the other sets are typed after it,
 * so a key that is missing or misspelt in one of them doesn't compile.
 */
import type { Langue } from '../../l10n/langue';

/**
 * A new text starts here; the compiler then asks for it in each other language.
 */
const fr = {
  appreciation: 'Appréciation',
  average: 'Moyenne',
  title: 'Mes notes',
  subtitle: 'Évaluations données par tes professeurs',
  kicker: 'Mon parcours',
  avgWritten: 'Moyenne écrit',
  avgOral: 'Moyenne oral',
  avgAll: 'Moyenne générale',
  nbExams: 'Examens',
  history: 'Historique des examens',
  written: 'Écrit',
  oral: 'Oral',
  empty: 'Aucune note pour le moment',
  emptyDesc:
    "Tes professeurs n'ont pas encore enregistré d'évaluation. Cela apparaîtra ici dès que tu auras passé un examen.",
};
/**
 * Without `as const` the values above are plain strings, so this type fixes the keys and leaves
 * the words free. Literal types would demand the French words in every set.
 */
type Textes = typeof fr;

const en: Textes = {
  appreciation: 'Appreciation',
  average: 'Average',
  title: 'My grades',
  subtitle: 'Assessments given by your teachers',
  kicker: 'My progress',
  avgWritten: 'Written average',
  avgOral: 'Oral average',
  avgAll: 'Overall average',
  nbExams: 'Exams',
  history: 'Exam history',
  written: 'Written',
  oral: 'Oral',
  empty: 'No grade yet',
  emptyDesc: 'Your teachers have not recorded an assessment yet. It will appear here once you have taken an exam.',
};

const ar: Textes = {
  appreciation: 'التقدير',
  average: 'المعدل',
  title: 'علاماتي',
  subtitle: 'التقييمات التي قدّمها أساتذتك',
  kicker: 'مساري',
  avgWritten: 'معدل الكتابي',
  avgOral: 'معدل الشفوي',
  avgAll: 'المعدل العام',
  nbExams: 'الاختبارات',
  history: 'سجل الاختبارات',
  written: 'كتابي',
  oral: 'شفوي',
  empty: 'لا توجد علامات حتى الآن',
  emptyDesc: 'لم يسجّل أساتذتك أي تقييم بعد. سيظهر هنا فور اجتيازك اختبارًا.',
};

/**
 * Addresses the student formally, with "вы", where the French and Spanish sets use the familiar
 * form; new texts should keep to that.
 */
const ru: Textes = {
  appreciation: 'Отзыв',
  average: 'Средний балл',
  title: 'Мои оценки',
  subtitle: 'Оценки, которые поставили ваши преподаватели',
  kicker: 'Мой путь',
  avgWritten: 'Письменно, средний балл',
  avgOral: 'Устно, средний балл',
  avgAll: 'Общий средний балл',
  nbExams: 'Экзамены',
  history: 'История экзаменов',
  written: 'Письменно',
  oral: 'Устно',
  empty: 'Оценок пока нет',
  emptyDesc: 'Ваши преподаватели ещё не внесли оценок. Они появятся здесь, как только вы сдадите экзамен.',
};

const es: Textes = {
  appreciation: 'Valoración',
  average: 'Media',
  title: 'Mis notas',
  subtitle: 'Evaluaciones de tus profesores',
  kicker: 'Mi recorrido',
  avgWritten: 'Media escrita',
  avgOral: 'Media oral',
  avgAll: 'Media general',
  nbExams: 'Exámenes',
  history: 'Historial de exámenes',
  written: 'Escrito',
  oral: 'Oral',
  empty: 'Ninguna nota por el momento',
  emptyDesc: 'Tus profesores aún no han registrado ninguna evaluación. Aparecerá aquí en cuanto hagas un examen.',
};

/**
 * The Record asks for one set per member of `Langue`: a language added there fails to compile here
 * until it has its words.
 */
export const MY_GRADES_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
