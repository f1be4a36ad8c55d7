import { LoaderCircle } from 'lucide-react';
import type { ButtonHTMLAttributes, ReactNode } from 'react';
import { boutonPrincipal } from './classes';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  occupe: boolean;
  icone?: ReactNode;
  texte: string;
  texteOccupe: string;
}

/** For every action that takes time: off and spinning while `occupe`, and as wide as before. */
export function BoutonOccupe(props: Props) {
  const { occupe, icone, texte, texteOccupe, disabled, className = boutonPrincipal, ...reste } = props;
  const mots = 'col-start-1 row-start-1 flex items-center justify-center gap-2';
  return (
    <button {...reste} disabled={occupe || disabled} className={className}>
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
