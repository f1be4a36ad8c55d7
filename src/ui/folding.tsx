import { ChevronDown } from 'lucide-react';
import { useDeferredValue, useEffect, useRef, useState, type ReactNode } from 'react';
import { keep, readKept } from '../core/device-storage';
import { ligne } from './classes';

interface Props {
  titre: ReactNode;
  /** Below the title, also while closed. */
  sousTitre?: ReactNode;
  /** Before the title: an icon, initials. */
  signe?: ReactNode;
  /** Before the arrow: a number, a state. */
  detail?: ReactNode;
  /** Open at first; from then on the user's choice holds, whatever is loaded again. */
  ouvert?: boolean;
  /** Opens it as soon as this is true: something inside is to be seen. */
  montrer?: boolean;
  /** Of the rows of one group, only one is open. */
  groupe?: string;
  /** A name under which this tab remembers the choice, also when the user comes back from another page. */
  memoire?: string;
  basculer?: (ouvert: boolean) => void;
  /** False lets a list run to the card's edges. */
  padded?: boolean;
  children: ReactNode;
}

/** A row whose inside folds away: alone in a `carte`, or one of several with `divide-y divide-line`. */
export function Repliable(props: Props) {
  const { titre, sousTitre, signe, detail, groupe, memoire, basculer, montrer, padded = true, children } = props;
  const cle = memoire && `repliable:${memoire}`;
  const [auDebut] = useState(() => {
    const garde = cle && readKept(cle, 'sessionStorage');
    return garde ? garde === 'true' : props.ouvert;
  });
  // What is folded away is drawn right after the rest.
  const dessine = useDeferredValue(true, Boolean(auDebut));
  const rangee = useRef<HTMLDetailsElement>(null);
  useEffect(() => {
    if (montrer) rangee.current!.open = true;
  }, [montrer]);
  return (
    <details
      ref={rangee}
      open={auDebut}
      name={groupe}
      className="group/repliable"
      onToggle={(e) => {
        const { open, firstElementChild: tete } = e.currentTarget;
        // The row that closed above took its length along.
        if (open && groupe) tete?.scrollIntoView({ block: 'nearest' });
        if (cle) keep(cle, open, 'sessionStorage');
        basculer?.(open);
      }}
    >
      <summary className={`${ligne} scroll-mt-20 list-none -outline-offset-3 [&::-webkit-details-marker]:hidden`}>
        {signe}
        <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3">
          <span className="max-w-full flex-1 basis-24">
            <span className="block font-semibold">{titre}</span>
            {sousTitre && <span className="block text-sm text-muted">{sousTitre}</span>}
          </span>
          {detail}
        </span>
        <ChevronDown className="text-muted transition-transform in-[details[open]>summary]:rotate-180" />
      </summary>
      <div className={padded ? 'px-4 pb-4' : ''}>{dessine && children}</div>
    </details>
  );
}
