import { createContext, useContext, useEffect, useRef, type ReactNode } from 'react';

const Marques = createContext<readonly string[]>([]);

/** Whether the form speaks of this field. */
export function useMarque(name: string | undefined): boolean {
  const marques = useContext(Marques);
  return name !== undefined && marques.includes(name);
}

interface Props {
  envoyer: () => unknown;
  /** The `name` of each field that the sentence under the form speaks of: they are marked, the first gets the focus. */
  marques?: readonly string[];
  children: ReactNode;
}

/**
 * Around the fields of a form and its button, also around a whole `Dialogue`. Enter sends it, the button needs no
 * `onClick`. It has no box of its own: what is inside lies as if it weren't there.
 *
 *   const manque = essaye ? probleme(brouillon) : null; // goes by itself once the fields are filled
 *   <Formulaire envoyer={envoyer} marques={manque?.champs}>
 */
export function Formulaire({ envoyer, marques = [], children }: Props) {
  const formulaire = useRef<HTMLFormElement>(null);
  const aViser = useRef(false);

  // No dependencies: the marks may come with an answer, long after the tap, and then still get the focus.
  useEffect(() => {
    const premier = aViser.current && formulaire.current?.querySelector<HTMLElement>('[aria-invalid=true]');
    const cible = premier && (premier.querySelector('input') ?? premier);
    if (!cible || cible.matches(':disabled')) return; // all is off until what was sent is over
    aViser.current = false;
    cible.focus();
  });

  return (
    <form
      ref={formulaire}
      noValidate
      className="contents"
      onInput={() => {
        aViser.current = false;
      }}
      onSubmit={(e) => {
        e.preventDefault();
        e.stopPropagation();
        aViser.current = true;
        void envoyer();
      }}
    >
      <Marques value={marques}>{children}</Marques>
    </form>
  );
}
