import { carte } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import type { SessionAChanger } from '../slots/session-lines';
import { SessionStopControl } from '../stops/session-stop-control';
import { fetchPauseOrStop } from './pause-or-stop-service';
import { PauseStopInfoButton } from './pause-stop-comparison';
import { SessionPauseControl } from './session-pause-control';

/** To interrupt a session, or to end it: what can be asked for, and what was. */
export function PauseOrStopView({ session, studentId }: { session: SessionAChanger; studentId: string }) {
  const { donnees, erreur, recharger } = useDonnees(
    () => fetchPauseOrStop(session.chain),
    [session.id],
    ['session_pause_requests', 'session_stop_requests', 'sessions'],
  );
  const communs = donnees && { session, studentId, etat: donnees, recharger };
  return (
    <div className="flex flex-col items-start gap-2">
      {erreur && <LigneErreur recharger={recharger} />}
      {!donnees && !erreur && (
        // As high as the two requests: the sheet doesn't grow under the finger.
        <div className="min-h-38.75">
          <Chargement />
        </div>
      )}
      {communs && (
        <div className={`${carte} w-full divide-y divide-line empty:hidden`}>
          <SessionPauseControl {...communs} />
          <SessionStopControl {...communs} />
        </div>
      )}
      <PauseStopInfoButton />
    </div>
  );
}
