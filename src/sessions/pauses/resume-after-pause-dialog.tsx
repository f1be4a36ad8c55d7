/*
 * Reads the open pause of a session and either says why it can't be resumed or lets new weekly
 * times be picked and sent. The short line and the dialog share the same read, the same
 * whyNotResumed test and the same wording. In the dialog, picks from the grid pass through
 * choixVersParis and trierCreneaux for display, then through toDbSlots on their way to
 * requestResume. Success replaces the picker with the "sent" message; failure reads the planning
 * and the pause again.
 */
import { type ComponentProps, useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { textPicker, type Langue } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { LienBureau } from '../../ui/links';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { type GridSlotSelection, choixVersParis } from '../slots/chosen-times';
import { ChoixDuPlanning, usePlanningDuProf } from '../slots/planning-choice';
import { PlanningEcrit, type SessionAChanger, SousTitreDeSession } from '../slots/session-lines';
import {
  type WeeklySlot,
  formatSlotLabel,
  humanDuration,
  normalizeWeeklySlots,
  toDbSlots,
  trierCreneaux,
} from '../slots/weekly-slots';
import { textesAccueilEleve } from '../steps/steps-texts';
import { fetchOpenPause, whyNotResumed } from './open-pause-service';
import { type PauseRequest, requestResume } from './pause-service';
import { RESUME_TEXTS, jourDePause } from './resume-after-pause-texts';

interface Props {
  session: SessionAChanger;
  onClose: () => void;
  onSent?: () => void;
}

/**
 * Reasons that aren't listed, such as pending or approved, fall back to blue where the message is
 * drawn.
 */
const TONS: Partial<Record<string, ComponentProps<typeof Message>['ton']>> = {
  sent: 'emerald',
  expired: 'amber',
  noTeacher: 'amber',
};

function motsDe(raison: NonNullable<ReturnType<typeof whyNotResumed>>, pause: PauseRequest | null, langue: Langue) {
  const t = textPicker(RESUME_TEXTS, langue);
  // "approved" is set apart because its text is a function that needs the first day of the pause;
  // the other reasons are plain strings found under their own code.
  return raison === 'approved' ? t.approved(jourDePause(pause?.effectiveAt, langue)) : t[raison];
}

const usePauseOuverte = ({ id, chain }: SessionAChanger) =>
  useDonnees(() => fetchOpenPause(chain), [id], ['session_pause_requests']);

/** In a line, before the dialog is opened: what it will offer, or why it can't. */
export function ResumeInShort({ session }: Pick<Props, 'session'>) {
  const langue = useLangueAppli();
  const { donnees } = usePauseOuverte(session);
  const raison = donnees && whyNotResumed(donnees, session.teacherId, trueNow());
  // While the read is under way raison is empty too, so the general description stands until a
  // reason against resuming is known.
  return raison ? motsDe(raison, donnees.pause, langue) : textesAccueilEleve[langue].aResumeDesc;
}

/** Asks to go on after a pause, on weekly times chosen anew. The office decides. */
export function ResumeAfterPauseDialog({ session, onClose, onSent }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(RESUME_TEXTS, langue);
  const { mdp } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  // The moment of opening is kept for the life of the dialog. The pause is judged, the picks are
  // converted and the labels are written against this one instant, so a later render can't shift
  // times that were already chosen.
  const [ouvert] = useState(() => new Date(trueNow()));
  const [picks, setPicks] = useState<GridSlotSelection[]>([]);
  const [envoyee, setEnvoyee] = useState(false);
  const envoi = useEnvoi();
  const planning = usePlanningDuProf(session.teacherId, session.id);
  const lue = usePauseOuverte(session);
  // "sent" comes first, so that once a request has gone through, no result of whyNotResumed can
  // replace the confirmation. Before the read has ended this is empty, which doesn't yet mean that
  // resuming is possible.
  const raison = envoyee ? 'sent' : lue.donnees && whyNotResumed(lue.donnees, session.teacherId, ouvert.getTime());
  // Set once the data is there and nothing stands against resuming. This one value opens the
  // picker, widens the dialog and brings the send button, so those three can't disagree.
  const pause = raison ? null : (lue.donnees?.pause ?? null);
  /** The times that wait for the office: the other parent may have asked for them. */
  const demandees = normalizeWeeklySlots(raison && lue.donnees?.pause?.resumeSlots);

  const avant = normalizeWeeklySlots(session.weeklySlots);
  // As many times as before the pause: two former slots ask for two picks. A session with none on
  // record still asks for one, otherwise an empty choice would count as complete.
  const toPick = Math.max(1, avant.length);
  // The operator is ||, so a duration of 0 is passed over like a missing one: with 0 on the pause
  // and 45 on the first former slot, the result is 45. 60 minutes is the last resort.
  const duree = lue.donnees?.durationMin || avant[0]?.durationMin || session.courseDurationMin || 60;
  const reprise = trierCreneaux(picks.map((choix) => choixVersParis(choix, tz, ouvert)));
  const libelle = (creneau: WeeklySlot) => formatSlotLabel(creneau, langue, duree, tz, ouvert);
  const enLignes = (creneaux: WeeklySlot[]) => creneaux.map((creneau) => ({ texte: libelle(creneau) }));

  async function demander(pauseId: string) {
    // Each slot takes the duration worked out above, whatever the converted pick carries, so what
    // is sent agrees with the length named in the summary.
    const slots = toDbSlots(reprise.map((creneau) => ({ ...creneau, durationMin: duree })));
    const reussi = () => {
      setEnvoyee(true);
      onSent?.();
    };
    const { success } = await envoi.envoyer(() => requestResume(pauseId, slots), { reussi, echec: t.error });
    if (success) return;
    // Somebody else may have taken the time, or asked already.
    void planning.recharger();
    // If the pause has changed meanwhile, the new read may give a reason, and the picker then
    // makes way for its explanation.
    void lue.recharger();
  }

  // Sending needs a loaded planning and exactly toPick times. With two needed and one picked, the
  // button stays disabled and the hint shows, unless a message from the last try takes its place.
  return (
    <Dialogue
      titre={t.title}
      sousTitre={<SousTitreDeSession session={session} />}
      fermer={onClose}
      retour={onClose}
      envoi={envoi}
      large={pause !== null}
      message={
        envoi.message ||
        (pause && picks.length < toPick && <p className="text-sm text-muted">{t.pickMissing(toPick)}</p>)
      }
      annuler={pause ? t.cancel : t.close}
      pied={
        pause && (
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe}
            texte={t.send}
            texteOccupe={mdp.sending}
            disabled={planning.donnees === null || picks.length !== toPick}
            onClick={() => void demander(pause.id)}
          />
        )
      }
    >
      <div className="flex flex-col gap-6">
        {lue.erreur && <LigneErreur recharger={lue.recharger} />}
        {!lue.donnees && !lue.erreur && <Chargement />}
        {raison && <Message ton={TONS[raison] ?? 'blue'}>{motsDe(raison, lue.donnees?.pause ?? null, langue)}</Message>}
        {demandees.length > 0 && <PlanningEcrit titre={t.schedule} lignes={enLignes(demandees)} />}
        {raison && ['byOffice', 'expired', 'noTeacher'].includes(raison) && <LienBureau />}
        {pause && (
          <>
            <Message ton="blue">
              <p>
                <TexteChiffre>{t.summary(pause.cancelledCoursesCount, toPick, humanDuration(duree))}</TexteChiffre>
              </p>
              {avant.length > 0 && (
                <p>
                  <TexteChiffre>{t.previous(avant.map(libelle).join(' · '))}</TexteChiffre>
                </p>
              )}
              {pause.expiresAt && <p>{t.until(jourDePause(pause.expiresAt, langue))}</p>}
            </Message>
            <ChoixDuPlanning
              titre={t.pick}
              planning={planning}
              professeur={session.teacherName}
              maintenant={ouvert}
              siens={avant}
              duree={duree}
              choisis={picks}
              maximum={toPick}
              changer={(suite) => {
                // The last try's message spoke of the former picks, and it would also hide the
                // hint about missing times.
                envoi.dire(null);
                setPicks(suite);
              }}
            />
            {picks.length > 0 && <PlanningEcrit titre={t.schedule} lignes={enLignes(reprise)} />}
            <p className="text-sm text-muted">{t.notice}</p>
          </>
        )}
      </div>
    </Dialogue>
  );
}
