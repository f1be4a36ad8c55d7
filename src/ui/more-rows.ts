import { flushSync } from 'react-dom';

/**
 * Shows more rows of a list, and goes on at the first of them: who hears the app or uses keys is already below it.
 *
 *   <button onClick={() => montrerLaSuite(liste.current!, () => setTout(true))}>
 */
export function montrerLaSuite(liste: HTMLElement, montrer: () => void): void {
  const vus = liste.childElementCount;
  flushSync(montrer);
  const suite = liste.children[vus]?.querySelector<HTMLElement>('summary, a, h3');
  if (suite?.matches('h3')) suite.tabIndex = -1;
  suite?.focus();
}
