import { jetonAcces } from '../client/access-token';
import { dedupeFetchOrThrow } from '../cache/query-cache';
import { backendClient } from '../backend-client';
import type { Metadata } from './focus-links';
import { askSite, type SiteAnswer, siteError } from '../client/ask-site';
import { storedUserId } from '../client/stored-sign-in';

export type NotificationStatus = 'pending' | 'in_progress' | 'done' | 'cancelled';
export type NotificationFolder = 'all' | 'unread' | 'read_open' | 'read_done';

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

export interface NotificationPayload {
  category: string;
  severity?: string;
  title: string;
  body: string;
  link?: string | null;
  metadata?: Metadata | null;
  taskKey?: string;
  scope?: string;
}

export interface NotificationFolderCounts {
  unread: number;
  readOpen: number;
  readDone: number;
  total: number;
}

export interface FetchOptions {
  limit?: number;
  onlyUnread?: boolean;
  folder?: string;
  excludeTeacherEvents?: boolean;
  viewerRole?: string | null;
}

export interface AdminFilters {
  search?: string;
  dateFrom?: string;
  dateTo?: string;
  role?: string;
  limit?: number;
}

export type Result = { success: true } | { success: false; error: string };
export type CreationResult = { success: true; count: number } | { success: false; error: string; count: 0 };

export const OFFICE_TASK_SCOPES = ['agents_male', 'agents_female', 'bureau'];
export const URGENT_SEVERITIES = ['danger', 'warning'];

// ── Creating: the site writes the rows and sends the push messages ──

type SiteResult = { success: true; answer: SiteAnswer['answer'] } | { success: false; error: string };

const resultOf = (asked: SiteAnswer): SiteResult =>
  asked.ok && asked.answer.ok === true
    ? { success: true, answer: asked.answer }
    : { success: false, error: siteError(asked) };

export async function postNotifyCreate(
  body: { payload: NotificationPayload } & ({ userIds: string[] } | { roles: string[] }),
): Promise<CreationResult> {
  const res = resultOf(await askSite('POST', '/api/notify/create', body));
  return res.success ? { success: true, count: Number(res.answer.count) || 0 } : { ...res, count: 0 };
}

export async function notifyUser(userId: string | null | undefined, payload: NotificationPayload): Promise<Result> {
  if (!userId) return { success: false, error: 'userId requis' };
  const res = await postNotifyCreate({ userIds: [userId], payload });
  return res.success ? { success: true } : { success: false, error: res.error };
}

export async function notifyUsers(
  userIds: (string | null | undefined)[],
  payload: NotificationPayload,
): Promise<CreationResult> {
  const recipients = [...new Set(userIds.filter((id): id is string => Boolean(id)))];
  if (recipients.length === 0) return { success: true, count: 0 };
  return postNotifyCreate({ userIds: recipients, payload });
}

export function notifyByRole(roles: string[], payload: NotificationPayload): Promise<CreationResult> {
  return postNotifyCreate({ roles, payload });
}

const SIDES: Record<string, { roles: string[]; scope: string }> = {
  female: { roles: ['admin', 'agent_female'], scope: 'agents_female' },
  male: { roles: ['admin', 'agent_male'], scope: 'agents_male' },
};
const BOTH_SIDES = { roles: ['admin', 'agent_male', 'agent_female'], scope: 'bureau' };

/** An office task: agents serve the people of their own side, administrators see all. */
export function notifyBureau(
  gender: string | null | undefined,
  payload: NotificationPayload,
  now = Date.now(),
): Promise<CreationResult> {
  const { roles, scope } = SIDES[gender ?? ''] ?? BOTH_SIDES;
  return notifyByRole(roles, {
    ...payload,
    taskKey: payload.taskKey || `${payload.category}:${payload.link || payload.title}:${now}`,
    scope: payload.scope || scope,
  });
}

let poking = false;

/** Asks the site to send waiting push messages now. */
export async function pokePushDispatch(): Promise<void> {
  if (typeof window === 'undefined' || poking) return;
  poking = true;
  try {
    if (storedUserId()) await askSite('POST', '/api/notify/dispatch-push?sans_attente=1'); // else the site sends them later
  } finally {
    poking = false;
  }
}

