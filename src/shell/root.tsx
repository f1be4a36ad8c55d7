/*
 * Chooses between splash, sign-in and shell from what `useAuth` reports. The shell's code is
 * loaded on demand, and the sign-in screen is given `preparerAppli` to fetch it early; the splash
 * covers what wait remains.
 */
import { Suspense, useEffect } from 'react';
import { useAuth } from '../core/auth/auth-context';
import { loadSignedInCode } from '../core/auth/sign-in';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { garderLeFocus } from '../ui/keep-focus';
import { rienAPrecharger, surDemande } from '../ui/on-demand';
import { LogoAppli } from './brand';
import { rendreAppareil } from './device/push-token';
import { LoginScreen } from './sign-in/login-screen';

const AppShell = surDemande(() => import('./app-shell'));

/** Loads what a signed-in user needs, before anybody waits for it. */
export async function preparerAppli(): Promise<void> {
  // `allSettled` doesn't reject when one of the two fails, so a failed preload disturbs nobody
  // here.
  if (!rienAPrecharger()) await Promise.allSettled([AppShell.precharger(), loadSignedInCode()]);
}

/** The splash while the user is being restored, then the shell of that user, or the way in. */
export function RootSwitch() {
  const { user, isLoading } = useAuth();
  // While the user is being restored `user` may still be empty, which must not count as signed
  // out.
  const personne = !user && !isLoading;
  useEffect(garderLeFocus, []);
  useEffect(() => {
    if (!personne) return;
    void rendreAppareil();
    // Tries again whenever the network returns, until somebody signs in.
    window.addEventListener('online', rendreAppareil);
    return () => window.removeEventListener('online', rendreAppareil);
  }, [personne]);

  if (isLoading) return <EcranChargement />;
  if (!user) return <LoginScreen preparer={preparerAppli} />;
  // The key gives another user a new shell, with nothing left of the previous one's state.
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
