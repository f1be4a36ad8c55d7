import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { carte } from './classes';

interface Props {
  icon: LucideIcon;
  title: string;
  description?: string;
  action?: ReactNode;
  /** It stands in a card already. */
  dansUneCarte?: boolean;
}

/** What stands where a list would be, when there is nothing in it. */
export function EmptyState(props: Props) {
  const Icone = props.icon;
  return (
    <div className={`${props.dansUneCarte ? '' : carte} flex flex-col items-center px-6 py-8 text-center`}>
      <span className="grid size-14 place-items-center rounded-card bg-neutral-soft text-neutral-ink">
        <Icone className="size-6.5" />
      </span>
      <p className="mt-4 text-md font-semibold">{props.title}</p>
      {props.description && <p className="mt-1 max-w-sm text-muted">{props.description}</p>}
      {props.action && <div className="mt-4">{props.action}</div>}
    </div>
  );
}
