import { X } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { boutonIcone } from '../../ui/classes';
import type { PageRange } from '../records/tracking-record';
import { Nombre, siModifiable, TeteDeBloc } from './editor-fields';

interface Props {
  titre: string;
  /** Of which part of the record, where the same titles stand in two. */
  partie?: string;
  /** Before the first and the last page; on the buttons. */
  mots: { debut: string; fin: string; ajouter: string; retirer: string };
  /** Without any, an empty one is shown. */
  pages: readonly PageRange[] | null | undefined;
  changer: (pages: PageRange[]) => void;
  /** For many pages in a row: "next" after the last one begins a new line, and each line can be taken off. */
  enchainer?: boolean;
  /** The keyboard opens for the first page. */
  autoFocus?: boolean;
  /** Between the heading and the pages. */
  children?: ReactNode;
}

/** The pages of one book, from and to, as many lines as it takes. */
export function PageRangeBlock({ titre, partie, mots, pages, changer, enchainer, autoFocus, children }: Props) {
  const lignes = pages?.length ? pages : [{ from: '', to: '' }];
  const [ajoutee, setAjoutee] = useState(autoFocus ? 0 : -1);
  const ajouter = () => {
    setAjoutee(lignes.length);
    changer([...lignes, { from: '', to: '' }]);
  };
  return (
    <section aria-label={partie ? `${partie} — ${titre}` : titre} className="flex flex-col gap-2">
      <TeteDeBloc titre={titre} ajouter={ajouter} texteAjouter={mots.ajouter} />
      {children}
      {lignes.map((ligne, rang) => (
        <div key={rang} className="flex flex-wrap gap-2">
          <Nombre
            libelle={mots.debut}
            avant={mots.debut}
            valeur={ligne.from}
            changer={(from) => changer(lignes.with(rang, { ...ligne, from }))}
            autoFocus={rang === ajoutee}
          />
          <Nombre
            libelle={mots.fin}
            avant={mots.fin}
            valeur={ligne.to}
            changer={(to) => changer(lignes.with(rang, { ...ligne, to }))}
            onKeyDown={(e) => {
              if (!enchainer || e.key !== 'Enter' || rang < lignes.length - 1) return;
              e.preventDefault();
              e.stopPropagation();
              ajouter();
            }}
          />
          {(enchainer || lignes.length > 1) && (
            <button
              type="button"
              aria-label={mots.retirer}
              onClick={() => changer(lignes.filter((_, autre) => autre !== rang))}
              className={`${boutonIcone} -mx-1.5 ${siModifiable}`}
            >
              <X />
            </button>
          )}
        </div>
      ))}
    </section>
  );
}
