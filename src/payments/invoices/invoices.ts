/*
 * Turns the state of an invoice into what the screens need: a filter, counts, a name and a tone.
 * The rules rest on `paymentState`, whose `counted` drives filters and counts and whose `owedTo`
 * says who must act. Amounts matter only to `withoutZeroDue`, which should run before the others
 * so that an invoice of 0 isn't counted as owed.
 */
import { paymentState } from '../../core/sessions/payment-states';
import { fiveLangs, textPicker, type FiveLangLabel } from '../../l10n/langue';
import type { Payment } from './student-payments';

/** Of an invoice of 0 nothing is due, whatever state it was left in. */
export function withoutZeroDue<F extends Pick<Payment, 'status' | 'amount'>>(facture: F): F {
  // Only a state that is still owed gets replaced, in a copy: late at 0 becomes waived, while paid
  // at 0 stays paid and late at 0.5 stays late.
  return facture.amount > 0 || !paymentState(facture.status).owedTo
    ? facture
    : { ...facture, status: 'waived' satisfies Payment['status'] };
}

type Statut = Pick<Payment, 'status'>;

export const INVOICE_FILTERS = ['all', 'unpaid', 'paid', 'late'] as const;
export type InvoiceFilter = (typeof INVOICE_FILTERS)[number];

export function filterInvoices<F extends Statut>(factures: readonly F[], filtre: InvoiceFilter): readonly F[] {
  if (filtre === 'all') return factures;
  return factures.filter(({ status }) => {
    // 'unpaid' is no value of `counted` but joins two: with 2 pending and 1 late it finds 3.
    const { counted } = paymentState(status);
    return counted === filtre || (filtre === 'unpaid' && (counted === 'pending' || counted === 'late'));
  });
}

export function countInvoices(factures: readonly Statut[]) {
  const etats = factures.map(({ status }) => paymentState(status));
  // Some states fall under none of the three counts, so these needn't add up to the number of
  // invoices.
  const nombre = (compte: (typeof etats)[number]['counted']) =>
    etats.filter(({ counted }) => counted === compte).length;
  return {
    paid: nombre('paid'),
    pending: nombre('pending'),
    late: nombre('late'),
    /** Nothing is owed from before: a debt or a refused charge is no late invoice, but neither is it "up to date". */
    upToDate: !etats.some(({ owedTo }) => owedTo === 'hand'),
  };
}

// --- The names of the states

export const PAYMENT_STATUS_LABELS: Record<Payment['status'], FiveLangLabel> = {
  paid: fiveLangs('Payé', 'Paid', 'مدفوع', 'Оплачен', 'Pagado'),
  pending: fiveLangs('En attente', 'Pending', 'قيد الانتظار', 'Ожидает', 'Pendiente'),
  scheduled: fiveLangs('Reporté', 'Deferred', 'مؤجَّل', 'Отложен', 'Aplazado'),
  late: fiveLangs('En retard', 'Late', 'متأخر', 'Просрочен', 'Atrasado'),
  failed: fiveLangs('Refusé', 'Declined', 'مرفوض', 'Отклонён', 'Rechazado'),
  debt: fiveLangs('Dette', 'Debt', 'دَين', 'Долг', 'Deuda'),
  waived: fiveLangs('Non redevable', 'Not due', 'غير مستحق', 'Не подлежит оплате', 'No exigible'),
  suspended: fiveLangs('Suspendu', 'Suspended', 'معلَّق', 'Приостановлен', 'Suspendido'),
  refunded: fiveLangs('Remboursé', 'Refunded', 'مُسترَدّ', 'Возвращён', 'Reembolsado'),
  partially_refunded: fiveLangs(
    'Partiellement remboursé',
    'Partially refunded',
    'مُسترَدّ جزئيًّا',
    'Частично возвращён',
    'Reembolsado en parte',
  ),
  cancelled: fiveLangs('Annulé', 'Cancelled', 'ملغى', 'Отменён', 'Anulado'),
};

export function paymentStatusLabel(status: string | null | undefined, lang: string): string {
  const statut = status?.trim() ?? '';
  if (!statut) return '—';
  // `Object.hasOwn` keeps inherited names such as "constructor" from passing for a state. An
  // unknown state is shown as it came, with spaces for underscores.
  const noms = Object.hasOwn(PAYMENT_STATUS_LABELS, statut) ? PAYMENT_STATUS_LABELS[statut as Payment['status']] : null;
  return noms ? textPicker(noms, lang) : statut.replaceAll('_', ' ');
}

export function paymentStatusTone(status: Payment['status']): 'success' | 'warning' | 'danger' | 'neutral' {
  // What is owed comes first: a warning if the card will take it, danger otherwise. Only then can
  // paid or waived count as success.
  const { owedTo } = paymentState(status);
  if (owedTo) return owedTo === 'card' ? 'warning' : 'danger';
  return status === 'paid' || status === 'waived' ? 'success' : 'neutral';
}
