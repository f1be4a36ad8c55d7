import { Check, Copy } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { annoncer } from './announce';
import { boutonSecond } from './classes';

const DIT_MS = 2_500;

interface Props {
  /** What is copied. */
  contenu: string;
  texte: string;
  /** What the button says once it has worked; the same word unless told, with a tick. */
  fait?: string;
  className?: string;
}

/** Copies a text, and says so only when it worked. */
export function BoutonCopier({ contenu, texte, fait = texte, className = boutonSecond }: Props) {
  const [copie, setCopie] = useState(0);
  const bouton = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (copie === 0) return;
    annoncer(bouton.current!);
    const minuteur = setTimeout(() => setCopie(0), DIT_MS);
    return () => clearTimeout(minuteur);
  }, [copie]);

  async function copier() {
    try {
      await navigator.clipboard.writeText(contenu);
      setCopie((avant) => avant + 1);
    } catch {
      // refused, or not there: the text itself is in sight, to be chosen by hand
    }
  }

  return (
    <button ref={bouton} type="button" onClick={copier} className={className}>
      {copie ? <Check /> : <Copy />}
      {copie ? fait : texte}
    </button>
  );
}
