import { useContext, useMemo, type ReactNode } from 'react';
import type { Langue } from '../langue';
import { LangueAppliContext } from './langue-appli';

/** Around what is written in one language, whoever reads it. The app's own words in it, such as a dialog's, stay the reader's. */
export function EnLangue({ langue, children }: { langue: Langue; children: ReactNode }) {
  const lecteur = useContext(LangueAppliContext);
  const valeur = useMemo(() => ({ ...lecteur, langue }), [lecteur, langue]);
  return <LangueAppliContext value={valeur}>{children}</LangueAppliContext>;
}
