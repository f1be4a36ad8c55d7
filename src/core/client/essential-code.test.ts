/*
 * Runs the retry loop of sansRelache against a stubbed browser and checks both how it ends and
 * after how many milliseconds. Each case scripts the import failures, the server's answers and the
 * page state. Fake timers drive the waits, and the first outcome is compared with the expected
 * one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sansRelache } from './essential-code';

const HOUR = 3_600_000;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

interface Case {
  /** How often it fails. */
  lost: number;
  /** Whether the server answers, each time when it is asked; then always. */
  answers?: boolean[];
  /** Whether anything stands on the screen, and has been begun there. */
  page?: 'empty' | 'read' | 'begun';
  /** When the page was last loaded anew for a missing part. */
  anewBefore?: number;
}

// Failures wait 500 ms while the server answers and 3,000 ms otherwise; only the former count
// towards the limit of six. Eight failures with five answers give 5 × 500 + 3 × 3,000 = 11,500,
// still below it.
it.each<[string, Case, { after: number; is: 'there' | 'incomplete' | 'loaded anew' }]>([
  ['comes at once', { lost: 0 }, { after: 0, is: 'there' }],
  ['lost once', { lost: 1 }, { after: 500, is: 'there' }],
  ['lost again and again on a bad line', { lost: 5 }, { after: 2_500, is: 'there' }],
  ['after a minute without network', { lost: 20, answers: Array(20).fill(false) }, { after: 60_000, is: 'there' }],
  [
    'lost often, and so the server’s answers',
    { lost: 8, answers: [true, false, true, false, true, false, true, true] },
    { after: 11_500, is: 'there' },
  ],
  ['gone', { lost: Infinity }, { after: 2_500, is: 'loaded anew' }],
  ['gone, something begun', { lost: Infinity, page: 'begun' }, { after: 2_500, is: 'incomplete' }],
  ['gone since an hour', { lost: Infinity, anewBefore: HOUR }, { after: 2_500, is: 'incomplete' }],
  ['gone since the day before', { lost: Infinity, anewBefore: 25 * HOUR }, { after: 2_500, is: 'loaded anew' }],
  [
    'gone, nothing drawn yet',
    { lost: Infinity, page: 'empty', anewBefore: 30_000 },
    { after: 2_500, is: 'loaded anew' },
  ],
  ['back soon, nothing drawn yet', { lost: 8, page: 'empty', anewBefore: 5_000 }, { after: 11_500, is: 'there' }],
])('a part of the app: %s', async (_case, { lost, answers = [], page = 'read', anewBefore }, expected) => {
  const start = Date.now();
  let outcome: unknown;
  // Only the first outcome counts: the stubbed reload leaves the loop running, so later calls
  // follow.
  const settle = (is: string) => void (outcome ??= { after: Date.now() - start, is });
  vi.stubGlobal('fetch', async () => {
    // An explicit false must survive here, hence ?? and not ||; a used-up list means the server
    // answers.
    if (!(answers.shift() ?? true)) throw new TypeError('Failed to fetch');
    return new Response();
  });
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('location', { reload: () => settle('loaded anew') });
  vi.stubGlobal('sessionStorage', {
    getItem: () => (anewBefore === undefined ? null : String(start - anewBefore)),
    setItem: () => {},
  });
  // Only an open dialog counts as begun, since the field query below finds nothing.
  const isThere = (selector: string) => (selector.startsWith('#racine') ? page !== 'empty' : page === 'begun');
  vi.stubGlobal('document', {
    querySelector: (selector: string) => (isThere(selector) ? {} : null),
    querySelectorAll: () => [],
  });
  const load = sansRelache(async () => {
    // Infinity minus one stays Infinity, so such a part never comes.
    if (lost > 0) throw new TypeError(`Failed to fetch dynamically imported module (${(lost -= 1)})`);
    return 'there';
  });
  void load().then(settle, (failure: Error) => settle(failure.message));
  // Outlasts the longest case, 60,000 ms, and lets promises settle between timers.
  await vi.advanceTimersByTimeAsync(2 * 60_000);
  expect(outcome).toEqual(expected);
});
