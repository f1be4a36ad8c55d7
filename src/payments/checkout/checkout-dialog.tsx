/*
 * Draws the dialog in which one invoice is paid, in one or two steps. The enabled methods are
 * listed first; a choice goes through payer to page.aller, which gets the invoice's id and a
 * function that calls invoicePage. A card on an invoice that subscribes leads to the choice of a
 * billing cycle instead, and the footer button then pays with that cycle. The busy state and the
 * message come from the page prop; the dialog itself holds only the cycle and the method last
 * chosen.
 */
import { Building2, ChevronRight, CreditCard, LoaderCircle, Lock, Wallet, type LucideIcon } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { carte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Isole } from '../../ui/isolated';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import { StatusBadge } from '../invoices/status-badge';
import type { Payment } from '../invoices/student-payments';
import { VirementDemande } from '../invoices/transfer-asked';
import { PlanChoice } from '../subscriptions/plan-choice';
import type { PlanType } from '../subscriptions/subscriptions-service';
import { CHECKOUT_TEXTS } from './checkout-texts';
import { invoicePage, PAYMENT_METHODS, type PaymentMethod } from './payment-pages';
import { paypalFeeBreakdown } from './paypal-fee';
import type { PaymentPage } from './use-payment-page';

/**
 * Typed by PaymentMethod, so a new method does not compile until it has an icon and a name here.
 * The names are the same in all languages.
 */
const SIGNES: Record<PaymentMethod, { icone: LucideIcon; nom: string }> = {
  stripe: { icone: CreditCard, nom: 'Stripe' },
  paypal: { icone: Wallet, nom: 'PayPal' },
  wise: { icone: Building2, nom: 'Wise' },
};

interface Props {
  invoice: Payment;
  /** Its session's subject and reference, and its day. */
  label: string;
  /** Not any more once it is paid elsewhere. */
  payable: boolean;
  /** By card its session is charged from then on, in a rhythm to choose. */
  subscribes: boolean;
  /** What that takes over with the session. */
  handover: ReactNode;
  /** The methods that the centre takes. */
  enabled: Record<PaymentMethod, boolean>;
  /**
   * In per cent, 3 for 3%; handed to the PayPal button only.
   */
  paypalFeePct: number;
  page: PaymentPage;
  onClose: () => void;
  /** To the subscription that was offered first. */
  retour?: () => void;
}

