/*
 * Holds the wording of the notification preferences card in two tables. The first has the card's
 * own labels and must cover all the languages of the app; the second has a title and an
 * explanation for each category and may leave a language out. The category keys come from the list
 * in the preferences module, so adding a category there stops the build until each language
 * present in the second table describes it. The card reads the first table directly and goes
 * through `textPicker` for the second.
 */
import type { Langue } from '../../l10n/langue';
import type { NotificationCategory } from './preferences';

/**
 * The model for the four translations below. It speaks to the reader as "tu", as the French
 * category texts further down do, so new sentences should keep to that.
 */
const fr = {
  saved: 'Préférences enregistrées.',
  title: 'Préférences de notifications',
  intro: 'Choisis quelles notifications tu souhaites recevoir. Tu peux les modifier à tout moment.',
  enableAll: 'Tout activer',
  disableAll: 'Tout désactiver',
  saving: 'Enregistrement…',
  save: 'Enregistrer mes préférences',
};
/**
 * Derived from the French object: the same seven keys, each a `string`, so a translation is held
 * to the keys and not to the words.
 */
type Textes = typeof fr;

/**
 * Typed directly, so a missing key and an unknown one are both reported on this object.
 */
const en: Textes = {
  saved: 'Preferences saved.',
  title: 'Notification preferences',
  intro: 'Choose which notifications you want to receive. You can change them at any time.',
  enableAll: 'Turn all on',
  disableAll: 'Turn all off',
  saving: 'Saving…',
  save: 'Save my preferences',
};

/**
 * These strings hold no Latin words, so they need no direction marks; a brand name or an address
 * added here might.
 */
const ar: Textes = {
  saved: 'حُفظت التفضيلات.',
  title: 'تفضيلات الإشعارات',
  intro: 'اختر الإشعارات التي تريد استقبالها. يمكنك تعديلها في أي وقت.',
  enableAll: 'تفعيل الكل',
  disableAll: 'إيقاف الكل',
  saving: 'جارٍ الحفظ…',
  save: 'حفظ تفضيلاتي',
};

/**
 * Complete, although the category table has no `ru` entry: the title, buttons and messages of the
 * card are in Russian even where the category lines are not.
 */
const ru: Textes = {
  saved: 'Настройки сохранены.',
  title: 'Настройки уведомлений',
  intro: 'Выберите, какие уведомления вы хотите получать. Их можно изменить в любое время.',
  enableAll: 'Включить все',
  disableAll: 'Отключить все',
  saving: 'Сохранение…',
  save: 'Сохранить настройки',
};

/**
 * Uses "tú", in step with the informal French of this card.
 */
const es: Textes = {
  saved: 'Preferencias guardadas.',
  title: 'Preferencias de notificaciones',
  intro: 'Elige qué notificaciones quieres recibir. Puedes cambiarlas en cualquier momento.',
  enableAll: 'Activar todo',
  disableAll: 'Desactivar todo',
  saving: 'Guardando…',
  save: 'Guardar mis preferencias',
};

/**
 * The annotation demands all five languages. The category table after it uses `satisfies` with
 * `Partial` instead: each language present must still describe all the categories, but the table's
 * own type keeps just the languages it really has. Each entry there is a pair read by position,
 * title first and explanation second; `course_reminder` in English gives 'Lesson reminder' as the
 * switch's label. Both halves are strings, so swapping them would still compile.
 */
export const NOTIFICATION_PREFS_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };

/** What each category of notices is called, and when it comes. The centre has Russian readers read French here. */
export const CATEGORY_TEXTS = {
  fr: {
    course_reminder: ['Rappel de cours', 'Notification 1 heure avant chaque cours programmé.'],
    course_cancelled: ['Cours annulé', 'Quand un de tes cours est annulé.'],
    course_rescheduled: ['Cours reporté ou modifié', "Quand l'horaire d'un cours change."],
    payment_confirmation: ['Paiement confirmé', 'Confirmation après chaque paiement validé.'],
    payment_reminder: ['Rappel de paiement', 'Quand une facture arrive à échéance ou est en retard.'],
    support_reply: ['Réponse du support', 'Quand le bureau répond à un de tes messages.'],
    rating_request: ['Donner mon avis', "Invitation à noter un cours après qu'il s'est déroulé."],
    subscription_event: ['Abonnement', "Échéances, renouvellements et changements d'abonnement."],
  },
  en: {
    course_reminder: ['Lesson reminder', 'A notification 1 hour before each planned lesson.'],
    course_cancelled: ['Lesson cancelled', 'When one of your lessons is cancelled.'],
    course_rescheduled: ['Lesson postponed or changed', 'When the time of a lesson changes.'],
    payment_confirmation: ['Payment confirmed', 'A confirmation after each validated payment.'],
    payment_reminder: ['Payment reminder', 'When an invoice falls due or is late.'],
    support_reply: ['Reply from support', 'When the office answers one of your messages.'],
    rating_request: ['Give my opinion', 'An invitation to rate a lesson once it has taken place.'],
    subscription_event: ['Subscription', 'Due dates, renewals and changes of subscription.'],
  },
  ar: {
    course_reminder: ['تذكير بالدرس', 'إشعار قبل ساعة من كل درس مبرمج.'],
    course_cancelled: ['درس ملغى', 'عند إلغاء أحد دروسك.'],
    course_rescheduled: ['درس مؤجل أو معدّل', 'عند تغيّر موعد درس.'],
    payment_confirmation: ['تأكيد الدفع', 'تأكيد بعد كل دفعة مقبولة.'],
    payment_reminder: ['تذكير بالدفع', 'عند حلول أجل فاتورة أو تأخرها.'],
    support_reply: ['رد الدعم', 'عندما تجيب الإدارة عن إحدى رسائلك.'],
    rating_request: ['إبداء رأيي', 'دعوة لتقييم الدرس بعد انتهائه.'],
    subscription_event: ['الاشتراك', 'مواعيد الاشتراك وتجديداته وتغييراته.'],
  },
  es: {
    course_reminder: ['Recordatorio de clase', 'Notificación 1 hora antes de cada clase programada.'],
    course_cancelled: ['Clase cancelada', 'Cuando se cancela una de tus clases.'],
    course_rescheduled: ['Clase aplazada o modificada', 'Cuando cambia el horario de una clase.'],
    payment_confirmation: ['Pago confirmado', 'Confirmación después de cada pago validado.'],
    payment_reminder: ['Recordatorio de pago', 'Cuando una factura vence o está atrasada.'],
    support_reply: ['Respuesta del soporte', 'Cuando la secretaría responde a uno de tus mensajes.'],
    rating_request: ['Dar mi opinión', 'Invitación a valorar una clase después de que haya tenido lugar.'],
    subscription_event: ['Suscripción', 'Vencimientos, renovaciones y cambios de suscripción.'],
  },
} satisfies Partial<Record<Langue, Record<NotificationCategory, [titre: string, quand: string]>>>;
