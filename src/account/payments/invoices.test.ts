/*
 * Checks the rules for what an invoice offers, which one to pay first, how invoices are counted,
 * filtered and named, and where paying leads. It calls the functions directly with small invoices
 * made by one helper, and no backend is needed. Most cases stand in tables: a row gives a name,
 * the input and the expected result. The last table checks the PayPal fee and its rounding.
 */
import { expect, it } from 'vitest';
import { paypalFeeBreakdown } from '../checkout/paypal-fee';
import {
  countInvoices,
  filterInvoices,
  firstToPay,
  invoiceAction,
  methodToChoose,
  paymentStatusLabel,
} from './invoices';
import { paidAlone, wayToPay } from './pay-invoice';

/**
 * Every invoice here belongs to session 's', so a set or map that holds 's' concerns all of them
 * at once.
 */
const facture = (status: string, due_date: string | null = null, method: string | null = null, session_id = 's') => ({
  status,
  due_date,
  method,
  session_id,
});
const AUCUNE = new Set<string>();

// The third row fixes an order: a running card subscription wins over an agreement to pay in cash.
// A suspended invoice is not payable, so it offers nothing.
it.each([
  ['a paid one', facture('paid', null, 'cash'), AUCUNE, 'receipt'],
  ['a refused one', facture('failed'), AUCUNE, 'pay'],
  ['of a session that a card pays', facture('late', null, 'cash'), new Set(['s']), 'charge'],
  ['to be paid in cash', facture('pending', null, 'cash'), AUCUNE, 'cash'],
  ['begun with PayPal', facture('pending', null, 'paypal'), AUCUNE, 'pay'],
  ['a suspended one', facture('suspended'), AUCUNE, null],
])('offers for an invoice: %s', (_cas, une, chargees, attendu) => {
  expect(invoiceAction(une, chargees)).toBe(attendu);
});

// PayPal is a way that was begun, not one agreed with the office, so the choice stays open. Agreed
// cash closes it even where the action is "charge".
it.each([
  ['begun with PayPal', 'paypal', 'pay', true],
  ['that a card will pay', null, 'charge', true],
  ['agreed as cash, though a card would pay', 'cash', 'charge', false],
  ['paid', 'stripe', 'receipt', false],
] as const)('knows whether the way to pay is open: an invoice %s', (_cas, method, action, ouvert) => {
  expect(methodToChoose(facture('pending', null, method), action)).toBe(ouvert);
});

// The sort keys are "0 2025-03-12" for the debt, "0 2025-03-20" for the refused one and "1
// 2025-03-01" for the pending one. The late one is agreed as a transfer, so it never enters the
// sort.
it('puts what presses first, then the oldest, and never what can’t be paid here', () => {
  const factures = [
    facture('pending', '2025-03-01'),
    facture('late', '2025-03-09', 'bank_transfer'),
    facture('failed', '2025-03-20'),
    facture('debt', '2025-03-12'),
  ];
  const ordre = [];
  // Three of the four are payable, so three rounds always find one; a fourth would get null.
  for (let reste = factures; ordre.length < 3;) {
    const une = firstToPay(reste, AUCUNE)!;
    ordre.push(une.status);
    reste = reste.filter((autre) => autre !== une);
  }
  expect(ordre).toEqual(['debt', 'failed', 'pending']);
  expect(firstToPay(factures, new Set(['s']))).toBeNull();
});

it('counts and filters by what is owed', () => {
  const factures = ['paid', 'pending', 'scheduled', 'late', 'debt', 'refunded'].map((status) => facture(status));
  // The debt is counted neither as pending nor as late, yet it alone would make upToDate false.
  expect(countInvoices(factures)).toEqual({ paid: 1, pending: 2, late: 1, upToDate: false });
  expect(countInvoices(factures.slice(0, 3)).upToDate).toBe(true);
  expect((['all', 'unpaid', 'paid', 'late'] as const).map((filtre) => filterInvoices(factures, filtre).length)).toEqual(
    [6, 3, 1, 1],
  );
});

// A state without a label shows its own words with spaces for underscores, and a blank one a dash,
// whatever the language.
it.each([
  ['partially_refunded', 'fr', 'Partiellement remboursé'],
  ['late', 'de', 'En retard'],
  ['on_the_way', 'en', 'on the way'],
  [' ', 'ar', '—'],
])('names the state "%s" in %s', (status, lang, attendu) => {
  expect(paymentStatusLabel(status, lang)).toBe(attendu);
});

it.each([
  ['a debt itself', 'debt', ['debt'], true],
  ['another one beside a debt', 'late', ['late', 'debt'], true],
  ['an ordinary one', 'late', ['late', 'paid'], false],
])('an invoice is paid alone or not: %s', (_cas, status, tous, attendu) => {
  const factures = tous.map((statut) => facture(statut));
  expect(paidAlone(facture(status), factures, new Map([['s', {}]]))).toBe(attendu);
  expect(paidAlone(facture(status), factures, new Map())).toBe(true); // its session isn't known
});

it.each([
  ['active', 'checkout'],
  ['pending_request', 'checkout'],
  ['pending_payment', 'resume'],
  ['cancelled', 'activate'],
  ['past_due', 'activate'],
  [null, 'activate'],
])('with a subscription that is %s, "pay" leads to: %s', (status, attendu) => {
  expect(wayToPay(status === null ? null : { status })).toBe(attendu);
});

// 3.375 is exact in binary and becomes 3.38, while 1.275 is stored slightly lower and becomes
// 1.27. An amount that is no number costs nothing.
it.each([
  [45, 7.5, 3.38, 48.38],
  [50, 7.5, 3.75, 53.75],
  [19.99, 7.5, 1.5, 21.49],
  [17, 7.5, 1.27, 18.27],
  [50, 10, 5, 55],
  [Number.NaN, 7.5, 0, 0],
])('PayPal takes of %d at %d %%: %d', (amount, percentage, fee, total) => {
  expect(paypalFeeBreakdown(amount, percentage)).toMatchObject({ fee, total });
});
