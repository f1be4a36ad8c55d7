/*
 * Puts together the payments page of a student: counters, the invoice to pay first, subscriptions,
 * the history and the dialogs. `useDonnees` loads everything as one `MyPayments`, which the parts
 * below share, and they also share one `page`, so a payment under way blocks the buttons of the
 * others. Clicks on "pay" and links to an invoice both end in `payInvoice`, which sets `ouvert`;
 * that single state decides which dialog shows. Each render finds the open invoice again by its
 * id, so a reload also updates its dialog.
 */
import { CircleAlert, CreditCard } from 'lucide-react';
import { useEffect, useState } from 'react';
import { REALTIME_TABLES_PAYMENTS } from '../../core/realtime/realtime-tables';
import { sessionDe } from '../../core/sessions/session-chains';
import { formatMediumDate } from '../../l10n/dates';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { BoutonOccupe } from '../../ui/busy-button';
import { KpiCard } from '../../ui/cards';
import { boutonPrincipal, carte, message } from '../../ui/classes';
import { GlypheCarte } from '../../ui/glyphs';
import { Isole } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message, MessageEnVue } from '../../ui/message';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { FOND, TRAIT } from '../../ui/tones';
import { useDonnees, type EtatDonnees } from '../../ui/use-donnees';
import { useFocusTarget, useOuvrirUneFois } from '../../ui/use-focus-target';
import { CheckoutDialog } from '../checkout/checkout-dialog';
import { lireDepart, oublierDepart } from '../checkout/left-to-pay';
import { DEFAULT_PAYMENT_SETTINGS, loadPaymentSettings, loadWiseSettings } from '../checkout/payment-settings';
import { usePaymentPage, type PaymentPage } from '../checkout/use-payment-page';
import { SubscriptionActivationDialog } from '../subscriptions/activation-dialog';
import { Handover } from '../subscriptions/handover';
import { ChargeModeDialog, SessionPayerCard } from '../subscriptions/session-payer-card';
import { SubscriptionManagementSection } from '../subscriptions/subscription-management';
import { type AwaitingPayerSession, sessionsAwaitingMySubscription } from '../subscriptions/who-subscribes';
import { beginsSubscription, firstToPay, invoiceAction, isPaidHere, namedInvoice } from './invoice-action';
import { InvoiceHistory } from './invoice-history';
import { useInvoiceName } from './invoice-name';
import { countInvoices } from './invoices';
import { loadMyPayments, type MyPayments } from './my-payments-data';
import { OwedElsewhere } from './owed-elsewhere';
import { PAYMENTS_TEXTS } from './payments-texts';
import { StatusBadge } from './status-badge';
import type { Payment } from './student-payments';
import { VirementDemande } from './transfer-asked';

/**
 * One dialog at most. An invoice is kept by id and looked up in the latest data, whereas a session
 * is kept as it was when its dialog opened.
 */
type Ouvert =
  | { quoi: 'facture'; id: string; /** Without a subscription. */ seule?: boolean }
  | { quoi: 'session'; session: AwaitingPayerSession };
type Reglages = Awaited<ReturnType<typeof lireReglages>>;

/**
 * Both settings are read together, so a failure of either one leaves neither.
 */
async function lireReglages() {
  const [{ paypalFeePct }, { isEnabled }] = await Promise.all([loadPaymentSettings(), loadWiseSettings()]);
  return { paypalFeePct, virement: isEnabled };
}

/** What a student owes and has paid, with the ways to pay. The page itself writes no payment: the site does. */
export default pourEleves(function MyPaymentsPage({ user }) {
  const { t: site } = useLang();
  const nom = useInvoiceName();
  // The type is written out because the loader mentions `etat` within its own definition, which
  // TypeScript can't infer. Passing the last renewals lets a reload keep the known dates if they
  // can't be read this time.
  const etat: EtatDonnees<MyPayments> = useDonnees(
    () => loadMyPayments(user.id, etat.donnees?.renewals),
    [user.id],
    REALTIME_TABLES_PAYMENTS,
  );
  // Null until the settings are read; the checkout falls back to defaults meanwhile.
  const reglages = useDonnees(lireReglages, [], ['payment-settings:*', 'wise_settings']).donnees;
  const [ouvert, setOuvert] = useState<Ouvert | null>(null);
  // The invoice that the student left to pay, restored from the noted departure, or later the one
  // last opened here. It is read once, on the first render.
  const [partiPour, setPartiPour] = useState(() => lireDepart()?.quoi);
  // Returned as the cleanup, so the noted departure is forgotten on leaving the page and not on
  // entering it.
  useEffect(() => oublierDepart, []);
  const fermer = () => setOuvert(null);
  // `fermer` and the reload go in as callbacks, so that the payment itself can close the dialog
  // and refresh the invoices.
  const page = usePaymentPage(user.id, fermer, etat.recharger);
  const { donnees } = etat;
  // Falsy as well when the invoice is no longer among the data; its dialog then goes away without
  // `ouvert` being changed.
  const facture = ouvert?.quoi === 'facture' && donnees?.payments.find(({ id }) => id === ouvert.id);

  // Empty until the invoice that was left for payment reads as paid, so coming back from a payment
  // isn't taken for success by itself.
  const payee = donnees?.payments.find(({ id, status }) => id === partiPour && status === 'paid');

  function ouvrir(dialogue: Ouvert) {
    // Both dialogs use the same `page`, so what was said in the last one is cleared before the
    // next opens.
    page.envoi.dire(null);
    setOuvert(dialogue);
  }

  function payInvoice({ id }: Payment) {
    // Remembered before the dialog opens, so that the notice of payment can appear once a reload
    // brings this invoice back as paid.
    setPartiPour(id);
    ouvrir({ quoi: 'facture', id });
  }

  // "Pay" elsewhere in the app means this very invoice.
  const { focusId } = useFocusTarget();
  // Empty while the data load, and when the focus id names no invoice.
  const demandee = donnees && namedInvoice(focusId, donnees);
  // The key stays empty until the invoice is found, and the `!` in the callback count on its not
  // running before then.
  useOuvrirUneFois(demandee && focusId, () => {
    // An invoice that can't be paid here opens no dialog; the history still marks its card.
    if (isPaidHere(invoiceAction(demandee!, donnees!))) payInvoice(demandee!);
  });

  return (
    <div className="flex flex-col gap-6">
      <PageHeader
        kicker={site('stu.pay.kicker')}
        title={site('stu.pay.title')}
        subtitle={site('stu.pay.subtitle')}
        icon={GlypheCarte}
      />
      <MessageEnVue
        message={
          payee && (
            <Message ton="emerald" nouveau>
              {`${nom(payee, donnees!)} : ${site('stu.pay.statusPaid')}`}
            </Message>
          )
        }
      />
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {!donnees && !etat.erreur && <Chargement />}
      {donnees && (
        <SessionPayerCard
          sessions={sessionsAwaitingMySubscription(donnees)}
          page={page}
          ouvrir={(session) => ouvrir({ quoi: 'session', session })}
        />
      )}
      {donnees && <OwedElsewhere donnees={donnees} />}
      {(donnees || etat.erreur) && <Compteurs payments={donnees?.payments} />}
      {donnees && <Factures donnees={donnees} page={page} payer={payInvoice} />}
      {donnees && facture && (
        <PayerFacture
          {...{ facture, donnees, page }}
          seule={ouvert.seule}
          payerSeule={() => setOuvert({ ...ouvert, seule: true })}
          abonner={() => ouvrir({ quoi: 'facture', id: ouvert.id })}
          reglages={reglages}
          onClose={fermer}
        />
      )}
      {donnees && ouvert?.quoi === 'session' && (
        <ChargeModeDialog session={ouvert.session} {...{ donnees, page }} onClose={fermer} />
      )}
    </div>
  );
});

