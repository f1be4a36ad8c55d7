import type { ReactNode } from 'react';
import { badge } from './classes';
import { FOND } from './tones';

/** The colours that a badge knows, by what they mean. */
const COULEURS = {
  neutral: FOND.neutral,
  blue: FOND.blue,
  turquoise: FOND.turquoise,
  gold: FOND.gold,
  success: FOND.emerald,
  warning: FOND.amber,
  danger: FOND.rose,
  purple: FOND.purple,
  pink: FOND.pink,
};

/** A state in one or two words. */
export function Badge({ children, color = 'neutral' }: { children: ReactNode; color?: keyof typeof COULEURS }) {
  return <span className={`${badge} ${COULEURS[color]}`}>{children}</span>;
}
