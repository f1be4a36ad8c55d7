import { LoaderCircle } from 'lucide-react';
import type { ButtonHTMLAttributes, MouseEvent, ReactNode } from 'react';
import { boutonPrincipal } from './classes';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  occupe: boolean;
  icone?: ReactNode;
  texte: string;
  texteOccupe: string;
}

/** Off because a `required` field is empty: who doesn't see why is led there. Nor does it send its form. */
function menerAuManque(e: MouseEvent<HTMLButtonElement>) {
  e.preventDefault();
  const vide = 'input:invalid, select:invalid, textarea:invalid';
  e.currentTarget.closest('form, dialog')?.querySelector<HTMLElement>(vide)?.focus();
}

/** For every action that takes time: spinning while `occupe`, as wide as before; off, it keeps the focus. */
export function BoutonOccupe(props: Props) {
  const { occupe, icone, texte, texteOccupe, onClick, disabled, className = boutonPrincipal, ...reste } = props;
  const eteint = occupe || disabled;
  const mots = 'col-start-1 row-start-1 flex items-center justify-center gap-2';
  return (
    <button
      {...reste}
      aria-disabled={eteint || undefined}
      onClick={eteint ? menerAuManque : onClick}
      className={className}
    >
      <span className="grid min-w-0 grid-cols-[minmax(0,auto)]">
        <span className={`${mots} @max-[16rem]:[&>svg]:hidden ${occupe ? 'invisible' : ''}`}>
          {icone}
          <span className="min-w-0">{texte}</span>
        </span>
        <span className={`${mots} ${occupe ? '' : 'invisible'}`}>
          <LoaderCircle className={occupe ? 'animate-spin' : ''} />
          {texteOccupe}
        </span>
      </span>
    </button>
  );
}
