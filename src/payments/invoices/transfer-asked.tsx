import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { PAYMENTS_TEXTS } from './payments-texts';
import type { Payment } from './student-payments';

/** Of an invoice that can be paid: somebody, maybe the other parent, has asked for the bank details already. */
export function VirementDemande({ facture }: { facture: Pick<Payment, 'method'> }) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  return facture.method === 'wise' && <p className="text-sm font-semibold text-amber-ink">{t.transferAsked}</p>;
}
