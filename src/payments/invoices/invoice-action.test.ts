/*
 * Checks how an invoice gets paid and what follows from it: which one comes first, whether a
 * subscription begins, what it will charge, and which sessions are offered for automatic charge.
 * Small factories build an invoice, a session and a card subscription with matching ids, and the
 * table rows override what their case is about. `connu` joins these into the state that the tested
 * functions take, with chains built by the real `chainesDe` and a fixed moment in place of the
 * clock. A changed default in a factory therefore shifts the meaning of many rows at once.
 */
import { expect, it } from 'vitest';
import { chainesDe } from '../../core/sessions/session-chains';
import type { Subscription } from '../subscriptions/subscriptions-service';
import { sessionsAwaitingMySubscription } from '../subscriptions/who-subscribes';
import {
  beginsSubscription,
  firstToPay,
  hasToPay,
  invoiceAction,
  laterPrice,
  methodToChoose,
  namedInvoice,
  owedElsewhere,
} from './invoice-action';
import type { PaidSession } from './my-payments-data';
import type { Payment } from './student-payments';

/**
 * In Paris, too, this is 10 March: the default due date of the 20th is still to come, and the
 * card's 24 March lies after it.
 */
const NOW = new Date('2026-03-10T09:00:00Z');

/**
 * `reste` comes last, so a row can replace any field, even the id. The currency is null, which
 * makes `laterPrice` fall back to EUR.
 */
const facture = (status: Payment['status'], reste: Partial<Payment> = {}): Payment => ({
  id: 'celle-ci',
  student_id: 'moi',
  session_id: 's',
  amount: 96,
  currency: null,
  status,
  due_date: '2026-03-20',
  paid_date: null,
  method: null,
  created_at: '2026-03-01',
  ...reste,
});
/**
 * Needs an id of its own, since `invoiceAction` tells by id whether an invoice is the oldest.
 * `created_at` is the same as the first one's, so the due date decides the order.
 */
const autre = (status: Payment['status'], reste: Partial<Payment> = {}) => facture(status, { id: 'autre', ...reste });
/**
 * Past at `NOW` and earlier than the default: it makes an invoice overdue, or puts another one in
 * front of it in line.
 */
const AVANT = { due_date: '2026-03-02' };

/**
 * Runs and renews by itself. The price is null, so an invoice's own sum counts as the whole price
 * unless a row sets one: with 96 there, an invoice of 48 is only a part, and its charge gets no
 * date.
 */
const session = (reste: Partial<PaidSession> = {}): PaidSession => ({
  id: 's',
  ref: null,
  subject: null,
  status: 'active',
  payment_status: 'paid',
  is_paused: false,
  auto_renew: true,
  stop_after_renewal: false,
  renouvellement_manuel: false,
  parent_session_id: null,
  renewed_at: null,
  created_at: '2026-01-01',
  price: null,
  currency: null,
  free_by_office: false,
  student_id: 'moi',
  payer_student_id: null,
  pending_payer_student_id: null,
  paused_from: null,
  ...reste,
});
/**
 * The parent id ties it to 's' in one chain. It is then the last link, the only one for which
 * `beginsSubscription` can say yes.
 */
const suite = (reste: Partial<PaidSession> = {}) => session({ id: 'suite', parent_session_id: 's', ...reste });

/**
 * The next charge, on 24 March, comes after the default due date of the 20th, so an active card
 * covers the default invoice. The cast lets fields be absent: `stripeSubscriptionId` is undefined
 * unless a row gives it.
 */
const carte = (status: string, reste: Partial<Subscription> = {}) => {
  const plan = { planType: '4weeks', nextBillingAt: '2026-03-24', cancelAt: null, billingDay: null, activatedAt: null };
  return { id: 'abo', sessionId: 's', studentId: 'moi', status, ...plan, ...reste } as Subscription;
};
/**
 * The 10th is the day of `NOW` itself, and without `nextBillingAt` the date has to come from the
 * day of the month. With 5 in its place and a plan active since 8 March, an invoice due on 4 March
 * waits for 5 April.
 */
