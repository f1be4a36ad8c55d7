/*
 * Reads, counts and changes the rows of `notifications` that belong to a user. Reading starts from
 * `rowsOf`, narrows the query by folder, kind and viewer, and maps the rows to `UserNotification`.
 * Changes pass through `change`, which drops the shared unread count once the reply is in, so that
 * `countUnreadNotifications` loads it again. Failures surface in three ways: the list and the
 * shared count reject, the other counts fall back to 0, and changes resolve with a failure.
 */
import { backendClient } from '../backend-client';
import { dedupeFetch, invalidateDedupe } from '../cache/query-cache';
import type { Row } from '../client/database';
import { backendFailure, Failed } from '../client/failure';
import { jsonObject } from '../client/json-object';
import { type Result, safeQuery } from '../client/query';
import { lignesOuEchec } from '../client/read-rows';
import { ecritureImmediate } from '../client/write-now';
import { newestReadTime } from '../offline/response-cache';
import { trueNow } from '../time/true-time';
import type { CreationResult } from './create-notifications';
import type { Metadata } from './focus-links';
import { isHandledByAnother, notHandledByAnother } from './office-tasks';

export interface UserNotification {
  id: string;
  category: string;
  severity: string;
  title: string;
  body: string;
  metadata: Metadata | null;
  link: string | null;
  isRead: boolean;
  readAt: string | null;
  createdAt: string;
  taskKey: string | null;
  scope: string | null;
  status: string;
  handledBy: string | null;
  handledAt: string | null;
}

/**
 * The options narrow the list together, except that `onlyUnread` replaces `folder`. Of the roles,
 * `admin` alone has an effect.
 */
export interface FetchOptions {
  limit?: number;
  onlyUnread?: boolean;
  folder?: string;
  excludeTeacherEvents?: boolean;
  viewerRole?: string | null;
}

// --- Reading

function mapNotification(row: Row<'notifications'>): UserNotification {
  // A missing status is derived from `is_read`: null on a read row becomes `done`, on an unread
  // one `pending`. `isHandledByAnother` relies on this derived value.
  return {
    id: row.id,
    category: row.category,
    severity: row.severity ?? '',
    title: row.title,
    body: row.body ?? '',
    metadata: jsonObject(row.metadata),
    link: row.link,
    isRead: row.is_read,
    readAt: row.read_at,
    createdAt: row.created_at,
    taskKey: row.task_key,
    scope: row.scope,
    status: row.status || (row.is_read ? 'done' : 'pending'),
    handledBy: row.handled_by,
    handledAt: row.handled_at,
  };
}

/**
 * With `head` the answer carries the number of matching rows and not the rows themselves.
 */
type Counting = { count: 'exact'; head: true };

function rowsOf(userId: string, counting?: Counting) {
  return backendClient.from('notifications').select('*', counting).eq('user_id', userId);
}
type Rows = ReturnType<typeof rowsOf>;

/**
 * A row without metadata or without `tn` yields null, and in SQL null is not "different from 1";
 * the first condition keeps such rows. `{ focus_id: '7' }` passes by it, while `{ tn: 1 }` reads
 * as the text `1` and fails both.
 */
const withoutPlanningNotices = (rows: Rows) => rows.or('metadata->>tn.is.null,metadata->>tn.neq.1');

/**
 * A read row is open while its status is `pending` or `in_progress`, and done when it is `done`,
 * `cancelled` or null. A folder name not listed here is treated as `read_done`.
 */
function inFolder(rows: Rows, folder: string | undefined): Rows {
  switch (folder) {
    case undefined:
    case 'all':
      return rows;
    case 'unread':
      return rows.eq('is_read', false);
    case 'read_open':
      return rows.eq('is_read', true).in('status', ['pending', 'in_progress']);
    default:
      return rows.eq('is_read', true).or('status.is.null,status.in.(done,cancelled)');
  }
}

/**
 * Filtering in the query, before the limit, keeps hidden tasks from using up places in an
 * administrator's list.
 */
function seenBy(rows: Rows, viewerId: string, viewerRole: string | null | undefined): Rows {
  return viewerRole === 'admin' ? rows.or(notHandledByAnother(viewerId)) : rows;
}

/** Rejects when the notifications could not be read, from the network or the device. */
export async function fetchUserNotifications(
  userId: string,
  { limit = 50, onlyUnread, folder, excludeTeacherEvents, viewerRole }: FetchOptions = {},
): Promise<UserNotification[]> {
  let rows = inFolder(rowsOf(userId), onlyUnread ? 'unread' : folder);
  if (excludeTeacherEvents) rows = withoutPlanningNotices(rows);
  const newest = seenBy(rows, userId, viewerRole).order('created_at', { ascending: false }).limit(limit);
  const notifications = (await lignesOuEchec(newest)).map(mapNotification);
  // Needed besides the filter: a read row with a null status passes `status.is.null` in the
  // backend, but is `done` once mapped. The list may thus be shorter than `limit`.
  return viewerRole === 'admin' ? notifications.filter((n) => !isHandledByAnother(n, userId)) : notifications;
}

// --- Changing

/** The shared count is read anew after each change by the user. */
async function change<T>(query: PromiseLike<T>): Promise<T> {
  // The reply comes first: a count loaded before the write had arrived would be stored with the
  // old number. A reply that holds an error drops the count as well.
  const reply = await query;
  invalidateDedupe('notifications:*');
  return reply;
}

