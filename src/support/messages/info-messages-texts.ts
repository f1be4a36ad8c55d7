/*
 * Holds the words of the messages page in five languages, with French as the model for the rest.
 * Plain labels are strings; the two counts are functions, because the number goes inside the
 * phrase. Components pick one object by the app language and read their labels from it.
 */
import { s } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

const fr = {
  title: 'Messages importants',
  subtitle: 'Les annonces du secrétariat — les non lues en premier',
  kicker: 'Mon compte',
  unread: 'Non lu',
  markRead: 'Message lu',
  marking: 'Un instant…',
  empty: 'Aucun message important',
  emptyHint: "Les annonces du secrétariat s'afficheront ici.",
  // The ending goes on the participle: where s(n) gives "s", 3 reads "3 non lus".
  unreadCount: (n: number) => `${n} non lu${s(n)}`,
  readOn: 'Lu le',
  sentOn: 'Envoyé le',
  toRead: 'À lire',
  history: 'Historique',
  msgCount: (n: number) => `${n} message${s(n)}`,
  noHistory: "Aucun message lu pour l'instant.",
  image: "Agrandir l'image",
};
/**
 * Taken from the French object without `as const`, so its values count as any string while its
 * keys are binding: a label added there must be added to the other four before the code compiles.
 */
type Textes = typeof fr;

const en: Textes = {
  title: 'Important messages',
  subtitle: 'Announcements from the office — unread first',
  kicker: 'My account',
  unread: 'Unread',
  markRead: 'Message read',
  marking: 'One moment…',
  empty: 'No important messages',
  emptyHint: 'Announcements from the office will appear here.',
  // "unread" has no plural in English, so n is the only thing that varies; msgCount below does
  // need the ending.
  unreadCount: (n) => `${n} unread`,
  readOn: 'Read on',
  sentOn: 'Sent on',
  toRead: 'To read',
  history: 'History',
  msgCount: (n) => `${n} message${s(n)}`,
  noHistory: 'No messages read yet.',
  image: 'Enlarge the picture',
};

const ar: Textes = {
  title: 'الرسائل المهمة',
  subtitle: 'إعلانات الإدارة — غير المقروءة أولًا',
  kicker: 'حسابي',
  unread: 'غير مقروءة',
  markRead: 'قرأت الرسالة',
  marking: 'لحظة…',
  empty: 'لا توجد رسائل مهمة',
  emptyHint: 'ستظهر إعلانات الإدارة هنا.',
  // In Arabic the feminine singular also agrees with a plural of things, so one form serves one
  // message and many.
  unreadCount: (n) => `${n} غير مقروءة`,
  readOn: 'قُرئت في',
  sentOn: 'أُرسلت في',
  toRead: 'للقراءة',
  history: 'السجل',
  msgCount: (n) => `${n} رسالة`,
  noHistory: 'لا توجد رسائل مقروءة بعد.',
  image: 'تكبير الصورة',
};

const ru: Textes = {
  title: 'Важные сообщения',
  subtitle: 'Объявления администрации — сначала непрочитанные',
  kicker: 'Мой аккаунт',
  unread: 'Не прочитано',
  markRead: 'Прочитано',
  marking: 'Секунду…',
  empty: 'Нет важных сообщений',
  emptyHint: 'Здесь появятся объявления администрации.',
  unreadCount: (n) => `${n} непрочитанных`,
  readOn: 'Прочитано',
  sentOn: 'Отправлено',
  toRead: 'Нужно прочитать',
  history: 'История',
  // Russian nouns change their ending after 1, 2 and 5. The abbreviation avoids the choice: 1
  // сообщ., 2 сообщ., 5 сообщ.
  msgCount: (n) => `${n} сообщ.`,
  noHistory: 'Прочитанных сообщений пока нет.',
  image: 'Увеличить изображение',
};

const es: Textes = {
  title: 'Mensajes importantes',
  subtitle: 'Los anuncios de la secretaría — primero los no leídos',
  kicker: 'Mi cuenta',
  unread: 'No leído',
  markRead: 'Mensaje leído',
  marking: 'Un momento…',
  empty: 'Ningún mensaje importante',
  emptyHint: 'Los anuncios de la secretaría aparecerán aquí.',
  // As in French, the participle takes the ending and the negation doesn't: "3 no leídos".
  unreadCount: (n) => `${n} no leído${s(n)}`,
  readOn: 'Leído el',
  sentOn: 'Enviado el',
  toRead: 'Por leer',
  history: 'Historial',
  msgCount: (n) => `${n} mensaje${s(n)}`,
  noHistory: 'Ningún mensaje leído por ahora.',
  image: 'Ampliar la imagen',
};

/**
 * The Record type asks for an entry per language, so a lookup by app language needs no fallback,
 * and a new Langue won't compile until its words are here.
 */
export const INFO_MESSAGES_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
