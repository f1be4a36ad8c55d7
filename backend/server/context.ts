import type { Database } from './database';

/** The checked claims of an access token. */
export interface Claims {
  sub: string;
  role: 'authenticated';
  aal: 'aal1' | 'aal2';
  session_id: string;
  exp: number;
  email?: string;
}

/** Who asks: a signed-in user, or nobody. What the request says of itself never counts. */
export type Caller = Claims | null;

export interface Sent {
  at: string;
  kind: 'email' | 'push' | 'payment' | 'notice';
  to: string | null;
  data: unknown;
}

export interface Settings {
  /** Signs access tokens and storage addresses. */
  secret: string;
  /** The password of every demo account. */
  demoPassword: string;
  /** A hosted sign-in service can ask for this: the password changes within a day of the sign-in, or not at all. */
  passwordNeedsNewSignIn?: boolean;
  /** How many sign-ins and renewals one network address has at once, and how many codes; then one every two seconds. */
  signInsAtOnce?: number;
  /** The virtual classroom is a service of its own; without its address a lesson's leads nowhere. */
  classroomUrl?: string;
}

/** What each service is given beside the request. */
export interface Context {
  db: Database;
  /** The present instant in milliseconds; a test sets it. */
  clock: () => number;
  /** The address the backend is reached at, without a final slash. */
  origin: string;
  settings: Settings;
  /** Keeps what would have left the house (GET /local/sent). */
  send: (sent: Omit<Sent, 'at'>) => void;
}

export type Service = (request: Request, url: URL, caller: Caller, context: Context) => Promise<Response>;
