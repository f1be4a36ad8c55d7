import { createContext, use, useContext, useMemo, useState } from 'react';
import type { ReactNode } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import type { Langue } from '../langue';
import { useLangueAppli } from '../shell/langue-appli';
import { useChangerLangue } from '../shell/langue-du-compte';
import { chargerDictionnaire, chargerNonLus, texteDuSite, type CleDuSite } from './dictionary';

export interface LangContextValue {
  /** The text of a dictionary key. */
  t: (cle: CleDuSite) => string;
  setLang: (langue: Langue) => void;
}

export const LangContext = createContext<LangContextValue>({
  t: (cle) => cle,
  setLang: () => {},
});

/** The web site's texts for hosted pages, in the shell's language. */
export function LangProvider({ children }: { children: ReactNode }) {
  const langue = useLangueAppli();
  const setLang = useChangerLangue(useAuth().user);
  const [complet, setComplet] = useState(false);
  const valeur = useMemo(() => {
    function t(cle: string): string {
      const texte = texteDuSite(cle, langue);
      if (texte === undefined && !complet) void chargerNonLus().then(() => setComplet(true));
      return texte ?? cle;
    }
    return { t, setLang };
  }, [langue, setLang, complet]);
  return <LangContext value={valeur}>{children}</LangContext>;
}

export function useLang(): LangContextValue {
  return useContext(LangContext);
}

/** For the host of a page, inside its Suspense boundary: what it holds is drawn once `t` has the texts it needs. */
export function DictionnairePret({ children }: { children: ReactNode }) {
  use(chargerDictionnaire(useLangueAppli()));
  return children;
}
