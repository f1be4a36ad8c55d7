import { BookOpenCheck, CalendarClock } from 'lucide-react';
import type { ReactNode } from 'react';
import { SectionCard } from '../../ui/cards';
import { carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';

const BANDES = {
  today: { icon: BookOpenCheck, headerAccent: 'emerald' },
  homework: { icon: CalendarClock, headerAccent: 'amber' },
} as const;

/** What was done today, or is to be done for the next lesson: the two parts that are told apart at a glance. */
export function SuiviSectionCard({
  quand,
  titre,
  children,
}: {
  quand: keyof typeof BANDES;
  titre: string;
  children: ReactNode;
}) {
  return (
    <SectionCard title={titre} {...BANDES[quand]} padded={false}>
      <div className="flex flex-col gap-3 px-3 pt-1 pb-3">{children}</div>
    </SectionCard>
  );
}

interface PlieeProps {
  titre: string;
  /** What is inside, in a few words. */
  resume?: readonly (string | null | undefined | false)[];
  /** At first */
  ouvert: boolean;
  children: ReactNode;
}

/** What rarely changes from lesson to lesson. */
export function CartePliee({ titre, resume = [], ouvert, children }: PlieeProps) {
  return (
    <div className={carte}>
      <Repliable titre={titre} sousTitre={resume.filter(Boolean).join(' · ')} ouvert={ouvert}>
        <div className="flex flex-col gap-3">{children}</div>
      </Repliable>
    </div>
  );
}
