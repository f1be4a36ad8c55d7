import { auCentime } from '../../l10n/money';

/** What PayPal takes on top of an amount, at so many per cent. */
export function paypalFeeBreakdown(amount: number, percentage: number): { base: number; fee: number; total: number } {
  const base = Number(amount) || 0;
  const fee = auCentime(base * (percentage / 100));
  return { base, fee, total: auCentime(base + fee) };
}
