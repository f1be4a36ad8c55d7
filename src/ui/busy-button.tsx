import { LoaderCircle } from 'lucide-react';
import type { ButtonHTMLAttributes, ReactNode } from 'react';
import { boutonPrincipal } from './classes';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  occupe: boolean;
  icone?: ReactNode;
  texte: string;
  texteOccupe: string;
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
      onClick={eteint ? (e) => e.preventDefault() : onClick} // nor does it send its form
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
