import type { ReactNode } from 'react';
import { badge } from './classes';
import { FOND } from './tones';

export function Badge({ children, color = 'neutral' }: { children: ReactNode; color?: string }) {
  return <span className={`${badge} ${FOND[color] ?? ''}`}>{children}</span>;
}
