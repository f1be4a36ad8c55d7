/*
 * Turns a teacher's availability, lessons and prayers into a week to choose from, and passes each
 * choice on. `semaineAffichee` works out the days once, and either layout gets the same days and
 * the same `choisir`, so the rules for choosing don't depend on the screen. The selection lives
 * with the caller and comes back in through the props.
 */
import { afficherAlerte } from '../../core/alerts';
import { fullDayNames } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { Legende } from '../../ui/hours';
import { useEcranLarge } from '../../ui/screen-width';
import { AVAILABILITY_GRID_TEXTS } from './availability-grid-texts';
import type { GridSlotSelection } from './chosen-times';
import { overlapsPrayer } from './free-slots';
import { type HoraireLibre, type SemaineAChoisir, semaineAffichee } from './shown-week';
import { ListeParJour } from './week-day-list';
import { GrilleHoraire } from './week-time-grid';

interface Props extends SemaineAChoisir {
  /**
   * Called both when a time is taken and when it is given back; the caller has to tell which from
   * its own selection.
   */
  onSelect: (choix: GridSlotSelection) => void;
}

/** The free week of a teacher, on which weekly lesson times are chosen: day by day on phones, side by side on others. */
export function WeeklyAvailabilityGrid({ onSelect, ...semaine }: Props) {
  const langue = useLangueAppli();
  // These defaults serve the prayer check and the wide grid; `semaineAffichee` gets the props as
  // they came.
  const { availability, prayers = [], slotDuration = 60 } = semaine;
  const large = useEcranLarge();
  const { sections } = useTextesAppli();
  const t = textPicker(AVAILABILITY_GRID_TEXTS, langue);
  // Has to stay below the hooks, which must run in the same order at every render.
  if (availability.length === 0) return <p className="text-muted">{t.noAvailability}</p>;

  // A new time that overlaps a prayer ends in an alert and never reaches `onSelect`.
  const choisir = ({ start, end, choix, choisi }: HoraireLibre) => {
    // Whoever gives a time back may do so in any case.
    if (!choisi && overlapsPrayer(start, end, prayers)) afficherAlerte(t.prayerClash);
    else onSelect(choix);
  };
  const jours = semaineAffichee(semaine);
  const noms = fullDayNames(langue);
  return (
    <div className="flex flex-col gap-3">
      {large ? (
        <GrilleHoraire {...{ jours, noms, availability, slotDuration, t, choisir }} />
      ) : (
        <ListeParJour {...{ libelle: sections.planning, jours, noms, t, choisir }} />
      )}
      <p className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs text-muted">
        <Legende couleur="border-emerald-line bg-emerald-soft">{t.legendFree}</Legende>
        <Legende couleur="border-blue bg-blue">{t.legendMine}</Legende>
        {large && <Legende couleur="border-neutral-line bg-neutral-soft">{t.unavailable}</Legende>}
        <span>🕌 {t.legendPrayer}</span>
      </p>
    </div>
  );
}
