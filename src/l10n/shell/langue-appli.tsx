import { createContext, startTransition, useContext, useLayoutEffect, useMemo, useState } from 'react';
import type { ReactNode } from 'react';
import type { Langue } from '../langue';
import { creerChoixLangue, marquerPage, type ChoixLangue, type LangueCourante } from './langue-courante';
import type { TextesAppli } from './textes-fr';

export interface LangueAppliContextValue extends ChoixLangue {
  langue: Langue;
  textes: TextesAppli | null;
}

async function neRienFaire(): Promise<void> {}

export const LangueAppliContext = createContext<LangueAppliContextValue>({
  langue: 'fr',
  textes: null,
  choisir: neRienFaire,
  choisirSelonCompte: neRienFaire,
});

/** Holds the interface language with its texts. */
export function LangueAppliProvider({ premiere, children }: { premiere: LangueCourante; children: ReactNode }) {
  const [courante, setCourante] = useState(premiere);
  const [choix] = useState(() =>
    // A transition: an open hosted page stays as it is until its own texts are there too.
    creerChoixLangue((nouvelle) =>
      // The account mostly asks for the language that is there already: nothing is then drawn again.
      startTransition(() => setCourante((avant) => (avant.langue === nouvelle.langue ? avant : nouvelle))),
    ),
  );
  useLayoutEffect(() => marquerPage(courante.langue), [courante]);
  const valeur = useMemo(() => ({ ...courante, ...choix }), [courante, choix]);
  return <LangueAppliContext value={valeur}>{children}</LangueAppliContext>;
}

export function useLangueAppli(): Langue {
  return useContext(LangueAppliContext).langue;
}

/** Fails where the texts can't be had: the caller says so. */
export function useChoisirLangue(): (langue: Langue) => Promise<void> {
  return useContext(LangueAppliContext).choisir;
}

export function useTextesAppli(): TextesAppli {
  const { textes } = useContext(LangueAppliContext);
  if (!textes) throw new Error('useTextesAppli: no LangueAppliProvider above');
  return textes;
}
