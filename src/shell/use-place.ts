import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { AuthUser } from '../core/auth/auth-user';
import { AVANT_DE_CHARGER } from '../core/client/essential-code';
import { wait } from '../core/client/query';
import { forget, keep, readKeptRecord } from '../core/device-storage';
import { cheminDeLien } from '../core/notifications/focus-links';
import { dansLEspaceDe } from '../core/parents/student-space';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { lireDepart } from '../payments/checkout/left-to-pay';
import { allerA, suivreLesLiens } from '../phone/navigation';
import { pontNatif } from '../phone/pont-natif';
import { resolveAppLink } from './app-links';
import { LIEU_INITIAL, ouvrirSection, suivreLien, type Lieu } from './place';
import { sectionsDuRole, type ShellSection } from './sections';

/** How long a link that leaves the app waits for what is being saved. */
const ATTENTE_DEPART_MS = 2_000;

const GARDE = 'nuvrel:place';

/** Where this user was when the page had to be loaded anew. */
function lieuGarde(id: string): Lieu {
  const garde = readKeptRecord(GARDE, 'sessionStorage') as { id: string; lieu: Lieu } | null;
  return garde?.id === id ? garde.lieu : LIEU_INITIAL;
}

/** Where the user is, and the one way to go elsewhere. */
export function useLieu({ id, role }: AuthUser) {
  const langue = useLangueAppli();
  const [lieu, setLieu] = useState(() => lieuGarde(id));
  const arrivee = useRef(false);

  /** Every place is seen from its top, also the one that was open already. */
  function aller(suite: (avant: Lieu) => Lieu) {
    arrivee.current = true;
    setLieu(suite);
  }
  useLayoutEffect(() => {
    if (arrivee.current) window.scrollTo(0, 0);
    arrivee.current = false;
  }, [lieu]);

  useEffect(() => {
    forget(GARDE, 'sessionStorage');
    const garder = () => keep(GARDE, { id, lieu }, 'sessionStorage');
    window.addEventListener(AVANT_DE_CHARGER, garder);
    return () => window.removeEventListener(AVANT_DE_CHARGER, garder);
  }, [id, lieu]);

  /** Leaving the app would cut off what is still being saved: pass it as `enCours`. */
  async function naviguer(lien: string, enCours?: Promise<unknown>) {
    const chemin = cheminDeLien(lien || '/');
    if (!chemin) return;
    const cible = resolveAppLink(chemin, role);
    if (cible.type !== 'site') {
      return aller((avant) => suivreLien(avant, cible, { parent: role === 'parent', sections: sectionsDuRole(role) }));
    }
    await Promise.race([enCours, wait(ATTENTE_DEPART_MS)]);
    pontNatif.ouvrirSite(`/${langue}${cible.chemin}`);
  }

  const naviguerActuel = useRef(naviguer);
  useEffect(() => {
    naviguerActuel.current = naviguer;
  });
  useEffect(() => {
    // Back from the page of a payment, in the space for which it was.
    const eleve = lireDepart()?.eleve;
    if (eleve) allerA(dansLEspaceDe(eleve, '/my-payments'));
    return suivreLesLiens((chemin) => void naviguerActuel.current(chemin));
  }, [id]);

  const choisir = useCallback(
    (personne: string) => {
      // In another space, what a link named isn't meant any more; it is where the link opens the first one.
      setLieu((avant) => ({ ...avant, personne, focus: avant.personne ? null : avant.focus }));
      // The tab's record of whose space is open; the app itself has it here.
      keep('nuvrel-active-profile', { userId: id, activeProfileId: personne }, 'sessionStorage');
    },
    [id],
  );

  return {
    lieu,
    naviguer,
    ouvrir: (section: ShellSection) => aller((avant) => ouvrirSection(avant, section)),
    choisir,
  };
}
