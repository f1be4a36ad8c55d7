import { useEffect, useEffectEvent, useRef } from 'react';

const EVENEMENT = 'nuvrel:annonce';
/** By then it has been heard, also when the dialog in which it was said has closed meanwhile. */
const DITE_MS = 6_000;

let derniere = { texte: '', langue: '', instant: -Infinity };

/** Has a screen reader say what an action led to: a text, or the words of an element that has just come. */
export function annoncer(quoi: string | HTMLElement): void {
  const [texte, langue] =
    typeof quoi === 'string' ? [quoi, ''] : [quoi.innerText, quoi.closest<HTMLElement>('[lang]')?.lang ?? ''];
  derniere = { texte, langue, instant: Date.now() };
  window.dispatchEvent(new Event(EVENEMENT));
}

/**
 * The place from which it is said: one at the sign-in, one in the shell, and one in each dialog, since nothing else is
 * heard while a dialog is open. It stands there before the words come, or they would be missed: above all that speaks when
 * it is first drawn. They are in sight already: here they are apart from the page's own text. `bientotFerme`: it would cut
 * off who is speaking, and the words are said from below it.
 */
export function Annonces({ bientotFerme = false }: { bientotFerme?: boolean }) {
  const place = useRef<HTMLDivElement>(null);
  const racine = useRef<ShadowRoot>(null);
  const ecrire = useEffectEvent((mots: HTMLElement) => {
    if (bientotFerme) return;
    mots.lang = derniere.langue;
    mots.textContent = derniere.texte;
  });
  useEffect(() => {
    const mots = document.createElement('p');
    racine.current ??= place.current!.attachShadow({ mode: 'closed' });
    racine.current.replaceChildren(mots);
    let minuteur: ReturnType<typeof setTimeout>;
    const dire = () => {
      mots.textContent = '';
      clearTimeout(minuteur);
      minuteur = setTimeout(() => ecrire(mots), 100); // the same words again are news, too
    };
    window.addEventListener(EVENEMENT, dire);
    return () => {
      clearTimeout(minuteur);
      window.removeEventListener(EVENEMENT, dire);
      // The dialog has closed over its last words: they are said again from below it.
      if (Date.now() - derniere.instant < DITE_MS) window.dispatchEvent(new Event(EVENEMENT));
    };
  }, []);
  return <div ref={place} role="status" className="sr-only" />;
}
