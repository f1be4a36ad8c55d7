/*
 * Shows a student's invoices as a tabbed, paged list of cards, each with the next step that its
 * invoice allows. The open tab filters `payments`, the result is cut into pages, and each card
 * asks `invoiceAction` what follows: a receipt, a charge to come, cash, a transfer, or a button
 * that pays. That button only hands the invoice to `payer`; the dialog and the state of a running
 * payment belong to whoever passes `payer` and `page` in. A link may single out one invoice,
 * directly or through its subscription, and that card is then marked with the focus id.
 */
import { Inbox } from 'lucide-react';
import { useState } from 'react';
import { sessionDe } from '../../core/sessions/session-chains';
import { formatMediumDate } from '../../l10n/dates';
import { ecrireMontant } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { SITE_BUREAU } from '../../phone/site-addresses';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecondPetit, boutonTexte, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Isole } from '../../ui/isolated';
import { Pagination, usePagination } from '../../ui/pagination';
import { Suite } from '../../ui/sequence';
import { Onglets } from '../../ui/tabs';
import { useFocusTarget } from '../../ui/use-focus-target';
import type { PaymentPage } from '../checkout/use-payment-page';
import { invoiceAction, isPaidHere, methodToChoose, namedInvoice } from './invoice-action';
import { useInvoiceName } from './invoice-name';
import { filterInvoices, INVOICE_FILTERS, type InvoiceFilter } from './invoices';
import type { MyPayments } from './my-payments-data';
import { PAYMENTS_TEXTS } from './payments-texts';
import { StatusBadge } from './status-badge';
import type { Payment } from './student-payments';
import { VirementDemande } from './transfer-asked';

/**
 * Cards per page at first. It also heads the sizes on offer, so that the opening size is one that
 * can be chosen again.
 */
const TAILLE = 12;

interface Props {
  donnees: MyPayments;
  /**
   * Shared with the other ways to pay: `enCours` names the invoice being paid, while
   * `envoi.occupe` disables the button on every card.
   */
  page: PaymentPage;
  payer: (facture: Payment) => void;
}

/** All invoices, by what is owed. */
export function InvoiceHistory({ donnees, page, payer }: Props) {
  const t = PAYMENTS_TEXTS[useLangueAppli()];
  const { t: site } = useLang();
  const { payments, subscriptions } = donnees;
  const [filtre, setFiltre] = useState<InvoiceFilter>('all');
  // These are the same objects as in `payments`, not copies; the search by identity with `indexOf`
  // below relies on that.
  const vues = filterInvoices(payments, filtre);
  // The tabs look their names up by filter key, so a new entry in `INVOICE_FILTERS` needs a name
  // here too.
  const noms = { all: t.filterAll, unpaid: t.filterUnpaid, paid: t.filterPaid, late: t.filterLate };

  const { focusId, focusProps } = useFocusTarget();
  // The focus id may be a subscription's rather than an invoice's; its session then leads to an
  // invoice.
  const session = subscriptions.find(({ id }) => id === focusId)?.sessionId;
  // An invoice that the link names itself wins. Otherwise `find` takes the first one of the
  // subscription's session, which is the newest, as `payments` begins with the newest. Without a
  // session nothing is compared, so no invoice gets picked by accident.
  const visee = namedInvoice(focusId, donnees) ?? payments.find((p) => session && p.session_id === session);
  // -1 when there is no target or the open tab leaves it out, as 'unpaid' does with a paid
  // invoice. With 12 to a page, rank 14 lies on the second page.
  const rang = visee ? vues.indexOf(visee) : -1;
  const { slice, reset, setPage, setPerPage, ...pages } = usePagination(vues, TAILLE, rang);

  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{site('stu.pay.history')}</h2>
      <div className={`${carte} overflow-hidden`}>
        <Onglets
          libelle={t.filterLabel}
          ouvert={filtre}
          ouvrir={(cle) => {
            // Another tab means a list of another length, so the paging is reset along with it:
            // page 3 of all invoices may not exist among the late ones.
            setFiltre(cle);
            reset();
          }}
          onglets={INVOICE_FILTERS.map((cle) => ({
            cle,
            texte: `${noms[cle]} (${filterInvoices(payments, cle).length})`,
          }))}
        >
          {vues.length === 0 ? (
            <EmptyState
              dansUneCarte
              icon={Inbox}
              title={payments.length === 0 ? site('stu.pay.noPayments') : t.noPaymentsInFilter}
              description={payments.length === 0 ? t.noPaymentsYet : t.tryAnotherFilter}
            />
          ) : (
            <>
              <ul className="grid gap-px bg-line sm:grid-cols-2 sm:*:last:odd:col-span-2">
                {slice.map((facture) => (
                  <li key={facture.id} {...focusProps(facture === visee ? focusId : null)}>
                    <PaymentCard {...{ facture, donnees, page, payer }} />
                  </li>
                ))}
              </ul>
              <div className="border-t border-line px-4 py-3">
                <Pagination
                  {...pages}
                  onPageChange={setPage}
                  onPerPageChange={setPerPage}
                  perPageOptions={[TAILLE, 20, 50, 100]}
                />
              </div>
            </>
          )}
        </Onglets>
      </div>
    </section>
  );
}

