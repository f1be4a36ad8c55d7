/*
 * Holds the wording of the history panel in four languages. The French object sets the shape and
 * the others are typed after it, so a text missing from one of them fails to compile. The keys of
 * filters and groups are more than labels: the panel walks through them to build its tabs and its
 * periods, in the order written here.
 */
import type { LangueDonnees } from '../../l10n/langue';

/**
 * Not declared "as const": the values keep the type string, which lets the other languages fill
 * the same keys with their own words.
 */
const fr = {
  title: 'Historique des modifications',
  subtitle: 'Toutes les actions effectuées sur cette session',
  empty: 'Aucune modification enregistrée.',
  emptyFiltered: 'Aucun élément dans ce filtre.',
  refresh: 'Actualiser',
  purge: "Supprimer l'historique",
  // A function, because the place of the number in the sentence differs between languages.
  purgeConfirmTitle: (count: number) => `Supprimer ${count} entrée(s) d'historique ?`,
  purgeConfirmBody:
    "Tout l'historique des modifications de cette session sera supprimé définitivement. Les cours, paiements et données de la session ne sont pas touchés.",
  cancel: 'Annuler',
  bySystem: 'Action automatique de la plateforme',
  by: 'Par',
  filters: {
    all: 'Tout',
    course_changes: 'Cours',
    deletions: 'Suppressions',
    session_changes: 'Session',
    payments: 'Paiements',
  },
  groups: { today: "Aujourd'hui", yesterday: 'Hier', this_week: 'Cette semaine', earlier: 'Plus ancien' },
};
/**
 * A key added to fr becomes required in en, ar and ru, and a possible tab if it is added under
 * filters.
 */
export type TextesDeLHistorique = typeof fr;

/**
 * The type of count below is inferred from this annotation.
 */
const en: TextesDeLHistorique = {
  title: 'Modification history',
  subtitle: 'All actions performed on this session',
  empty: 'No modification recorded.',
  emptyFiltered: 'No item in this filter.',
  refresh: 'Refresh',
  purge: 'Delete history',
  purgeConfirmTitle: (count) => `Delete ${count} history entries?`,
  purgeConfirmBody:
    'All modification history for this session will be permanently deleted. Courses, payments and session data are not affected.',
  cancel: 'Cancel',
  bySystem: 'Automatic action of the platform',
  by: 'By',
  filters: {
    all: 'All',
    course_changes: 'Courses',
    deletions: 'Deletions',
    session_changes: 'Session',
    payments: 'Payments',
  },
  groups: { today: 'Today', yesterday: 'Yesterday', this_week: 'This week', earlier: 'Earlier' },
};

/**
 * The panel sets the direction to rtl for this language, so the strings need no direction marks of
 * their own.
 */
const ar: TextesDeLHistorique = {
  title: 'سجل التعديلات',
  subtitle: 'كل الإجراءات التي تمت على هذه الجلسة',
  empty: 'لا توجد تعديلات مسجلة.',
  emptyFiltered: 'لا شيء في هذا التصنيف.',
  refresh: 'تحديث',
  purge: 'حذف السجل',
  purgeConfirmTitle: (count) => `حذف ${count} من عناصر السجل؟`,
  purgeConfirmBody: 'سيُحذف سجل تعديلات هذه الجلسة نهائيًا. لن تتأثر الحصص والمدفوعات وبيانات الجلسة.',
  cancel: 'إلغاء',
  bySystem: 'إجراء تلقائي من المنصة',
  by: 'بواسطة',
  filters: {
    all: 'الكل',
    course_changes: 'الحصص',
    deletions: 'المحذوفات',
    session_changes: 'الجلسة',
    payments: 'المدفوعات',
  },
  groups: { today: 'اليوم', yesterday: 'أمس', this_week: 'هذا الأسبوع', earlier: 'أقدم' },
};

/**
 * "by" ends in a colon here, since the panel puts the name straight after it, unchanged: "Кто: "
 * and then the name.
 */
const ru: TextesDeLHistorique = {
  title: 'История изменений',
  subtitle: 'Все действия с этой сессией',
  empty: 'Изменений нет.',
  emptyFiltered: 'В этом фильтре ничего нет.',
  refresh: 'Обновить',
  purge: 'Удалить историю',
  // The number stands in brackets, so the noun needn't agree with it.
  purgeConfirmTitle: (count) => `Удалить записи истории (${count})?`,
  purgeConfirmBody:
    'Вся история изменений этой сессии будет удалена навсегда. Уроки, платежи и данные сессии не затрагиваются.',
  cancel: 'Отмена',
  bySystem: 'Автоматическое действие платформы',
  by: 'Кто:',
  filters: {
    all: 'Все',
    course_changes: 'Уроки',
    deletions: 'Удаления',
    session_changes: 'Сессия',
    payments: 'Платежи',
  },
  groups: { today: 'Сегодня', yesterday: 'Вчера', this_week: 'На этой неделе', earlier: 'Ранее' },
};

/**
 * The Record type asks for an entry for each language of LangueDonnees, so the panel can index it
 * without a fallback.
 */
export const HISTORY_TEXTS: Record<LangueDonnees, TextesDeLHistorique> = { fr, en, ar, ru };
