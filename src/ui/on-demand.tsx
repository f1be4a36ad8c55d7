import { createElement, use, type ComponentType } from 'react';

export { sansRelache } from '../core/client/essential-code';

type Module<P> = { default: ComponentType<P> };

/**
 * A screen whose code is loaded when it is first shown, inside a Suspense boundary, or before by `precharger`.
 * What was loaded before is drawn at once, where React's `lazy` would show the waiting text for a third of a second.
 */
export function surDemande<P extends object>(importer: () => Promise<Module<P>>) {
  let module: Module<P> | null = null;
  let attente: Promise<Module<P>> | null = null;

  function Ecran(props: P) {
    const pret = module && !attente ? module : use((attente ??= importer()));
    return createElement(pret.default, props);
  }
  /** When it fails, showing the screen tries again. */
  function precharger(): Promise<void> {
    return importer().then(
      (charge) => {
        module = charge;
      },
      () => {},
    );
  }
  return Object.assign(Ecran, { precharger });
}
