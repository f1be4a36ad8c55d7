/**
 * Finds a place for the focus when what had it is gone: a step of a dialog, a tile that opened a page, a line of a list.
 * The web view would forget it, and who hears the app or uses keys would begin again at its top, in silence. The title of
 * the dialog, the section or the page takes it, as soon as there is one. Gives the function that ends it.
 */
export function garderLeFocus(): () => void {
  /** What had the focus last, with all that was around it. */
  let chemin: Element[] = [];
  /** The same of what opened a dialog. */
  const ouvreurs = new WeakMap<Element, Element[]>();

  function noter({ target }: FocusEvent) {
    const avant = chemin;
    chemin = [];
    for (let element = target as Element | null; element; element = element.parentElement) chemin.push(element);
    const dialogue = chemin.find(estDialogue);
    if (dialogue && !avant.includes(dialogue) && !ouvreurs.has(dialogue)) ouvreurs.set(dialogue, avant);
  }
  function retrouver() {
    const actif = document.activeElement;
    if ((actif && actif !== document.body) || !chemin[0] || chemin[0].isConnected) return;
    const ferme = chemin.findLast((element) => estDialogue(element) && !element.isConnected);
    const depart = (ferme && ouvreurs.get(ferme)) || chemin;
    titreAutourDe(depart.find((element) => element.isConnected))?.focus({ preventScroll: true });
  }

  const observateur = new MutationObserver(retrouver);
  document.addEventListener('focusin', noter);
  observateur.observe(document.body, { childList: true, subtree: true });
  return () => {
    document.removeEventListener('focusin', noter);
    observateur.disconnect();
  };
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
