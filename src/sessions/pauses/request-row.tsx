/*
 * Lays out one request as a badge with an optional detail, a full-width button and a message, each
 * drawn if it was given. It keeps no state: the caller decides what applies and runs the action.
 */
import type { LucideIcon } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecond } from '../../ui/classes';

interface Props {
  etat?: { texte: string; couleur: ComponentProps<typeof Badge>['color']; precision?: string };
  action?: { texte: string; icone?: LucideIcon; faire: () => unknown };
  occupe: boolean;
  message: ReactNode;
}

/** The state of a request, what can be done about it, and what came of that. */
export function RequestRow({ etat, action, occupe, message }: Props) {
  const { mdp } = useTextesAppli();
  // Without this, an empty padded box would remain. A finished session that has no pause and no
  // message gives exactly that case, as SessionPauseControl then passes neither state nor action.
  if (!etat && !action && !message) return null;
  return (
    <div className="flex flex-col items-start gap-3 p-4">
      {etat && <Badge color={etat.couleur}>{etat.texte}</Badge>}
      {etat?.precision && <p className="text-sm text-muted">{etat.precision}</p>}
      {action && (
        <BoutonOccupe
          type="button"
          occupe={occupe}
          icone={action.icone && <action.icone />}
          texte={action.texte}
          texteOccupe={mdp.sending}
          className={`${boutonSecond} w-full`}
          onClick={action.faire}
        />
      )}
      {message}
    </div>
  );
}
