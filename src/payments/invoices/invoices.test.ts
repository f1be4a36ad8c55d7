/*
 * Pins down how states are counted, filtered and named, when an invoice of 0 is waived, and how
 * the PayPal fee is rounded.
 */
import { expect, it } from 'vitest';
import { paypalFeeBreakdown } from '../checkout/paypal-fee';
import { countInvoices, filterInvoices, paymentStatusLabel, withoutZeroDue } from './invoices';

it('counts and filters by what is owed', () => {
  const etats = ['paid', 'pending', 'scheduled', 'late', 'debt', 'refunded'] as const;
  const factures = etats.map((status) => ({ status }));
  expect(countInvoices(factures)).toEqual({ paid: 1, pending: 2, late: 1, upToDate: false });
  // The first three states leave nothing owed from before; the full list, with a late invoice and
  // a debt, does.
  expect(countInvoices(factures.slice(0, 3)).upToDate).toBe(true);
  expect((['all', 'unpaid', 'paid', 'late'] as const).map((filtre) => filterInvoices(factures, filtre).length)).toEqual(
    [6, 3, 1, 1],
  );
});

it.each([
  ['late', 0, 'waived'],
  ['late', 0.5, 'late'],
  ['paid', 0, 'paid'],
] as const)('an invoice that is %s, of %d EUR, is %s', (status, amount, attendu) => {
  expect(withoutZeroDue({ status, amount }).status).toBe(attendu);
});

it.each([
  ['partially_refunded', 'fr', 'Partiellement remboursé'],
  ['late', 'de', 'En retard'],
  ['on_the_way', 'en', 'on the way'],
  [' ', 'ar', '—'],
])('names the state "%s" in %s', (status, lang, attendu) => {
  expect(paymentStatusLabel(status, lang)).toBe(attendu);
});

// Half a cent doesn't always go up: 45 at 7.5 % is 3.375 and gives 3.38, but 17 gives 1.27 from
// 1.275, which has no exact binary form. An amount that is no number costs 0.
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
