/** The class strings of the app's parts. Use them as they stand: a second colour or size means another string. */

/** The one action of a screen, card or dialog */
export const boutonPrincipal =
  'inline-flex min-h-12 items-center justify-center gap-2 rounded-control bg-blue px-5 py-2 text-center text-md font-semibold text-white transition-colors active:bg-blue-press disabled:bg-neutral-line disabled:text-neutral-ink';

/** The main button when it stands on the lapis panel; nowhere else */
export const boutonOr =
  'inline-flex min-h-12 items-center justify-center gap-2 rounded-control bg-gold px-5 py-2 text-center text-md font-semibold text-ink transition-colors active:bg-gold-line disabled:bg-neutral-line disabled:text-neutral-ink';

/** The same in a row on the lapis panel */
export const boutonOrPetit =
  'inline-flex min-h-11 items-center justify-center gap-1.5 rounded-control bg-gold px-3 py-2 text-center text-sm font-semibold text-ink transition-colors active:bg-gold-line disabled:bg-neutral-line disabled:text-neutral-ink';

/** Confirms a loss: final stop, deletion */
export const boutonDanger =
  'inline-flex min-h-12 items-center justify-center gap-2 rounded-control bg-alert px-5 py-2 text-center text-md font-semibold text-white transition-colors active:bg-rose-ink disabled:bg-neutral-line disabled:text-neutral-ink';

/** Every other framed action */
export const boutonSecond =
  'inline-flex min-h-11 items-center justify-center gap-2 rounded-control border border-blue bg-blue-soft px-4 py-2 text-center text-base font-semibold text-blue transition-colors active:bg-blue-line disabled:border-neutral-line disabled:bg-neutral-soft disabled:text-muted';

/** The same inside a row or a bar */
export const boutonSecondPetit =
  'inline-flex min-h-11 items-center justify-center gap-1.5 rounded-control border border-blue bg-blue-soft px-3 py-2 text-center text-sm font-semibold text-blue transition-colors active:bg-blue-line disabled:border-neutral-line disabled:bg-neutral-soft disabled:text-muted';

/** Cancel, filters, links of a screen */
export const boutonTexte =
  'inline-flex min-h-11 items-center gap-1.5 rounded-control p-2 text-start text-base font-semibold text-blue transition-colors active:bg-blue-soft';

/** An icon in a square that a finger can hit, always with an accessible label */
export const boutonIcone =
  'inline-flex size-11 shrink-0 items-center justify-center rounded-control text-muted transition-colors active:bg-neutral-soft';

/** White, one line, no shadow */
export const carte = 'rounded-card border border-line bg-surface';

/** Input, select, text area (text area adds py-3) */
export const champ =
  'min-h-12 w-full rounded-control border border-edge bg-surface px-3.5 text-md text-ink placeholder:text-muted aria-invalid:border-alert disabled:bg-neutral-soft';

/** Add bg-TONE-soft text-TONE-ink */
export const badge = 'inline-flex items-center rounded-full px-2.5 py-0.5 text-xs font-semibold';

/** Child, filter: aria-pressed draws the chosen one. In a form see Puces */
export const puce =
  'inline-flex min-h-11 items-center justify-center gap-1.5 rounded-full border border-edge bg-surface px-3.5 py-1.5 text-center text-sm font-semibold text-ink aria-pressed:border-blue aria-pressed:bg-blue aria-pressed:text-white has-checked:border-blue has-checked:bg-blue has-checked:text-white';

/** Add border-TONE-line bg-TONE-soft text-TONE-ink */
export const message = 'flex gap-2.5 rounded-card border p-3 text-sm';

/** Add bg-TONE-soft text-TONE-ink. Where letters are so large that words need the room, it goes. */
export const carreIcone = 'grid size-10 shrink-0 place-items-center rounded-control @max-[16rem]:hidden';

/** Bottom sheet on phones, centred panel from sm up; add its greatest width */
export const panneau =
  'flex max-h-[92dvh] w-full animate-sheet flex-col rounded-t-sheet bg-surface shadow-float sm:animate-pop sm:rounded-sheet';

/** Holds the panel; a tap on it closes */
export const voile =
  'fixed inset-0 z-20 flex animate-fade items-end justify-center overflow-clip bg-ink/50 sm:items-center sm:p-4';

/** Add app-tone-blue, app-tone-turq… */
export const tuile =
  'relative grid size-16 animate-pop place-items-center rounded-card text-white inset-shadow-glaze lg:size-20';

/** Unread counts; add size and ring-2 ring-ground (or ring-surface) */
export const compteur = 'rounded-full bg-alert text-center font-semibold text-white';

/** Inside a card with divide-y divide-line */
export const ligne = 'flex min-h-14 w-full items-center gap-3 px-4 py-3 text-start';