const outcome = (query: Parameters<typeof safeQuery>[0]): Promise<Result> => change(safeQuery(query));

const table = () => backendClient.from('notifications');
/**
 * A function, so that each change gets its own time, taken from `trueNow()` rather than from the
 * clock of the device.
 */
const nowRead = () => ({ is_read: true, read_at: new Date(trueNow()).toISOString() });

/**
 * Leaves the status alone: a task stored as `pending` moves to the folder `read_open`, one without
 * a status to `read_done`.
 */
export function markNotificationRead(id: string): Promise<Result> {
  return outcome(table().update(nowRead()).eq('id', id));
}

interface Filterable<T> extends PromiseLike<T> {
  lte(column: 'created_at', time: string): PromiseLike<T>;
  setHeader(name: string, value: string): unknown;
}

/** "All" are those that this device has read: what comes while the write waits must not go unseen. */
async function upToNewestRead<T>(all: Filterable<T>, userId: string): Promise<T> {
  const newest = await newestReadTime('notifications', userId);
  // If the newest one read is from 10:00 and the write arrives at 10:10, a notification from 10:05
  // stays untouched. Without a known time there is no such limit, so the write must not wait.
  return newest ? all.lte('created_at', newest) : ecritureImmediate(all);
}

export async function markAllNotificationsRead(userId: string): Promise<CreationResult> {
  // `count: 'exact'` has the reply say how many rows were changed; a reply without a number is
  // reported as 0.
  const unread = table().update(nowRead(), { count: 'exact' }).eq('user_id', userId).eq('is_read', false);
  const { count, error, status } = await change(upToNewestRead(unread, userId));
  return error ? { ...backendFailure({ error, status }), count: 0 } : { success: true, count: count ?? 0 };
}

// --- No screen calls these yet

export type NotificationFolder = 'all' | 'unread' | 'read_open' | 'read_done';

export interface NotificationFolderCounts {
  unread: number;
  readOpen: number;
  readDone: number;
  total: number;
}

/**
 * Used by the check on the device and, joined by commas, by the filter in
 * `countUnreadNotificationsRaw`, so both agree on what is urgent.
 */
export const URGENT_SEVERITIES = ['danger', 'warning'];

/**
 * Turns an error in the reply into a rejection, leaving the choice to the caller: `orZero` hides
 * it, `dedupeFetch` receives it.
 */
async function countOf(rows: Rows): Promise<number> {
  const { count, error, status } = await rows;
  if (error) throw new Failed(backendFailure({ error, status }));
  return count ?? 0;
}

const counted: Counting = { count: 'exact', head: true };
/**
 * After this, 0 means either none or not readable.
 */
const orZero = (count: Promise<number>) => count.catch(() => 0);

export async function fetchNotificationFolderCounts(
  userId: string,
  viewerRole?: string | null,
): Promise<NotificationFolderCounts> {
  // The fallback applies to each folder by itself, so one failed count leaves the other three
  // intact and `Promise.all` does not reject.
  const count = (folder: NotificationFolder) =>
    orZero(countOf(seenBy(inFolder(rowsOf(userId, counted), folder), userId, viewerRole)));
  const [unread, readOpen, readDone, total] = await Promise.all([
    count('unread'),
    count('read_open'),
    count('read_done'),
    count('all'),
  ]);
  return { unread, readOpen, readDone, total };
}

export function isUrgentNotification(severity: string | null | undefined): boolean {
  return URGENT_SEVERITIES.includes(severity ?? '');
}

/**
 * Differs from `countUnreadNotifications`: planning notices are left out, urgent ones on request,
 * the number is not shared, and a failure gives 0.
 */
export async function countUnreadNotificationsRaw(
  userId: string | null | undefined,
  { includeUrgent = true }: { includeUrgent?: boolean } = {},
): Promise<number> {
  if (!userId) return 0;
  const rows = withoutPlanningNotices(inFolder(rowsOf(userId, counted), 'unread'));
  // Null needs its own condition, since `not in` is not true for null in SQL. This `or` and the
  // one for planning notices must both hold.
  return orZero(countOf(includeUrgent ? rows : rows.or(`severity.is.null,severity.not.in.(${URGENT_SEVERITIES})`)));
}

/** Rejects when there is neither an answer nor a stored count. */
export async function countUnreadNotifications(userId: string | null | undefined): Promise<number> {
  if (!userId) return 0;
  const load = () => countOf(inFolder(rowsOf(userId, counted), 'unread'));
  // The key starts with `notifications:` so that the pattern in `change` matches it, and holds the
  // user's id so that two accounts on a device don't share a number.
  return dedupeFetch(`notifications:unread:${userId}`, load, 15_000);
}

/**
 * Clears the time along with the flag; a row without a status is shown as `pending` again.
 */
export function markNotificationUnread(id: string): Promise<Result> {
  return outcome(table().update({ is_read: false, read_at: null }).eq('id', id));
}

export function deleteOwnNotification(id: string): Promise<Result> {
  return outcome(table().delete().eq('id', id));
}

export function deleteAllOwnNotifications(
  userId: string,
  { onlyRead = false }: { onlyRead?: boolean } = {},
): Promise<Result> {
  const own = table().delete().eq('user_id', userId);
  // Bounded like marking all as read: what this device has not read yet is not deleted unseen.
  return outcome(upToNewestRead(onlyRead ? own.eq('is_read', true) : own, userId));
}
