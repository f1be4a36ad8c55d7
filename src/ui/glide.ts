/** Scrolls to an element in one sweep, or at once for who wants nothing to move. */
export function glisserVers(element: Element, block: ScrollLogicalPosition): void {
  const sansMouvement = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  element.scrollIntoView({ behavior: sansMouvement ? 'auto' : 'smooth', block });
}
