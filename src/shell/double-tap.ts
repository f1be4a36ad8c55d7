/** What a tap acts on: a label's field, or the link or button that was hit. */
function commande(touche: Element): Element | null {
  return touche.closest('label')?.control ?? touche.closest('a, button, summary, input, select, textarea');
}

/** What a second tap would only take back: a trembling hand could never open a record, nor keep what it chose. */
const BASCULES = 'summary, [aria-pressed], [aria-expanded], [type=checkbox], [type=radio]';
/** A slow phone shows late what a tap has opened: the next one was still meant for what stood there before. */
const ATTENTE_MS = 500;

/**
 * The second tap of a double tap counts only on the control that got the first, while it does the same. What opened
 * meanwhile has often put another one under the finger: the week before, a way to pay, an alert that nobody has read.
 * Gives a remover.
 */
export function ecarterSecondsAppuis(): () => void {
  let premiere: Element | null = null;
  let mots: string | null | undefined;
  let dialogue: Element | null = null;
  let endroit: string | null = null;
  /** Lies for a moment over the place of the last tap when a dialog opens, goes on to its next step, or closes. */
  const garde = document.createElement('i');
  garde.onmousedown = (appui) => appui.preventDefault(); // the focus stays where it is
  let minuteur: ReturnType<typeof setTimeout>;

  const entendre = (appui: MouseEvent) => {
    const touche = appui.target as Element;
    if (touche === garde) return;
    endroit = appui.detail > 0 ? `left:${appui.clientX}px;top:${appui.clientY}px` : null; // else it was a key
    const touchee = commande(touche);
    const ici = touche.closest('dialog');
    const manquee = premiere === null && dialogue === ici; // the first went beside it, and nothing has opened
    if (appui.detail < 2 || manquee) {
      [premiere, mots, dialogue] = [touchee, touchee?.textContent, ici];
    } else if (touchee !== premiere || touchee?.textContent !== mots || touchee?.matches(BASCULES)) {
      appui.preventDefault();
      appui.stopPropagation();
    }
  };
  const couvrir = ({ target }: FocusEvent) => {
    const vise = target as Element;
    const ici = vise.closest('dialog');
    const nouveau = ici !== dialogue || (ici && vise.matches('h2')); // its title has the focus at its next step
    if (!endroit || !nouveau) return;
    garde.style.cssText = `position:fixed;z-index:99;width:3rem;height:3rem;translate:-50% -50%;${endroit}`;
    (ici ?? document.body).append(garde);
    queueMicrotask(() => (endroit = null)); // the dialog that takes this one's place opens at the same moment
    clearTimeout(minuteur);
    minuteur = setTimeout(() => garde.remove(), ATTENTE_MS);
  };
  window.addEventListener('click', entendre, true);
  window.addEventListener('focusin', couvrir);
  return () => {
    window.removeEventListener('click', entendre, true);
    window.removeEventListener('focusin', couvrir);
  };
}
