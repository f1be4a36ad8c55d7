import { Suspense } from 'react';
import { useAuth } from '../core/auth/auth-context';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { surDemande } from '../ui/on-demand';
import { LogoAppli } from './brand';
import { LoginScreen } from './sign-in/login-screen';

const REPRISE_MS = 3_000;

/** Without its code there is no app: on a bad network it is asked for until it comes. */
const chargerShell = (): Promise<typeof import('./app-shell')> =>
  import('./app-shell').catch(() => new Promise((suite) => setTimeout(suite, REPRISE_MS)).then(chargerShell));

const AppShell = surDemande(chargerShell);

/** The splash while the user is being restored, then the shell of that user, or the way in. */
export function RootSwitch() {
  const { user, isLoading } = useAuth();
  if (isLoading) return <EcranChargement />;
  if (!user) return <LoginScreen preparer={AppShell.precharger} />;
  return (
    <Suspense fallback={<EcranChargement />}>
      <AppShell key={user.id} utilisateur={user} />
    </Suspense>
  );
}

function EcranChargement() {
  const t = useTextesAppli();
  return (
    <div className="khatam flex min-h-dvh flex-col items-center justify-center gap-4 text-white">
      <LogoAppli className="size-20" />
      <p role="status" className="text-blue-line">
        {t.chargement}
      </p>
    </div>
  );
}