function PaymentCard({ facture, donnees, page, payer }: Props & { facture: Payment }) {
  const langue = useLangueAppli();
  const t = PAYMENTS_TEXTS[langue];
  const { t: site } = useLang();
  const matiere = useSubjectLabel();
  const { status, method, due_date, paid_date, amount, currency, session_id } = facture;
  const session = sessionDe(donnees.chains, session_id);
  // Decides the foot of the card: receipt, charge, cash, transfer or pay button. It may be empty,
  // and then the row keeps no minimum height either.
  const suite = invoiceAction(facture, donnees);
  const nom = useInvoiceName()(facture, donnees);
  const jour = (date: string | null) => (
    <span className="whitespace-nowrap">{formatMediumDate(date, langue) || '—'}</span>
  );
  // The paid date is left out while there is none. A method still to be chosen is announced as
  // such, even if the invoice already carries one; otherwise the stored method shows in capitals.
  const details = [
    paid_date && (
      <>
        {site('stu.pay.colPaidDate')} : {jour(paid_date)}
      </>
    ),
    methodToChoose(facture, suite)
      ? `${site('stu.pay.colMethod')} : ${t.toChoose}`
      : method && <bdi>{method.toUpperCase()}</bdi>,
  ];
  return (
    <div className="flex h-full flex-col gap-1 bg-surface px-4 py-3">
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <h3>
          <b>{matiere(session?.subject) || '—'}</b> {session?.ref && <bdi className="text-muted">#{session.ref}</bdi>}
        </h3>
        <b>
          <Isole>{ecrireMontant(amount, currency)}</Isole>
        </b>
      </div>
      <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1 text-sm text-muted">
        <StatusBadge status={status} />
        <span>
          {site('stu.pay.colDue')} : {jour(due_date)}
        </span>
      </div>
      {isPaidHere(suite) && <VirementDemande facture={facture} />}
      <div
        className={`flex flex-wrap items-center justify-between gap-x-3 gap-y-1 text-sm text-muted ${suite ? 'min-h-11' : ''}`}
      >
        <Suite parties={details} />
        {suite?.by === 'receipt' && (
          <a
            aria-label={`${t.receiptPdf} — ${nom}`}
            href={`${SITE_BUREAU}/api/receipt/${facture.id}`}
            target="_blank"
            rel="noopener noreferrer"
            className={`${boutonTexte} ms-auto -me-2 text-sm`}
          >
            {t.receiptPdf}
          </a>
        )}
        {suite?.by === 'charge' && (
          <b className="text-ink">
            {suite.date ? `${t.nextCharge} : ${formatMediumDate(suite.date, langue)}` : t.autoCharge}
          </b>
        )}
        {suite?.by === 'cash' && <b className="text-ink">{site('stu.pay.byCash')}</b>}
        {suite?.by === 'bank_transfer' && <b className="text-ink">{site('stu.pay.byTransfer')}</b>}
        {isPaidHere(suite) && (
          <BoutonOccupe
            type="button"
            aria-label={`${t.pay} — ${nom}`}
            occupe={page.enCours === facture.id}
            disabled={page.envoi.occupe}
            texte={t.pay}
            texteOccupe={t.redirecting}
            className={`${boutonSecondPetit} ms-auto`}
            onClick={() => payer(facture)}
          />
        )}
      </div>
    </div>
  );
}
