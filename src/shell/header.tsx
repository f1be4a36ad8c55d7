/*
 * Draws the bar at the top of the shell: brand, the user's name and role, and the controls that
 * suit the role. Signing out takes the longest path: unsent writes get a last try, the user is
 * asked if something still stands in the way, and only then does the caller's `sortir` run.
 */
import { LoaderCircle, LogOut } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../core/auth/auth-user';
import { wait } from '../core/client/query';
import { isBrowserOffline } from '../core/offline/offline-status';
import { hasUnsentWrites } from '../core/offline/outbox';
import { flushOutbox } from '../core/offline/replay';
import { nomDe } from '../core/people/full-name';
import { NOMS_LANGUES } from '../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../l10n/shell/langue-appli';
import { useChangerLangue } from '../l10n/shell/langue-du-compte';
import { boutonIcone } from '../ui/classes';
import { confirmer } from '../ui/confirm';
import { ChoixLangue } from '../ui/language-select';
import { LogoAppli, NomMarque } from './brand';
import { initialsOf } from './initials';

interface Props {
  utilisateur: AuthUser;
  /**
   * The office gets its initials as plain text instead of a profile button, and no language
   * choice; a teacher keeps the profile button but has no language choice either.
   */
  bureau: boolean;
  /** Stays in view while the page scrolls. */
  fixe: boolean;
  ouvrirProfil: () => void;
  /**
   * Awaited by the button, which stays disabled until it settles.
   */
  sortir: () => Promise<void>;
}

export function EnTete({ utilisateur, bureau, fixe, ouvrirProfil, sortir }: Props) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const changerLangue = useChangerLangue(utilisateur);
  const { firstName, lastName, role } = utilisateur;
  const nom = nomDe(utilisateur);
  // A role without a label of its own is shown with the office's.
  const roleLabel = t.roles[role in t.roles ? (role as keyof typeof t.roles) : 'bureau'];
  const initiales = initialsOf(firstName, lastName);
  const rond =
    'grid size-9 place-items-center rounded-full bg-blue-soft text-[min(0.8125rem,5vw)] font-semibold text-blue-ink';
  // From a height of 34rem the sticky offset is 0. At 33rem it is (33 − 34) × 4 = −4rem, so the
  // bar may slide that far out of view; keyboard focus inside it sets the offset back to 0.
  return (
    // Where the letters are large for the screen, it scrolls away with the page.
    <header
      className={`${fixe ? 'sticky top-[min(0px,calc((100dvh-34rem)*4))] has-focus-visible:top-0' : 'relative'} z-10 border-b border-line bg-surface pt-[env(safe-area-inset-top)]`}
    >
      <div className="mx-auto flex min-h-15 max-w-4xl flex-wrap items-center justify-end gap-2 px-4 py-1.5">
        <LogoAppli />
        <div className="min-w-0 flex-1 basis-20">
          {/* On the narrowest phones the logo says it: the role needs the line. */}
          <p className="flex max-h-lh flex-wrap items-baseline gap-x-2 overflow-hidden text-xs text-muted max-[23rem]:hidden">
            <NomMarque latin="font-medium" />
          </p>
          {/* A long name is cut; the role goes below it before that. */}
          <p className="flex flex-wrap items-baseline gap-x-1.5">
            <b dir="auto" className="max-w-max grow basis-40 truncate">
              {nom}
            </b>
            <span className="text-sm text-muted">{roleLabel}</span>
          </p>
        </div>
        {!bureau && role !== 'teacher' && (
          <ChoixLangue choisir={changerLangue}>
            <span className="text-sm text-muted uppercase lg:hidden">{langue}</span>
            <span className="hidden text-sm text-muted lg:inline">{NOMS_LANGUES[langue]}</span>
          </ChoixLangue>
        )}
        {bureau ? (
          <span title={nom} className={rond}>
            {initiales}
          </span>
        ) : (
          <button type="button" title={t.profil} onClick={ouvrirProfil} className={boutonIcone}>
            <span aria-hidden className={rond}>
              {initiales}
            </span>
            <span className="sr-only">{t.profil}</span>
          </button>
        )}
        <Sortie sortir={sortir} />
      </div>
    </header>
  );
}

const DERNIER_ENVOI_MS = 3_000;

/** Whether writes still wait on this phone, after a last try to send them. */
async function resteAEnvoyer(): Promise<boolean> {
  // The wait puts a limit on the sign-out, not on the sending: when it wins the race, the flush
  // isn't cancelled and goes on.
  if (await hasUnsentWrites()) await Promise.race([flushOutbox('logout'), wait(DERNIER_ENVOI_MS)]);
  // Asked afresh, since the race doesn't tell whether the flush or the wait ended it.
  return hasUnsentWrites();
}

/** On a slow network it takes some seconds. */
function Sortie({ sortir }: { sortir: () => Promise<void> }) {
  const t = useTextesAppli();
  const [occupe, setOccupe] = useState(false);

  async function quitter() {
    // Disables the button before the first wait, so that a second tap can't start another
    // sign-out.
    setOccupe(true);
    try {
      const { titre, sansReseau, sansEnvoi } = t.sortie;
      // The two reasons are independent. Offline with unsent writes gives both sentences in a
      // single question; online with nothing left to send gives none, and the user leaves without
      // being asked.
      const suites = [isBrowserOffline() && sansReseau, (await resteAEnvoyer()) && sansEnvoi].filter(Boolean);
      const question = { titre, texte: suites.join(' '), bouton: t.seDeconnecter };
      if (suites.length === 0 || (await confirmer(question))) await sortir();
    } finally {
      // Reached as well when the user declines or `sortir` fails: the button can then be used
      // again.
      setOccupe(false);
    }
  }

  return (
    <button
      type="button"
      title={t.seDeconnecter}
      aria-label={t.seDeconnecter}
      disabled={occupe}
      onClick={quitter}
      className={`${boutonIcone} -me-2`}
    >
      {occupe ? <LoaderCircle className="animate-spin" /> : <LogOut className="rtl:-scale-x-100" />}
    </button>
  );
}
