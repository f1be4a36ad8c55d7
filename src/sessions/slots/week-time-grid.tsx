/*
 * Draws the week as columns on one vertical scale, where minutes since midnight become pixels. The
 * hours come from the availability and the scale from the lesson length; `place` then gives every
 * block its top and height, so that blocks line up with the hour labels across all days. Lesson
 * times are buttons that hand themselves to `choisir`, while everything else is a mark that takes
 * no choice. No state is held: what is chosen or closed arrives with the days.
 */
import { Check } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { Isole } from '../../ui/isolated';
import type { AVAILABILITY_GRID_TEXTS } from './availability-grid-texts';
import type { AvailabilityWindow } from './free-slots';
import { heuresDeLaSemaine, type HoraireLibre, type JourAffiche } from './shown-week';
import { type Intervalle, heureDe, minutesOfDay, plageDe } from './weekly-slots';

interface Props {
  /**
   * One column each, in the order given. Names are looked up by `dow`, not by position, so the
   * week may begin on any day.
   */
  jours: readonly JourAffiche[];
  /** Of the days, Sunday first. */
  noms: readonly string[];
  /**
   * Only sets which hours are drawn; the lesson times themselves are already worked out in
   * `jours`.
   */
  availability: readonly AvailabilityWindow[];
  /**
   * In minutes, and above zero, since the scale divides by it.
   */
  slotDuration: number;
  t: (typeof AVAILABILITY_GRID_TEXTS)['fr'];
  choisir: (horaire: HoraireLibre) => void;
}

/**
 * Absolute, so it needs the `relative` day column around it: the tops from `place` count from
 * there.
 */
const bloc = 'absolute inset-x-0.5 overflow-hidden rounded-mark px-1 text-start text-2xs';

