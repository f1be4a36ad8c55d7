/*
 * Finds the component for a web site path and draws it inside the app with its frame, dictionary
 * and focus. An unknown path and a page that fails while drawing both lead to a notice with a
 * button to the web site. The exception is a failure with the code 'incomplete', which gets its
 * own notice.
 */
import { ExternalLink, TriangleAlert } from 'lucide-react';
import { Component, createElement, Suspense, type ReactNode } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { failureOf } from '../../core/client/failure';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { DictionnairePret } from '../../l10n/site/lang-provider';
import { pontNatif } from '../../phone/pont-natif';
import { boutonPrincipal } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { FocusContext } from '../../ui/links';
import { PartieAttendue } from '../../ui/list-state';
import { PartieManquante } from '../../ui/missing-part';
import { CadrePageDuSite } from '../../ui/site-frame';
import { composantPageDuSite } from './site-pages';

interface Props {
  chemin: string;
  /** What the page shows first. */
  focus?: string | null;
  /** A parent views this child. */
  identite?: AuthUser;
}

/** A page of the web site, drawn inside the shell. */
export function PageDuSite({ chemin, focus = null, identite }: Props) {
  const Ecran = composantPageDuSite(chemin);
  if (!Ecran) return <PagePanne chemin={chemin} />;
  // The key gives each path a fresh guard; without it, a failure on one page would still hide the
  // next. The guard stands outside Suspense, so it also catches a page whose code fails to load.
  return (
    <GardePageDuSite key={chemin} secours={<PagePanne chemin={chemin} />}>
      <CadrePageDuSite identite={identite}>
        <Suspense fallback={<PartieAttendue />}>
          <FocusContext value={focus}>
            <DictionnairePret>{createElement(Ecran)}</DictionnairePret>
          </FocusContext>
        </Suspense>
      </CadrePageDuSite>
    </GardePageDuSite>
  );
}

/**
 * The path must begin with a slash, as it is joined straight to the language: 'fr' and '/my-files'
 * give '/fr/my-files'.
 */
function PagePanne({ chemin }: { chemin: string }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  return (
    <EmptyState
      icon={TriangleAlert}
      title={t.pagePanne}
      action={
        <button type="button" className={boutonPrincipal} onClick={() => pontNatif.ouvrirSite(`/${langue}${chemin}`)}>
          <ExternalLink />
          {t.ouvrirSurSite}
        </button>
      }
    />
  );
}

/** A page that can't be drawn doesn't take the shell with it. */
export class GardePageDuSite extends Component<{ secours: ReactNode; children: ReactNode }, { panne: unknown }> {
  state: { panne: unknown } = { panne: null };

  /**
   * React calls this when something below throws, and the returned state makes the next render
   * show a notice.
   */
  static getDerivedStateFromError(panne: unknown) {
    return { panne };
  }

  /**
   * Logs the kind of error only, leaving out its message.
   */
  componentDidCatch(erreur: unknown) {
    console.warn("[page du site] panne d'affichage :", erreur instanceof Error ? erreur.name : typeof erreur);
  }

  render() {
    const { panne } = this.state;
    if (!panne) return this.props.children;
    return failureOf(panne).code === 'incomplete' ? <PartieManquante /> : this.props.secours;
  }
}
