/*
 * Shows in one row whether a session will renew, and lets the student ask for a stop or for the
 * renewal to resume, or withdraw such a request. The row is worked out from etat on each render.
 * Its action opens a dialog for the reason or asks to confirm a withdrawal, and both send through
 * the same useRequest, which holds the busy state and the message. The stop dialog also tells what
 * will still be charged.
 */
import { CirclePlay, CircleStop } from 'lucide-react';
import { useState, type ComponentProps } from 'react';
import { refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { REALTIME_TABLES_PAYMENTS } from '../../core/realtime/realtime-tables';
import { estTerminee } from '../../core/sessions/session-states';
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { intlLocale } from '../../l10n/dates';
import { isoler } from '../../l10n/direction';
import { textPicker } from '../../l10n/langue';
import { ecrireMontantCourt } from '../../l10n/money';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { pendingChargeOnStop } from '../../payments/subscriptions/session-payer-service';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { boutonDanger } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { LienBureau } from '../../ui/links';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { SESSIONS_PAGE_TEXTS } from '../list/student-sessions-texts';
import { pauseOrStopNow } from '../pauses/pause-or-stop-service';
import { PauseStopComparison } from '../pauses/pause-stop-comparison';
import { conflictText } from '../pauses/pause-stop-conflicts';
import { PauseStopDialog } from '../pauses/pause-stop-dialog';
import { PAUSE_STOP_TEXTS } from '../pauses/pause-stop-texts';
import { RequestRow } from '../pauses/request-row';
import type { ControlProps } from '../pauses/session-pause-control';
import { useRequest } from '../pauses/use-request';
import {
  cancelSessionResumeRequest,
  cancelSessionStopRequest,
  requestSessionResume,
  requestSessionStop,
} from './session-stop-service';
import { STOP_CONTROL_TEXTS } from './stop-control-texts';

/**
 * Both kinds take the same arguments, so the code below picks the call by key. The same keys
 * select the texts in t, so another kind would need its texts there too.
 */
const DEMANDES = {
  stop: { demander: requestSessionStop, annuler: cancelSessionStopRequest },
  resume: { demander: requestSessionResume, annuler: cancelSessionResumeRequest },
};
type Demande = keyof typeof DEMANDES;

/** Where the session stands on the way to its end, and the one thing that can be asked about it. */
export function SessionStopControl({ session, studentId, etat, recharger }: ControlProps) {
  const langue = useLangueAppli();
  const t = textPicker(STOP_CONTROL_TEXTS, langue);
  const { cancelMyRequest } = textPicker(PAUSE_STOP_TEXTS, langue);
  const { occupe, message, permise, faire } = useRequest(etat, recharger);
  // Null means closed; otherwise it names the request and so the texts of the dialog.
  const [dialogue, setDialogue] = useState<Demande | null>(null);
  // Lives outside the dialog, so a failed sending does not lose what was typed; it is emptied at
  // the next opening.
  const [motif, setMotif] = useState('');

  // Only a stop can be blocked; a resumption opens its dialog without a check.
  function ouvrir(demande: Demande) {
    if (demande === 'stop' && !permise(etat.stopBlocked)) return;
    setMotif('');
    setDialogue(demande);
  }
  async function demander(demande: Demande): Promise<Result> {
    if (demande === 'stop') {
      // Asked again at sending, since etat may have become outdated while the dialog was open. A
      // conflict comes back as a refusal, and nothing is sent.
      const { stopBlocked } = await pauseOrStopNow(session.chain, etat);
      if (stopBlocked) return refusal(conflictText(stopBlocked, langue));
    }
    return DEMANDES[demande].demander(session.id, motif, studentId);
  }
  // Takes the id found in etat and not session.id, as the request may have been made on another
  // session of the chain.
  async function annuler(demande: Demande, sessionId: string) {
    const { confirmCancel, cancelled } = t[demande];
    const sur = await confirmer({ ...confirmCancel, bouton: cancelMyRequest });
    if (sur) await faire(() => DEMANDES[demande].annuler(sessionId), cancelled);
  }

  // The order of the checks decides: a pending request comes first, so it can be withdrawn even
  // when the session is paused or has ended.
  function ligne(): Pick<ComponentProps<typeof RequestRow>, 'etat' | 'action'> {
    const { autoRenew, stopAfterRenewal, stopPending, resumePending, status } = etat;
    const enAttente = (demande: Demande, sessionId: string, texte: string) => ({
      etat: { texte, couleur: 'warning' as const },
      action: { texte: cancelMyRequest, faire: () => annuler(demande, sessionId) },
    });
    const finie = estTerminee(etat);
    if (autoRenew) {
      if (stopPending) return enAttente('stop', stopPending, t.stopPendingBadge);
      // An empty object leaves the row without a state and without an action.
      if (finie || status === 'paused') return {};
      return { action: { texte: t.askStop, icone: CircleStop, faire: () => ouvrir('stop') } };
    }
    if (resumePending) return enAttente('resume', resumePending, t.resumePendingBadge);
    const reprendre = { texte: t.reactivateRenewal, icone: CirclePlay, faire: () => ouvrir('resume') };
    // The pattern removes whatever stands before the first letter, such as a symbol and a space:
    // "• Stop" becomes "Stop". Digits at the start would go too.
    const decide = stopAfterRenewal
      ? SESSIONS_PAGE_TEXTS[langue].stopAfterRenewal.replace(/^\P{L}+/u, '')
      : t.noRenewal;
    // Once the session has ended the state is still told, but there is nothing left to resume.
    return { etat: { texte: decide, couleur: 'neutral' }, action: finie ? undefined : reprendre };
  }

  const textes = dialogue && t[dialogue];
  // The message appears in the dialog while one is open and otherwise in the row, so it is not
  // shown twice. The link to the office fills that place only when there is no message.
  return (
    <>
      <RequestRow
        {...ligne()}
        occupe={occupe}
        message={dialogue ? null : (message ?? (etat.stopAfterRenewal && <LienBureau />))}
      />
      {textes && (
        <PauseStopDialog
          titre={textes.title}
          session={session}
          studentId={studentId}
          annonce={textes.youWill}
          comparaison={dialogue === 'stop' && <PauseStopComparison highlight="stop" />}
          rulesTitle={t.whatHappens}
          rules={[t.officeReceivesValidates, ...textes.rules, t.canCancel]}
          bouton={dialogue === 'stop' ? boutonDanger : undefined}
          reasonPlaceholder={textes.reasonPlaceholder}
          motif={motif}
          changerMotif={setMotif}
          occupe={occupe}
          message={message}
          envoyer={async () => {
            // Closes only on success; after a refusal the dialog stays with its message and the
            // reason.
            if (await faire(() => demander(dialogue), textes.sent)) setDialogue(null);
          }}
          fermer={() => setDialogue(null)}
        >
          {dialogue === 'stop' && <LastCharge sessionId={session.id} />}
        </PauseStopDialog>
      )}
    </>
  );
}

/** What the card will still take after the stop, if anything. */
function LastCharge({ sessionId }: { sessionId: string }) {
  const langue = useLangueAppli();
  const t = textPicker(STOP_CONTROL_TEXTS, langue);
  const lu = useDonnees(() => pendingChargeOnStop(sessionId), [sessionId], REALTIME_TABLES_PAYMENTS);
  const reste = lu.donnees;
  // Without data nothing is shown, be it still loading or nothing left to charge; only a failed
  // read gets a line.
  if (!reste) return lu.erreur && <LigneErreur recharger={lu.recharger} />;
  const montant = isoler(ecrireMontantCourt(reste.amount, reste.currency), langue);
  // Uses a fixed time zone, not the device's, so that a charge near midnight has the same date for
  // everyone. Without a date, the empty value goes on to the text as it is.
  const date =
    reste.chargeAt &&
    new Date(reste.chargeAt).toLocaleDateString(intlLocale(langue), {
      timeZone: FUSEAU_REFERENCE,
      day: '2-digit',
      month: 'long',
      year: 'numeric',
    });
  return (
    <Message ton="amber">
      <p className="font-semibold">{t.lastChargeTitle}</p>
      <p>{renderBoldMarkup(t.lastCharge(reste.count, montant, date))}</p>
    </Message>
  );
}
