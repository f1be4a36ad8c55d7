import { jetonAcces } from '../client/access-token';
import { askSite, type SiteAnswer } from '../client/ask-site';
import { type Failure, refusal, siteFailure } from '../client/failure';
import type { Result } from '../client/query';
import { timedFetch } from '../client/timed-request';
import { trueNow } from '../time/true-time';
import type { Metadata } from './focus-links';
import type { SiteNotice } from './kept-notices';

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

export type CreationResult = { success: true; count: number } | (Failure & { count: 0 });

export type SiteResult = { success: true; answer: SiteAnswer['answer'] } | Failure;

/** The site's paths for notifications also say in their answer whether they did it. */
export function siteResult(asked: SiteAnswer): SiteResult {
  const { ok, answer } = asked;
  return ok && answer.ok === true ? { success: true, answer } : siteFailure(asked);
}

/**
 * Asks the site for notifications: it writes the rows and sends the push messages. It asks once: where nobody waits for the
 * outcome, `tell` and `writeAndTell` keep a notice until it is sent.
 */
export async function postNotifyCreate(
  body: { payload: NotificationPayload } & ({ userIds: string[] } | { roles: string[] }),
): Promise<CreationResult> {
  const res = siteResult(await askSite('POST', '/api/notify/create', body));
  return res.success ? { success: true, count: Number(res.answer.count) || 0 } : { ...res, count: 0 };
}

/** For `tell` and `writeAndTell`. */
export function userNotice(userId: string, payload: NotificationPayload): SiteNotice {
  return { path: '/api/notify/create', body: { userIds: [userId], payload } };
}

const SIDES: Record<string, { roles: string[]; scope: string }> = {
  female: { roles: ['admin', 'agent_female'], scope: 'agents_female' },
  male: { roles: ['admin', 'agent_male'], scope: 'agents_male' },
};
const BOTH_SIDES = { roles: ['admin', 'agent_male', 'agent_female'], scope: 'bureau' };

/** An office task: agents serve the people of their own side, administrators see all. */
function officeTask(gender: string | null | undefined, payload: NotificationPayload, now = trueNow()) {
  const { roles, scope } = SIDES[gender ?? ''] ?? BOTH_SIDES;
  const taskKey = payload.taskKey || `${payload.category}:${payload.link || payload.title}:${now}`;
  return { roles, payload: { ...payload, taskKey, scope: payload.scope || scope } };
}

/** For `tell` and `writeAndTell`. */
export function officeTaskNotice(...task: Parameters<typeof officeTask>): SiteNotice {
  return { path: '/api/notify/create', body: officeTask(...task) };
}

// --- No screen calls these yet

export async function notifyUser(userId: string | null | undefined, payload: NotificationPayload): Promise<Result> {
  if (!userId) return refusal('userId requis');
  return postNotifyCreate({ userIds: [userId], payload });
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

export function notifyBureau(...task: Parameters<typeof officeTask>): Promise<CreationResult> {
  return postNotifyCreate(officeTask(...task));
}

let poking = false;

/** Asks the site to send waiting push messages now. */
export async function pokePushDispatch(): Promise<void> {
  if (typeof window === 'undefined' || poking) return;
  poking = true;
  try {
    const jeton = await jetonAcces();
    if (!jeton) return; // the site sends them later
    const headers = { authorization: `Bearer ${jeton}` };
    await timedFetch('/api/notify/dispatch-push?sans_attente=1', { method: 'POST', headers, keepalive: true });
  } catch {
    // the same
  } finally {
    poking = false;
  }
}
