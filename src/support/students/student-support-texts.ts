import type { Langue } from '../../l10n/langue';

const fr = {
  conversation: 'Conversation',
  conversations: 'Conversations',
  noMessage: 'Aucun message',
  unread: 'Non lues',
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
    ownOnHome: 'For the sessions that you are responsible for, use “Make a request” on your home page.',
  },
  ar: {
    conversation: 'محادثة',
    conversations: 'المحادثات',
    noMessage: 'لا توجد رسائل',
    unread: 'غير مقروءة',
    ownOnHome: 'للجلسات التي أنت مسؤول عنها، استعمل « تقديم طلب » في صفحتك الرئيسية.',
  },
  ru: {
    conversation: 'Беседа',
    conversations: 'Беседы',
    noMessage: 'Нет сообщений',
    unread: 'Непрочитанные',
    ownOnHome: 'Для сессий, за которые отвечаете вы, выберите «Подать заявку» на главной странице.',
  },
  es: {
    conversation: 'Conversación',
    conversations: 'Conversaciones',
    noMessage: 'Ningún mensaje',
    unread: 'Sin leer',
    ownOnHome: 'Para las sesiones de las que eres responsable, usa «Hacer una gestión» en tu página de inicio.',
  },
};
