/** In one sweep, or at once for who wants nothing to move. */
export const glissement = (): ScrollBehavior =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches ? 'auto' : 'smooth';

export function glisserVers(element: Element, block: ScrollLogicalPosition): void {
  element.scrollIntoView({ behavior: glissement(), block });
}
