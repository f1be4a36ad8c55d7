/*
 * Draws an invoice's status as a coloured badge, in this page's words where it has them and
 * otherwise in the shared ones.
 */
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { Badge } from '../../ui/badge';
import { paymentStatusLabel, paymentStatusTone } from './invoices';
import type { Payment } from './student-payments';

/** The state of an invoice; some have words of their own on this page. */
export function StatusBadge({ status }: Pick<Payment, 'status'>) {
  const langue = useLangueAppli();
  const { t } = useLang();
  // Partial on purpose: a status that is not listed falls through to `paymentStatusLabel`, while
  // its colour comes from `paymentStatusTone` either way.
  const mots: Partial<Record<Payment['status'], string>> = {
    paid: t('stu.pay.statusPaid'),
    late: t('stu.pay.late'),
    pending: t('stu.pay.pending'),
    scheduled: t('stu.pay.statusScheduled'),
    suspended: t('stu.pay.statusSuspended'),
  };
  return <Badge color={paymentStatusTone(status)}>{mots[status] ?? paymentStatusLabel(status, langue)}</Badge>;
}
