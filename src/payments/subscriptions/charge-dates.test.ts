import { expect, it } from 'vitest';
import type { EtatDeSession } from '../../core/sessions/session-states';
import {
  nextChargeDate,
  nextChargeInState,
  renewalDatesFromLessons,
  renewalsOf,
  subscriptionChargeState,
} from './charge-dates';

const NOW = new Date('2025-03-10T09:00:00Z');
const PLAN = { planType: '4weeks', billingDay: null, nextBillingAt: null, activatedAt: null } as const;
const MENSUEL = { ...PLAN, planType: 'monthly', billingDay: 5 } as const;

it.each<[string, Partial<Parameters<typeof nextChargeDate>[0]>, string | null, boolean, string | null]>([
  ['the day of the renewal', PLAN, '2025-03-10', false, '2025-03-10'],
  ['also a past one', PLAN, '2025-03-01', false, '2025-03-01'],
  ['none when it won’t renew', { ...PLAN, nextBillingAt: '2025-03-26T09:00:00Z' }, null, true, null],
  ['the known charge', { ...PLAN, nextBillingAt: '2025-03-26T09:00:00Z' }, null, false, '2025-03-26T09:00:00Z'],
  [
    'steps of four weeks once that is over',
    { ...PLAN, nextBillingAt: '2025-03-01T09:00:00Z', activatedAt: '2025-01-01T10:00:00Z' },
    null,
    false,
    '2025-03-26T10:00:00.000Z',
  ],
  [
    'four weeks after today’s start',
    { ...PLAN, activatedAt: '2025-03-10T09:00:00Z' },
    null,
    false,
    '2025-04-07T09:00:00.000Z',
  ],
  ['nothing known', { ...PLAN, activatedAt: 'bientôt' }, 'demain', false, null],
  ['the day of the month', { ...MENSUEL, activatedAt: '2025-01-20T10:00:00Z' }, '2025-03-12', false, '2025-04-05'],
  ['not in the month it began', { ...MENSUEL, billingDay: 28 }, null, false, '2025-04-28'],
  ['over the year’s end', { ...MENSUEL, activatedAt: '2025-12-20T10:00:00Z' }, null, false, '2026-01-05'],
  [
    'what is known of it, past or future',
    { ...MENSUEL, nextBillingAt: '2025-02-01T00:00:00Z' },
    null,
    true,
    '2025-02-01T00:00:00Z',
  ],
  ['a monthly plan without a day', { ...MENSUEL, billingDay: null }, null, false, null],
])('the next charge: %s', (_cas, plan, renewalDate, sansRenouvellement, attendu) => {
  expect(nextChargeDate(plan as never, { renewalDate, sansRenouvellement }, NOW, 'Europe/Paris')).toBe(attendu);
});

it.each<[string, string, string | null, EtatDeSession | undefined, string, string | null]>([
  ['running', 'active', null, { status: 'active' }, '2025-03-26', '2025-03-26'],
  ['ending before', 'active', '2025-03-15T00:00:00Z', { status: 'active' }, '2025-03-26', null],
  ['ending after', 'past_due', '2025-03-15T00:00:00Z', undefined, '2025-03-12', '2025-03-12'],
  ['suspended, though it also ends', 'active', '2025-03-15T00:00:00Z', { status: 'suspended' }, '2025-03-12', null],
  ['paused', 'active', null, { status: 'active', is_paused: true }, '2025-03-12', null],
  ['an end that can’t be read', 'active', '—', { status: 'active' }, '2025-03-26', '2025-03-26'],
  ['not paid yet', 'pending_payment', '2025-03-15T00:00:00Z', { status: 'suspended' }, '2025-03-26', '2025-03-26'],
])('the charge of a subscription that is %s', (_cas, subStatus, cancelAt, session, date, attendu) => {
  expect(nextChargeInState(date, subscriptionChargeState({ subStatus, cancelAt, session }))).toBe(attendu);
});

it('tells sessions that end from those that were renewed', () => {
  const session = (id: string, parent_session_id: string | null = null, renewed_at: string | null = null) => ({
    id,
    parent_session_id,
    renewed_at,
  });
  const rows = ['finie', 'suivie', 'renouvelée', 'inconnue'].map((session_id) => ({
    session_id,
    next_renewal_date: null,
  }));
  const sessions = [
    session('finie'),
    session('suivie'),
    session('suite', 'suivie'),
    session('renouvelée', null, '2025-03-01'),
  ];
  expect(renewalsOf([...rows, { session_id: 'suite', next_renewal_date: '2025-03-25' }], sessions)).toEqual({
    dates: { suite: '2025-03-25' },
    none: ['finie'],
  });
});

it('finds the renewal from the lessons to come', () => {
  const cours = (session_id: string, ...jours: string[]) =>
    jours.map((jour) => ({ session_id, course_date: `${jour}:00Z` }));
  const lessons = [
    ...cours('a', '2025-03-12T10:00', '2025-03-26T10:00', '2025-03-19T10:00'),
    ...cours('nuit', '2025-03-25T23:30'), // the 26th in Paris
    ...cours('passés', '2025-03-03T10:00'),
    ...cours('demain', '2025-03-11T10:00'),
  ];
  expect(renewalDatesFromLessons(lessons, NOW)).toEqual({
    a: '2025-03-25',
    nuit: '2025-03-25',
    passés: '2025-03-10',
    demain: '2025-03-10',
  });
});
