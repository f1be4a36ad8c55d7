import { fiveLangs, textPicker, type FiveLangLabel } from '../../l10n/langue';
import type { Payment } from './student-payments';

/** Invoices that somebody still has to pay. */
export const UNPAID: readonly Payment['status'][] = ['pending', 'late', 'failed', 'debt', 'scheduled'];
/** Of these, the ones to pay before all others. */
export const PRESSANT: readonly Payment['status'][] = ['debt', 'failed', 'late'];

/** Of an invoice of 0 nothing is due, whatever state it was left in. */
export function withoutZeroDue<F extends Pick<Payment, 'status' | 'amount'>>(facture: F): F {
  return facture.amount > 0 || !UNPAID.includes(facture.status) ? facture : { ...facture, status: 'waived' };
}

type Statut = Pick<Payment, 'status'>;

export const INVOICE_FILTERS = ['all', 'unpaid', 'paid', 'late'] as const;
export type InvoiceFilter = (typeof INVOICE_FILTERS)[number];

const GARDES: Record<Exclude<InvoiceFilter, 'all'>, readonly Payment['status'][]> = {
  unpaid: ['pending', 'scheduled', 'late'],
  paid: ['paid'],
  late: ['late'],
};

export function filterInvoices<F extends Statut>(factures: readonly F[], filtre: InvoiceFilter): readonly F[] {
  return filtre === 'all' ? factures : factures.filter(({ status }) => GARDES[filtre].includes(status));
}

export function countInvoices(factures: readonly Statut[]) {
  const nombre = (...statuts: Payment['status'][]) => factures.filter(({ status }) => statuts.includes(status)).length;
  return {
    paid: nombre('paid'),
    pending: nombre('pending', 'scheduled'),
    late: nombre('late'),
    /** Nothing is owed from before: a debt or a refused charge is no late invoice, but neither is it "up to date". */
    upToDate: nombre(...PRESSANT) === 0,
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
  const noms = Object.hasOwn(PAYMENT_STATUS_LABELS, statut) ? PAYMENT_STATUS_LABELS[statut as Payment['status']] : null;
  return noms ? textPicker(noms, lang) : statut.replaceAll('_', ' ');
}

export function paymentStatusTone(status: Payment['status']): 'success' | 'warning' | 'danger' | 'neutral' {
  if (status === 'paid' || status === 'waived') return 'success';
  if (status === 'pending' || status === 'scheduled') return 'warning';
  return PRESSANT.includes(status) ? 'danger' : 'neutral';
}
