/** No answer could be had, and the request itself never left the device: sending it again can't double anything. */
export class PasEnvoye extends TypeError {
  constructor(raison: string) {
    super(`Failed to fetch (${raison})`);
  }
}

/** A web request that got no answer: the network failed, or a time limit ran out. */
export function isNetworkFailure(error: unknown): boolean {
  return error instanceof TypeError || (error instanceof Error && error.name === 'TimeoutError');
}

/**
 * The same, read from the raw text that a result carries. Screens then show their own words (`pasDeReseau`):
 *
 *   setMessage(estPanneReseau(res.error) ? t.pasDeReseau : res.error);
 */
export function estPanneReseau(message: string | null | undefined): boolean {
  return /failed to fetch|fetch failed|networkerror|network request failed|load failed|timeouterror/i.test(
    message ?? '',
  );
}

/** Whether an answer settles a request. After any other, the same request may go better later. */
export function isDecision(status: number): boolean {
  return status < 500 && ![401, 408, 429].includes(status);
}
