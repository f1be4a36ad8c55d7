import { createContext, use, useContext, useMemo, useState } from 'react';
import type { ReactNode } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import { langueDonnees, type Langue, type LangueDonnees } from '../langue';
import { useLangueAppli } from '../shell/langue-appli';
import { useChangerLangue } from '../shell/langue-du-compte';
import { chargerDictionnaire, chargerNonLus, texteDuSite, type CleDuSite } from './dictionary';

export interface LangContextValue {
  /** The interface language. */
  langUI: Langue;
  /** The language of data and texts that have no Spanish. */
  lang: LangueDonnees;
  isRTL: boolean;
  /** The text of a dictionary key. */
  t: (cle: CleDuSite) => string;
  setLang: (langue: Langue) => void;
}

export const LangContext = createContext<LangContextValue>({
  langUI: 'fr',
  lang: 'fr',
  isRTL: false,
  t: (cle) => cle,
  setLang: () => {},
});

/** The language of hosted pages: always the shell's. */
export function LangProvider({ children }: { children: ReactNode }) {
  const langUI = useLangueAppli();
  const setLang = useChangerLangue(useAuth().user);
  const [complet, setComplet] = useState(false);
  const valeur = useMemo(() => {
    function t(cle: string): string {
      const texte = texteDuSite(cle, langUI);
      if (texte === undefined && !complet) void chargerNonLus().then(() => setComplet(true));
      return texte ?? cle;
    }
    return { langUI, lang: langueDonnees(langUI), isRTL: langUI === 'ar', t, setLang };
  }, [langUI, setLang, complet]);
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
