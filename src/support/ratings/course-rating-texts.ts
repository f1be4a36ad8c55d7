/*
 * Holds the wording of the rating dialog in five languages, one table for each, gathered in a
 * record that the dialog indexes by the current language. The French table sets the keys and the
 * others are typed after it. Four keys are named exactly like the rating criteria, because the
 * dialog finds the label of each star row by its criterion.
 */
import type { Langue } from '../../l10n/langue';

/**
 * err_required is shown before anything is sent; the other err_ texts answer the codes duplicate,
 * rating_over and lesson_not_done. The 7 days in err_window are plain text, so a change has to be
 * made in each language.
 */
const fr = {
  title: 'Noter le cours',
  subtitle: "Votre avis aide à améliorer la qualité de l'enseignement.",
  punctuality: 'Ponctualité',
  pedagogy: 'Pédagogie',
  patience: 'Patience',
  connection: 'Connexion / qualité technique',
  comment: 'Commentaire (facultatif)',
  placeholder: 'Partagez votre ressenti…',
  cancel: 'Annuler',
  submit: 'Envoyer',
  sending: 'Envoi…',
  err_required: 'Merci de noter chaque critère.',
  err_already: 'Vous avez déjà noté ce cours.',
  err_window: 'La fenêtre de notation est expirée (7 jours).',
  err_status: 'Le cours doit être terminé pour être noté.',
};
/**
 * Without "as const" the values widen to string, so this type fixes the keys and leaves the words
 * of each translation free.
 */
type Textes = typeof fr;

/**
 * The annotation makes a missing or misspelt key a compile error, here and in the tables below.
 */
const en: Textes = {
  title: 'Rate this course',
  subtitle: 'Your feedback helps us improve teaching quality.',
  punctuality: 'Punctuality',
  pedagogy: 'Teaching skill',
  patience: 'Patience',
  connection: 'Connection / technical quality',
  comment: 'Comment (optional)',
  placeholder: 'Share your feedback…',
  cancel: 'Cancel',
  submit: 'Submit',
  sending: 'Sending…',
  err_required: 'Please rate every criterion.',
  err_already: 'You already rated this course.',
  err_window: 'Rating window expired (7 days).',
  err_status: 'The course must be completed to be rated.',
};

const ar: Textes = {
  title: 'قيّم هذا الدرس',
  subtitle: 'تقييمك يساعدنا على تحسين جودة التدريس.',
  punctuality: 'الالتزام بالمواعيد',
  pedagogy: 'أسلوب التعليم',
  patience: 'الصبر',
  connection: 'الاتصال / الجودة التقنية',
  comment: 'تعليق (اختياري)',
  placeholder: 'شاركنا رأيك…',
  cancel: 'إلغاء',
  submit: 'إرسال',
  sending: 'جارٍ الإرسال…',
  err_required: 'يرجى تقييم كل معيار.',
  err_already: 'لقد قمت بالفعل بتقييم هذا الدرس.',
  err_window: 'انتهت مهلة التقييم (7 أيام).',
  err_status: 'يجب أن يكون الدرس منتهيًا ليتم تقييمه.',
};

const ru: Textes = {
  title: 'Оценить урок',
  subtitle: 'Ваш отзыв помогает улучшать качество обучения.',
  punctuality: 'Пунктуальность',
  pedagogy: 'Педагогика',
  patience: 'Терпение',
  connection: 'Связь / техническое качество',
  comment: 'Комментарий (необязательно)',
  placeholder: 'Поделитесь впечатлениями…',
  cancel: 'Отмена',
  submit: 'Отправить',
  sending: 'Отправка…',
  err_required: 'Пожалуйста, оцените каждый критерий.',
  err_already: 'Вы уже оценили этот урок.',
  err_window: 'Срок для оценки истёк (7 дней).',
  err_status: 'Оценить можно только завершённый урок.',
};

const es: Textes = {
  title: 'Valorar la clase',
  subtitle: 'Tu opinión ayuda a mejorar la calidad de la enseñanza.',
  punctuality: 'Puntualidad',
  pedagogy: 'Pedagogía',
  patience: 'Paciencia',
  connection: 'Conexión / calidad técnica',
  comment: 'Comentario (opcional)',
  placeholder: 'Comparte tu opinión…',
  cancel: 'Cancelar',
  submit: 'Enviar',
  sending: 'Enviando…',
  err_required: 'Valora cada criterio, por favor.',
  err_already: 'Ya has valorado esta clase.',
  err_window: 'El plazo para valorar ha caducado (7 días).',
  err_status: 'La clase debe haber terminado para poder valorarla.',
};

/**
 * The shorthand takes each constant's name as the language code, so renaming one breaks the
 * lookup. A Langue without a table doesn't compile.
 */
export const COURSE_RATING_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
