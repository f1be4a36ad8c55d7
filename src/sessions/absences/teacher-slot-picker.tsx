/*
 * Shows the possible starts of a lesson for one week, grouped by day, and reports a choice through
 * `onSelect`. The choice itself stays with the caller, who hands it back as `value`; the only
 * state kept here is the start of the week, which the arrows move by seven days. That week goes to
 * `useFreeStarts`, whose starts are joined with the chosen one, grouped by `startsByDay` and
 * written on the user's clock. A caller may fix the week instead, which turns the arrows off.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { FUSEAU_REFERENCE, hhmm, partiesHoraires } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { ajouterJours, debutSemaine } from '../../core/time/week';
import { libelleFuseau } from '../../core/timezone/display-timezone';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { dateFormat } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { annoncer } from '../../ui/announce';
import { boutonIcone } from '../../ui/classes';
import { HeuresParJour, Legende } from '../../ui/hours';
import { TexteChiffre } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { parisWeekBounds } from './absence-quota';
import { daysBetween, startsByDay } from './free-starts';
import { textesChoixCreneau } from './slot-picker-texts';
import { type Periode, useFreeStarts } from './use-free-starts';

interface Props {
  teacherId: string;
  sessionId: string;
  courseDurationMin: number;
  /** The chosen start as an ISO instant, or "". */
  value: string;
  onSelect: (start: string) => void;
  /** Only the week of this instant is shown, from Monday to Sunday in Paris. */
  restrictToWeekOf?: Date | null;
  /** The latest start. */
  maxDate?: Date | null;
}

/**
 * The language is given at each call, so one formatter made at load time serves all languages.
 */
const formatBorne = dateFormat({ day: '2-digit', month: 'short' });
const formatNom = dateFormat({ weekday: 'short' });
const formatJour = dateFormat({ day: '2-digit', month: '2-digit' });

/** One week of a teacher's free times for one lesson, on the clock of the user. */
export function TeacherSlotPicker(props: Props) {
  // The defaults matter: the arrows test `!== null`, so an omitted `restrictToWeekOf` left
  // undefined would disable both of them.
  const { courseDurationMin, value, onSelect, restrictToWeekOf = null, maxDate = null } = props;
  const langue = useLangueAppli();
  const t = textesChoixCreneau[langue];
  const { tz, isReference } = useDisplayTimezone();
  // Nothing can be chosen for the next 24 hours: on its last day, a week has no free time left.
  const [samedi, setSamedi] = useState(() =>
    debutSemaine(value ? new Date(value) : ajouterJours(new Date(trueNow()), 1)),
  );

  // Both the end of the week on show and the start of the next one. The forward arrow stops once
  // this lies after `maxDate`; when the two are equal it stays open, as a start at that very
  // moment is still allowed.
  const suivant = ajouterJours(samedi, 7);
  // With a fixed week, `samedi` is still kept but no longer decides what is shown.
  const semaine = restrictToWeekOf ? parisWeekBounds(restrictToWeekOf) : { start: samedi, end: suivant };
  const { lue, starts } = useFreeStarts(props, semaine, courseDurationMin, maxDate);

  // The chosen time stays, though by now it may be taken: by this very request, or by somebody else.
  const horaires = new Set(starts?.map((start) => start.toISOString()));
  // The set compares text, so a chosen time that is also free appears once only if `value` is
  // spelled as `toISOString` does, milliseconds included.
  if (value) horaires.add(value);

  // Takes the period as an argument because `tourner` needs the title of a week that isn't
  // rendered yet. A fixed week is bounded in Paris, so its days are named there too: on another
  // clock its edges could fall on a neighbouring day.
  const titreDe = ({ start, end }: Periode) => {
    const nommes = daysBetween(start, end, restrictToWeekOf ? FUSEAU_REFERENCE : tz);
    return t.weekOf(formatBorne(nommes[0]!, langue), formatBorne(nommes.at(-1)!, langue));
  };
  const titre = titreDe(semaine);
  // `samedi` and `titre` keep their old values until the next render, so the announced title is
  // worked out from the new start.
  function tourner(jours: number) {
    const start = ajouterJours(samedi, jours);
    setSamedi(start);
    annoncer(titreDe({ start, end: ajouterJours(start, 7) }));
  }

  return (
    <div>
      <div className="flex items-center justify-between gap-1">
        <button
          type="button"
          aria-label={t.prevWeek}
          disabled={restrictToWeekOf !== null}
          onClick={() => tourner(-7)}
          className={`${boutonIcone} -ms-2 disabled:opacity-40`}
        >
          <ChevronLeft className="rtl:-scale-x-100" />
        </button>
        <h3 className="text-center font-semibold">{titre}</h3>
        <button
          type="button"
          aria-label={t.nextWeek}
          disabled={restrictToWeekOf !== null || (maxDate !== null && suivant > maxDate)}
          onClick={() => tourner(7)}
          className={`${boutonIcone} -me-2 disabled:opacity-40`}
        >
          <ChevronRight className="rtl:-scale-x-100" />
        </button>
      </div>
      {lue.erreur && <LigneErreur recharger={lue.recharger} />}
      {!lue.donnees && !lue.erreur && (
        <div className="min-h-80">
          <Chargement texte={t.loading} />
        </div>
      )}
      {lue.donnees?.availability.length === 0 && <Message ton="amber">{t.noAvailability}</Message>}
      {starts && lue.donnees!.availability.length > 0 && (
        <HeuresParJour
          libelle={titre}
          jours={startsByDay([...horaires], semaine, tz).map(({ jour, starts: siens }) => ({
            cle: jour,
            nom: formatNom(jour, langue),
            date: formatJour(jour, langue),
            heures: siens.map((start) => {
              // Only the label follows the time zone; the key remains the instant. In winter,
              // 17:00 UTC reads 18:00 for a user in Paris, and the key is the same on any clock.
              const { hour, minute } = partiesHoraires(new Date(start), tz);
              return { cle: start, texte: hhmm(hour, minute) };
            }),
          }))}
          choisies={[value]}
          choisir={onSelect}
        />
      )}
      <div className="mt-4 flex flex-col gap-1 text-sm text-muted">
        <p className="flex flex-wrap gap-x-5">
          <Legende couleur="border-emerald-line bg-emerald-soft">{t.freeOnly}</Legende>
          <Legende couleur="border-blue bg-blue">{t.selected}</Legende>
        </p>
        <p>
          <TexteChiffre>{t.excluded(courseDurationMin)}</TexteChiffre>
        </p>
        <p>
          <TexteChiffre>{isReference ? t.tzParis : t.tzNote(libelleFuseau(tz))}</TexteChiffre>
        </p>
      </div>
    </div>
  );
}