/** How one invoice is paid. Closed while it asks for the page, that still opens. */
export function CheckoutDialog(props: Props) {
  const { invoice, label, payable, subscribes, handover, enabled, paypalFeePct, page, onClose } = props;
  const langue = useLangueAppli();
  const t = CHECKOUT_TEXTS[langue];
  const { occupe, message } = page.envoi;
  // null while the methods are listed; a value means that the choice of cycle is on screen.
  const [choisi, setCycle] = useState<PlanType | null>(null);
  // Derived at each draw: if subscribes turns false while the choice is open, the dialog shows the
  // methods again without an effect to reset the state.
  const cycle = subscribes ? choisi : null;
  // Stays set after a request has ended, so it marks a button only together with occupe.
  const [choisie, setChoisie] = useState<PaymentMethod | null>(null);
  // Bound to the invoice's currency, so MethodButton can write amounts without knowing it.
  const ecrire = (montant: number) => <Isole>{ecrireMontant(montant, invoice.currency)}</Isole>;

  // The default is there because invoicePage is given a planType for every method; only the footer
  // button passes the one that was chosen.
  function payer(methode: PaymentMethod, planType: PlanType = '4weeks') {
    setChoisie(methode);
    void page.aller(invoice.id, () => invoicePage(methode, { paymentId: invoice.id, locale: langue, planType }));
  }
  // From the choice of cycle, back leads to the methods; only from there does it leave through
  // props.retour, where there is one.
  const retour = cycle ? () => setCycle(null) : props.retour;

  // An invoice that is not payable shows its status and amount, but no methods, cycle or footer.
  // The fieldset disables the buttons in it together while a request runs, so a second method
  // cannot be pressed meanwhile; its class keeps it from making a box of its own.
  return (
    <Dialogue
      titre={t.title}
      sousTitre={<bdi>{label}</bdi>}
      fermer={onClose}
      retour={retour}
      message={
        <>
          {message}
          <p className="flex items-center gap-2.5 text-sm text-muted">
            <Lock className="size-4" />
            {t.secure}
          </p>
        </>
      }
      pied={
        cycle &&
        payable && (
          <BoutonOccupe
            type="button"
            occupe={occupe}
            texte={t.continue}
            texteOccupe={PAYMENTS_TEXTS[langue].redirecting}
            onClick={() => payer('stripe', cycle)}
          />
        )
      }
    >
      <p className="mb-4 flex flex-wrap items-baseline justify-between gap-x-3">
        {payable ? t.amountDue : <StatusBadge status={invoice.status} />}
        <b className="text-xl">{ecrire(invoice.amount)}</b>
      </p>
      <fieldset disabled={occupe} className="contents">
        {payable &&
          (cycle ? (
            <div className="flex flex-col gap-4">
              {handover}
              <PlanChoice libelle={t.cycle} textes={t.plans} valeur={cycle} changer={setCycle} />
            </div>
          ) : (
            <div className="flex flex-col gap-3">
              <VirementDemande facture={invoice} />
              {PAYMENT_METHODS.filter((methode) => enabled[methode]).map((methode) => (
                <MethodButton
                  key={methode}
                  methode={methode}
                  enCours={occupe && choisie === methode}
                  choisir={() => (methode === 'stripe' && subscribes ? setCycle('4weeks') : payer(methode))}
                  montant={ecrire}
                  frais={methode === 'paypal' ? paypalFeePct : null}
                  du={invoice.amount}
                />
              ))}
            </div>
          ))}
      </fieldset>
    </Dialogue>
  );
}

interface MethodProps {
  methode: PaymentMethod;
  enCours: boolean;
  choisir: () => void;
  /**
   * The invoice's amount before any fee.
   */
  du: number;
  /** In per cent, where the method takes some. */
  frais: number | null;
  montant: (montant: number) => React.ReactNode;
}

function MethodButton({ methode, enCours, choisir, du, frais, montant }: MethodProps) {
  const t = CHECKOUT_TEXTS[useLangueAppli()];
  const { icone: Icone, nom } = SIGNES[methode];
  const { title, hint } = t.methods[methode];
  // Every method goes through the same sum, at 0 per cent where there is no fee. The markup tests
  // for null and not for 0, so a PayPal rate of 0 still shows its lines, "+0%" included.
  const { base, fee, total } = paypalFeeBreakdown(du, frais ?? 0);
  return (
    <button
      type="button"
      onClick={choisir}
      className={`${carte} p-3 text-start transition-colors active:bg-blue-soft ${enCours ? 'border-blue' : 'disabled:opacity-50'}`}
    >
      <span className="flex items-center gap-2">
        {enCours ? <LoaderCircle className="animate-spin text-blue" /> : <Icone className="text-blue" />}
        <span className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-2">
          <span className="flex flex-1 flex-wrap items-baseline gap-x-2">
            <b>{title}</b>
            <Badge>{nom}</Badge>
          </span>
          <span className="text-end">
            <b className="block">{montant(total)}</b>
            {frais !== null && (
              <span className="text-sm text-muted">
                <Isole>+{frais}%</Isole> {t.fees}
              </span>
            )}
          </span>
        </span>
        <ChevronRight className="text-muted rtl:-scale-x-100" />
      </span>
      <span className="mt-1 block text-sm text-muted">{hint}</span>
      {frais !== null && (
        <span className="block text-sm text-muted">
          {t.amount} {montant(base)} + {t.paypalFees} (<Isole>{frais}%</Isole>) : {montant(fee)} = {montant(total)}
        </span>
      )}
    </button>
  );
}