const LE_DIX = { planType: 'monthly', billingDay: 10, nextBillingAt: null } as const;
const ELLE = { studentId: 'elle' };
const ARRETEE = { sessions: [session({ auto_renew: false })] };

/** What else is known: other invoices, sessions (else this one, running), subscriptions, and when sessions renew. */
interface Reste {
  autres?: Payment[];
  sessions?: PaidSession[];
  cartes?: Subscription[];
  /**
   * By session id. A scheduled invoice of 'suite' is expected on 28 March when this says so,
   * though the card itself names the 24th.
   */
  jours?: Record<string, string>;
}
/**
 * Puts the tested invoice into the list as well: `invoiceAction` compares it with the oldest one
 * there, and could never answer 'subscribing' for an invoice that isn't in it.
 */
const connu = (une: Payment, reste: Reste = {}) => {
  // The defaults replace only undefined: the empty list in the row of an unknown session stays
  // empty, so that no chain exists.
  const { autres = [], sessions = [session()], cartes = [], jours = {} } = reste;
  return {
    payments: [une, ...autres],
    chains: chainesDe(sessions),
    subscriptions: cartes,
    renewals: jours,
    now: NOW,
  };
};
const suiteDe = (une: Payment, reste?: Reste) => invoiceAction(une, connu(une, reste));

