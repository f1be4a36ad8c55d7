// For the office's tasks. No screen of the app shows them yet.
import type { NotificationStatus } from '../../core/notifications/office-tasks';
import type { LangueDonnees } from '../langue';

/** How far the office is with a notice that asks it for something. */
export const NOTIFICATION_STATUS_LABELS: Record<NotificationStatus, Record<LangueDonnees, string>> = {
  pending: { fr: 'En attente', en: 'Pending', ar: 'بانتظار', ru: 'В ожидании' },
  in_progress: { fr: 'En cours de traitement', en: 'In progress', ar: 'قيد المعالجة', ru: 'В обработке' },
  done: { fr: 'Traité', en: 'Handled', ar: 'تمت المعالجة', ru: 'Обработано' },
  cancelled: { fr: 'Annulé', en: 'Cancelled', ar: 'ملغى', ru: 'Отменено' },
};
