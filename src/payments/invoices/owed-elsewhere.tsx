/*
 * Shows one amber message for each session that `owedElsewhere` finds in the loaded payments,
 * given whom the user is acting for. Each message links to the invoice under the session's payer,
 * where it can be paid.
 */
import { CreditCard } from 'lucide-react';
import { useActingFor } from '../../core/parents/acting-for';
import { payerOf } from '../../core/sessions/asker';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { boutonSecondPetit } from '../../ui/classes';
import { LienAppli } from '../../ui/links';
import { Message } from '../../ui/message';
import { owedElsewhere } from './invoice-action';
import { invoiceLink } from './invoice-link';
import type { MyPayments } from './my-payments-data';
import { PAYMENTS_TEXTS } from './payments-texts';
import { StatusBadge } from './status-badge';

/** A father who pays for his child looks for the invoice here: it is among his own. */
export function OwedElsewhere({ donnees }: { donnees: MyPayments }) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  // It may give an empty text for a session, which is then called by the general word of
  // `t.sessionFallback`.
  const matiere = useSubjectLabel();
  // With no such session the list is empty and nothing is drawn. The `!` on `payment_status`
  // relies on `owedElsewhere` returning only sessions that have one.
  return owedElsewhere(donnees, useActingFor()).map((session) => (
    <Message key={session.id} ton="amber">
      <p className="mb-2 flex flex-wrap items-center gap-2">
        <b>{matiere(session.subject) || t.sessionFallback}</b>
        {session.ref && <bdi>#{session.ref}</bdi>}
        <StatusBadge status={session.payment_status!} />
      </p>
      <LienAppli href={invoiceLink({ id: session.id, payer: payerOf(session) })} className={boutonSecondPetit}>
        <CreditCard />
        {t.pay}
      </LienAppli>
    </Message>
  ));
}
