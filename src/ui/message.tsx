import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { message } from './classes';
import { FOND, TRAIT } from './tones';

const SIGNES = { blue: Info, emerald: CircleCheck, amber: TriangleAlert, rose: CircleAlert };

/** What an action led to, where the action was: news, success, a rule, a refusal. */
export function Message({ ton, children }: { ton: keyof typeof SIGNES; children: ReactNode }) {
  const Signe = SIGNES[ton];
  return (
    <div role={ton === 'rose' ? 'alert' : 'status'} className={`${message} ${FOND[ton]} ${TRAIT[ton]}`}>
      <Signe />
      <div className="min-w-0">{children}</div>
    </div>
  );
}
