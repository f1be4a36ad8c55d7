/**
 * Finds a place for the focus when what had it is gone: a step of a dialog, a tile that opened a page, a line of a list.
 * The web view would forget it, and who hears the app or uses keys would begin again at its top, in silence. The title of
 * the dialog, the section or the page takes it, as soon as there is one. What was only off until an answer came has it
 * again. Gives the function that ends it.
 */
export function garderLeFocus(): () => void {
  /** What had the focus last, with all that was around it. */
  let chemin: Element[] = [];
  /** The same of what opened a dialog. */
  const ouvreurs = new WeakMap<Element, Element[]>();
  /** Lost the focus by being switched off, by itself or with its form. */
  let eteint: HTMLElement | null = null;

  function noter({ target }: FocusEvent) {
    eteint = null;
    const avant = chemin;
    chemin = [];
    for (let element = target as Element | null; element; element = element.parentElement) chemin.push(element);
    const dialogue = chemin.find(estDialogue);
    if (dialogue && !avant.includes(dialogue) && !ouvreurs.has(dialogue)) ouvreurs.set(dialogue, avant);
  }
  function quitter({ target }: FocusEvent) {
    eteint = (target as HTMLElement).matches(':disabled') ? (target as HTMLElement) : null;
  }
  /** Who has touched something else since is no longer there. */
  function oublier() {
    eteint = null;
  }
  function retrouver() {
    const actif = document.activeElement;
    if ((actif && actif !== document.body) || !chemin[0]) return;
    if (eteint?.isConnected && !eteint.matches(':disabled')) boutonDe(eteint).focus({ preventScroll: true });
    if (chemin[0].isConnected) return;
    const ferme = chemin.findLast((element) => estDialogue(element) && !element.isConnected);
    const depart = (ferme && ouvreurs.get(ferme)) || chemin;
    titreAutourDe(depart.find((element) => element.isConnected))?.focus({ preventScroll: true });
  }

  const observateur = new MutationObserver(retrouver);
  document.addEventListener('focusin', noter);
  document.addEventListener('focusout', quitter);
  document.addEventListener('pointerdown', oublier);
  observateur.observe(document.body, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  return () => {
    document.removeEventListener('focusin', noter);
    document.removeEventListener('focusout', quitter);
    document.removeEventListener('pointerdown', oublier);
    observateur.disconnect();
  };
}

/** A field would open the phone's keyboard over what has just been said: the button that sends its form has the focus. */
function boutonDe(element: HTMLElement): HTMLElement {
  const formulaire = element.matches('button') ? null : element.closest('form');
  return formulaire?.querySelector<HTMLElement>('button:not([type=button])') ?? element;
}

const estDialogue = (element: Element) => element.matches('dialog');

function titreAutourDe(element: Element | undefined): HTMLElement | null {
  const cadre = element?.closest('dialog, section, main') ?? document.querySelector('main');
  if (!cadre) return null;
  const page = cadre.matches('main');
  const titre = cadre.querySelector<HTMLElement>(page ? 'h1' : 'h1, h2, h3');
  if (!titre) return page ? null : titreAutourDe(cadre.parentElement ?? undefined);
  titre.tabIndex = -1;
  return titre;
}
