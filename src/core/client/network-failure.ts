/** No answer could be had, and the request itself never reached the backend: sending it again can't double anything. */
export class PasEnvoye extends TypeError {
  constructor(raison: string) {
    super(`Failed to fetch (${raison})`);
  }
}

/** Whether what was thrown says that no answer came: the network failed, or a time limit ran out. */
export function estPanneReseau(echec: unknown): boolean {
  const texte = /failed to fetch|fetch failed|networkerror|network request failed|load failed|timeouterror/i;
  return echec instanceof TypeError || texte.test(String(echec));
}

/** Whether an answer settles a request. After any other, the same request may go better later. */
export function isDecision(status: number): boolean {
  return status < 500 && ![401, 408, 429].includes(status);
}
