const cents = (amount: number) => Math.round(amount * 100) / 100;

/**
 * What PayPal takes on top of an amount, at so many per cent. Computed in this very order, without the care of
 * `auCentime`: whoever does the same sum elsewhere comes to the same cent, such as 1.27 for 17 at 7.5.
 */
export function paypalFeeBreakdown(amount: number, percentage: number): { base: number; fee: number; total: number } {
  const base = Number(amount) || 0;
  const fee = cents(base * (percentage / 100));
  return { base, fee, total: cents(base + fee) };
}
