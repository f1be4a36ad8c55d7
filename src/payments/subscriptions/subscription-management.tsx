/*
 * Shows a student's running card subscriptions with the date, amount and state of the next charge,
 * and a fold for changing the card or the rhythm. The section filters the loaded subscriptions,
 * then gives each to a panel that only displays and to rows that act. Card updates share one
 * PaymentPage, so while one opens, the card rows of the others are disabled. When nothing runs, a
 * subscription still waiting for payment is shown with its card row alone.
 */
import { CreditCard } from 'lucide-react';
import { afficherAlerte } from '../../core/alerts';
import { sessionDe } from '../../core/sessions/session-chains';
import { dateFormat } from '../../l10n/dates';
import { ecrireMontantCourt } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Isole } from '../../ui/isolated';
import { cardPage } from '../checkout/payment-pages';
import type { PaymentPage } from '../checkout/use-payment-page';
import { laterPrice } from '../invoices/invoice-action';
import type { MyPayments } from '../invoices/my-payments-data';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import { StatusBadge } from '../invoices/status-badge';
import { nextCharge, parseBillingDate } from './charge-dates';
import { FrequencyChange } from './frequency-change';
import { ManagementRow } from './management-row';
import type { Subscription } from './subscriptions-service';

/** "29 décembre 2025" */
const formatDateEntiere = dateFormat({ day: '2-digit', month: 'long', year: 'numeric' });

interface Props {
  donnees: MyPayments;
  page: PaymentPage;
}

/** The card subscriptions that run, each with its next charge, its card and its rhythm; of a begun one, the card alone. */
export function SubscriptionManagementSection({ donnees, page }: Props) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  // Subscriptions can be read for a child or for others in the same sessions too, as
  // fetchStudentSubscriptions does, so the list is narrowed to the student whose payments are
  // shown.
  const siens = donnees.subscriptions.filter(({ studentId }) => studentId === donnees.studentId);
  // One that is past due still counts as running, which keeps its card row within reach after a
  // failed charge.
  const actifs = siens.filter(({ status }) => status === 'active' || status === 'trialing' || status === 'past_due');
  // Used only when no subscription runs: with one active and one pending, the pending one is not
  // shown.
  const commence = siens.find(({ status }) => status === 'pending_payment');
  if (actifs.length === 0 && !commence) return null;
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{actifs.length > 0 ? t.nextCharge : t.manageSub}</h2>
      {actifs.map((abonnement) => (
        <div key={abonnement.id} className={`${carte} divide-y divide-line overflow-hidden`}>
          <ActiveSubscriptionPanel abonnement={abonnement} donnees={donnees} />
          <Repliable
            titre={t.manageSub}
            sousTitre={abonnement.planType === 'monthly' ? t.subMonthly : t.sub4w}
            padded={false}
          >
            <div className="divide-y divide-line border-t border-line">
              <CardUpdate abonnement={abonnement} page={page} />
              <FrequencyChange abonnement={abonnement} attend={donnees.changing.has(abonnement.id)} />
            </div>
          </Repliable>
        </div>
      ))}
      {actifs.length === 0 && commence && (
        <div className={`${carte} overflow-hidden`}>
          <CardUpdate abonnement={commence} page={page} />
        </div>
      )}
    </section>
  );
}

/** When a subscription charges next, how much, and whether it does at all. */
function ActiveSubscriptionPanel({ abonnement, donnees }: { abonnement: Subscription; donnees: MyPayments }) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const matiere = useSubjectLabel();
  const { sessionId, planType, billingDay, status, planPrice, planCurrency, cancelAt } = abonnement;
  const session = sessionDe(donnees.chains, sessionId);
  const { kind, date } = nextCharge(abonnement, donnees);
  // Comes before all else in the panel: while charges are suspended or paused, neither a scheduled
  // end nor the rhythm is shown.
  const attend = kind === 'suspended' || kind === 'paused';
  // A cancelAt that parseBillingDate gives no date for counts as no scheduled end, so it never
  // reaches the date format in the badge.
  const fin = !attend && parseBillingDate(cancelAt) ? cancelAt : null;
  // Tests for null and not for falsiness: a plan price of 0 is a price and is shown as such, while
  // null takes the price from laterPrice. That one may be null too, and a dash is shown then.
  const { price, currency } =
    planPrice === null ? laterPrice(sessionId, donnees) : { price: planPrice, currency: planCurrency };
  // Shown only when the kind is 'regular' and no end is scheduled; otherwise one of the two
  // sentences about no further charge takes its place.
  const rythme = planType === 'monthly' && billingDay ? t.thenEachMonth(billingDay) : t.renewEvery4w;
  // The badge takes the first case that holds: suspended, scheduled end, past due, active. A past
  // due subscription with a scheduled end therefore shows its end, not the failed payment.
  return (
    <div className="px-4 py-3 text-sm text-muted">
      <p className="flex flex-wrap justify-between gap-x-3 text-md font-semibold text-ink">
        {date ? formatDateEntiere(date, langue) : '—'}
        <Isole>{price === null ? '—' : ecrireMontantCourt(price, currency)}</Isole>
      </p>
      <p className="flex flex-wrap justify-between gap-x-3">
        <span>
          {matiere(session?.subject) || t.sessionFallback} {session?.ref && <bdi>#{session.ref}</bdi>}
        </span>
        <span>{planType === 'monthly' ? t.perMonth : t.per4w}</span>
      </p>
      <p className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        {attend ? t.noneWhileSuspended : fin || kind !== 'regular' ? t.noneAfterEnd : rythme}
        {attend ? (
          <Badge color="danger">{t.chargesSuspended}</Badge>
        ) : fin ? (
          <Badge color="warning">{t.cancellationScheduled(formatDateEntiere(fin, langue))}</Badge>
        ) : status === 'past_due' ? (
          <StatusBadge status="failed" />
        ) : (
          <Badge color="success">✓ {t.active}</Badge>
        )}
      </p>
    </div>
  );
}

/** To the processor's own page for the card of this subscription. */
function CardUpdate({ abonnement, page }: { abonnement: Subscription; page: PaymentPage }) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  // Matches the id given to page.aller below, so only the row that was clicked shows the spinner
  // and the opening title.
  const ouvre = page.enCours === abonnement.id;

  async function openBillingPortal() {
    const res = await page.aller(abonnement.id, () => cardPage(abonnement.id, langue));
    // The row has no place for an error and no dialog is open, so a failure is shown as an alert.
    if (!res.success) afficherAlerte(res.error);
  }

  return (
    <ManagementRow
      icone={CreditCard}
      titre={ouvre ? t.opening : t.updateCard}
      detail={t.updateCardHint}
      occupe={ouvre}
      disabled={page.envoi.occupe}
      onClick={openBillingPortal}
    />
  );
}
