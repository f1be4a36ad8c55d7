/*
 * Turns the state of a session's pause into one row with at most one action, and runs that action.
 * The state comes from the parent as etat; useRequest supplies the busy flag, the message and the
 * wrapper for requests, which both asking and cancelling go through. Asking for a pause opens
 * PauseStopDialog and checks the current state again before sending. Resuming is left to
 * ResumeAfterPauseDialog, which sends its own request and reports back through onSent.
 */
import { CirclePause, CirclePlay } from 'lucide-react';
import { useRef, useState, type ComponentProps } from 'react';
import { mayBeDone, refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { estTerminee } from '../../core/sessions/session-states';
import { formatParisDay } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { jourDeFrance } from '../../l10n/time-zones';
import { confirmer } from '../../ui/confirm';
import { LienBureau } from '../../ui/links';
import type { SessionAChanger } from '../slots/session-lines';
import { unpaidRenewalText } from '../stops/unpaid-renewal';
import { PAUSE_CONTROL_TEXTS } from './pause-control-texts';
import { type PauseOrStop, pauseOrStopNow } from './pause-or-stop-service';
import { cancelPauseRequest, PAUSE_DELAY_DAYS, PAUSE_MAX_DURATION_DAYS, requestPause } from './pause-service';
import { PauseStopComparison } from './pause-stop-comparison';
import { conflictText } from './pause-stop-conflicts';
import { PauseStopDialog } from './pause-stop-dialog';
import { PAUSE_STOP_TEXTS } from './pause-stop-texts';
import { RequestRow } from './request-row';
import { ResumeAfterPauseDialog } from './resume-after-pause-dialog';
import { RESUME_TEXTS } from './resume-after-pause-texts';
import { useRequest } from './use-request';

export interface ControlProps {
  session: SessionAChanger;
  studentId: string;
  etat: PauseOrStop;
  recharger: () => void;
}

/** Where the session's pause stands, and the one thing that can be asked about it. */
export function SessionPauseControl({ session, studentId, etat, recharger }: ControlProps) {
  const langue = useLangueAppli();
  const t = textPicker(PAUSE_CONTROL_TEXTS, langue);
  const { cancelMyRequest, cancelledRequest } = textPicker(PAUSE_STOP_TEXTS, langue);
  const { occupe, message, permise, faire, reussir } = useRequest(etat, recharger);
  const [dialogue, setDialogue] = useState<'pause' | 'resume' | null>(null);
  const [motif, setMotif] = useState('');
  /** The last try may have been done: what stands there is then this phone's. */
  const sansReponse = useRef(false);
  const fermer = () => setDialogue(null);

  // Works from a fresh state, not from the etat on screen. An unpaid renewal is named first, then
  // a conflict, then a pause that is already there; the first that applies ends the try before
  // anything is sent.
  async function demander(): Promise<Result> {
    // The other parent or the office may have been faster.
    const { unpaid, pauseBlocked, pause } = await pauseOrStopNow(session.chain, etat);
    if (unpaid) return refusal(unpaidRenewalText(langue));
    if (pauseBlocked) return refusal(conflictText(pauseBlocked, langue));
    // After a try without a clear answer, a pause found here may be the one just asked for.
    // Calling it somebody else's would be wrong, so the request is then sent again.
    if (pause && !sansReponse.current) {
      recharger();
      return refusal(t.askedElsewhere, 'changed');
    }
    // An empty reason is sent as undefined, not as an empty string.
    const resultat = await requestPause({ sessionId: session.id, reason: motif || undefined });
    // Set anew after each request: a success or a plain refusal clears it, and a failure that may
    // have gone through sets it for the next try.
    sansReponse.current = !resultat.success && mayBeDone(resultat);
    return resultat;
  }
  async function envoyer() {
    // On failure the dialog stays open with the typed reason, so that the student can try again
    // without writing it twice.
    if (!(await faire(demander, t.sentPause))) return;
    fermer();
    setMotif('');
  }
  async function annuler(id: string) {
    const sur = await confirmer({ ...t.confirmCancel, bouton: cancelMyRequest });
    if (sur) await faire(() => cancelPauseRequest(id), cancelledRequest);
  }

  // A paused session without a pause request: the row then names the office and links to it
  // instead of offering to resume.
  const parLeBureau = !etat.pause && etat.status === 'paused';
  const echue = etat.pause?.status === 'active' && etat.pauseExpired;
  function ligne(): Pick<ComponentProps<typeof RequestRow>, 'etat' | 'action'> {
    const { pause } = etat;
    switch (pause?.status) {
      case 'pending':
        return {
          etat: { texte: t.pausePending, couleur: 'warning', precision: t.untilAnswered },
          action: { texte: cancelMyRequest, faire: () => annuler(pause.id) },
        };
      // An approved pause that hasn't begun has no action: it can no longer be cancelled from
      // here, nor resumed yet.
      case 'approved':
        return {
          etat: {
            texte: jourDeFrance(`${t.pauseEffectiveOn} ${formatParisDay(pause.effectiveAt, langue)}`, langue),
            couleur: 'success',
          },
        };
      case 'active':
        // Past the time limit, the resume button gives way to a badge, and the link to the office
        // appears below it.
        return echue
          ? { etat: { texte: t.delayExceeded, couleur: 'danger' } }
          : { action: { texte: t.askResume, icone: CirclePlay, faire: () => setDialogue('resume') } };
      case 'resume_pending':
        return { etat: { texte: t.resumePending, couleur: 'warning' } };
      default: {
        // permise is asked on the click, so a blocked pause keeps its button but doesn't open the
        // dialog.
        const ouvrir = () => permise(etat.pauseBlocked) && setDialogue('pause');
        if (parLeBureau) return { etat: { texte: textPicker(RESUME_TEXTS, langue).byOffice, couleur: 'warning' } };
        // A finished session yields an empty object, and RequestRow then draws nothing unless
        // there is a message.
        return estTerminee(etat) ? {} : { action: { texte: t.askPause, icone: CirclePause, faire: ouvrir } };
      }
    }
  }

  // The message has one place at a time: inside the pause dialog while that is open, otherwise in
  // the row, where it comes before the link to the office.
  return (
    <>
      <RequestRow
        {...ligne()}
        occupe={occupe}
        message={dialogue === 'pause' ? null : (message ?? ((parLeBureau || echue) && <LienBureau />))}
      />
      {dialogue === 'pause' && (
        <PauseStopDialog
          titre={t.askPause}
          session={session}
          studentId={studentId}
          annonce={t.youWillPause}
          comparaison={<PauseStopComparison highlight="pause" />}
          rulesTitle={t.rulesTitle}
          rules={t.rules(PAUSE_DELAY_DAYS, PAUSE_MAX_DURATION_DAYS / 30)}
          reasonPlaceholder={t.reasonPlaceholder}
          motif={motif}
          changerMotif={setMotif}
          occupe={occupe}
          message={message}
          envoyer={envoyer}
          fermer={fermer}
        />
      )}
      {dialogue === 'resume' && (
        <ResumeAfterPauseDialog session={session} onClose={fermer} onSent={() => reussir(t.sentResume)} />
      )}
    </>
  );
}
