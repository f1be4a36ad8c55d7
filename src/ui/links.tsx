import { createContext, useContext, type AnchorHTMLAttributes, type MouseEvent, type Ref } from 'react';
import { useLangueAppli, useTextesAppli } from '../l10n/shell/langue-appli';
import { allerA } from '../phone/navigation';
import { boutonSecondPetit } from './classes';

type Href = string | { pathname?: string; query?: Record<string, string> };

/** Hosted pages were written against a router with these operations; here every move is the shell's. */
export const ROUTEUR_APPLI = {
  push: (chemin: string) => allerA(chemin),
  replace: (chemin: string) => allerA(chemin),
  back() {},
  forward() {},
  refresh() {},
  prefetch() {},
};

export function useRouteurAppli(): typeof ROUTEUR_APPLI {
  return ROUTEUR_APPLI;
}

export function cheminDeHref(href: Href): string {
  if (typeof href === 'string') return href;
  const chemin = href.pathname || '/';
  return href.query ? `${chemin}?${new URLSearchParams(href.query)}` : chemin;
}

interface LienProps extends Omit<AnchorHTMLAttributes<HTMLAnchorElement>, 'href'> {
  href: Href;
  prefetch?: boolean;
  replace?: boolean;
  scroll?: boolean;
  ref?: Ref<HTMLAnchorElement>;
}

/** A link to a place of the app, drawn as an ordinary one. */
export function LienAppli({
  href,
  prefetch: _prefetch,
  replace: _replace,
  scroll: _scroll,
  onClick,
  ...reste
}: LienProps) {
  const chemin = cheminDeHref(href);

  function suivre(evenement: MouseEvent<HTMLAnchorElement>) {
    onClick?.(evenement);
    if (evenement.defaultPrevented) return;
    evenement.preventDefault();
    allerA(chemin);
  }

  return <a {...reste} href={chemin} onClick={suivre} />;
}

/** For what only the office can do. */
export function LienBureau() {
  const langue = useLangueAppli();
  return (
    <LienAppli href={`/${langue}/support`} className={boutonSecondPetit}>
      {useTextesAppli().contacterBureau}
    </LienAppli>
  );
}

/** The id of what the shell's link to a hosted page names. */
export const FocusContext = createContext<string | null>(null);

/** Hosted pages are opened with no other parameters. */
export function useParametresRecherche(): URLSearchParams {
  const focus = useContext(FocusContext);
  return new URLSearchParams(focus ? { focus } : {});
}

export function useParametresRoute(): { locale: string } {
  return { locale: useLangueAppli() };
}
