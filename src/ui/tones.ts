/** A tone as the code names it → its soft ground with its ink, and its line. Unknown names: see each user. */
export const FOND: Record<string, string | undefined> = {
  neutral: 'bg-neutral-soft text-neutral-ink',
  slate: 'bg-neutral-soft text-neutral-ink',
  blue: 'bg-blue-soft text-blue-ink',
  turquoise: 'bg-turquoise-soft text-turquoise-ink',
  gold: 'bg-gold-soft text-gold-ink',
  success: 'bg-emerald-soft text-emerald-ink',
  emerald: 'bg-emerald-soft text-emerald-ink',
  warning: 'bg-amber-soft text-amber-ink',
  amber: 'bg-amber-soft text-amber-ink',
  danger: 'bg-rose-soft text-rose-ink',
  rose: 'bg-rose-soft text-rose-ink',
  purple: 'bg-purple-soft text-purple-ink',
  pink: 'bg-pink-soft text-pink-ink',
};

export const TRAIT: Record<string, string | undefined> = {
  neutral: 'border-neutral-line',
  blue: 'border-blue-line',
  turquoise: 'border-turquoise-line',
  gold: 'border-gold-line',
  success: 'border-emerald-line',
  emerald: 'border-emerald-line',
  warning: 'border-amber-line',
  amber: 'border-amber-line',
  danger: 'border-rose-line',
  rose: 'border-rose-line',
  purple: 'border-purple-line',
};
