import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { carreIcone, carte, ligne } from '../../ui/classes';

interface Props {
  /** Initials, or an icon. */
  signe: ReactNode;
  nom: string;
  details?: ReactNode;
  /** The word beside the arrow, where there is room. */
  ouvrir?: string;
  entrer: () => void;
}

/** A person whose student space a tap opens. */
export function LigneEspace({ signe, nom, details, ouvrir, entrer }: Props) {
  return (
    <button type="button" onClick={entrer} className={`${carte} ${ligne}`}>
      <span aria-hidden className={`${carreIcone} rounded-full bg-blue-soft font-semibold text-blue-ink`}>
        {signe}
      </span>
      <span className="min-w-0 flex-1">
        <span dir="auto" className="block w-fit font-semibold">
          {nom}
        </span>
        {details}
      </span>
      {ouvrir && <span className="hidden text-sm font-semibold text-blue sm:inline">{ouvrir}</span>}
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </button>
  );
}
