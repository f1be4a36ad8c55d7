import { jsonObject } from './json-object';

/** A business rule that refused an operation. */
export interface Blocage {
  regle: string;
  forcable: boolean;
  message: string;
}

const MARQUE = /\b(forcable|bloque):(\w+)/i;

function premierTexte(...valeurs: unknown[]): string {
  const trouve = valeurs.find(Boolean);
  return trouve === undefined ? '' : String(trouve);
}

/** Reads the rule out of a backend error or of a result record; null when none is named. */
export function lireBlocage(valeur: unknown): Blocage | null {
  const refus = jsonObject(valeur);
  if (!refus) return null;

  const blocage = jsonObject(refus.blocage);
  if (blocage?.regle) {
    const message = premierTexte(blocage.message, refus.message, refus.error);
    return { regle: String(blocage.regle), forcable: blocage.forcable !== false, message };
  }
  const forcage = jsonObject(refus.forcage);
  if (forcage?.regle) {
    const message = premierTexte(forcage.message, refus.error, refus.message);
    return { regle: String(forcage.regle), forcable: forcage.forcable !== false, message };
  }
  for (const texte of [refus.hint, refus.details]) {
    const [, mot, regle] = (typeof texte === 'string' && MARQUE.exec(texte)) || [];
    if (!mot || !regle) continue;
    return {
      regle: regle.toLowerCase(),
      forcable: mot.toLowerCase() === 'forcable',
      message: premierTexte(refus.message, refus.error),
    };
  }
  return null;
}

// What the running forced operation may do; both lists are empty outside of one.
let autorisations: string[] = [];
let reglesForcees: string[] = [];

export function regleForcee(code: string): boolean {
  return autorisations.length > 0 && reglesForcees.includes(code);
}

/** Runs an operation whose requests carry these authorisations, on top of those already active. */
export async function sousForcage<T>(ids: string[], regles: string[], operation: () => Promise<T>): Promise<T> {
  const avant = { autorisations, reglesForcees };
  autorisations = [...new Set([...autorisations, ...ids])];
  reglesForcees = [...new Set([...reglesForcees, ...regles])];
  try {
    return await operation();
  } finally {
    ({ autorisations, reglesForcees } = avant);
  }
}

function avecEntete(input: RequestInfo | URL, init: RequestInit | undefined): RequestInit {
  const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : undefined));
  headers.set('x-forcage', autorisations.join(','));
  return { ...init, headers };
}

/** The first step of the request chain of the backend client. */
export function withForcingHeader(next: typeof fetch): typeof fetch {
  return (input, init) => next(input, autorisations.length > 0 ? avecEntete(input, init) : init);
}

function estAppelDuSite(input: RequestInfo | URL): boolean {
  try {
    const adresse = new URL(input instanceof Request ? input.url : String(input), location.origin);
    return adresse.origin === location.origin && adresse.pathname.startsWith('/api/');
  } catch {
    return false;
  }
}

let pageEquipee = false;

/** Lets the site's calls carry the authorisations too, for the rest of the page's life. */
export function equiperRequetesDeLaPage(): void {
  if (pageEquipee) return;
  pageEquipee = true;
  const suivante = window.fetch;
  window.fetch = (input, init) =>
    suivante.call(window, input, autorisations.length > 0 && estAppelDuSite(input) ? avecEntete(input, init) : init);
}
