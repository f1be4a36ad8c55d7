import { askSite } from '../client/ask-site';
import { readKept } from '../client/device-storage';
import { type SiteNotice, tell } from './kept-notices';

/** Off only where this device says so. */
export function emailsEnabled(): boolean {
  return readKept('emails_disabled') !== 'true';
}

/** Tells the office of a request, for `tell` and `writeAndTell`. */
export function requestNotice(payload: Record<string, unknown>): SiteNotice {
  return { path: '/api/notify/bureau-new-request', body: { ...payload, skipEmail: !emailsEnabled() } };
}

/** Tells the office: callers neither wait for it nor learn of a failure. A request is told as soon as it can be. */
export async function notify(kind: string, payload: Record<string, unknown>): Promise<void> {
  if (kind === 'bureau-new-request') return tell(requestNotice(payload));
  if (emailsEnabled()) await askSite('POST', `/api/notify/${kind}`, payload);
  else console.info(`[notify/${kind}] désactivé (emails OFF) :`, payload);
}
