/*
 * Lists the sessions that wait for the student to set up their automatic charge, and provides the
 * dialog in which the rhythm is chosen. The card only reports the clicked session through ouvrir;
 * it does not render ChargeModeDialog itself. Both work on a PaymentPage, which tells what is
 * being opened and whether a send is under way. The dialog holds the plan and the day until the
 * user continues, then has the page call startPayerSubscriptionCheckout with them.
 */
import { useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { BoutonOccupe } from '../../ui/busy-button';
import { JourDuMois } from '../../ui/choice';
import { boutonSecondPetit } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { FOND, TRAIT } from '../../ui/tones';
import type { PaymentPage } from '../checkout/use-payment-page';
import type { MyPayments } from '../invoices/my-payments-data';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import { billingDayOf } from './charge-dates';
import { Handover } from './handover';
import { PlanChoice } from './plan-choice';
import { startPayerSubscriptionCheckout } from './session-payer-service';
import { planDescription, SESSION_PAYER_TEXTS } from './session-payer-texts';
import type { PlanType } from './subscriptions-service';
import type { AwaitingPayerSession } from './who-subscribes';

interface Props {
  sessions: readonly AwaitingPayerSession[];
  /**
   * Rows are told apart by session id: the one that equals enCours shows as busy, while
   * envoi.occupe disables the buttons of all rows, so that no second page is asked for meanwhile.
   */
  page: PaymentPage;
  /** The dialog of one of them is opened. */
  ouvrir: (session: AwaitingPayerSession) => void;
}

/** The sessions whose automatic charge waits for the student; some are taken over from another payer. */
export function SessionPayerCard({ sessions, page, ouvrir }: Props) {
  const t = SESSION_PAYER_TEXTS[useLangueAppli()];
  const matiere = useSubjectLabel();
  if (sessions.length === 0) return null;
  // A single pending session is enough to give the whole card the handover title, the note and the
  // amber tone. With two sessions of which one is pending, the card is amber but only that one's
  // row bears the tag.
  const relais = sessions.some(({ pending }) => pending);
  const ton = relais ? 'amber' : 'blue';
  return (
    <section className={`rounded-card border ${FOND[ton]} ${TRAIT[ton]}`}>
      <div className="flex flex-col gap-1 px-4 py-3 text-sm">
        <h2 className="text-base font-semibold">{relais ? t.handoverTitle : t.title}</h2>
        <p>{t.explanation}</p>
        {relais && <p className="font-semibold">{t.handoverNote}</p>}
      </div>
      <ul>
        {sessions.map((session) => (
          <li
            key={session.id}
            className={`flex flex-wrap items-center gap-x-3 gap-y-1 border-t px-4 py-3 ${TRAIT[ton]}`}
          >
            <div className="flex-1 basis-40 text-ink">
              <b>{matiere(session.subject) || '—'}</b> {session.ref && <bdi className="text-muted">#{session.ref}</bdi>}
              {session.pending && <p className="text-sm font-semibold text-amber-ink">{t.handoverTag}</p>}
            </div>
            <BoutonOccupe
              type="button"
              aria-label={[t.subscribe, matiere(session.subject), session.ref].filter(Boolean).join(' · ')}
              occupe={page.enCours === session.id}
              disabled={page.envoi.occupe}
              texte={t.subscribe}
              texteOccupe={t.subscribe}
              className={boutonSecondPetit}
              onClick={() => ouvrir(session)}
            />
          </li>
        ))}
      </ul>
    </section>
  );
}

interface ChargeModeProps {
  session: AwaitingPayerSession;
  /**
   * Read by Handover alone, to tell whether the session is being taken over and which invoices
   * come with it.
   */
  donnees: MyPayments;
  page: PaymentPage;
  onClose: () => void;
}

/** In which rhythm the session is charged from its next due date on. */
export function ChargeModeDialog({ session, donnees, page, onClose }: ChargeModeProps) {
  const langue = useLangueAppli();
  const t = SESSION_PAYER_TEXTS[langue];
  const { mdp } = useTextesAppli();
  const matiere = useSubjectLabel();
  const [plan, setPlan] = useState<PlanType>('4weeks');
  // Kept here and not in the day picker, which is only mounted for the monthly plan: going to 4
  // weeks and back keeps the picked day.
  const [jour, setJour] = useState(() => billingDayOf(new Date(trueNow())));
  const { envoi } = page;
  // Joins the short title and the long description of a plan, in the same language, into the shape
  // that PlanChoice takes.
  const option = (type: PlanType) => ({ title: t.plans[type], hint: planDescription(type, langue) });

  // The day goes along for the monthly plan only: with 12 picked and the plan then set back to 4
  // weeks, null is sent. The checkout call is handed over as a function, together with the
  // session's id, the one SessionPayerCard compares with enCours.
  const continuer = () =>
    page.aller(
      session.id,
      () => startPayerSubscriptionCheckout(session.id, langue, plan, plan === 'monthly' ? jour : null),
      t.failure,
    );

  return (
    <Dialogue
      titre={t.dialogTitle}
      sousTitre={<bdi>{[matiere(session.subject), session.ref].filter(Boolean).join(' · ')}</bdi>}
      fermer={onClose}
      envoi={envoi}
      annuler={mdp.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          texte={t.continue}
          texteOccupe={PAYMENTS_TEXTS[langue].redirecting}
          onClick={continuer}
        />
      }
    >
      <div className="flex flex-col gap-4">
        <Handover sessionId={session.id} donnees={donnees} />
        <PlanChoice
          libelle={t.dialogTitle}
          libelleCache
          textes={{ '4weeks': option('4weeks'), monthly: option('monthly') }}
          valeur={plan}
          changer={setPlan}
          ton="amber"
        />
        {plan === 'monthly' && <JourDuMois libelle={t.day} valeur={jour} changer={setJour} />}
      </div>
    </Dialogue>
  );
}
