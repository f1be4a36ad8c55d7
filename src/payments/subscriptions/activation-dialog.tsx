/*
 * Offers to pay an invoice by beginning a card subscription for its session. The user picks a
 * rhythm, the dialog creates the subscription request, and `page.aller` opens the payment page for
 * it. A subscription that was begun earlier is taken up again instead of making a second one, and
 * its plan can no longer be changed. Where the site clearly refuses, `seule` leads to paying the
 * invoice alone.
 */
import { CreditCard, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { mayBeDone } from '../../core/client/failure';
import { newUuid } from '../../core/client/query';
import { chaineDe } from '../../core/sessions/session-chains';
import { trueNow } from '../../core/time/true-time';
import { isoler } from '../../l10n/direction';
import { ecrireMontant, ecrireMontantCourt } from '../../l10n/money';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Isole } from '../../ui/isolated';
import { CHECKOUT_TEXTS } from '../checkout/checkout-texts';
import { subscriptionPage } from '../checkout/payment-pages';
import type { PaymentPage } from '../checkout/use-payment-page';
import { laterPrice } from '../invoices/invoice-action';
import type { MyPayments } from '../invoices/my-payments-data';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import type { Payment } from '../invoices/student-payments';
import { VirementDemande } from '../invoices/transfer-asked';
import { billingDayOf } from './charge-dates';
import { Handover } from './handover';
import { PlanChoice } from './plan-choice';
import {
  createSubscriptionRequest,
  fetchSubscriptionForSession,
  type PlanType,
  type Subscription,
} from './subscriptions-service';

/** As the office reads them, whatever the language of the app. */
const PLAN_LABELS: Record<PlanType, string> = { '4weeks': 'Abonnement 4 semaines', monthly: 'Abonnement mensuel' };

interface Props {
  /** The oldest of its session that is unpaid. */
  invoice: Payment;
  /** Its session's subject and reference, and its day. */
  label: string;
  donnees: MyPayments;
  /**
   * Comes from the parent: its `envoi` holds the busy state and the message, which therefore
   * outlive this dialog.
   */
  page: PaymentPage;
  /** The invoice is paid alone: so the user wants it, or no subscription can be begun. */
  seule: () => void;
  onClose: () => void;
}

/**
 * Pays an invoice by starting the card subscription of its session, which then goes on by itself. Nobody has to: who has
 * no card finds all other ways to pay behind a second button.
 */
export function SubscriptionActivationDialog({ invoice, label, donnees, page, seule, onClose }: Props) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const { mdp } = useTextesAppli();
  // Counts only while no subscription has been begun; after that its own plan wins.
  const [choisi, setChoisi] = useState<PlanType>('4weeks');
  // One id for each plan, made once and kept while the dialog is open. A second try sends the same
  // id, so a request whose answer was lost can be told from one made elsewhere. Ids made at each
  // render would lose that.
  const [ids] = useState(() => ({ '4weeks': newUuid(), monthly: newUuid() }));
  // The invoice must belong to a session: the subscription is looked up and created by this id,
  // and the `!` checks nothing.
  const sessionId = invoice.session_id!;
  // What later charges will cost can differ from this invoice. With 50 due now and a later price
  // of 72, the dialog shows 50 as the amount due and asks for consent to 72. Without a later
  // price, the invoice's amount stands for both.
  const { price, currency } = laterPrice(sessionId, donnees);
  const planPrice = price ?? invoice.amount;
  const montant = isoler(ecrireMontantCourt(planPrice, currency), langue);
  const { envoi } = page;

  /** A begun subscription keeps its rhythm: an earlier try has made it, here or on another phone. */
  const [trouve, setTrouve] = useState<Subscription | null>(null);
  // What a failed try has just found comes first, since `donnees` may have been loaded before it
  // existed. A match needs the same student as well as the same session: another payer's
  // unfinished subscription is not this one's.
  const commence =
    trouve ??
    donnees.subscriptions.find(
      (un) => un.status === 'pending_payment' && un.studentId === invoice.student_id && un.sessionId === sessionId,
    );
  const plan = commence?.planType ?? choisi;

  // Run by `page.aller`. After a failure it works out whether the next press should take up a
  // subscription, go on to paying the invoice alone, or simply try again.
  async function activateSubscription() {
    const res = commence ? await subscriptionPage(commence.id, langue) : await creer();
    if (res.success) return res;
    // Looked up only if none was known. If the lookup fails too, that counts as finding none, so
    // the first failure is still the one reported.
    const dernier = commence
      ? null
      : await fetchSubscriptionForSession(sessionId, invoice.student_id).catch(() => null);
    // False in one case: the answer is a definite refusal and the subscription found is the one
    // this dialog has just made. Taking that one up would only meet the same refusal again. One
    // with another id comes from an earlier try and is worth opening.
    const possible = mayBeDone(res) || dernier?.id !== ids[plan]; // else the site refuses this very one
    // A subscription found here makes the next press open its page and locks the choice of plan. A
    // definite refusal without one goes to paying the invoice alone. When the outcome is unclear
    // and nothing is found, the dialog stays, and a new try uses the same id.
    if (dernier?.status === 'pending_payment' && possible) setTrouve(dernier);
    else if (!mayBeDone(res)) seule();
    return res;
  }

  async function creer() {
    // Sends the ids of the session's whole chain, not just its own. The billing day goes only with
    // a monthly plan and is capped: begun on the 31st in Paris, it is 28.
    const demande = await createSubscriptionRequest({
      id: ids[plan],
      sessionId,
      chain: chaineDe(donnees.chains, sessionId).map(({ id }) => id),
      studentId: invoice.student_id,
      planType: plan,
      planLabel: PLAN_LABELS[plan],
      planPrice,
      planCurrency: currency,
      billingDay: plan === 'monthly' ? billingDayOf(new Date(trueNow())) : undefined,
    });
    // A refused request is handed back as it is, and no page is asked for. Otherwise the page is
    // opened for the id in the answer.
    return demande.success ? subscriptionPage(demande.id, langue) : demande;
  }

  return (
    <Dialogue
      titre={t.activateSub}
      sousTitre={<bdi>{label}</bdi>}
      fermer={onClose}
      envoi={envoi}
      annuler={mdp.cancel}
      message={
        <>
          {envoi.message}
          <button
            type="button"
            disabled={envoi.occupe}
            className={`${boutonTexte} self-center`}
            onClick={() => {
              // Clears the message first, because `envoi` belongs to the parent and an old failure
              // would otherwise still show beside the other ways to pay.
              envoi.dire(null);
              seule();
            }}
          >
            {CHECKOUT_TEXTS[langue].title}
          </button>
        </>
      }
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
        <p className="flex flex-wrap items-baseline justify-between gap-x-3">
          {CHECKOUT_TEXTS[langue].amountDue}
          <b className="text-xl">
            <Isole>{ecrireMontant(invoice.amount, invoice.currency)}</Isole>
          </b>
        </p>
        <VirementDemande facture={invoice} />
        <Handover sessionId={sessionId} donnees={donnees} />
        <p>{renderBoldMarkup(t.consentIntroHtml(montant, plan === '4weeks' ? t.freqEvery4w : t.freqEachMonth))}</p>
        <fieldset disabled={commence !== undefined} className="contents">
          <PlanChoice
            libelle={t.activateSub}
            libelleCache
            textes={{
              '4weeks': { title: t.fourWeeks, hint: t.alignedSessions },
              monthly: { title: t.monthly, hint: t.sameDayEachMonth },
            }}
            valeur={plan}
            changer={setChoisi}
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
