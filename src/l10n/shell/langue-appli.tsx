import {
  createContext,
  startTransition,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import type { ReactNode } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import { keep, readKept } from '../../core/client/device-storage';
import type { Langue } from '../langue';
import {
  creerChoixLangue,
  langueInitiale,
  marquerPage,
  type ChoixLangue,
  type LangueCourante,
} from './langue-courante';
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

/** Holds the interface language with its texts; shows nothing for the instant that the first texts take. */
export function LangueAppliProvider({ children }: { children: ReactNode }) {
  const [courante, setCourante] = useState<LangueCourante | null>(null);
  const [choix] = useState(() =>
    // A transition: an open hosted page stays as it is until its own texts are there too.
    creerChoixLangue((nouvelle) =>
      // The account mostly asks for the language that is there already: nothing is then drawn again.
      startTransition(() => setCourante((avant) => (avant?.langue === nouvelle.langue ? avant : nouvelle))),
    ),
  );
  const langue = courante?.langue;

  useEffect(() => {
    void choix.choisir(langueInitiale(readKept('appli_langue'), navigator.language));
  }, [choix]);
  useLayoutEffect(() => {
    if (langue) marquerPage(langue);
  }, [langue]);

  const valeur = useMemo(() => courante && { ...courante, ...choix }, [courante, choix]);
  return valeur && <LangueAppliContext value={valeur}>{children}</LangueAppliContext>;
}

export function useLangueAppli(): Langue {
  return useContext(LangueAppliContext).langue;
}

export function useChoisirLangue(): (langue: Langue) => void {
  return useContext(LangueAppliContext).choisir;
}

export function useTextesAppli(): TextesAppli {
  const { textes } = useContext(LangueAppliContext);
  if (!textes) throw new Error('useTextesAppli: no LangueAppliProvider above');
  return textes;
}

/** Sets the interface to the language of the signed-in account; teachers always read Arabic. */
export function useAppliquerLangueDuCompte({ id, role }: Pick<AuthUser, 'id' | 'role'>): void {
  const { choisir, choisirSelonCompte } = useContext(LangueAppliContext);
  useEffect(() => {
    if (role === 'teacher') void choisir('ar');
    if (role !== 'student' && role !== 'parent') return;
    let monte = true;
    const lecture = backendClient
      .from('profiles')
      .select('preferred_lang, country, timezone')
      .eq('id', id)
      .maybeSingle()
      .then(({ data }) => (monte ? data : null));
    void choisirSelonCompte(lecture);
    return () => {
      monte = false;
    };
  }, [id, role, choisir, choisirSelonCompte]);
}

/** The user's own choice: it switches the interface at once and is kept with the account. */
export function useChangerLangue(user: Pick<AuthUser, 'id'> | null): (langue: Langue) => void {
  const choisir = useChoisirLangue();
  const id = user?.id;
  return useCallback(
    (langue) => {
      choisir(langue);
      keep('app_lang', langue);
      if (id) void backendClient.from('profiles').update({ preferred_lang: langue }).eq('id', id).then();
    },
    [choisir, id],
  );
}
