import { LoaderCircle } from 'lucide-react';
import type { ButtonHTMLAttributes } from 'react';
import { boutonPrincipal } from './classes';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  occupe: boolean;
  texte: string;
  texteOccupe: string;
}

/** A button that says that it is at work, and keeps its width meanwhile. */
export function BoutonOccupe({ occupe, texte, texteOccupe, disabled, className = boutonPrincipal, ...reste }: Props) {
  return (
    <button {...reste} disabled={occupe || disabled} className={className}>
      <span className="grid items-center">
        <span className={`col-start-1 row-start-1 ${occupe ? 'invisible' : ''}`}>{texte}</span>
        <span className={`col-start-1 row-start-1 flex items-center justify-center gap-2 ${occupe ? '' : 'invisible'}`}>
          <LoaderCircle size={20} strokeWidth={1.6} className="animate-spin" aria-hidden />
          {texteOccupe}
        </span>
      </span>
    </button>
  );
}
