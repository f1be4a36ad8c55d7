import { CreditCard } from 'lucide-react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonSecondPetit, boutonTexte } from '../../ui/classes';
import { LienAppli } from '../../ui/links';
import { Message } from '../../ui/message';
import { PAUSE_STOP_TEXTS } from '../pauses/pause-stop-texts';
import { SESSION_STATUS_PILLS } from '../states/session-states';
import { unpaidRenewalText } from './unpaid-renewal';

export function LienPaiement() {
  const langue = useLangueAppli();
  return (
    <LienAppli href={`/${langue}/my-payments`} className={boutonSecondPetit}>
      <CreditCard />
      {textPicker(PAUSE_STOP_TEXTS, langue).paySession}
    </LienAppli>
  );
}

/** That a session waits for its payment, and the way to pay. */
export function UnpaidSession() {
  const langue = useLangueAppli();
  return (
    <Message ton="amber">
      <p className="mb-2">{textPicker(SESSION_STATUS_PILLS.pending_payment.label, langue)}</p>
      <LienPaiement />
    </Message>
  );
}

/** In a message: why no pause and no stop can be asked for yet, and the way to pay. */
export function UnpaidRenewalNotice({ onFermer }: { onFermer: () => void }) {
  const langue = useLangueAppli();
  const { mdp } = useTextesAppli();
  return (
    <div className="flex flex-col gap-2">
      {unpaidRenewalText(langue)
        .split('\n\n')
        .map((paragraphe) => (
          <p key={paragraphe}>{paragraphe}</p>
        ))}
      <div className="flex flex-wrap gap-2">
        <LienPaiement />
        <button type="button" onClick={onFermer} className={boutonTexte}>
          {mdp.close}
        </button>
      </div>
    </div>
  );
}