// A charge has a date only if the invoice is first in line, at the full price and due by then: due
// on 25 March against a charge on the 24th, it is still the card's, but without a date. A
// suspended renewal shows a finer split: a pending invoice is paid by hand, and so is a scheduled
// one of 2 March, while a scheduled one of 20 March is put off and stays with the card.
it.each<[string, Payment, Reste, string | undefined]>([
  ['paid', facture('paid', { method: 'cash' }), { cartes: [carte('active')] }, 'receipt'],
  ['given up', facture('waived'), {}, undefined],
  ['suspended', facture('suspended'), {}, undefined],

  ['to come, with a card', facture('scheduled'), { cartes: [carte('active')] }, 'charge 2026-03-24'],
  [
    'past its day, with a card on trial',
    facture('pending', AVANT),
    { cartes: [carte('trialing')] },
    'charge 2026-03-24',
  ],
  ['agreed as cash before', facture('pending', { method: 'cash' }), { cartes: [carte('active')] }, 'charge 2026-03-24'],
  [
    'of a renewal, with the card of the session before',
    facture('pending', { session_id: 'suite' }),
    { sessions: [session({ status: 'ended' }), suite()], cartes: [carte('active')] },
    'charge 2026-03-24',
  ],
  [
    'of a renewal whose charge is still to come',
    facture('pending', { session_id: 'suite' }),
    { sessions: [session(), suite()], cartes: [carte('active')], jours: { suite: '2026-04-05' } },
    'charge 2026-03-24',
  ],
  [
    'of a renewal whose charge is over',
    facture('pending', { session_id: 'suite' }),
    {
      sessions: [session(), suite()],
      cartes: [carte('active', { nextBillingAt: '2026-03-08' })],
      jours: { s: '2026-03-08', suite: '2026-04-05' },
    },
    'charge 2026-04-05',
  ],
  [
    'charged on a day that is over',
    facture('pending'),
    { cartes: [carte('active', { planType: 'monthly', nextBillingAt: '2026-03-08' })] },
    'charge ',
  ],
  ['charged nobody knows when', facture('pending'), { cartes: [carte('active', { nextBillingAt: null })] }, 'charge '],
  ['the last of its session', facture('pending'), { cartes: [carte('active')], ...ARRETEE }, 'charge 2026-03-24'],
  [
    'the last of its session, on the day of the month',
    facture('pending'),
    { cartes: [carte('active', { planType: 'monthly', billingDay: 12, nextBillingAt: null })], ...ARRETEE },
    'charge 2026-04-12',
  ],
  [
    'the last of its session, on the very day',
    facture('pending', AVANT),
    { cartes: [carte('active', { nextBillingAt: '2026-03-10T08:00Z' })], ...ARRETEE },
    'charge 2026-03-10T08:00Z',
  ],
  [
    'the last of its session, on the very day of the month',
    facture('pending', AVANT),
    { cartes: [carte('active', { ...LE_DIX, activatedAt: '2026-01-05' })], ...ARRETEE },
    'charge 2026-03-10',
  ],
  [
    'the last of its session, due before the plan began',
    facture('pending', { due_date: '2026-03-04' }),
    { cartes: [carte('active', { ...LE_DIX, billingDay: 5, activatedAt: '2026-03-08' })], ...ARRETEE },
    'charge 2026-04-05',
  ],
  [
    'put off until after the next charge',
    facture('pending', { due_date: '2026-03-25' }),
    { cartes: [carte('active')] },
    'charge ',
  ],
  [
    'a part of what the session costs',
    facture('pending', { amount: 48 }),
    { sessions: [session({ price: 96 })], cartes: [carte('active')] },
    'charge ',
  ],
  [
    'the second in line',
    facture('pending'),
    { autres: [autre('pending', AVANT)], cartes: [carte('active')] },
    'charge ',
  ],
  [
    'due in a pause to come',
    facture('pending'),
    { sessions: [session({ paused_from: '2026-03-24' })], cartes: [carte('active')] },
    'charge ',
  ],
  [
    'due before a pause',
    facture('pending'),
    { sessions: [session({ paused_from: '2026-03-25' })], cartes: [carte('active')] },
    'charge 2026-03-24',
  ],
  [
    'left over after the last charge',
    facture('pending'),
    { cartes: [carte('active', { nextBillingAt: '2026-03-02' })], ...ARRETEE },
    'itself',
  ],
  ['charged too late', facture('pending'), { cartes: [carte('active', { cancelAt: '2026-03-15' })] }, 'itself'],
  [
    'planned for a renewal that has moved',
    facture('scheduled', { session_id: 'suite', due_date: '2026-03-24' }),
    { sessions: [session(), suite()], cartes: [carte('active')], jours: { suite: '2026-03-28' } },
    'charge 2026-03-28',
  ],
  [
    'the last before a stop',
    facture('scheduled'),
    { sessions: [session({ stop_after_renewal: true })], cartes: [carte('active')] },
    'charge 2026-03-24',
  ],
  [
    'in a pause',
    facture('pending', AVANT),
    { sessions: [session({ is_paused: true })], cartes: [carte('active')] },
    'charge ',
  ],
  [
    'while the renewal is suspended',
    facture('pending'),
    { sessions: [session(), suite({ status: 'suspended' })], cartes: [carte('active')] },
    'itself',
  ],
  [
    'planned, while the renewal is suspended',
    facture('scheduled'),
    { sessions: [session(), suite({ status: 'suspended' })], cartes: [carte('active')] },
    'charge ',
  ],
  [
    'planned and past its day, while the renewal is suspended',
    facture('scheduled', AVANT),
    { sessions: [session(), suite({ status: 'suspended' })], cartes: [carte('active')] },
    'itself',
  ],
  ['late, in spite of a card', facture('late'), { cartes: [carte('active')] }, 'itself'],
  ['refused', facture('failed', { method: 'stripe' }), { cartes: [carte('active')] }, 'itself'],
  ['after a refused one', facture('pending'), { cartes: [carte('past_due')] }, 'itself'],

  ['in cash', facture('late', { method: 'cash' }), {}, 'cash'],
  ['by transfer', facture('pending', { method: 'bank_transfer' }), { autres: [autre('debt')] }, 'bank_transfer'],

  ['with a subscription begun for it', facture('late'), { cartes: [carte('pending_payment')] }, 'subscribing'],
  [
    'begun, but another’s card pays the session',
    facture('late'),
    { cartes: [carte('pending_payment'), carte('active', ELLE)] },
    'itself',
  ],
  [
    'begun, but not its turn',
    facture('late'),
    { autres: [autre('late', AVANT)], cartes: [carte('pending_payment')] },
    'itself',
  ],
  [
    'begun for the session before',
    facture('late', { session_id: 'suite' }),
    { sessions: [session(), suite()], cartes: [carte('pending_payment')] },
    'itself',
  ],
  [
    'begun, but the lessons stop',
    facture('late'),
    { sessions: [session({ auto_renew: false })], cartes: [carte('pending_payment')] },
    'itself',
  ],
  ['begun by another of the group', facture('late'), { cartes: [carte('pending_payment', ELLE)] }, 'itself'],
  ['charged to another of the group', facture('pending'), { cartes: [carte('active', ELLE)] }, 'itself'],
  ['refused to another of the group', facture('pending'), { cartes: [carte('past_due', ELLE)] }, 'itself'],

  ['with no subscription', facture('late'), {}, 'subscribing'],
  ['the first of a session', facture('pending'), { sessions: [session({ status: 'pending_payment' })] }, 'subscribing'],
  ['the older of two', facture('late'), { autres: [autre('pending', { due_date: null })] }, 'subscribing'],
  ['the newer of two', facture('pending'), { autres: [autre('late', AVANT)] }, 'itself'],
  [
    'beside older ones of others',
    facture('late'),
    { autres: [autre('late', { session_id: 'x', ...AVANT })] },
    'subscribing',
  ],
  ['a debt', facture('debt'), {}, 'itself'],
  ['beside a debt for other lessons', facture('late'), { autres: [autre('debt', { session_id: 'x' })] }, 'itself'],
  [
    'of a session that another pays now',
    facture('late'),
    { sessions: [session({ payer_student_id: 'elle' })] },
    'itself',
  ],
  [
    'of one that is to be taken over',
    facture('late'),
    { sessions: [session({ student_id: 'elle', pending_payer_student_id: 'moi' })] },
    'subscribing',
  ],
  ['of an unknown session', facture('late'), { sessions: [] }, 'itself'],
  ['of none', facture('late', { session_id: null }), {}, 'itself'],
  ['of a paused one', facture('late'), { sessions: [session({ status: 'paused' })] }, 'itself'],
  [
    'of one that is renewed by hand',
    facture('late'),
    { sessions: [session({ renouvellement_manuel: true })] },
    'itself',
  ],
  ['of one that stops', facture('late'), { sessions: [session({ auto_renew: false })] }, 'itself'],
  ['of one that stops later', facture('late'), { sessions: [session({ stop_after_renewal: true })] }, 'itself'],
  ['of one that has ended', facture('late'), { sessions: [session({ status: 'ended' })] }, 'itself'],
  ['of one that was renewed', facture('late'), { sessions: [session(), suite()] }, 'itself'],
  [
    'of one whose renewal was cancelled',
    facture('late'),
    { sessions: [session(), suite({ status: 'cancelled' })] },
    'subscribing',
  ],
])('an invoice gets paid: %s', (_cas, une, reste, attendu) => {
  const action = suiteDe(une, reste);
  // Folds the answer into one text: by 'charge' with the date '2026-03-24' becomes 'charge
  // 2026-03-24'. `join` writes null as nothing, so 'charge ' with its trailing space means a
  // charge on an unknown day. A null action becomes undefined.
  expect(action ? Object.values(action).join(' ') : undefined).toBe(attendu);
});

