/*
 * Lets a subscriber ask for the other charge rhythm; nothing here changes the subscription itself.
 * The row's click takes one of two paths: from monthly to every 4 weeks a confirmation is enough,
 * while towards monthly a dialog first asks for the day. Both end in sendFrequencyChange, which on
 * success forgets the used ids, closes the dialog and says that the request went out. The row is
 * disabled while a request is being sent or one is already waiting.
 */
import { ArrowLeftRight } from 'lucide-react';
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { BoutonOccupe } from '../../ui/busy-button';
import { JourDuMois } from '../../ui/choice';
import { confirmer } from '../../ui/confirm';
import { Dialogue } from '../../ui/dialog';
import { useIds } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import { billingDayOf } from './charge-dates';
import { ManagementRow } from './management-row';
import { type PlanType, requestFrequencyChange, type Subscription } from './subscriptions-service';

/** Asks the office to charge in the other rhythm. `attend`: that was asked for already. */
export function FrequencyChange({ abonnement, attend }: { abonnement: Subscription; attend: boolean }) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  const { mdp } = useTextesAppli();
  const envoi = useEnvoi();
  const [idPour, oublierIds] = useIds(`frequence:${abonnement.id}`);
  const [ouvert, setOuvert] = useState(false);
  // The function form reads the clock on the first render only, so a day picked later is not reset
  // by a new render.
  const [jour, setJour] = useState(() => billingDayOf(new Date(trueNow())));
  const mensuel = abonnement.planType === 'monthly';

  function sendFrequencyChange(newPlanType: PlanType) {
    // The picked day counts for the monthly rhythm alone; the service stores null for the other.
    const billingDay = newPlanType === 'monthly' ? jour : undefined;
    const { id: subscriptionId, studentId } = abonnement;
    // The id depends on what is asked, such as "monthly 12": a new try for day 12 is the same
    // request, one for day 15 is another.
    const id = idPour(`${newPlanType} ${billingDay}`);
    return envoi.envoyer(() => requestFrequencyChange({ id, subscriptionId, studentId, newPlanType, billingDay }), {
      reussi: () => {
        oublierIds();
        setOuvert(false);
        afficherAlerte(t.requestSentOffice);
      },
    });
  }

  async function passerEn4Semaines() {
    const texte = renderBoldMarkup(t.confirmSwitch4wHtml);
    if (!(await confirmer({ titre: t.switchTo4w, texte, bouton: t.validateRequest }))) return;
    const res = await sendFrequencyChange('4weeks');
    // No dialog is open on this path to show the failure, so it needs an alert.
    if (!res.success) afficherAlerte(res.error);
  }

  return (
    <>
      <ManagementRow
        icone={ArrowLeftRight}
        titre={mensuel ? t.switchTo4w : t.switchToMonthly}
        detail={attend ? t.requestSentOffice : t.changeNeedsOffice}
        occupe={envoi.occupe}
        disabled={envoi.occupe || attend}
        onClick={() => (mensuel ? passerEn4Semaines() : setOuvert(true))}
      />
      {ouvert && (
        <Dialogue
          titre={t.switchToMonthly}
          fermer={() => setOuvert(false)}
          envoi={envoi}
          annuler={mdp.cancel}
          pied={
            <BoutonOccupe
              type="button"
              occupe={envoi.occupe}
              texte={t.validateMonthly(jour)}
              texteOccupe={mdp.sending}
              onClick={() => sendFrequencyChange('monthly')}
            />
          }
        >
          <JourDuMois libelle={t.pickMonthlyDay} valeur={jour} changer={setJour} />
          <p className="mt-4 text-sm text-muted">{t.changeNeedsOffice}</p>
        </Dialogue>
      )}
    </>
  );
}
