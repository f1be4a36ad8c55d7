import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { estLangue, LANGUES_APPLI, NOMS_LANGUES, type Langue } from '../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../l10n/shell/langue-appli';

interface Props {
  choisir: (langue: Langue) => void;
  /** What stands before the arrow; the select itself lies over it, unseen. */
  children: ReactNode;
}

/** The device's own list of languages behind a label of our choice. */
export function ChoixLangue({ choisir, children }: Props) {
  const t = useTextesAppli();
  return (
    <label className="relative inline-flex min-h-11 flex-wrap items-center justify-center gap-x-1.5 rounded-control px-1 font-semibold outline-offset-2 outline-blue has-focus-visible:outline-3">
      {children}
      <ChevronDown className="size-4" />
      <select
        aria-label={t.langue}
        value={useLangueAppli()}
        onChange={(e) => estLangue(e.target.value) && choisir(e.target.value)}
        className="absolute inset-0 w-full text-md opacity-0"
      >
        {LANGUES_APPLI.map((code) => (
          <option key={code} value={code} lang={code}>
            {NOMS_LANGUES[code]}
          </option>
        ))}
      </select>
    </label>
  );
}
