/*
 * Shows a teacher's week one day at a time: a strip of days, and under it the open day's lesson
 * times with a line of what is taken. The open day is worked out at each render from the last tap
 * and the days that came in, so it still holds when the week changes. A tapped time comes back as
 * its start time, is looked up among those of the day and goes whole to `choisir`; the choice
 * itself is kept by the caller.
 */
import { useState } from 'react';
import { Badge } from '../../ui/badge';
import { Heures } from '../../ui/hours';
import { TexteChiffre } from '../../ui/isolated';
import { BandeJours } from '../../ui/tabs';
import type { AVAILABILITY_GRID_TEXTS } from './availability-grid-texts';
import type { HoraireLibre, JourAffiche } from './shown-week';
import { heureDe, plageDe } from './weekly-slots';

interface Props {
  /** What the days are those of. */
  libelle: string;
  jours: readonly JourAffiche[];
  /** Of the days, Sunday first. */
  noms: readonly string[];
  t: (typeof AVAILABILITY_GRID_TEXTS)['fr'];
  choisir: (horaire: HoraireLibre) => void;
}

/** One day of the week at a time, for phones. */
export function ListeParJour({ libelle, jours, noms, t, choisir }: Props) {
  // Null until a day is tapped. It is only a wish: if that day is no longer shown, the fallbacks
  // below decide, and nothing has to be reset.
  const [ouvert, setOuvert] = useState<number | null>(null);
  // Leftovers, makeup bands and the session's present slot don't count here: a day with nothing
  // else gets no tab.
  const montres = jours.filter((jour) => jour.horaires.length + jour.busyBands.length + jour.prayerBands.length > 0);
  // The order matters: the tapped day, else the first with a chosen time, else the first with any
  // time, else the first shown. With Monday full, Tuesday free and a time chosen on Thursday, it
  // opens on Thursday.
  const jour =
    montres.find(({ dow }) => dow === ouvert) ??
    montres.find(({ horaires }) => horaires.some(({ choisi }) => choisi)) ??
    montres.find(({ horaires }) => horaires.length > 0) ??
    montres[0];
  if (!jour) return <p className="text-muted">{t.noneFreeThatDay}</p>;

  const pris = [
    ...jour.busyBands.map(({ start, end }) => `${heureDe(start)}-${heureDe(end)}`),
    ...jour.prayerBands.map(({ start }) => `🕌 ${heureDe(start)}`),
  ];
  // Start times serve as keys for marking and finding a time, so no two of a day may share one.
  const choisies = jour.horaires.filter(({ choisi }) => choisi).map(({ choix }) => choix.startTime);
  return (
    <BandeJours
      libelle={libelle}
      ouvert={String(jour.dow)}
      ouvrir={(dow) => setOuvert(Number(dow))}
      jours={montres.map(({ dow, horaires }) => ({
        cle: String(dow),
        nom: t.shortDays[dow]!,
        etat: horaires.some(({ choisi }) => choisi) ? 'choisi' : horaires.length > 0 ? 'libre' : 'complet',
      }))}
    >
      <div className="flex flex-col gap-3 pt-1">
        <div className="flex flex-wrap items-center gap-x-2">
          <h4 className="font-semibold first-letter:uppercase">{noms[jour.dow]}</h4>
          {jour.siens.length > 0 && <Badge color="blue">{t.currentSlot}</Badge>}
          {jour.horaires.length > 0 && (
            <span className="ms-auto text-sm text-muted">{t.freeCount(jour.horaires.length)}</span>
          )}
        </div>
        {jour.horaires.length === 0 ? (
          <p className="text-muted">{t.noneFreeThatDay}</p>
        ) : (
          <Heures
            heures={jour.horaires.map((horaire) => ({
              cle: horaire.choix.startTime,
              texte: plageDe(horaire),
              ferme: horaire.ferme,
            }))}
            choisies={choisies}
            choisir={(cle) => choisir(jour.horaires.find(({ choix }) => choix.startTime === cle)!)}
          />
        )}
        {pris.length > 0 && (
          <p className="text-sm text-muted">
            <TexteChiffre>{`${t.unavailable} : ${pris.join(' · ')}`}</TexteChiffre>
          </p>
        )}
      </div>
    </BandeJours>
  );
}
