import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { glisserVers } from './glide';
import { useParametresRecherche } from './links';

const DUREE_EN_VUE_MS = 6_000;
/** The target keeps some room above it when it is scrolled to. */
const CIBLE = 'scroll-mt-28 transition duration-500';

type Id = string | number | null | undefined;

/** The thing that a page's address names ("focus", "tab"): it is scrolled to once, and stands out for some seconds. */
export function useFocusTarget() {
  const parametres = useParametresRecherche();
  const focusId = parametres.get('focus') || null;
  const focusTab = parametres.get('tab') || null;
  const [active, setActive] = useState(focusId !== null);
  const atteint = useRef<string | null>(null);

  useEffect(() => {
    setActive(focusId !== null);
    if (focusId === null) {
      atteint.current = null;
      return;
    }
    const minuteur = setTimeout(() => setActive(false), DUREE_EN_VUE_MS);
    return () => clearTimeout(minuteur);
  }, [focusId]);

  function montrer(element: HTMLElement | null): void {
    if (!element || atteint.current === focusId) return;
    atteint.current = focusId;
    requestAnimationFrame(() => glisserVers(element, 'center'));
  }

  const isFocused = (id: Id) => focusId !== null && id !== null && id !== undefined && String(id) === focusId;
  const props = (id: Id, eclat: string) =>
    isFocused(id)
      ? { ref: montrer, className: active ? `${CIBLE} ${eclat}` : CIBLE, 'data-focus-target': 'true' }
      : { className: '' };

  return {
    focusId,
    focusTab,
    active,
    isFocused,
    /** For a card. */
    focusProps: (id: Id) => props(id, 'bg-amber-soft/60 ring-4 ring-amber-line ring-offset-2'),
    /** For the row of a table. */
    rowFocusProps: (id: Id) => props(id, 'bg-amber-soft ring-2 ring-amber-line ring-inset'),
    /** The user has seen it. */
    clearFocus(): void {
      const adresse = new URL(window.location.href);
      if (!adresse.searchParams.has('focus')) return;
      adresse.searchParams.delete('focus');
      window.history.replaceState(window.history.state, '', adresse);
      setActive(false);
    },
  };
}

/** Opens what the address names, once it is known by its id: who has closed it isn't shown it again at every read. */
export function useOuvrirUneFois(id: string | null | undefined, ouvrir: () => void): void {
  const ouvert = useRef<string>(null);
  const ouvrirIci = useEffectEvent(ouvrir);
  useEffect(() => {
    if (!id || ouvert.current === id) return;
    ouvert.current = id;
    ouvrirIci();
  }, [id]);
}
