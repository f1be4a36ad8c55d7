import type { Langue } from '../../l10n/langue';

const fr = {
  conversation: 'Conversation',
  conversations: 'Conversations',
  noMessage: 'Aucun message',
  unread: 'Non lues',
};

/** What the texts that the web site shares with the app lack. */
export const TEXTES_SUPPORT_ELEVE: Record<Langue, typeof fr> = {
  fr,
  en: { conversation: 'Conversation', conversations: 'Conversations', noMessage: 'No messages', unread: 'Unread' },
  ar: { conversation: 'محادثة', conversations: 'المحادثات', noMessage: 'لا توجد رسائل', unread: 'غير مقروءة' },
  ru: { conversation: 'Беседа', conversations: 'Беседы', noMessage: 'Нет сообщений', unread: 'Непрочитанные' },
  es: {
    conversation: 'Conversación',
    conversations: 'Conversaciones',
    noMessage: 'Ningún mensaje',
    unread: 'Sin leer',
  },
};
