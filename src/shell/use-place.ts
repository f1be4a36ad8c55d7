import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { AuthUser } from '../core/auth/auth-user';
import { cheminDeLien } from '../core/notifications/focus-links';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { suivreLesLiens } from '../phone/navigation';
import { pontNatif } from '../phone/pont-natif';
import { resolveAppLink } from './app-links';
import { ecrireProfilActif, personneChoisie } from './parents/active-profile';
import { lieuInitial, ouvrirSection, PERSONNE_MOI, suivreLien, type Lieu } from './place';
import { sectionsDuRole, type ShellSection } from './sections';

/** Where the user is, and the one way to go elsewhere. */
export function useLieu({ id, role }: AuthUser) {
  const parent = role === 'parent';
  const langue = useLangueAppli();
  const [lieu, setLieu] = useState(() => lieuInitial(parent));
  const present = useRef(lieu);
  const arrivee = useRef(false);

  function changer(suite: (avant: Lieu) => Lieu) {
    const avant = present.current;
    const apres = suite(avant);
    present.current = apres;
    setLieu(apres);
    // Written with every choice, so that leaving the parent's page later can't bring an older one back.
    if (parent && apres.personne && apres.personne !== avant.personne) {
      ecrireProfilActif(id, apres.personne === PERSONNE_MOI ? id : apres.personne);
    }
  }

  /** Every place is seen from its top, also the one that was open already. */
  function aller(suite: (avant: Lieu) => Lieu) {
    arrivee.current = true;
    changer(suite);
  }
  useLayoutEffect(() => {
    if (arrivee.current) window.scrollTo(0, 0);
    arrivee.current = false;
  }, [lieu]);

  function naviguer(lien: string) {
    const chemin = cheminDeLien(lien || '/');
    if (!chemin) return;
    // The parent's page stores whom the parent chose there.
    const choisie = parent && present.current.page === '/parent-dashboard' ? personneChoisie(id) : null;
    if (choisie) changer((avant) => ({ ...avant, personne: choisie }));
    const cible = resolveAppLink(chemin);
    if (cible.type === 'site') pontNatif.ouvrirSite(`/${langue}${cible.chemin}`);
    else aller((avant) => suivreLien(avant, cible, { parent, sections: sectionsDuRole(role) }));
  }

  const naviguerActuel = useRef(naviguer);
  useEffect(() => {
    naviguerActuel.current = naviguer;
  });
  useEffect(() => suivreLesLiens((chemin) => naviguerActuel.current(chemin)), []);

  return {
    lieu,
    naviguer,
    ouvrir: (section: ShellSection) => aller((avant) => ouvrirSection(avant, section)),
    choisir: (personne: string) => changer((avant) => ({ ...avant, personne })),
  };
}
