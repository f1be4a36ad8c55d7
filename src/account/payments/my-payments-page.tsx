/*
 * Shows a student's counters, the invoice to pay first, the subscriptions and the history, and
 * opens the dialogs that lead to payment. One load feeds all sections, and it is read again when
 * the payment tables change. The pay button of an invoice goes through payInvoice, which opens a
 * checkout, resumes a subscription that was begun or offers a new one. A single state holds the
 * open dialog, and a single payment page object is shared by all sections and dialogs, so they
 * know of each other's running requests.
 */
import { CircleAlert, CreditCard } from 'lucide-react';
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { REALTIME_TABLES_PAYMENTS } from '../../core/realtime/realtime-tables';
import { formatMediumDate } from '../../l10n/dates';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import type { Payment } from '../../sessions/states/student-payments';
import type { AwaitingPayerSession } from '../../sessions/subscriptions/session-payer-service';
import { fetchSubscriptionForSession } from '../../sessions/subscriptions/subscriptions-service';
import { BoutonOccupe } from '../../ui/busy-button';
import { KpiCard } from '../../ui/cards';
import { boutonPrincipal, carte, message } from '../../ui/classes';
import { GlypheCarte } from '../../ui/glyphs';
import { Isole } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { FOND, TRAIT } from '../../ui/tones';
import { useDonnees, type EtatDonnees } from '../../ui/use-donnees';
import { CheckoutDialog } from '../checkout/checkout-dialog';
import { subscriptionPage } from '../checkout/payment-pages';
import { DEFAULT_PAYMENT_SETTINGS, loadPaymentSettings, loadWiseSettings } from '../checkout/payment-settings';
import { SUR_PLACE, usePaymentPage, type PaymentPage } from '../checkout/use-payment-page';
import { SubscriptionActivationDialog } from '../subscription/activation-dialog';
import { ChargeModeDialog, SessionPayerCard } from '../subscription/session-payer-card';
import { SubscriptionManagementSection } from '../subscription/subscription-management';
import { InvoiceHistory, StatusBadge } from './invoice-history';
import { countInvoices, firstToPay } from './invoices';
import { loadMyPayments, type MyPayments } from './my-payments-data';
import { paidAlone, wayToPay } from './pay-invoice';
import { PAYMENTS_TEXTS } from './payments-texts';

/**
 * At most one dialog is open, because one value says which and for what. A subscription needs a
 * session, so "activate" demands an invoice whose session_id is not null.
 */
type Ouvert =
  | { quoi: 'checkout'; facture: Payment }
  | { quoi: 'activate'; facture: Payment & { session_id: string } }
  | { quoi: 'payer'; session: AwaitingPayerSession };

/**
 * Both settings are read side by side and cut down to the two values that the checkout dialog
 * needs.
 */
async function lireReglages() {
  const [{ paypalFeePct }, { isEnabled }] = await Promise.all([loadPaymentSettings(), loadWiseSettings()]);
  return { paypalFeePct, virement: isEnabled };
}

