import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { AuthProvider } from './core/auth/auth-provider';
import { wait } from './core/client/query';
import { storedSignIn } from './core/client/stored-sign-in';
import { LangueAppliProvider } from './l10n/shell/langue-appli';
import { chargerPremiereLangue } from './l10n/shell/langue-courante';
import { ecouterRetour } from './phone/back-key';
import { redirigerApiVersSite } from './phone/site-addresses';
import { Panne, repartir } from './shell/restart';
import { preparerAppli, RootSwitch } from './shell/root';

const PATIENCE = 1_000;

/** Draws once all is there: the sign-in form, or the app of who is signed in. */
export async function ouvrir(): Promise<void> {
  redirigerApiVersSite();
  void ecouterRetour();
  const racine = document.getElementById('racine');
  if (!racine) return;
  // On a bad network the rest of the code may be long in coming: the splash says so.
  const appli = storedSignIn() && Promise.race([preparerAppli(), wait(PATIENCE)]);
  const langue = await chargerPremiereLangue();
  await appli;
  const enLangue = (ecran: ReactNode) => <LangueAppliProvider premiere={langue}>{ecran}</LangueAppliProvider>;
  const dessin = createRoot(racine, {
    onUncaughtError(erreur) {
      reportError(erreur);
      if (!repartir()) dessin.render(enLangue(<Panne />));
    },
  });
  dessin.render(<AuthProvider>{enLangue(<RootSwitch />)}</AuthProvider>);
}
