import type { Row } from '../client/database';

export type PaymentStatus = Row<'payments'>['status'];

interface PaymentState {
  /** How it is to be paid: by a card subscription while one will take it, else and always by hand. */
  owedTo?: 'card' | 'hand';
  /** A session in this state can be neither paused nor stopped. */
  blocks?: true;
  /** As students count their invoices. */
  counted?: 'paid' | 'pending' | 'late';
  /**
   * It waits to be paid: parents read so of their child, and until then no automatic charge is offered for its session. A
   * debt is a matter of its own.
   */
  unpaid?: true;
}

/** What the state of an invoice, or of a session's payment, means. */
const PAYMENT_STATES: Record<PaymentStatus, PaymentState> = {
  scheduled: { owedTo: 'card', counted: 'pending' },
  pending: { owedTo: 'card', blocks: true, counted: 'pending', unpaid: true },
  late: { owedTo: 'hand', blocks: true, counted: 'late', unpaid: true },
  failed: { owedTo: 'hand', blocks: true, unpaid: true },
  debt: { owedTo: 'hand', blocks: true },
  paid: { counted: 'paid' },
  waived: {},
  suspended: {},
  refunded: {},
  partially_refunded: {},
  cancelled: {},
};

/** Of one that the app doesn't know, nothing is known. */
export const paymentState = (status: PaymentStatus | null | undefined): PaymentState =>
  (status && PAYMENT_STATES[status]) || {};

export function paymentStatusesWhere(holds: (state: PaymentState) => unknown): PaymentStatus[] {
  return (Object.keys(PAYMENT_STATES) as PaymentStatus[]).filter((status) => holds(PAYMENT_STATES[status]));
}
