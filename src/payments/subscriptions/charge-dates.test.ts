/*
 * Checks when a card subscription charges next, and when sessions renew, at one fixed moment. Each
 * row of the table gives only what differs from a plain four-week plan; `chargeOf` fills in the
 * rest and calls `nextCharge`, and the outcome is compared as one text of kind and date. The last
 * test covers the renewal dates worked out from planned lessons.
 */
import { expect, it } from 'vitest';
import type { PaidSession } from '../invoices/my-payments-data';
import type { Payment } from '../invoices/student-payments';
import { nextCharge, renewalDatesFromLessons } from './charge-dates';
import type { Subscription } from './subscriptions-service';

/**
 * 10:00 in Paris, on the same day. A charge counts as still to come until 24 hours after its time,
 * so the limit lies at 09:00 UTC on 9 March: one booked for 10:00 that day is still ahead by an
 * hour.
 */
const NOW = new Date('2025-03-10T09:00:00Z');
/**
 * Stops the session from renewing. One last charge is then left only if an invoice is open and a
 * date is known; otherwise the kind is `over`.
 */
const STOPS = { auto_renew: false };

/**
 * Parts left out take the defaults of `chargeOf`: an active session, no renewal date and no open
 * invoice.
 */
interface Case {
  plan?: Partial<Subscription>;
  session?: Partial<PaidSession>;
  /** The Paris day of the next renewal. */
  renewal?: string;
  /** When the open invoices are due. */
  due?: string[];
}
/**
 * Plan, session and invoices share the id `s`, which is what ties them together in `nextCharge`.
 * The invoices are `pending`, so that the card can take them. The case's own values are spread
 * last and replace the defaults.
 */
const chargeOf = ({ plan, session, renewal, due = [] }: Case) =>
  nextCharge(
    {
      sessionId: 's',
      planType: '4weeks',
      nextBillingAt: null,
      cancelAt: null,
      billingDay: null,
      ...plan,
    } as Subscription,
    {
      payments: due.map((due_date) => ({ session_id: 's', status: 'pending', due_date }) as Payment),
      chains: [[{ id: 's', status: 'active', ...session } as PaidSession]],
      renewals: renewal ? { s: renewal } : {},
      now: NOW,
    },
  );

/**
 * 26 March in Paris too, 16 days ahead. The pause cases turn on that day: a pause from the 26th
 * stops the charge, one from the 27th doesn't.
 */
const BOOKED = { nextBillingAt: '2025-03-26T09:00:00Z' };
/**
 * Begun in January, so the search starts with 5 February. That day and 5 March are over by 10
 * March, which leaves 5 April.
 */
const MONTHLY = { planType: 'monthly', billingDay: 5, activatedAt: '2025-01-20T10:00:00Z' } as const;
/**
 * Falls on today, which counts only if something is due by then: an invoice due on the 10th gives
 * 10 March, one due on the 20th gives 10 April.
 */
const ON_THE_TENTH = { ...MONTHLY, billingDay: 10 };

