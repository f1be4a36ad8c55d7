/*
 * Draws the same week twice, as a list and as a time grid, and lets style classes show one of them
 * according to the width of the screen. The grid turns minutes since midnight into pixels on one
 * scale, so that hour rows, availability blocks and prayer blocks line up. Its range of hours
 * comes from gridHours, and a block whose start lies outside that range is left out.
 */
import { heureDuJour } from '../../core/time/paris';
import { fullDayNames } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { prayerLabel } from '../../sessions/slots/prayer-times';
import { badge } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { TEACHER_PROFILE_TEXTS } from './teacher-profile-texts';
import { gridHours, type Semaine } from './week';

interface Props {
  semaine: Semaine;
}

/** A teacher's week: a list on phones, from tablets up a time grid with the prayers. */
export function AvailabilityWeekGrid(props: Props) {
  // Both views are always rendered and only hidden by style, so a change to the week's content has
  // to be made in both.
  return (
    <>
      <div className="sm:hidden">
        <Liste {...props} />
      </div>
      <div className="hidden sm:block">
        <Grille {...props} />
      </div>
    </>
  );
}

/**
 * Every day gets a row, and a day without ranges says that the teacher is unavailable instead of
 * staying blank.
 */
function Liste({ semaine }: Props) {
  const langue = useLangueAppli();
  const noms = fullDayNames(langue);
  return (
    <ul className="divide-y divide-line">
      {semaine.jours.map(({ dow, plages }) => (
        <li key={dow} className="flex min-h-11 flex-wrap items-center gap-x-3 px-4 py-2">
          <span
            className={`w-[6rem] shrink-0 first-letter:uppercase ${plages.length > 0 ? 'font-semibold' : 'text-muted'}`}
          >
            {noms[dow]}
          </span>
          <span className="flex flex-1 basis-28 flex-wrap gap-2">
            {plages.map(({ start, end }) => (
              <span key={start} className={`${badge} bg-emerald-soft text-emerald-ink`}>
                <Isole>
                  {heureDuJour(start)} - {heureDuJour(end)}
                </Isole>
              </span>
            ))}
            {plages.length === 0 && (
              <span className="text-sm text-muted">{textPicker(TEACHER_PROFILE_TEXTS, langue).unavailable}</span>
            )}
          </span>
        </li>
      ))}
    </ul>
  );
}

/**
 * The one scale of the grid: an hour is 120 pixels high. The thresholds for the text inside the
 * blocks are in pixels, so they have to be looked at again if this changes.
 */
const PX_PAR_MINUTE = 2;
/**
 * Shared by the blocks and the legend below the grid, so that their colours cannot drift apart.
 */
const DISPONIBLE = 'border-emerald-line bg-emerald-soft text-emerald-ink';
const PRIERE = 'border-purple-line bg-purple-soft text-purple-ink';