/** What a student owes and has paid, with the ways to pay. The page itself writes no payment: the site does. */
export default pourEleves(function MyPaymentsPage({ user }) {
  const langue = useLangueAppli();
  const { t: site } = useLang();
  const matiere = useSubjectLabel(langue);
  // The loader reads etat inside the statement that declares it, so it must not run before
  // useDonnees has returned. The written type is needed because TypeScript can't infer it from
  // itself. Handing over the last renewals lets a reload keep them when the new ones can't be
  // read.
  const etat: EtatDonnees<MyPayments> = useDonnees(
    () => loadMyPayments(user.id, etat.donnees?.renewals),
    [user.id],
    REALTIME_TABLES_PAYMENTS,
  );
  // Until these are read, the checkout dialog offers no transfer and reckons with the default
  // PayPal fee.
  const reglages = useDonnees(lireReglages, [], ['payment_settings', 'wise_settings']).donnees;
  const [ouvert, setOuvert] = useState<Ouvert | null>(null);
  const fermer = () => setOuvert(null);
  const page = usePaymentPage(fermer, etat.recharger);
  const { donnees } = etat;

  // The message of an earlier attempt is cleared first, so that the new dialog doesn't open with
  // it.
  function ouvrir(dialogue: Ouvert) {
    page.envoi.dire(null);
    setOuvert(dialogue);
  }

  // An invoice that must be paid alone opens the checkout at once, with no request. For any other,
  // the newest subscription of its session decides: an active one leads to the checkout, one in
  // "pending_payment" to its card page, and a cancelled or absent one to the activation dialog.
  async function payInvoice(facture: Payment) {
    if (paidAlone(facture, donnees!.payments, donnees!.sessions)) return ouvrir({ quoi: 'checkout', facture });
    // Not null here: paidAlone is true for an invoice without a session, and that case has
    // returned above.
    const session_id = facture.session_id!;
    // The invoice's id marks what is under way, and the button in APayer compares it with its own.
    // The callback returns the page to go to, or SUR_PLACE when a dialog has opened instead.
    const res = await page.aller(facture.id, async () => {
      const abonnement = await fetchSubscriptionForSession(session_id, user.id);
      const quoi = wayToPay(abonnement);
      // "resume" comes only from a subscription in "pending_payment", so there is one to take the
      // id from.
      if (quoi === 'resume') return subscriptionPage(abonnement!.id, langue);
      ouvrir({ quoi, facture: { ...facture, session_id } });
      return SUR_PLACE;
    });
    // No dialog need be open at this point, so the error is shown as an alert.
    if (!res.success) afficherAlerte(res.error);
  }

  // Joins the subject and the reference with a dot. Without a reference the subject stands alone,
  // and an unknown session gets the fallback word.
  function libelleDe({ session_id }: Payment): string {
    const session = donnees?.sessions.get(session_id ?? '');
    const sujet = matiere(session?.subject) || PAYMENTS_TEXTS[langue].sessionFallback;
    return [sujet, session?.ref].filter(Boolean).join(' · ');
  }

  // The loading sign shows only while there is neither data nor an error. When a reload fails and
  // older data is still held, the error line stands above that data. After a failure without data
  // the counters still appear, with dashes.
  return (
    <div className="flex flex-col gap-6">
      <PageHeader
        kicker={site('stu.pay.kicker')}
        title={site('stu.pay.title')}
        subtitle={site('stu.pay.subtitle')}
        icon={GlypheCarte}
      />
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {!donnees && !etat.erreur && <Chargement />}
      {donnees && (
        <SessionPayerCard
          sessions={donnees.awaiting}
          page={page}
          ouvrir={(session) => ouvrir({ quoi: 'payer', session })}
        />
      )}
      {(donnees || etat.erreur) && <Compteurs payments={donnees?.payments} />}
      {donnees && <Factures donnees={donnees} page={page} payer={payInvoice} />}
      {ouvert?.quoi === 'checkout' && (
        <CheckoutDialog
          invoice={ouvert.facture}
          enabled={{ stripe: true, paypal: true, wise: reglages?.virement ?? false }}
          paypalFeePct={(reglages ?? DEFAULT_PAYMENT_SETTINGS).paypalFeePct}
          page={page}
          onClose={fermer}
        />
      )}
      {ouvert?.quoi === 'activate' && (
        <SubscriptionActivationDialog
          invoice={ouvert.facture}
          label={libelleDe(ouvert.facture)}
          page={page}
          onClose={fermer}
        />
      )}
      {ouvert?.quoi === 'payer' && <ChargeModeDialog session={ouvert.session} page={page} onClose={fermer} />}
    </div>
  );
});

