import { askSite } from '../client/ask-site';
import { readKept } from '../device-storage';
import { type SiteNotice, tell } from './kept-notices';

/** Off only where this device says so. */
export function emailsEnabled(): boolean {
  return readKept('emails_disabled') !== 'true';
}

/** The requests of which the office can hear; the site knows no others. */
export type OfficeRequest =
  | {
      kind: 'support' | 'report' | 'rattrapage' | 'slot_change' | 'session_stop' | 'change_request';
      studentId: string | null;
      focusId: string | null;
      details: string;
    }
  | {
      requestType: 'teacher_support' | 'prayer_change' | 'teacher_absence';
      teacherId: string;
      requestId?: string;
      focusId: string | null;
      summary: string;
    };

/** Tells the office of a request, for `tell` and `writeAndTell`. */
export function requestNotice(request: OfficeRequest): SiteNotice {
  return { path: '/api/notify/bureau-new-request', body: { ...request, skipEmail: !emailsEnabled() } };
}

/** Tells the office: callers neither wait for it nor learn of a failure. A request is told as soon as it can be. */
export function notify(kind: 'bureau-new-request', request: OfficeRequest): Promise<void>;
export function notify(kind: 'support-reply', payload: object): Promise<void>;
export async function notify(kind: string, payload: object): Promise<void> {
  if (kind === 'bureau-new-request') return tell(requestNotice(payload as OfficeRequest));
  if (emailsEnabled()) await askSite('POST', `/api/notify/${kind}`, payload);
  else console.info(`[notify/${kind}] désactivé (emails OFF) :`, payload);
}
