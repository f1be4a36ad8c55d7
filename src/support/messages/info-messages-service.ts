import { backendClient } from '../../core/backend-client';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { trueNow } from '../../core/time/true-time';

/** An important message of the office, as one of its readers has it. */
export interface InfoMessage {
  recipientId: string;
  messageId: string;
  title: string;
  body: string;
  sentAt: string | null;
  audience: string | null;
  lang: string | null;
  imageUrl: string | null;
  readAt: string | null;
}

/** The language in which a message was written. */
export function infoMessageSourceLang({ lang, audience }: Pick<InfoMessage, 'lang' | 'audience'>): string {
  return lang || (audience === 'teacher' ? 'ar' : 'fr');
}

const MESSAGES_GARDES = 500;

/** The latest messages to a user, the unread ones first, each part by the day of sending. Rejects when they can't be read. */
export async function fetchInfoMessages(userId: string): Promise<InfoMessage[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('info_message_recipients')
      .select('id, message_id, read_at, info_messages(title, body, sent_at, audience, lang, image_url)')
      .eq('user_id', userId)
      .order('created_at', { ascending: false })
      .limit(MESSAGES_GARDES),
  );
  return rows
    .flatMap(({ id, message_id, read_at, info_messages: message }): InfoMessage[] =>
      message
        ? [
            {
              recipientId: id,
              messageId: message_id,
              title: message.title,
              body: message.body,
              sentAt: message.sent_at,
              audience: message.audience,
              lang: message.lang,
              imageUrl: message.image_url,
              readAt: read_at,
            },
          ]
        : [],
    )
    .sort((a, b) => Number(!!a.readAt) - Number(!!b.readAt) || (b.sentAt ?? '').localeCompare(a.sentAt ?? ''));
}

export function markInfoMessageRead(recipientId: string): Promise<Result> {
  return safeQuery(
    backendClient
      .from('info_message_recipients')
      .update({ read_at: new Date(trueNow()).toISOString() })
      .eq('id', recipientId)
      .is('read_at', null), // another phone may have been first
  );
}