/** How much is paid, waits and is late; without an answer nobody knows. */
function Compteurs({ payments }: { payments: Payment[] | undefined }) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  const { t: site } = useLang();
  // Stays undefined without payments, so the cards show a dash and not a zero that would read as
  // "nothing due".
  const nombres = payments && countInvoices(payments);
  const retards = nombres?.late ?? 0;
  // Late invoices come first. With none late, "up to date" appears only if there is no debt or
  // refused charge either: with 0 late and 1 debt there is no hint at all.
  const suiteDuRetard = retards > 0 ? t.hintToPayFast : nombres?.upToDate ? t.hintUpToDate : undefined;
  return (
    <>
      <div data-tutorial="payments-list" className="flex flex-wrap gap-3 *:min-w-min *:flex-1 *:basis-20">
        <KpiCard label={site('stu.pay.validated')} value={nombres?.paid ?? '—'} subtitle={nombres && t.hintPayments} />
        <KpiCard label={site('stu.pay.pending')} value={nombres?.pending ?? '—'} subtitle={nombres && t.hintToPay} />
        <KpiCard label={site('stu.pay.late')} value={nombres?.late ?? '—'} subtitle={suiteDuRetard} />
      </div>
      {retards > 0 && (
        <div className={`${message} ${FOND.rose} ${TRAIT.rose}`}>
          <CircleAlert />
          <div>
            <b className="block">{site('stu.pay.lateAlert')}</b>
            {site('stu.pay.lateDesc').replace('{n}', String(retards))}
          </div>
        </div>
      )}
    </>
  );
}

interface FacturesProps {
  donnees: MyPayments;
  page: PaymentPage;
  payer: (facture: Payment) => void;
}

/** The invoice to pay first, what the card pays by itself, and all others. */
function Factures({ donnees, page, payer }: FacturesProps) {
  const { payments, sessions, subscriptions } = donnees;
  // Sessions whose invoices the card will pay. A suspended session is left out even if its
  // subscription is active, so its invoices offer "pay" and can come first below. A session that
  // isn't found counts as not suspended.
  const chargees = new Set(
    subscriptions
      .filter(({ status, sessionId }) => status === 'active' && sessions.get(sessionId)?.status !== 'suspended')
      .map(({ sessionId }) => sessionId),
  );
  // Null when nothing can be paid here, for instance when all that is due was agreed as cash; the
  // section is then absent.
  const premiere = firstToPay(payments, chargees);
  return (
    <>
      {premiere && <APayer facture={premiere} {...{ donnees, page, payer }} />}
      <SubscriptionManagementSection donnees={donnees} page={page} />
      <InvoiceHistory {...{ donnees, chargees, page, payer }} />
    </>
  );
}

function APayer({ facture, donnees, page, payer }: FacturesProps & { facture: Payment }) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const { t: site } = useLang();
  const matiere = useSubjectLabel(langue);
  // An invoice may have no session, or one that isn't found; the empty key then finds nothing and
  // the subject becomes a dash.
  const session = donnees.sessions.get(facture.session_id ?? '');
  // The button turns busy only for this invoice, but it is disabled during any request of the
  // shared payment page, so a second payment can't be started beside the first.
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{t.filterUnpaid}</h2>
      <div className={`${carte} flex flex-col gap-3 p-4`}>
        <div className="flex flex-wrap justify-between gap-x-3 gap-y-1">
          <div>
            <b>{matiere(session?.subject) || '—'}</b> {session?.ref && <bdi className="text-muted">#{session.ref}</bdi>}
            <p className="text-sm text-muted">
              {site('stu.pay.colDue')} : {formatMediumDate(facture.due_date, langue) || '—'}
            </p>
          </div>
          <div className="ms-auto flex flex-col items-end gap-1">
            <b className="text-xl">
              <Isole>{ecrireMontant(facture.amount, facture.currency)}</Isole>
            </b>
            <StatusBadge status={facture.status} />
          </div>
        </div>
        <BoutonOccupe
          type="button"
          occupe={page.enCours === facture.id}
          disabled={page.envoi.occupe}
          className={`${boutonPrincipal} sm:self-start`}
          icone={<CreditCard />}
          texte={t.pay}
          texteOccupe={t.redirecting}
          onClick={() => payer(facture)}
        />
      </div>
    </section>
  );
}
