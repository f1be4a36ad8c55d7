/*
 * Draws the two groups of tools under the pages: one turns the pages, the other sets zoom, fit,
 * rotation and full screen. Neither keeps the current page or view; they show what the parent
 * passes down and call back with what is wanted, and the parent's next render brings the result.
 * Their own state is limited to the text being typed in the page field and to whether the rotation
 * menu is open.
 */
import {
  ArrowDownUp,
  ChevronDown,
  ChevronUp,
  Maximize,
  Minimize,
  MoveHorizontal,
  RectangleVertical,
  RotateCcwSquare,
  RotateCwSquare,
  ZoomIn,
  ZoomOut,
} from 'lucide-react';
import { useState } from 'react';
import { Champ } from '../../ui/field';
import { BoutonIcone, EntreeMenu, Outil } from '../../ui/tools';
import type { View } from './page-layout';

interface PagesProps {
  /**
   * Counted from 1. It changes while the user scrolls, too.
   */
  page: number;
  /** Null while the document loads. */
  total: number | null;
  /** Takes what stands in the field, too. */
  aller: (page: number | string) => void;
  /** Takes the focus there, too, and with it the phone's keyboard from the field. */
  lire: (page: number | string) => void;
}

/** Turning the pages, which run from top to bottom in every language. */
export function OutilsDePage({ page, total, aller, lire }: PagesProps) {
  // Null when nobody is typing: the field then follows the current page. An empty string is
  // something typed, so the field can be cleared without the page number jumping back in.
  const [saisie, setSaisie] = useState<string | null>(null);
  return (
    <form
      className="flex flex-wrap items-center justify-center gap-2"
      onSubmit={(e) => {
        // Otherwise the browser would submit the form and load the page anew.
        e.preventDefault();
        // Enter with 12 typed goes to page 12 and focuses its title. That takes the focus from the
        // field, whose blur handler asks for 12 once more, which changes nothing, and then clears
        // the typed text.
        lire(saisie ?? page);
      }}
    >
      <BoutonIcone icone={ChevronUp} title="Page précédente" disabled={page <= 1} onClick={() => aller(page - 1)} />
      <span aria-hidden>Page</span>
      <Champ
        type="number"
        libelle="Aller à la page"
        libelleCache
        enterKeyHint="go"
        value={saisie ?? page}
        disabled={total === null}
        onChange={(e) => setSaisie(e.target.value)}
        onBlur={() => {
          // Merely passing through the field must not move anything: going to the current page
          // would scroll back to its top.
          if (saisie !== null) aller(saisie);
          // The field shows the real page again, also when the number typed was not one the
          // document has.
          setSaisie(null);
        }}
        className="w-18 *:text-center *:font-semibold"
      />
      <span className="whitespace-nowrap text-muted">/ {total ?? '…'}</span>
      <span role="status" className="sr-only">
        {total !== null && `${page} sur ${total}`}
      </span>
      <BoutonIcone
        icone={ChevronDown}
        title="Page suivante"
        disabled={total === null || page >= total}
        onClick={() => aller(page + 1)}
      />
    </form>
  );
}

interface VueProps {
  vue: View;
  /**
   * The scale in effect. It can differ from vue.scale, since choosing a fit sends the fit alone
   * and leaves the last zoom in there.
   */
  echelle: number;
  zoomer: (sens: 1 | -1) => void;
  /**
   * Takes just the parts that change; the parent keeps the others.
   */
  changer: (vue: Partial<View>) => void;
  plein: boolean;
  basculerPlein: () => void;
}

/** How large the pages are, and which way up. */
export function OutilsDeVue({ vue, echelle, zoomer, changer, plein, basculerPlein }: VueProps) {
  const [tours, setTours] = useState(false);
  const tourner = (degres: number) => {
    // Stays from 0 to 359, because only positive turns are added: a quarter to the left is 270, so
    // from 90 it gives 360, thus 0. With -90 the remainder could be negative.
    changer({ rotation: (vue.rotation + degres) % 360 });
    setTours(false);
  };
  return (
    <div className="flex flex-wrap items-center justify-center gap-x-1 sm:gap-x-2">
      <BoutonIcone icone={ZoomOut} title="Zoom −" aria-label="Zoom moins" onClick={() => zoomer(-1)} />
      <span role="status" className="min-w-11 text-center text-sm whitespace-nowrap max-[22rem]:hidden">
        {Math.round(echelle * 100)} %
      </span>
      <BoutonIcone icone={ZoomIn} title="Zoom +" aria-label="Zoom plus" onClick={() => zoomer(1)} />
      <Outil
        icone={MoveHorizontal}
        mot="Largeur"
        title="Adapter à la largeur"
        aria-pressed={vue.fit === 'width'}
        onClick={() => changer({ fit: 'width' })}
      />
      <Outil
        icone={RectangleVertical}
        mot="Page"
        title="Adapter à la page"
        aria-pressed={vue.fit === 'page'}
        onClick={() => changer({ fit: 'page' })}
      />
      <div
        className="relative"
        onBlur={(e) => {
          // Blur events reach this wrapper from the elements within it. Going from the button to
          // an entry of the menu keeps it open; it closes when the focus goes elsewhere or
          // nowhere, where relatedTarget is null.
          if (!e.currentTarget.contains(e.relatedTarget)) setTours(false);
        }}
      >
        <Outil icone={RotateCwSquare} mot="Tourner" aria-expanded={tours} onClick={() => setTours(!tours)} />
        {tours && (
          <div className="absolute end-0 bottom-full z-1 mb-2 max-sm:mb-16 animate-fade rounded-card bg-surface py-1 shadow-float max-sm:-end-16">
            {TOURS.map(({ icone, degres, texte, nom }) => (
              <EntreeMenu key={degres} icone={icone} aria-label={nom} onClick={() => tourner(degres)}>
                {texte}
              </EntreeMenu>
            ))}
          </div>
        )}
      </div>
      <Outil
        icone={plein ? Minimize : Maximize}
        mot="Plein écran"
        title={plein ? 'Quitter le plein écran' : 'Plein écran'}
        onClick={basculerPlein}
      />
    </div>
  );
}

/**
 * Stands below the component that uses it, which works because it is read when the menu is
 * rendered, after the whole module has run. The degrees are clockwise and serve as keys, so no two
 * may be equal.
 */
const TOURS = [
  { icone: RotateCcwSquare, degres: 270, texte: 'Tourner à gauche (90°)', nom: 'Tourner le document à gauche' },
  { icone: RotateCwSquare, degres: 90, texte: 'Tourner à droite (90°)', nom: 'Tourner le document à droite' },
  { icone: ArrowDownUp, degres: 180, texte: 'Retourner (180°)', nom: 'Retourner le document' },
];