it('puts what presses first, then the oldest, and never what can’t be paid here', () => {
  // All four share one id, so the status tells which came out. Each slice below leaves out the
  // winner before it.
  const factures = [
    facture('pending', { due_date: '2025-03-01' }),
    facture('late', { method: 'bank_transfer' }),
    facture('failed', { due_date: '2025-03-20' }),
    facture('debt', { due_date: '2025-03-12' }),
  ];
  const premiere = ([une, ...autres]: Payment[]) => firstToPay(connu(une!, { autres }))?.status;
  // Debts and refused invoices rank before the others, and among them the earlier date wins: 12
  // March before the 20th. The pending one was due before both and still comes after them.
  expect(premiere(factures)).toBe('debt');
  expect(premiere(factures.slice(0, 3))).toBe('failed');
  expect(premiere(factures.slice(0, 2))).toBe('pending');
  expect(premiere(factures.slice(1, 2))).toBeUndefined();
});

// An invoice's own id wins, even for a paid one beside a late one. A session's id gives what can
// be paid for it, although a paid invoice stands before it in the list. With both paid, the first
// in the list is taken, not the one due earlier. Null ends the search at once; otherwise it would
// match the invoice whose session is null too.
it.each<[string, string | null, Payment[], string | undefined]>([
  ['by its id', 'autre', [facture('late'), autre('paid')], 'autre'],
  ['by its session', 's', [autre('pending', { session_id: 'x' }), autre('paid'), facture('pending')], 'celle-ci'],
  ['by a session that is paid', 's', [facture('paid'), autre('paid', AVANT)], 'celle-ci'],
  ['by nothing', null, [facture('late', { session_id: null })], undefined],
])('finds the invoice that a link names: %s', (_cas, id, [une, ...autres], attendue) => {
  expect(namedInvoice(id, connu(une!, { autres }))?.id).toBe(attendue);
});