// Two rows need some arithmetic. From 1 January, almost 68 days have passed: 2.4 periods, rounded
// up to 3, and 84 days lead to 26 March. A booked charge goes before the renewal only if something
// was due at least 14 days ahead of that renewal: for 6 April the limit is 23 March, so what was
// due on 9 March keeps its booking; for 28 March it is the 14th, so what is due on the 24th
// doesn't.
it.each<[string, Case, string]>([
  ['on the day of the renewal', { plan: BOOKED, renewal: '2025-03-10' }, 'regular 2025-03-10'],
  ['not on a renewal that is over', { plan: BOOKED, renewal: '2025-03-01' }, `regular ${BOOKED.nextBillingAt}`],
  ['as it is booked', { plan: BOOKED }, `regular ${BOOKED.nextBillingAt}`],
  [
    'as it is booked, until the site has noted it',
    { plan: { nextBillingAt: '2025-03-09T10:00:00Z' }, renewal: '2025-04-06', due: ['2025-03-09'] },
    'regular 2025-03-09T10:00:00Z',
  ],
  [
    'on the renewal, though what is booked lies before it',
    { plan: { nextBillingAt: '2025-03-24T10:00:00Z' }, renewal: '2025-03-28', due: ['2025-03-24'] },
    'regular 2025-03-28',
  ],
  [
    'in steps of four weeks once that is over',
    { plan: { nextBillingAt: '2025-03-01T09:00:00Z', activatedAt: '2025-01-01T10:00:00Z' } },
    'regular 2025-03-26T10:00:00.000Z',
  ],
  ['four weeks after today’s start', { plan: { activatedAt: NOW.toISOString() } }, 'regular 2025-04-07T09:00:00.000Z'],
  ['nobody knows when', { plan: { activatedAt: 'bientôt' }, renewal: 'demain' }, 'regular null'],

  ['on the day of the month', { plan: MONTHLY, renewal: '2025-03-12' }, 'regular 2025-04-05'],
  ['not in the month it began', { plan: { ...MONTHLY, billingDay: 28, activatedAt: null } }, 'regular 2025-04-28'],
  ['over the year’s end', { plan: { ...MONTHLY, activatedAt: '2025-12-20T10:00:00Z' } }, 'regular 2026-01-05'],
  ['today, of what is due', { plan: ON_THE_TENTH, due: ['2025-03-10'] }, 'regular 2025-03-10'],
  ['next month, once today’s is taken', { plan: ON_THE_TENTH, due: ['2025-03-20'] }, 'regular 2025-04-10'],
  ['not on a stored day that is over', { plan: { ...MONTHLY, nextBillingAt: '2025-02-01' } }, 'regular null'],
  ['of a monthly plan without a day', { plan: { ...MONTHLY, billingDay: null } }, 'regular null'],

  ['in a suspended session', { plan: BOOKED, session: { status: 'suspended', ...STOPS } }, 'suspended null'],
  ['in a paused one', { plan: BOOKED, session: { is_paused: true, ...STOPS }, due: ['2025-03-01'] }, 'paused null'],
  ['on the first day of a pause', { plan: BOOKED, session: { paused_from: '2025-03-26' } }, 'paused null'],
  [
    'the day before a pause',
    { plan: BOOKED, session: { paused_from: '2025-03-27' } },
    `regular ${BOOKED.nextBillingAt}`,
  ],
  ['none, when it stops with nothing due', { plan: BOOKED, session: STOPS }, 'over null'],
  [
    'none, when it stops without a day',
    { plan: { activatedAt: '2025-01-01' }, session: STOPS, due: ['2025-03-01'] },
    'over null',
  ],
  ['one more, when it stops', { plan: BOOKED, session: STOPS, due: ['2025-03-20'] }, `last ${BOOKED.nextBillingAt}`],
  [
    'one more, when it has ended',
    { plan: BOOKED, session: { status: 'ended' }, due: ['2025-03-01'] },
    `last ${BOOKED.nextBillingAt}`,
  ],
  [
    'one more, when it stops after the renewal',
    { renewal: '2025-03-26', session: { stop_after_renewal: true } },
    'last 2025-03-26',
  ],

  ['after the end of the subscription', { plan: { cancelAt: '2025-03-15' }, renewal: '2025-03-26' }, 'over null'],
  ['before it', { plan: { cancelAt: '2025-03-15' }, renewal: '2025-03-12' }, 'regular 2025-03-12'],
  ['after an end that can’t be read', { plan: { cancelAt: '—' }, renewal: '2025-03-26' }, 'regular 2025-03-26'],
  ['nobody knows when, before the end', { plan: { cancelAt: '2025-03-15' } }, 'regular null'],
  ['nobody knows when, after it', { plan: { cancelAt: '2025-03-05' } }, 'over null'],
])('the next charge comes %s', (_case, given, expected) => {
  // A missing date is written as `null` in the text, so a row can expect it like any other
  // outcome.
  const { kind, date } = chargeOf(given);
  expect(`${kind} ${date}`).toBe(expected);
});

it('finds the renewal from the lessons to come', () => {
  // The days are given to the minute in UTC; seconds and zone are added here.
  const cours = (session_id: string, ...jours: string[]) =>
    jours.map((jour) => ({ session_id, course_date: `${jour}:00Z` }));
  // The lessons of `a` are out of order on purpose: the latest has to win wherever it stands.
  const lessons = [
    ...cours('a', '2025-03-12T10:00', '2025-03-26T10:00', '2025-03-19T10:00'),
    ...cours('nuit', '2025-03-25T23:30'), // the 26th in Paris
    ...cours('passés', '2025-03-03T10:00'),
    ...cours('demain', '2025-03-11T10:00'),
  ];
  // Each date is the day before the last lesson, counted in Paris: the 26th gives the 25th for `a`
  // and `nuit`. For `passés` that would be 2 March, which is over, so it is raised to today, the
  // 10th. `demain` reaches the 10th by itself.
  expect(renewalDatesFromLessons(lessons, NOW)).toEqual({
    a: '2025-03-25',
    nuit: '2025-03-25',
    passés: '2025-03-10',
    demain: '2025-03-10',
  });
});
