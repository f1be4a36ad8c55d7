/*
 * Shows the choice between a four-week and a monthly plan for one invoice, then creates the
 * subscription and goes on to its payment page. The button hands activateSubscription to the
 * caller's page object, which runs it and holds the sending state that the dialog and the button
 * show. When creation fails, the dialog looks for a subscription already waiting for payment on
 * the same session and student; if there is one, the plan is locked to it and the next press pays
 * that one instead of creating another.
 */
import { CreditCard, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { newUuid } from '../../core/client/query';
import { isoler } from '../../l10n/direction';
import { ecrireMontantCourt } from '../../l10n/money';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import type { Payment } from '../../sessions/states/student-payments';
import {
  createSubscriptionRequest,
  fetchSubscriptionForSession,
  type PlanType,
  type Subscription,
} from '../../sessions/subscriptions/subscriptions-service';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { subscriptionPage } from '../checkout/payment-pages';
import type { PaymentPage } from '../checkout/use-payment-page';
import { PAYMENTS_TEXTS } from '../payments/payments-texts';
import { billingDayOf } from './charge-dates';
import { PlanChoice } from './plan-choice';

/** As the office reads them, whatever the language of the app. */
const PLAN_LABELS: Record<PlanType, string> = { '4weeks': 'Abonnement 4 semaines', monthly: 'Abonnement mensuel' };

interface Props {
  /**
   * The session id is required here because both the request and the search for an earlier
   * subscription are made by session.
   */
  invoice: Payment & { session_id: string };
  /** The session's subject and reference. */
  label: string;
  /**
   * Owned by the caller. Its envoi is the state of the sending, and its aller receives the invoice
   * id, the work to run and the text for a failure.
   */
  page: PaymentPage;
  onClose: () => void;
}

/** Pays an invoice by starting the card subscription of its session, which then goes on by itself. */
export function SubscriptionActivationDialog({ invoice, label, page, onClose }: Props) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const { mdp } = useTextesAppli();
  const [plan, setPlan] = useState<PlanType>('4weeks');
  // One id per plan, made once when the dialog mounts. Pressing again with the same plan repeats
  // the same id, so a retry can be told from a new request, while switching plans sends a
  // different id.
  const [ids] = useState(() => ({ '4weeks': newUuid(), monthly: newUuid() }));
  const montant = isoler(ecrireMontantCourt(invoice.amount, invoice.currency), langue);
  const { envoi } = page;

  /** A begun subscription keeps its rhythm: an earlier try has made it, here or on another phone. */
  const [commence, setCommence] = useState<Subscription | null>(null);

  async function activateSubscription() {
    // Once an earlier subscription was found, nothing is created any more: only its payment page
    // is asked for.
    const res = commence ? await subscriptionPage(commence.id, langue) : await creer();
    if (!res.success && !commence) {
      // A failed search counts as nothing found, so that the first failure is the one reported.
      const dernier = await fetchSubscriptionForSession(invoice.session_id, invoice.student_id).catch(() => null);
      // Only a subscription still waiting for payment is taken up. If monthly was chosen but the
      // earlier try made a four-week one, the choice moves back to four weeks and the fieldset is
      // disabled.
      if (dernier?.status === 'pending_payment') {
        setCommence(dernier);
        setPlan(dernier.planType);
      }
    }
    // The failure is returned even when an earlier subscription was found; the user has to press
    // again to pay it.
    return res;
  }

  async function creer() {
    // The price is the invoice's own amount, and a billing day goes along only with the monthly
    // plan. The plan's label stays in French whatever langue is.
    const demande = await createSubscriptionRequest({
      id: ids[plan],
      sessionId: invoice.session_id,
      studentId: invoice.student_id,
      planType: plan,
      planLabel: PLAN_LABELS[plan],
      planPrice: invoice.amount,
      planCurrency: invoice.currency ?? undefined,
      billingDay: plan === 'monthly' ? billingDayOf(new Date()) : undefined,
    });
    // The payment page is opened with the id from the answer, and a refused request is passed on
    // unchanged.
    return demande.success ? subscriptionPage(demande.id, langue) : demande;
  }

  return (
    <Dialogue
      titre={t.activateSub}
      sousTitre={<bdi>{label}</bdi>}
      fermer={onClose}
      envoi={envoi}
      annuler={mdp.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          icone={<CreditCard />}
          texte={t.continueToPayment}
          texteOccupe={t.redirecting}
          onClick={() => page.aller(invoice.id, activateSubscription, t.cantCreateSub)}
        />
      }
    >
      <div className="flex flex-col gap-4">
        <p>{renderBoldMarkup(t.consentIntroHtml(montant, plan === '4weeks' ? t.freqEvery4w : t.freqEachMonth))}</p>
        <fieldset disabled={commence !== null} className="contents">
          <PlanChoice
            libelle={t.activateSub}
            libelleCache
            textes={{
              '4weeks': { title: t.fourWeeks, hint: t.alignedSessions },
              monthly: { title: t.monthly, hint: t.sameDayEachMonth },
            }}
            valeur={plan}
            changer={setPlan}
          />
        </fieldset>
        {commence && <p className="text-sm text-muted">{t.changeNeedsOffice}</p>}
        {plan === 'monthly' && (
          <p className="flex gap-2.5 text-sm text-amber-ink">
            <TriangleAlert />
            <span>{renderBoldMarkup(t.monthlyOffsetHtml)}</span>
          </p>
        )}
        <ul className="list-disc ps-5 text-sm text-muted">
          <li>{renderBoldMarkup(t.bulletCancelHtml)}</li>
          <li>{renderBoldMarkup(t.bulletCardHtml)}</li>
        </ul>
      </div>
    </Dialogue>
  );
}