// A coming charge counts as open, but cash closes the matter even then. A paid invoice is closed
// whatever method it carries.
it.each([
  ['begun with PayPal', facture('pending', { method: 'paypal' }), {}, true],
  ['that a card will take', facture('pending'), { cartes: [carte('active')] }, true],
  [
    'agreed as cash, though a card will take it',
    facture('pending', { method: 'cash' }),
    { cartes: [carte('active')] },
    false,
  ],
  ['paid', facture('paid', { method: 'stripe' }), {}, false],
])('knows whether the way to pay is open: an invoice %s', (_cas, une, reste, ouvert) => {
  expect(methodToChoose(une, suiteDe(une, reste))).toBe(ouvert);
});

// A scheduled invoice counts from its day on: without a card, the one of 2 March has to be paid,
// the one of 20 March not yet. Cash counts in spite of the active card, because a late invoice
// isn't left to the card and the rule goes on to the method.
it.each<[string, Payment, Reste, boolean]>([
  ['past its day, for the card', facture('scheduled', AVANT), { cartes: [carte('active')] }, false],
  ['past its day, without a card', facture('scheduled', AVANT), {}, true],
  ['put off until later', facture('scheduled'), {}, false],
  ['agreed as cash', facture('late', { method: 'cash' }), { cartes: [carte('active')] }, true],
  ['paid', facture('paid'), {}, false],
])('knows whether something has to be paid by hand: an invoice %s', (_cas, une, reste, attendu) => {
  expect(hasToPay(connu(une, reste))).toBe(attendu);
});

it('a subscription charges the price of its session from then on, else that of the newest invoice', () => {
  const retard = facture('late', { amount: 40 });
  const price = (reste: Reste) => laterPrice('s', connu(retard, reste));
  expect(price({ sessions: [session({ price: 72, currency: 'GBP' })] })).toEqual({ price: 72, currency: 'GBP' });
  // The session has no price here. The newest invoice is simply the first in the list, as no dates
  // are compared: 96 stands before 40.
  expect(laterPrice('s', connu(autre('pending'), { autres: [retard] }))).toEqual({ price: 96, currency: 'EUR' });
  expect(price({ sessions: [session({ id: 'x' })] }).price).toBe(40);
  // Neither a session nor an invoice is found, so the price is null rather than 0.
  expect(laterPrice('x', connu(retard)).price).toBeNull();
});

// The place in line doesn't count here: the newer of two invoices is paid alone in the first
// table, yet a subscription can follow it. Only another debt blocks, so the last debt passes and
// one of two doesn't. A subscription still waiting for its first payment can be replaced; one that
// is past due holds its place.
it.each<[string, Payment, Reste, boolean]>([
  ['the newer of two', facture('late'), { autres: [autre('late', AVANT)] }, true],
  ['the last debt', facture('debt'), {}, true],
  ['one of two debts', facture('debt'), { autres: [autre('debt')] }, false],
  ['whose subscription was begun and left', facture('late'), { cartes: [carte('pending_payment')] }, true],
  ['a refused one, whose card goes on', facture('failed'), { cartes: [carte('past_due')] }, false],
  ['the last of lessons that stop', facture('late'), { sessions: [session({ auto_renew: false })] }, false],
])('knows whether a subscription follows when a card pays an invoice: %s', (_cas, une, reste, attendu) => {
  expect(beginsSubscription(une, connu(une, reste))).toBe(attendu);
});

