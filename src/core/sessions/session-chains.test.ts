/*
 * Gives chainesDe small hand-made lists and compares each chain as its ids joined by spaces, which
 * checks the grouping and the order within a chain together.
 */
import { expect, it } from 'vitest';
import { chainesDe } from './session-chains';

const session = (id: string, parent_session_id: string | null = null, reste = {}) => ({
  id,
  parent_session_id,
  ...reste,
});

// In the last case b and c both renew a and tie at rank 1, so the earlier created_at puts b first.
it.each([
  ['apart', [session('a'), session('b')], ['a', 'b']],
  ['renewed twice, the newest read first', [session('c', 'b'), session('b', 'a'), session('a')], ['a b c']],
  ['with an older one that is unknown here', [session('b', 'a')], ['b']],
  ['with a cancelled renewal', [session('a'), session('b', 'a', { status: 'cancelled' })], ['a', 'b']],
  [
    'renewed twice over',
    [session('a'), session('c', 'a', { created_at: '2026-04-02' }), session('b', 'a', { created_at: '2026-04-01' })],
    ['a b c'],
  ],
])('a chain of sessions: %s', (_cas, sessions, attendues) => {
  expect(chainesDe(sessions).map((chaine) => chaine.map(({ id }) => id).join(' '))).toEqual(attendues);
});
