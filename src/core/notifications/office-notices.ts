import { jetonAcces } from '../client/access-token';
import { readKept } from '../client/device-storage';

/** Off only where this device says so. */
export function emailsEnabled(): boolean {
  return readKept('emails_disabled') !== 'true';
}

/** Headers of a call to the site: JSON, and the user's token while somebody is signed in. */
export async function notifyAuthHeaders(): Promise<Record<string, string>> {
  const jeton = await jetonAcces().catch(() => null);
  return { 'Content-Type': 'application/json', ...(jeton && { Authorization: `Bearer ${jeton}` }) };
}

/** Tells the office, as well as can be: callers neither wait for it nor learn of a failure. */
export async function notify(kind: string, payload: Record<string, unknown>): Promise<void> {
  const emails = emailsEnabled();
  const demande = kind === 'bureau-new-request';
  if (!emails && !demande) {
    console.info(`[notify/${kind}] désactivé (emails OFF) :`, payload);
    return;
  }
  try {
    await fetch(`/api/notify/${kind}`, {
      method: 'POST',
      headers: await notifyAuthHeaders(),
      body: JSON.stringify(demande ? { ...payload, skipEmail: !emails } : payload),
    });
  } catch (erreur) {
    console.warn(`[notify/${kind}] échec envoi (best-effort):`, erreur);
  }
}