function Grille({ semaine }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(TEACHER_PROFILE_TEXTS, langue);
  const noms = fullDayNames(langue);
  const { first, last } = gridHours(semaine);
  // The last hour is the lower edge and gets no row of its own: from 8 to 20 there are 12 rows,
  // labelled 08h to 19h, and the height is 12 × 60 × 2 = 1440 pixels.
  const heures = Array.from({ length: last - first }, (_, i) => first + i);
  const hauteur = heures.length * 60 * PX_PAR_MINUTE;
  // Distance from the top of the grid for a minute counted from midnight. With a first hour of 8,
  // 9:30 is minute 570 and lies at (570 - 480) × 2 = 180 pixels.
  const haut = (minute: number) => (minute - first * 60) * PX_PAR_MINUTE;
  // The top edge is inside and the bottom edge is not: in a grid from 8 to 20, a start at 8:00
  // gives 0 and is kept, while one at 20:00 gives 1440 and is dropped.
  const tient = (minute: number) => haut(minute) >= 0 && haut(minute) < hauteur;

  return (
    <div className="px-4 pb-4">
      {/* A clock runs from left to right and down in every language. */}
      <div dir="ltr" className="grid grid-cols-[3rem_repeat(7,minmax(0,1fr))] text-xs">
        <span />
        {semaine.jours.map(({ dow, plages }) => (
          <span
            key={dow}
            className={`truncate py-2 text-center first-letter:uppercase ${plages.length > 0 ? 'font-semibold' : 'text-muted'}`}
          >
            {noms[dow]}
          </span>
        ))}
        <div>
          {heures.map((h) => (
            <div key={h} className="relative border-t border-edge text-muted" style={{ height: 60 * PX_PAR_MINUTE }}>
              <span className="font-semibold text-ink">{String(h).padStart(2, '0')}h</span>
              {[5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55].map((minute) => (
                <span
                  key={minute}
                  className={`absolute end-1 -translate-y-1/2 text-[8px] leading-none ${minute === 30 ? 'font-semibold text-ink' : minute % 15 === 0 ? 'text-ink' : ''}`}
                  style={{ top: minute * PX_PAR_MINUTE }}
                >
                  {minute}
                </span>
              ))}
            </div>
          ))}
        </div>
        {semaine.jours.map(({ dow, plages }) => (
          <div key={dow} className="relative overflow-hidden border-s border-line" style={{ height: hauteur }}>
            {heures.map((h) => (
              <div key={h} className="border-t border-line" style={{ height: 60 * PX_PAR_MINUTE }} />
            ))}
            {plages
              .filter(({ start }) => tient(start))
              .map(({ start, end }) => {
                // The height is cut at the bottom of the grid, then raised to at least 22 pixels
                // so that the start time stays legible. In a grid that ends at 20, a range from
                // 19:30 to 20:30 would be 120 pixels high but only 60 are left; that shows the end
                // time, which needs more than 36, but not the label, which needs more than 60.
                const longueur = Math.max(22, Math.min((end - start) * PX_PAR_MINUTE, hauteur - haut(start)));
                return (
                  <div
                    key={start}
                    className={`absolute inset-x-0.5 overflow-hidden rounded-mark border p-1 ${DISPONIBLE}`}
                    style={{ top: haut(start), height: longueur }}
                  >
                    <b className="block">{heureDuJour(start)}</b>
                    {longueur > 36 && <span className="block">→ {heureDuJour(end)}</span>}
                    {longueur > 60 && <span className="block">{t.availShort}</span>}
                  </div>
                );
              })}
            {semaine.prieres
              .filter(({ startMin }) => tient(startMin))
              .map(({ name, startMin, time, duration }) => {
                // A prayer of 10 minutes is 20 pixels high and shows its name alone; one of 15
                // minutes is 30 and shows its time too. No cut is made at the bottom here, as the
                // column hides what overflows. The same prayers are drawn in every day's column,
                // after the availability and therefore on top of it.
                const longueur = Math.max(20, duration * PX_PAR_MINUTE);
                return (
                  <div
                    key={name}
                    title={`${prayerLabel(name, langue)} — ${time} (${duration} min)`}
                    className={`absolute inset-x-0.5 overflow-hidden rounded-mark border px-1 text-2xs leading-3.5 ${PRIERE}`}
                    style={{ top: haut(startMin), height: longueur }}
                  >
                    <span className="block truncate">🕌 {prayerLabel(name, langue)}</span>
                    {longueur > 28 && <span className="block">{time}</span>}
                  </div>
                );
              })}
          </div>
        ))}
      </div>
      <p className="mt-3 flex flex-wrap items-center gap-x-4 gap-y-1 text-sm text-muted">
        {(
          [
            [t.available, DISPONIBLE],
            [t.course, 'border-blue-line bg-blue-soft'],
            [t.prayer, PRIERE],
          ] as const
        ).map(([nom, couleur]) => (
          <span key={nom} className="flex items-center gap-1.5">
            <span className={`size-4 rounded-mark border ${couleur}`} />
            {nom}
          </span>
        ))}
        <span>{t.intervals}</span>
      </p>
    </div>
  );
}
