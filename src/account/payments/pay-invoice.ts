/** Where "Payer" leads. */
export type WayToPay =
  /** This invoice alone: card, PayPal or transfer. */
  | 'checkout'
  /** To the card page of a subscription that was begun. */
  | 'resume'
  /** To a new subscription, which pays this invoice first. */
  | 'activate';

interface Facture {
  status: string;
  session_id: string | null;
}

/** Who owes a debt can't subscribe, nor can anybody for an invoice without a session that they know. */
export function paidAlone(
  facture: Facture,
  factures: readonly Facture[],
  sessions: ReadonlyMap<string, unknown>,
): boolean {
  const connue = facture.session_id !== null && sessions.has(facture.session_id);
  return !connue || facture.status === 'debt' || factures.some(({ status }) => status === 'debt');
}

/** For any other invoice: by the student's newest subscription of its session. */
export function wayToPay(subscription: { status: string } | null): WayToPay {
  switch (subscription?.status) {
    case 'active':
    case 'pending_request':
      return 'checkout';
    case 'pending_payment':
      return 'resume';
    default:
      return 'activate';
  }
}
