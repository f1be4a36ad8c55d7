import { fiveLangs, textPicker, type FiveLangLabel } from '../../l10n/langue';
import type { Payment } from '../../sessions/states/student-payments';

/** Invoices that somebody still has to pay. */
const PAYABLE = ['pending', 'late', 'failed', 'debt', 'scheduled'];
/** Of these, the ones to pay before all others. */
const PRESSANT = ['debt', 'failed', 'late'];
/** Ways to pay that the office agreed to, outside the app. */
const CONVENUES = ['cash', 'bank_transfer'];

type Facture = Pick<Payment, 'status' | 'method' | 'session_id' | 'due_date'>;

/** What the row of an invoice offers at its end. */
export type InvoiceAction =
  | 'receipt'
  /** The card subscription of its session pays it. */
  | 'charge'
  /** Agreed with the office. */
  | 'cash'
  | 'bank_transfer'
  | 'pay'
  | null;

/** `chargees`: the sessions whose card subscription is running. */
export function invoiceAction(facture: Facture, chargees: ReadonlySet<string>): InvoiceAction {
  if (facture.status === 'paid') return 'receipt';
  if (!PAYABLE.includes(facture.status)) return null;
  if (facture.session_id && chargees.has(facture.session_id)) return 'charge';
  return facture.method === 'cash' || facture.method === 'bank_transfer' ? facture.method : 'pay';
}

/** Whether nobody has settled yet how an invoice is paid. */
export function methodToChoose({ method }: Facture, action: InvoiceAction): boolean {
  return (action === 'pay' || action === 'charge') && !CONVENUES.includes(method ?? '');
}

/** Of the invoices that can be paid here: debts, refused and late ones first, then by due date. */
export function firstToPay<F extends Facture>(factures: readonly F[], chargees: ReadonlySet<string>): F | null {
  const rang = ({ status, due_date }: Facture) => `${PRESSANT.includes(status) ? 0 : 1} ${due_date ?? 'z'}`;
  const payables = factures.filter((facture) => invoiceAction(facture, chargees) === 'pay');
  return payables.toSorted((a, b) => rang(a).localeCompare(rang(b)))[0] ?? null;
}

export const INVOICE_FILTERS = ['all', 'unpaid', 'paid', 'late'] as const;
export type InvoiceFilter = (typeof INVOICE_FILTERS)[number];

const GARDES: Record<Exclude<InvoiceFilter, 'all'>, readonly string[]> = {
  unpaid: ['pending', 'scheduled', 'late'],
  paid: ['paid'],
  late: ['late'],
};

export function filterInvoices<F extends Facture>(factures: readonly F[], filtre: InvoiceFilter): readonly F[] {
  return filtre === 'all' ? factures : factures.filter(({ status }) => GARDES[filtre].includes(status));
}

export function countInvoices(factures: readonly Facture[]) {
  const nombre = (...statuts: string[]) => factures.filter(({ status }) => statuts.includes(status)).length;
  return {
    paid: nombre('paid'),
    pending: nombre('pending', 'scheduled'),
    late: nombre('late'),
    /** Nothing is owed from before: a debt or a refused charge is no late invoice, but neither is it "up to date". */
    upToDate: nombre(...PRESSANT) === 0,
  };
}

// --- The names of the states

export const PAYMENT_STATUS_LABELS: Record<string, FiveLangLabel> = {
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
  const noms = Object.hasOwn(PAYMENT_STATUS_LABELS, statut) ? PAYMENT_STATUS_LABELS[statut] : null;
  return noms ? textPicker(noms, lang) : statut.replaceAll('_', ' ');
}

export function paymentStatusTone(status: string): 'success' | 'warning' | 'danger' | 'neutral' {
  if (status === 'paid' || status === 'waived') return 'success';
  if (status === 'pending' || status === 'scheduled') return 'warning';
  return PRESSANT.includes(status) ? 'danger' : 'neutral';
}
