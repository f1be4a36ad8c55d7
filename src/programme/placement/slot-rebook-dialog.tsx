/*
 * Loads an offer for one student, lets the user mark weekly times in a planning grid and sends
 * them off together. The loaded offer sets how many times must be marked and how long each lasts.
 * The marked cells are kept as state, while the slots to send and their labels are derived from
 * them on each render. A successful sending tells the caller and closes the dialog; a refusal
 * leaves it open with a message.
 */
import { useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { timezoneLabel } from '../../l10n/time-zones';
import { choixVersParis, type GridSlotSelection } from '../../sessions/slots/chosen-times';
import { ChoixDuPlanning } from '../../sessions/slots/planning-choice';
import { PlanningEcrit } from '../../sessions/slots/session-lines';
import { formatSlotLabel, humanDuration, trierCreneaux, type WeeklySlot } from '../../sessions/slots/weekly-slots';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { TexteChiffre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { fetchReclaimOffer, reclaimSlots } from './placement-service';
import { PLACEMENT_TEXTS } from './placement-texts';

/** Books weekly lesson times with the same teacher, after those of the registration were given up. */
export function SlotRebookDialog({
  studentId,
  onClose,
  onDone,
}: {
  studentId: string | null;
  onClose: () => void;
  onDone: () => void;
}) {
  const langue = useLangueAppli();
  const t = PLACEMENT_TEXTS[langue];
  const { mdp } = useTextesAppli();
  const { tz, isReference } = useDisplayTimezone();
  // The lazy initialiser reads the clock once, so the grid, the conversion and the labels share
  // one instant for as long as the dialog is mounted.
  const [ouvert] = useState(() => new Date(trueNow()));
  const [choisis, setChoisis] = useState<GridSlotSelection[]>([]);
  const envoi = useEnvoi();
  const etat = useDonnees(() => fetchReclaimOffer(studentId), [studentId], ['registration_requests']);

  // The answer 'none' becomes null here, so one test of offre covers it below: the empty text
  // appears and the button stays disabled.
  const offre = etat.donnees === 'none' ? null : etat.donnees;
  // Without an offer these defaults only keep the render going; nothing can be booked from them,
  // since the button also needs offre.
  const { expectedSlots = 1, durationMin = 60, previousSlots = [], teacherName } = offre ?? {};
  // durationMin comes after the spread, so the offer's length wins: two marked cells and an offer
  // of 90 give two slots of 90 minutes. The same array is labelled below and sent, so the user
  // reads what will be booked.
  const creneaux = trierCreneaux(choisis.map((choix) => ({ ...choixVersParis(choix, tz, ouvert), durationMin })));
  const libelle = (creneau: WeeklySlot) => formatSlotLabel(creneau, langue, durationMin, tz, ouvert);

  async function reserver() {
    const resultat = await envoi.envoyer(() => reclaimSlots(studentId, creneaux), {
      reussi: () => {
        onDone();
        onClose();
      },
      // Two errors have a text of their own; another one finds nothing in this table and gets
      // bookFailed.
      echec: ({ error }) => ({ slot_taken: t.slotTaken, test_first: t.testFirst })[error] ?? t.bookFailed,
    });
    // After slot_taken the loaded offer is out of date, so it is fetched again for the next try.
    if (!resultat.success && resultat.error === 'slot_taken') void etat.recharger();
  }

  return (
    <Dialogue
      titre={t.chooseSlot}
      fermer={onClose}
      envoi={envoi}
      large
      message={envoi.message || (offre && <p className="text-sm text-muted">{t.bookedAtOnce}</p>)}
      annuler={t.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={envoi.occupe}
          texte={t.book}
          texteOccupe={mdp.sending}
          disabled={!offre || choisis.length !== expectedSlots}
          onClick={() => void reserver()}
        />
      }
    >
      <EtatListe etat={etat} vide={!offre && <p className="text-muted">{t.nothingToChoose}</p>}>
        <div className="flex flex-col gap-6">
          {previousSlots.length > 0 && (
            <Message ton="blue">
              <p>
                <b>{t.formerSlot}</b>
                {!isReference && ` (${timezoneLabel({ isReference }, langue)})`} :
              </p>
              {previousSlots.map(libelle).map((ancien) => (
                <p key={ancien}>
                  <TexteChiffre>{ancien}</TexteChiffre>
                </p>
              ))}
              <p>{t.formerSlotFree}</p>
            </Message>
          )}
          <ChoixDuPlanning
            titre={t.pick(expectedSlots, humanDuration(durationMin))}
            planning={{ ...etat, donnees: offre, erreur: false }}
            sousTitre={teacherName ? t.planning(teacherName) : undefined}
            maintenant={ouvert}
            siens={previousSlots}
            duree={durationMin}
            choisis={choisis}
            maximum={expectedSlots}
            changer={(suite) => {
              // A refusal belongs to the earlier choice, so its message goes when the choice
              // changes and the bookedAtOnce note can return.
              envoi.dire(null);
              setChoisis(suite);
            }}
          />
          {choisis.length > 0 && (
            <PlanningEcrit titre={t.myChoice} lignes={creneaux.map((creneau) => ({ texte: libelle(creneau) }))} />
          )}
        </div>
      </EtatListe>
    </Dialogue>
  );
}
