/*
 * Finds the session's chain in the loaded payments and renders an amber notice when the last
 * session of that chain names this student as its pending payer. Under the title come the invoices
 * that pass to the student, each with its amount and due date, or nothing more when there are
 * none.
 */
import { chaineDe } from '../../core/sessions/session-chains';
import { formatMediumDate } from '../../l10n/dates';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Isole } from '../../ui/isolated';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import type { MyPayments } from '../invoices/my-payments-data';
import { SESSION_PAYER_TEXTS } from './session-payer-texts';

/** In a dialog that begins a subscription: that the student takes the session over from its payer, and what comes with it. */
export function Handover({ sessionId, donnees }: { sessionId: string | null; donnees: MyPayments }) {
  const langue = useLangueAppli();
  const t = SESSION_PAYER_TEXTS[langue];
  const chaine = chaineDe(donnees.chains, sessionId);
  // An empty chain gives undefined, which matches no student id, and nothing is shown.
  if (chaine.at(-1)?.pending_payer_student_id !== donnees.studentId) return null;
  // Looks at the whole chain: with sessions A and B in it, an invoice of A is listed even when the
  // dialog is about B.
  const factures = donnees.handedOver.filter(({ session_id }) => chaine.some(({ id }) => id === session_id));
  return (
    <Message ton="amber">
      <p className="font-semibold">{t.handoverTitle}</p>
      {factures.length > 0 && (
        <>
          <p>{t.handoverInvoices}</p>
          <ul className="list-disc ps-5">
            {factures.map(({ id, amount, currency, due_date }) => (
              <li key={id}>
                <Suite
                  parties={[
                    <Isole key="montant">{ecrireMontant(amount, currency)}</Isole>,
                    formatMediumDate(due_date, langue),
                  ]}
                />
              </li>
            ))}
          </ul>
        </>
      )}
    </Message>
  );
}
