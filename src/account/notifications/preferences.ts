import { backendClient } from '../../core/backend-client';
import { jsonObject } from '../../core/client/json-object';
import { safeQuery, type Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { readNow } from '../../core/client/write-now';
import { LOOK_MS } from '../profile/profile-service';

export const NOTIFICATION_CATEGORIES = [
  'course_reminder',
  'course_cancelled',
  'course_rescheduled',
  'payment_confirmation',
  'payment_reminder',
  'support_reply',
  'rating_request',
  'subscription_event',
] as const;
export type NotificationCategory = (typeof NOTIFICATION_CATEGORIES)[number];

/** What a user wants to be told of; whoever sends the notices reads it. Other keys stay as they are. */
export type NotificationPrefs = Record<NotificationCategory, boolean>;

export const allCategories = (wanted: boolean) =>
  Object.fromEntries(NOTIFICATION_CATEGORIES.map((category) => [category, wanted])) as NotificationPrefs;

export const DEFAULT_NOTIFICATION_PREFS = allCategories(true);

/** Rejects when they could not be read: the defaults would otherwise be saved over the user's choice. */
export async function fetchNotificationPrefs(userId: string): Promise<NotificationPrefs> {
  const [profile] = await lignesOuEchec(
    backendClient.from('profiles').select('id, notification_prefs').eq('id', userId),
  );
  return { ...DEFAULT_NOTIFICATION_PREFS, ...jsonObject(profile?.notification_prefs) };
}

/** Writes the touched switches over what stands there now, else over what was `known`: others may share the profile. */
export async function saveNotificationPrefs(
  userId: string,
  known: NotificationPrefs,
  touched: Partial<NotificationPrefs>,
): Promise<Result> {
  const read = backendClient.from('profiles').select('notification_prefs').eq('id', userId);
  const now = await readNow(read, LOOK_MS);
  const stored = now.success ? jsonObject(now.data?.[0]?.notification_prefs) : null;
  const notification_prefs = { ...known, ...stored, ...touched };
  return safeQuery(backendClient.from('profiles').update({ notification_prefs }).eq('id', userId));
}