/**
 * The same student's card on another session. It stops the offer for the student's own session,
 * but not for one to be taken over.
 */
const AILLEURS = carte('active', { sessionId: 'x', stripeSubscriptionId: 'sub' });

// An invoice owed, a debt for another session or a card that pays elsewhere leaves the student's
// own session without an offer. The same three don't hold back a session that the student is to
// take over, unlike one that somebody else is to take over.
it.each<[string, Reste, string[]]>([
  ['that runs', {}, ['s']],
  ['that was renewed: only the renewal', { sessions: [session(), suite()] }, ['suite']],
  ['that stops', { sessions: [session({ auto_renew: false })] }, []],
  ['that is free', { sessions: [session({ free_by_office: true })] }, []],
  ['for which something is owed', { autres: [autre('pending')] }, []],
  ['for which a charge was refused', { autres: [autre('failed')] }, []],
  ['beside a debt for another', { autres: [autre('debt', { session_id: 'x' })] }, []],
  ['for which a subscription was begun', { cartes: [carte('pending_payment')] }, ['s']],
  ['that another’s card pays', { cartes: [carte('active', ELLE)] }, []],
  ['beside others that one’s card pays', { cartes: [AILLEURS] }, []],
  ['that somebody else is to take over', { sessions: [session({ pending_payer_student_id: 'elle' })] }, []],
  [
    'that one is to take over, whatever else one’s card pays',
    {
      sessions: [session({ student_id: 'elle', pending_payer_student_id: 'moi' })],
      cartes: [AILLEURS, carte('active', ELLE)],
    },
    ['s'],
  ],
  [
    'that one is to take over, whatever one owes for it',
    { autres: [autre('late')], sessions: [session({ student_id: 'elle', pending_payer_student_id: 'moi' })] },
    ['s'],
  ],
  [
    'that one is to take over, beside a debt for another',
    {
      autres: [autre('debt', { session_id: 'x' })],
      sessions: [session({ student_id: 'elle', pending_payer_student_id: 'moi' })],
    },
    ['s'],
  ],
])('offers the automatic charge of a session %s', (_cas, reste, attendues) => {
  // The base invoice is paid, so nothing is owed unless a row adds it in `autres`.
  const offertes = sessionsAwaitingMySubscription({ studentId: 'moi', ...connu(facture('paid'), reste) });
  expect(offertes.map(({ id }) => id)).toEqual(attendues);
});

// The payer must be somebody else for whom the user acts: 'père' is, 'elle' isn't. The brother's
// session is left out although its payer fits, since the sessions asked for are those of 'moi'.
it.each<[string, Partial<PaidSession>, string[]]>([
  ['that the own father has to pay', { payer_student_id: 'père' }, ['s']],
  ['whose renewal he has to pay', { id: 'suite', parent_session_id: 's', payer_student_id: 'père' }, ['suite']],
  ['that he has paid', { payer_student_id: 'père', payment_status: 'paid' }, []],
  ['that his card will pay', { payer_student_id: 'père', payment_status: 'scheduled' }, []],
  ['that is the student’s own to pay', {}, []],
  ['that somebody from another home pays', { payer_student_id: 'elle' }, []],
  ['of a brother', { student_id: 'frère', payer_student_id: 'père' }, []],
])('leads from a child’s invoices to those of a session %s', (_cas, reste, attendues) => {
  // 'failed' replaces the factory's 'paid', with which no row would find anything owed. `reste`
  // comes after it, so that two rows can set 'paid' and 'scheduled'.
  const sessions = [session({ payment_status: 'failed', ...reste })];
  const connues = { studentId: 'moi', chains: chainesDe(sessions) };
  expect(owedElsewhere(connues, ['père', 'moi', 'frère']).map(({ id }) => id)).toEqual(attendues);
});
