/*
 * Lists a teacher's prayers and, once one is picked, shows a form that asks for another time for
 * it. Whether `form` is null decides which of the two is rendered: a tap on a prayer fills it and
 * going back empties it. Times stay on the Paris clock in the state and in what is sent, and are
 * turned into the display zone only to be shown. The stored times and the waiting requests are
 * read together, since the list needs both to tell which prayers can still be asked for.
 */
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { newUuid } from '../../core/client/query';
import { decalerHeure } from '../../core/time/paris';
import { heureVersFuseau } from '../../core/time/weekly-times';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import {
  DEFAULT_PRAYER_DURATION,
  DEFAULT_PRAYER_TIMES,
  PRAYER_KEYS,
  prayerBlocks,
  prayerLabel,
  type PrayerKey,
} from '../../sessions/slots/prayer-times';
import { fetchPrayerTimes } from '../../sessions/slots/prayer-times-service';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { ChoixDecrits } from '../../ui/choice';
import { ligne } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { Isole, TexteChiffre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { MotifFacultatif } from '../../ui/optional-reason';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { useMaintenant } from '../../ui/use-maintenant';
import { createPrayerChangeRequest, fetchTeacherPendingRequests } from './prayer-change-requests';
import { prayerChoices } from './prayer-choices';
import { PRAYER_REQUEST_TEXTS } from './prayer-request-texts';

/**
 * Serves both as the field's limit and in the counter below it, so the two agree: 42 characters
 * read as "42/500".
 */
const LONGEST_REASON = 500;
const LECTURE_MS = 1_200;

interface Props {
  teacherId: string;
  fermer: () => void;
}

/**
 * What has been entered for one prayer. It is made whole on the tap and dropped whole on going
 * back, so a second visit starts with a new `id` and without a choice.
 */
interface Form {
  /** The same for all tries to ask for this prayer. */
  id: string;
  prayer: PrayerKey;
  /** On the Paris clock, as it will be sent. */
  proposed: string | null;
  reason: string;
}

/** A teacher's prayers; a tap on one asks the office to move it by a quarter of an hour. */
export function PrayerChangeDialog({ teacherId, fermer }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(PRAYER_REQUEST_TEXTS, langue);
  const { mdp } = useTextesAppli();
  const { tz } = useDisplayTimezone();
  // The displayed current time and the two times on offer are all converted with this one moment,
  // so they rest on the same gap between Paris and `tz`.
  const now = new Date(useMaintenant(3_600_000));
  const envoi = useEnvoi();
  const [form, setForm] = useState<Form | null>(null);
  // Either failure rejects the whole read, so that pending requests which could not be read aren't
  // taken for none.
  const lue = useDonnees(
    () => Promise.all([fetchPrayerTimes(teacherId), fetchTeacherPendingRequests(teacherId)]),
    [teacherId],
    ['teachers', 'prayer_change_requests'],
  );
  // Before the first answer there are no times and no waiting requests; the lines below run on
  // that render too and need something to work on.
  const [times, waiting] = lue.donnees ?? [null, []];
  const stored = prayerBlocks(times);
  // Takes a Paris time and is for display only: its result must not go back into `form` or into
  // the request.
  const shown = (time: string) => <Isole>{heureVersFuseau(time, tz, now)}</Isole>;

  // Falls back to the default time for a prayer without a stored one. With no form open, `fajr`
  // merely gives the lines below a time to reckon with; the list doesn't show it.
  const current =
    (form && stored.find(({ name }) => name === form.prayer)) || DEFAULT_PRAYER_TIMES[form?.prayer ?? 'fajr'];
  const duration = current.duration ?? DEFAULT_PRAYER_DURATION;
  // Both are reckoned from the current time and not from an earlier pick: a prayer at 17:05 offers
  // 16:50 and 17:20.
  const { earlier, later } = prayerChoices(current.time, tz, now);
  const choices = [
    { ...earlier, says: t.earlier15 },
    { ...later, says: t.later15 },
  ];
  // The office may have moved the prayer meanwhile.
  const proposed = choices.find(({ time }) => time === form?.proposed)?.time ?? null;

  // Sends only a pick that is still on offer, as `proposed` is looked up among the choices. With
  // 17:45 picked for a prayer at 18:00 that has since moved to 18:30, the choices are 18:15 and
  // 18:45, `proposed` is null and the teacher is asked to pick again.
  async function send() {
    if (!form) return;
    if (!proposed) return envoi.dire('rose', t.pickSlot);
    // The shift of 0 leaves the current time as it is, but gives it the same form as the proposed
    // one.
    await envoi.envoyer(
      () =>
        createPrayerChangeRequest({
          id: form.id,
          teacherId,
          prayer: form.prayer,
          currentTime: decalerHeure(current.time, 0),
          currentDuration: duration,
          proposedTime: proposed,
          proposedDuration: DEFAULT_PRAYER_DURATION,
          reason: form.reason,
        }),
      {
        dit: t.success,
        lecture: LECTURE_MS,
        reussi: fermer,
        // The code `duplicate` means that another request for this prayer already waits, and gets
        // its own words. Other failures show the text they bring, or the general one if they bring
        // none.
        echec: ({ code, error }) => (code === 'duplicate' ? t.alreadyAsked : error || t.err),
      },
    );
  }

  // The hooks stand above this return because React needs the same ones on each render; one placed
  // below it would be skipped while the list shows.
  if (!form) {
    return (
      <Dialogue titre={t.title} sousTitre={t.subtitle} fermer={fermer}>
        <EtatListe etat={lue}>
          <ul aria-label={t.currentSchedule} className="-mx-5 -my-4 divide-y divide-line">
            {PRAYER_KEYS.map((prayer) => {
              // Without a stored time the row says so instead of showing the default, although the
              // form then starts from that default.
              const own = stored.find(({ name }) => name === prayer);
              // A waiting request locks the row, as a second one for the same prayer would be
              // refused as a duplicate.
              const waits = waiting.some((request) => request.prayer === prayer);
              return (
                <li key={prayer}>
                  <button
                    type="button"
                    disabled={waits}
                    onClick={() => setForm({ id: newUuid(), prayer, proposed: null, reason: '' })}
                    className={`${ligne} px-5 -outline-offset-3`}
                  >
                    <span className="min-w-0 flex-1">
                      <b className="block">{prayerLabel(prayer, langue)}</b>
                      <span className="text-sm text-muted">
                        {own ? (
                          <Suite parties={[shown(own.time), `${own.duration} ${t.minutes}`]} />
                        ) : (
                          `— ${t.notSetYet}`
                        )}
                      </span>
                    </span>
                    {waits ? (
                      <Badge color="warning">{t.statusPending}</Badge>
                    ) : (
                      <ChevronRight className="text-muted rtl:-scale-x-100" />
                    )}
                  </button>
                </li>
              );
            })}
          </ul>
        </EtatListe>
      </Dialogue>
    );
  }
  // `envoi` outlives the form, so its message is cleared as well; otherwise an error about one
  // prayer would still stand there when the next is opened.
  const back = () => {
    envoi.dire(null);
    setForm(null);
  };
  // The form goes around the dialog, so that the button in the dialog's foot is inside it and can
  // submit it.
  return (
    <Formulaire envoyer={send}>
      <Dialogue
        titre={prayerLabel(form.prayer, langue)}
        sousTitre={
          <>
            {t.currentTime} : {shown(current.time)} (<TexteChiffre>{`${duration} ${t.minutes}`}</TexteChiffre>)
          </>
        }
        fermer={fermer}
        retour={back}
        envoi={envoi}
        annuler={mdp.cancel}
        pied={<BoutonOccupe occupe={envoi.occupe} disabled={envoi.fait} texte={t.submit} texteOccupe={t.sending} />}
      >
        <div className="flex flex-col gap-4">
          <ChoixDecrits
            libelle={t.proposedTime}
            valeur={proposed}
            changer={(time) => setForm({ ...form, proposed: time })}
            options={choices.map(({ time, shown: hour, says }) => ({
              valeur: time,
              texte: (
                <span className="flex justify-between gap-4">
                  <b>
                    <Isole>{hour}</Isole>
                  </b>
                  {says}
                </span>
              ),
            }))}
          />
          <MotifFacultatif
            libelle={t.reason}
            placeholder={t.placeholder}
            value={form.reason}
            maxLength={LONGEST_REASON}
            onChange={(e) => setForm({ ...form, reason: e.target.value })}
            aide={form.reason && `${form.reason.length}/${LONGEST_REASON}`}
          />
        </div>
      </Dialogue>
    </Formulaire>
  );
}