interface PayerProps {
  facture: Payment;
  donnees: MyPayments;
  page: PaymentPage;
  /**
   * Set once the student chose to pay this invoice alone, without the subscription on offer.
   */
  seule?: boolean;
  payerSeule: () => void;
  /** Back to the offer of a subscription. */
  abonner: () => void;
  reglages: Reglages | null;
  onClose: () => void;
}

/** The dialog of one invoice, as it stands now. */
function PayerFacture({ facture, donnees, page, seule, payerSeule, abonner, reglages, onClose }: PayerProps) {
  const label = useInvoiceName()(facture, donnees);
  const suite = invoiceAction(facture, donnees);
  // The offer of a subscription comes first. `payerSeule` sets `seule`, which leads past this
  // branch to the plain checkout for the same invoice.
  if (!seule && suite?.by === 'subscribing') {
    return <SubscriptionActivationDialog invoice={facture} seule={payerSeule} {...{ label, donnees, page, onClose }} />;
  }
  // Until the settings are read, transfers stay off and the default PayPal fee applies. The way
  // back exists only for those who turned down the subscription, since for others there is no
  // offer to return to.
  return (
    <CheckoutDialog
      invoice={facture}
      payable={isPaidHere(suite)}
      subscribes={beginsSubscription(facture, donnees)}
      handover={<Handover sessionId={facture.session_id} donnees={donnees} />}
      enabled={{ stripe: true, paypal: true, wise: reglages?.virement ?? false }}
      paypalFeePct={(reglages ?? DEFAULT_PAYMENT_SETTINGS).paypalFeePct}
      retour={seule && suite?.by === 'subscribing' ? abonner : undefined}
      {...{ label, page, onClose }}
    />
  );
}

/** How much is paid, waits and is late; without an answer nobody knows. */
function Compteurs({ payments }: { payments: Payment[] | undefined }) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  const { t: site } = useLang();
  // Undefined without payments, which gives dashes; an empty list gives real zeros instead.
  const nombres = payments && countInvoices(payments);
  const retards = nombres?.late ?? 0;
  // A late invoice outranks the rest. With none late but a debt open, `upToDate` is false and no
  // hint shows, rather than one saying that all is well.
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
function Factures(props: FacturesProps) {
  const { donnees, page } = props;
  // May be empty, and then the card on top is left out. The invoice shown there also stays in the
  // history, which gets the full list.
  const premiere = firstToPay(donnees);
  return (
    <>
      {premiere && <APayer facture={premiere} {...props} />}
      <SubscriptionManagementSection donnees={donnees} page={page} />
      <InvoiceHistory {...props} />
    </>
  );
}

function APayer({ facture, donnees, page, payer }: FacturesProps & { facture: Payment }) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const { t: site } = useLang();
  const matiere = useSubjectLabel();
  const nom = useInvoiceName();
  // May be missing, in which case the subject becomes a dash and the reference is left out.
  const session = sessionDe(donnees.chains, facture.session_id);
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
        <VirementDemande facture={facture} />
        <BoutonOccupe
          type="button"
          occupe={page.enCours === facture.id}
          disabled={page.envoi.occupe}
          className={`${boutonPrincipal} sm:self-start`}
          aria-label={`${t.pay} — ${nom(facture, donnees)}`}
          icone={<CreditCard />}
          texte={t.pay}
          texteOccupe={t.redirecting}
          onClick={() => payer(facture)}
        />
      </div>
    </section>
  );
}
