export type Fetch = (input: RequestInfo | URL, init?: RequestInit) => Promise<Response>;

/** Raised on the window when the backend no longer takes the access token. */
export const SIGN_IN_EXPIRED = 'sign-in-expired';

export function timedFetch(_input: RequestInfo | URL, _init?: RequestInit, _limit?: number): Promise<Response> {
  throw new Error('…');
}

export function isNetworkDegraded(_now = Date.now()): boolean {
  throw new Error('…');
}
