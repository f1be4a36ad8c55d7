import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { SectionCard } from '../../ui/cards';
import { Repliable } from '../../ui/folding';

export interface SettingProps {
  /** A row that folds, in a card with others: a teacher's profile is long enough. */
  plie?: boolean;
}

interface Props extends SettingProps {
  title: string;
  icon: LucideIcon;
  padded?: boolean;
  children: ReactNode;
}

export function SettingCard({ plie, title, icon: Icone, padded, children }: Props) {
  return plie ? (
    <Repliable titre={title} signe={<Icone className="text-blue" />} padded={padded}>
      {children}
    </Repliable>
  ) : (
    <SectionCard title={title} icon={Icone} padded={padded}>
      {children}
    </SectionCard>
  );
}
