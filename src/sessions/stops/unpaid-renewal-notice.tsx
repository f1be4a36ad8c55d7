import { CreditCard } from 'lucide-react';
import { useActingFor } from '../../core/parents/acting-for';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { invoiceLink } from '../../payments/invoices/invoice-link';
import { boutonSecondPetit, boutonTexte } from '../../ui/classes';
import { LienAppli } from '../../ui/links';
import { Message } from '../../ui/message';
import { SESSION_STATUS_PILLS } from '../list/session-pills';
import { PAUSE_STOP_TEXTS } from '../pauses/pause-stop-texts';
import { unpaidRenewalText } from './unpaid-renewal';

interface Props {
  session: { id: string; payer: string | null };
}

export function LienPaiement({ session }: Props) {
  return (
    <LienAppli href={invoiceLink(session)} className={boutonSecondPetit}>
      <CreditCard />
      {textPicker(PAUSE_STOP_TEXTS, useLangueAppli()).paySession}
    </LienAppli>
  );
}

/** That a session waits for its payment, and the way to pay; for who pays it. */
export function UnpaidSession({ session }: Props) {
  const langue = useLangueAppli();
  if (!useActingFor().includes(session.payer ?? '')) return null;
  return (
    <Message ton="amber">
      <p className="mb-2">{textPicker(SESSION_STATUS_PILLS.pending_payment.label, langue)}</p>
      <LienPaiement session={session} />
    </Message>
  );
}

/** In a message: why no pause and no stop can be asked for yet. Who pays reads the way to pay, others only that it waits. */
export function UnpaidRenewalNotice({ session, onFermer }: Props & { onFermer: () => void }) {
  const langue = useLangueAppli();
  const { mdp } = useTextesAppli();
  const paie = useActingFor().includes(session.payer ?? '');
  return (
    <div className="flex flex-col gap-2">
      {unpaidRenewalText(langue)
        .split('\n\n')
        .slice(paie ? 0 : 1)
        .map((paragraphe) => (
          <p key={paragraphe}>{paragraphe}</p>
        ))}
      <div className="flex flex-wrap gap-2">
        {paie && <LienPaiement session={session} />}
        <button type="button" onClick={onFermer} className={boutonTexte}>
          {mdp.close}
        </button>
      </div>
    </div>
  );
}
