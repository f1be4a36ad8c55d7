/*
 * Holds the few support texts that are written here, in five languages, keyed by language and then
 * by the name of the text. The French object is the model: its inferred type is what the exported
 * record demands of the other languages, and the page picks an entry by the reader's language.
 */
import type { Langue } from '../../l10n/langue';

/**
 * Left without `as const`, so that each value is typed as a string and not as its French wording.
 * A key that another language lacks or misspells is then a type error, while its text is free.
 */
const fr = {
  conversation: 'Conversation',
  conversations: 'Conversations',
  noMessage: 'Aucun message',
  unread: 'Non lues',
  /** Who writes in a child's name isn't stored: the child, or any of the parents. */
  family: 'Votre famille',
  ownOnHome: 'Pour les sessions dont vous êtes responsable, utilisez « Faire une démarche » sur votre accueil.',
};

/** What the texts that the web site shares with the app lack. */
export const TEXTES_SUPPORT_ELEVE: Record<Langue, typeof fr> = {
  fr,
  en: {
    conversation: 'Conversation',
    conversations: 'Conversations',
    noMessage: 'No messages',
    unread: 'Unread',
    family: 'Your family',
    ownOnHome: 'For the sessions that you are responsible for, use “Make a request” on your home page.',
  },
  ar: {
    conversation: 'محادثة',
    conversations: 'المحادثات',
    noMessage: 'لا توجد رسائل',
    unread: 'غير مقروءة',
    family: 'عائلتك',
    ownOnHome: 'للجلسات التي أنت مسؤول عنها، استعمل « تقديم طلب » في صفحتك الرئيسية.',
  },
  ru: {
    conversation: 'Беседа',
    conversations: 'Беседы',
    noMessage: 'Нет сообщений',
    unread: 'Непрочитанные',
    family: 'Ваша семья',
    ownOnHome: 'Для сессий, за которые отвечаете вы, выберите «Подать заявку» на главной странице.',
  },
  es: {
    conversation: 'Conversación',
    conversations: 'Conversaciones',
    noMessage: 'Ningún mensaje',
    unread: 'Sin leer',
    family: 'Tu familia',
    ownOnHome: 'Para las sesiones de las que eres responsable, usa «Hacer una gestión» en tu página de inicio.',
  },
};
