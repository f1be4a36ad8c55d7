import type { Claims, Context, Sent, Settings } from './context';
import type { Database } from './database';

export interface BackendOptions {
  /** Where the data stays between runs; without it everything lives in memory. */
  dataDir?: string;
  clock?: () => number;
  origin: string;
  settings?: Partial<Settings>;
  /** Fill the database with demo people and lessons around the present day. */
  demo?: boolean;
}

/** One function from request to response; a server only wraps it, tests call it directly. */
export interface Backend {
  handle(request: Request): Promise<Response>;
  /** A listener of the change feed has connected. */
  connect(socket: FeedSocket): void;
  db: Database;
  sent: Sent[];
  close(): Promise<void>;
}

/** The part of a web socket that the change feed needs (the "ws" package has it). */
export interface FeedSocket {
  send(text: string): void;
  close(): void;
  on(event: 'message', hear: (data: unknown) => void): void;
  on(event: 'close', hear: () => void): void;
}

export type { Claims, Context };
