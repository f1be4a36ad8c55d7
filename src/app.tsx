import { createRoot } from 'react-dom/client';
import { AuthProvider } from './core/auth/auth-provider';
import { LangueAppliProvider } from './l10n/shell/langue-appli';
import { redirigerApiVersSite } from './phone/site-addresses';
import { RootSwitch } from './shell/root';

redirigerApiVersSite();

const racine = document.getElementById('racine');
if (racine) {
  createRoot(racine).render(
    <AuthProvider>
      <LangueAppliProvider>
        <RootSwitch />
      </LangueAppliProvider>
    </AuthProvider>,
  );
}