/** The week side by side, hour by hour, for screens that are wide enough. */
export function GrilleHoraire({ jours, availability, slotDuration, noms, t, choisir }: Props) {
  // Whole hours, where minutes are used everywhere else: hence the `* 60` wherever they meet.
  const { premiere, derniere } = heuresDeLaSemaine(availability);
  // Both ends get a label: from 9 to 12 there are four, hence the `+ 1`.
  const heures = Array.from({ length: derniere - premiere + 1 }, (_, i) => premiere + i);
  // The shortest lesson is as high as a finger needs.
  const parMinute = Math.max(1, 44 / slotDuration);
  // For 30-minute lessons a minute is 44 / 30 ≈ 1.47 px, so with a first hour of 9, 10:00 to 10:30
  // lands at 88 px and is 44 px high. From 44 minutes on, a minute is one pixel. `minimum` keeps
  // short blocks readable, at the price of reaching past their real end.
  const place = ({ start, end }: Intervalle, minimum: number): CSSProperties => ({
    top: (start - premiere * 60) * parMinute,
    height: Math.max(minimum, (end - start) * parMinute),
  });
  // A lesson that begins before midnight ends below the last line.
  const fin = Math.max(
    derniere * 60,
    ...jours.flatMap(({ horaires, restes }) => [...horaires, ...restes].map((h) => h.end)),
  );

  // The hour column carries the explicit height and the day columns stretch to it, since their
  // absolute children give them none. Within a day, later blocks are painted over earlier ones:
  // the current slot and the makeup marks come last to stay visible, and need
  // `pointer-events-none` so that clicks reach the buttons beneath.
  return (
    <div className="grid" style={{ gridTemplateColumns: `3.75rem repeat(${jours.length}, minmax(0, 1fr))` }}>
      <span />
      {jours.map(({ dow }) => (
        <span
          key={dow}
          className="sticky -top-4 z-1 border-b border-line bg-surface py-2 text-center text-xs font-semibold uppercase"
        >
          {t.shortDays[dow]}
        </span>
      ))}
      <div className="relative" aria-hidden style={{ height: (fin - premiere * 60) * parMinute }}>
        {heures.map((heure) => (
          <span
            key={heure}
            className="absolute end-2 -translate-y-1/2 text-2xs text-muted"
            style={{ top: (heure - premiere) * 60 * parMinute }}
          >
            {heureDe(heure * 60)}
          </span>
        ))}
      </div>
      {jours.map((jour) => (
        <div
          key={jour.dow}
          role="group"
          aria-label={noms[jour.dow]}
          className="relative border-s border-line bg-linear-to-b from-line from-[1px] to-transparent to-[1px]"
          style={{ backgroundSize: `100% ${60 * parMinute}px` }}
        >
          {jour.prayerBands.map((band) => (
            <Bande
              key={`p${band.start}`}
              style={place(band, 14)}
              titre={t.prayerBlock(plageDe(band))}
              ton="bg-rose-soft text-rose-ink"
            >
              <Isole>{heureDe(band.start)}</Isole> 🕌
            </Bande>
          ))}
          {jour.busyBands.map((band) => (
            <Bande
              key={`b${band.start}`}
              style={place(band, 16)}
              titre={`${t.unavailable} · ${plageDe(band)}`}
              ton="bg-neutral-soft text-muted"
            >
              <Isole>{heureDe(band.start)}</Isole> {t.unavailable}
            </Bande>
          ))}
          {jour.restes.map((reste) => (
            <Bande
              key={`r${reste.start}`}
              style={place(reste, 16)}
              titre={t.tooShort}
              ton="border border-dashed border-neutral-line text-muted"
            >
              <Isole>{heureDe(reste.start)}</Isole>
            </Bande>
          ))}
          {jour.horaires.map((horaire) => (
            <Horaire key={horaire.start} horaire={horaire} style={place(horaire, 24)} choisir={choisir} />
          ))}
          {jour.siens.map(({ hour, minute }) => {
            // The frame is as long as the lessons being chosen, whatever the slot's own length:
            // 18:30 with 60 minutes covers 1110 to 1170.
            const start = minutesOfDay(hour, minute);
            return (
              <Bande
                key={`s${start}`}
                style={place({ start, end: start + slotDuration }, 20)}
                ton="pointer-events-none flex items-end border-2 border-dashed border-blue font-semibold text-blue"
              >
                {t.currentSlot}
              </Bande>
            );
          })}
          {jour.infoBands.map((band) => (
            <div
              key={`m${band.start}`}
              style={place(band, 14)}
              className={`${bloc} pointer-events-none border border-dashed border-turquoise-ink`}
            >
              <span className="absolute end-0 top-0 rounded-es-mark bg-turquoise-soft px-1 text-turquoise-ink">
                🔁 {[t.makeup, band.label].filter(Boolean).join(' · ')}
              </span>
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}

/**
 * A mark without a click handler. Position comes in by `style` and looks by `ton`, so each kind of
 * band differs only in what its caller passes.
 */
function Bande({
  style,
  titre,
  ton,
  children,
}: {
  style: CSSProperties;
  /**
   * Tells on hover what a low band has no room to write.
   */
  titre?: string;
  ton: string;
  children: ReactNode;
}) {
  return (
    <div className={`${bloc} ${ton}`} style={style} title={titre}>
      {children}
    </div>
  );
}

/**
 * Times that overlap share the width of the day in lanes, so that each can still be clicked.
 */
function Horaire({
  horaire,
  style,
  choisir,
}: {
  horaire: HoraireLibre;
  /**
   * Top and height only; width and inline start are added after it and would win over any given
   * here.
   */
  style: CSSProperties;
  choisir: (horaire: HoraireLibre) => void;
}) {
  // The end is written from 28 minutes on; a 25-minute lesson shows its start alone.
  const { start, end, lane, lanes, choisi, ferme } = horaire;
  // `lane` counts from 0: the second of two lanes is 50% wide and starts at 50%. The inline start
  // makes lanes follow the reading direction.
  const largeur = 100 / lanes;
  return (
    <button
      type="button"
      aria-pressed={choisi}
      disabled={ferme}
      onClick={() => choisir(horaire)}
      className="@container absolute flex flex-col overflow-hidden rounded-mark border border-emerald-line bg-emerald-soft px-1 text-start text-2xs font-semibold text-emerald-ink -outline-offset-3 disabled:opacity-50 aria-pressed:border-blue aria-pressed:bg-blue aria-pressed:text-white"
      style={{ ...style, width: `${largeur}%`, insetInlineStart: `${largeur * lane}%` }}
    >
      <span>
        <Isole>{heureDe(start)}</Isole>
        {choisi && <Check className="inline size-3" />}
      </span>
      {end - start >= 28 && (
        <span className="font-normal">
          <Isole>
            <span className="@max-[2.75rem]:hidden">→ </span>
            {heureDe(end)}
          </Isole>
        </span>
      )}
    </button>
  );
}
