import type { Fetch } from '../client/timed-request';

export function withOfflineLayer(_next: Fetch): Fetch {
  throw new Error('…');
}
