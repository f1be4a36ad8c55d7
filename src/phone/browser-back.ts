import type { ToucheRetour } from './phone';

const DESSUS = 'nuvrel:dessus';

/**
 * A browser's Back leaves an entry of its history. So the app has a second one above its own: Back comes to the lower one,
 * which takes the step and goes up again. There are never more than the two, however often the page is loaded anew.
 */
export const retourDuNavigateur: ToucheRetour = {
  surTouche(revenir) {
    history.scrollRestoration = 'manual'; // both show the same page: going from one to the other scrolls nothing
    // Browsers pass over entries that were made without a tap.
    const monter = () => history.state === DESSUS || history.pushState(DESSUS, '');
    window.addEventListener('click', monter, true);
    window.addEventListener('popstate', () => {
      if (history.state === DESSUS) return;
      if (revenir()) history.forward();
      else history.back();
    });
  },
};
