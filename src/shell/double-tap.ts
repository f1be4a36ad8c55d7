/** What a tap acts on: a label's field, or the link or button that was hit. */
function commande(touche: Element): Element | null {
  return touche.closest('label')?.control ?? touche.closest('a, button, summary, input, select, textarea');
}

/** What a second tap would only take back: a trembling hand could never open a record, nor keep what it chose. */
const BASCULES = 'summary, [aria-pressed], [aria-expanded], [type=checkbox], [type=radio]';

/**
 * The second tap of a double tap counts only on the control that got the first. What opened meanwhile has often put
 * another one under the finger: the week before, or an alert that nobody has read. Gives a remover.
 */
export function ecarterSecondsAppuis(): () => void {
  let premiere: Element | null = null;
  const entendre = (appui: MouseEvent) => {
    const touchee = commande(appui.target as Element);
    if (appui.detail < 2) premiere = touchee;
    else if (touchee !== premiere || touchee?.matches(BASCULES)) {
      appui.preventDefault();
      appui.stopPropagation();
    }
  };
  window.addEventListener('click', entendre, true);
  return () => window.removeEventListener('click', entendre, true);
}
