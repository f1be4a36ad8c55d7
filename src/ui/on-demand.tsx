import { createElement, use, type ComponentType } from 'react';
import { sansRelache } from '../core/client/essential-code';
import { surTelephone } from '../phone/phone';
import { PartieManquante } from './missing-part';

type Module<P> = { default: ComponentType<P> };

/** Asked for a file without network, most browsers take it for missing until the page is loaded anew. */
export const rienAPrecharger = () => !navigator.onLine && !surTelephone();

/**
 * A screen whose code is loaded when it is first shown, inside a Suspense boundary, or before by `precharger`.
 * What was loaded before is drawn at once, where React's `lazy` would show the waiting text for a third of a second.
 */
export function surDemande<P extends object>(importer: () => Promise<Module<P>>) {
  const attendu = sansRelache(importer);
  let module: Module<P> | null = null;
  let attente: Promise<Module<object> | Module<P>> | null = null;

  function Ecran(props: P) {
    const pret = module && !attente ? module : use((attente ??= attendu().catch(() => ({ default: PartieManquante }))));
    return createElement(pret.default as ComponentType<P>, props);
  }
  /** Nobody waits for it yet: when it fails, showing the screen tries again. */
  async function precharger(): Promise<void> {
    if (rienAPrecharger()) return;
    await importer().then(
      (charge) => {
        module = charge;
      },
      () => {},
    );
  }
  return Object.assign(Ecran, { precharger });
}