// ── Reading ──

interface NotificationRow {
  id: string;
  category: string;
  severity: string | null;
  title: string;
  body: string | null;
  metadata: Metadata | null;
  link: string | null;
  is_read: boolean;
  read_at: string | null;
  created_at: string;
  task_key: string | null;
  scope: string | null;
  status: string | null;
  handled_by: string | null;
  handled_at: string | null;
}

function mapNotification(row: NotificationRow): UserNotification {
  return {
    id: row.id,
    category: row.category,
    severity: row.severity ?? '',
    title: row.title,
    body: row.body ?? '',
    metadata: row.metadata,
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

function isHandledByAnother(notification: UserNotification, viewerId: string): boolean {
  const { taskKey, scope, status, handledBy } = notification;
  const officeTask = Boolean(taskKey) && OFFICE_TASK_SCOPES.includes(scope ?? '');
  return officeTask && ['done', 'cancelled'].includes(status) && Boolean(handledBy) && handledBy !== viewerId;
}

type Counting = { count: 'exact'; head: true };

function rowsOf(userId: string, counting?: Counting) {
  return backendClient.from('notifications').select('*', counting).eq('user_id', userId);
}
type Rows = ReturnType<typeof rowsOf>;

const withoutPlanningNotices = (rows: Rows) => rows.or('metadata->>tn.is.null,metadata->>tn.neq.1');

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

/** An administrator doesn't see the tasks that an agent has dealt with. */
function seenBy(rows: Rows, viewerId: string, viewerRole: string | null | undefined): Rows {
  if (viewerRole !== 'admin') return rows;
  return rows.or(
    [
      'task_key.is.null',
      'scope.is.null',
      `scope.not.in.(${OFFICE_TASK_SCOPES.join(',')})`,
      'status.is.null',
      'status.not.in.(done,cancelled)',
      'handled_by.is.null',
      `handled_by.eq.${viewerId}`,
    ].join(','),
  );
}

/** Rejects when the notifications could not be read, from the network or the device. */
export async function fetchUserNotificationsOrThrow(
  userId: string,
  { limit = 50, onlyUnread, folder, excludeTeacherEvents, viewerRole }: FetchOptions = {},
): Promise<UserNotification[]> {
  let rows = inFolder(rowsOf(userId), onlyUnread ? 'unread' : folder);
  if (excludeTeacherEvents) rows = withoutPlanningNotices(rows);
  const { data, error } = await seenBy(rows, userId, viewerRole).order('created_at', { ascending: false }).limit(limit);
  if (error) throw new Error(error.message);
  const notifications = (data as NotificationRow[]).map(mapNotification);
  return viewerRole === 'admin' ? notifications.filter((n) => !isHandledByAnother(n, userId)) : notifications;
}

export async function fetchUserNotifications(userId: string, options?: FetchOptions): Promise<UserNotification[]> {
  try {
    return await fetchUserNotificationsOrThrow(userId, options);
  } catch (failure) {
    console.error('[notifications] lecture impossible :', failure);
    return [];
  }
}

async function countOf(rows: Rows): Promise<number> {
  const { count, error } = await rows;
  if (error) throw new Error(error.message || 'Lecture impossible');
  return count ?? 0;
}

const counted: Counting = { count: 'exact', head: true };
const orZero = (count: Promise<number>) => count.catch(() => 0);

export async function fetchNotificationFolderCounts(
  userId: string,
  viewerRole?: string | null,
): Promise<NotificationFolderCounts> {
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

export async function countUnreadNotificationsRaw(
  userId: string | null | undefined,
  { includeUrgent = true }: { includeUrgent?: boolean } = {},
): Promise<number> {
  if (!userId) return 0;
  const rows = withoutPlanningNotices(inFolder(rowsOf(userId, counted), 'unread'));
  return orZero(countOf(includeUrgent ? rows : rows.or(`severity.is.null,severity.not.in.(${URGENT_SEVERITIES})`)));
}

/** Rejects when there is neither an answer nor a stored count. */
export async function countUnreadNotificationsOrThrow(userId: string | null | undefined): Promise<number> {
  if (!userId) return 0;
  const load = () => countOf(inFolder(rowsOf(userId, counted), 'unread'));
  return dedupeFetchOrThrow(`notifications:unread:${userId}`, load, 15_000);
}

export function countUnreadNotifications(userId: string | null | undefined): Promise<number> {
  return orZero(countUnreadNotificationsOrThrow(userId));
}

// ── Changing ──

async function outcome(query: PromiseLike<{ error: { message: string } | null }>): Promise<Result> {
  const { error } = await query;
  return error ? { success: false, error: error.message } : { success: true };
}

const table = () => backendClient.from('notifications');
const readNow = () => ({ is_read: true, read_at: new Date().toISOString() });

export function markNotificationRead(id: string): Promise<Result> {
  return outcome(table().update(readNow()).eq('id', id));
}

export function markNotificationUnread(id: string): Promise<Result> {
  return outcome(table().update({ is_read: false, read_at: null }).eq('id', id));
}

export async function markAllNotificationsRead(userId: string): Promise<CreationResult> {
  const { count, error } = await table()
    .update(readNow(), { count: 'exact' })
    .eq('user_id', userId)
    .eq('is_read', false);
  return error ? { success: false, error: error.message, count: 0 } : { success: true, count: count ?? 0 };
}

export function deleteOwnNotification(id: string): Promise<Result> {
  return outcome(table().delete().eq('id', id));
}

export function deleteAllOwnNotifications(
  userId: string,
  { onlyRead = false }: { onlyRead?: boolean } = {},
): Promise<Result> {
  const own = table().delete().eq('user_id', userId);
  return outcome(onlyRead ? own.eq('is_read', true) : own);
}

/** Moves an office task. */
export async function setNotificationStatus(
  id: string,
  status: NotificationStatus,
): Promise<{ success: true; affected: number } | { success: false; error: string }> {
  const { data, error } = await backendClient.rpc('set_notification_task_status', {
    p_notification_id: id,
    p_status: status,
  });
  if (error) return { success: false, error: error.message };
  const answer = (data ?? {}) as { ok?: boolean; affected?: number; error?: string };
  if (answer.ok === false) return { success: false, error: answer.error ?? '' };
  return { success: true, affected: answer.affected ?? 0 };
}

// ── Administration: the site's own list of everybody's notifications ──

async function askAdministration(method: 'GET' | 'DELETE', query: string, body?: object): Promise<SiteResult> {
  if (!(await jetonAcces())) return { success: false, error: 'Session expirée' };
  return resultOf(await askSite(method, `/api/admin/notifications${query}`, body));
}

export async function fetchAllNotifications({
  search,
  dateFrom,
  dateTo,
  role,
  limit = 500,
}: AdminFilters = {}): Promise<{ success: true; items: unknown[] } | { success: false; items: []; error: string }> {
  const filters = { search, dateFrom, dateTo, role: role === 'all' ? undefined : role, limit: String(limit) };
  const given = Object.entries(filters).filter((pair): pair is [string, string] => Boolean(pair[1]));
  const res = await askAdministration('GET', `?${new URLSearchParams(given)}`);
  if (!res.success) return { ...res, items: [] };
  return { success: true, items: Array.isArray(res.answer.items) ? res.answer.items : [] };
}

type Deletion = { success: true; deleted: number } | { success: false; deleted: 0; error: string };

async function deleteThroughSite(body: object): Promise<Deletion> {
  const res = await askAdministration('DELETE', '', body);
  return res.success ? { success: true, deleted: Number(res.answer.deleted) || 0 } : { ...res, deleted: 0 };
}

export function deleteNotificationsAdmin(ids: string[]): Promise<Deletion> {
  return deleteThroughSite({ ids });
}

export function purgeNotificationsAdmin(filters: AdminFilters): Promise<Deletion> {
  return deleteThroughSite({ ...filters, all: true });
}

// ── Support conversations ──

const UNREAD_COLUMNS: Record<string, string> = {
  admin: 'unread_for_admin',
  agent_male: 'unread_for_agent_male',
  agent_female: 'unread_for_agent_female',
};

/** The column of a support conversation that tells this office role of unread messages. */
export function unreadColumnForRole(role: string | null | undefined): string | null {
  return UNREAD_COLUMNS[role ?? ''] ?? null;
}
