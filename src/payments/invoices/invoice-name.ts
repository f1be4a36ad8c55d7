/*
 * Names an invoice by subject, reference and due date. The hooks run once in `useInvoiceName`, so
 * the function it returns may be called inside a condition or an event handler.
 */
import { sessionDe } from '../../core/sessions/session-chains';
import { formatMediumDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import type { MyPayments } from './my-payments-data';
import { PAYMENTS_TEXTS } from './payments-texts';
import type { Payment } from './student-payments';

/** "Coran · NVR-1140 · 14 janv. 2027", where an invoice stands without its row. */
export function useInvoiceName(): (facture: Payment, donnees: MyPayments) => string {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  return ({ session_id, due_date }, donnees) => {
    const session = sessionDe(donnees.chains, session_id);
    const sujet = matiere(session?.subject) || PAYMENTS_TEXTS[langue].sessionFallback;
    // Empty parts drop out before joining, so a session without a reference leaves no doubled
    // separator.
    return [sujet, session?.ref, formatMediumDate(due_date, langue)].filter(Boolean).join(' · ');
  };
}
