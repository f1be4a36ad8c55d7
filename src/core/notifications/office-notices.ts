import { askSite } from '../client/ask-site';
import { readKept } from '../client/device-storage';

/** Off only where this device says so. */
export function emailsEnabled(): boolean {
  return readKept('emails_disabled') !== 'true';
}

/** Tells the office, as well as can be: callers neither wait for it nor learn of a failure. */
export async function notify(kind: string, payload: Record<string, unknown>): Promise<void> {
  const emails = emailsEnabled();
  const demande = kind === 'bureau-new-request';
  if (!emails && !demande) {
    console.info(`[notify/${kind}] désactivé (emails OFF) :`, payload);
    return;
  }
  await askSite('POST', `/api/notify/${kind}`, demande ? { ...payload, skipEmail: !emails } : payload);
}
