/** A tone's soft ground with its ink. */
export const FOND = {
  neutral: 'bg-neutral-soft text-neutral-ink',
  blue: 'bg-blue-soft text-blue-ink',
  turquoise: 'bg-turquoise-soft text-turquoise-ink',
  gold: 'bg-gold-soft text-gold-ink',
  emerald: 'bg-emerald-soft text-emerald-ink',
  amber: 'bg-amber-soft text-amber-ink',
  rose: 'bg-rose-soft text-rose-ink',
  purple: 'bg-purple-soft text-purple-ink',
  pink: 'bg-pink-soft text-pink-ink',
};

/** The tones of cards and messages, with their line. */
export const TRAIT = {
  neutral: 'border-neutral-line',
  blue: 'border-blue-line',
  turquoise: 'border-turquoise-line',
  gold: 'border-gold-line',
  emerald: 'border-emerald-line',
  amber: 'border-amber-line',
  rose: 'border-rose-line',
  purple: 'border-purple-line',
};
export type TonDeCarte = keyof typeof TRAIT;
