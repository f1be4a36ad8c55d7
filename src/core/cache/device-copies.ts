/** What the shared cache keeps on the device, so that the next start shows something at once. */

export interface Valeur<T = unknown> {
  value: T;
  storedAt: number;
}

export const AGE_GARDE = 14 * 86_400_000;

const PREFIXE = 'nuvrel:dedupe:';
const PROPRIETAIRE = '__dedupe_owner';
const COPIE_MAX = 500_000;
/** Local storage also holds the session, which must always find room. */
const COPIES_MAX = 2_000_000;

/** The size of each copy, the oldest first. */
const tailles = new Map<string, number>();
const stockage = ouvrirStockage();
let proprietaire: string | null | undefined;

function ouvrirStockage(): Storage | null {
  try {
    localStorage.setItem('__test', '1');
    localStorage.removeItem('__test');
    const trouvees = Object.keys(localStorage)
      .filter((cle) => cle.startsWith(PREFIXE))
      .map((cle) => {
        const texte = localStorage.getItem(cle) ?? '';
        // The values themselves are read when somebody asks for them.
        const storedAt = Number(/"storedAt":(\d+)\}$/.exec(texte)?.[1] ?? 0);
        return { cle, taille: texte.length, storedAt };
      });
    for (const { cle, taille, storedAt } of trouvees.sort((a, b) => a.storedAt - b.storedAt)) {
      if (Date.now() - storedAt > AGE_GARDE) localStorage.removeItem(cle);
      else tailles.set(cle.slice(PREFIXE.length), taille);
    }
    return localStorage;
  } catch {
    return null;
  }
}

/** Another tab may have changed the user: its copies are not ours, nor ours its. */
const sontANous = () => stockage !== null && stockage.getItem(PROPRIETAIRE) === proprietaire;

export function clesCopiees(): Iterable<string> {
  return tailles.keys();
}

export function lireCopie(cle: string): Valeur | undefined {
  if (!tailles.has(cle)) return undefined;
  try {
    const lue = (sontANous() ? JSON.parse(stockage?.getItem(PREFIXE + cle) ?? 'null') : null) as Valeur | null;
    return lue && 'value' in lue && typeof lue.storedAt === 'number' ? lue : undefined;
  } catch {
    effacerCopie(cle);
    return undefined;
  }
}

export function effacerCopie(cle: string): void {
  tailles.delete(cle);
  stockage?.removeItem(PREFIXE + cle);
}

/** Keeps a value, given as JSON text; the oldest ones make room. */
export function ecrireCopie(cle: string, texte: string, storedAt: number): void {
  const copie = `{"value":${texte},"storedAt":${storedAt}}`;
  if (copie.length > COPIE_MAX) return;
  try {
    if (!sontANous()) return;
    tailles.delete(cle);
    tailles.set(cle, copie.length);
    let total = [...tailles.values()].reduce((somme, taille) => somme + taille, 0);
    for (const [ancienne, taille] of tailles) {
      if (total <= COPIES_MAX) break;
      effacerCopie(ancienne);
      total -= taille;
    }
    stockage?.setItem(PREFIXE + cle, copie);
  } catch {
    // no room: the value stays in memory
  }
}

/** Drops the copies of anybody else; false when the storage fails. */
export function garderCopiesDe(userId: string | null): boolean {
  proprietaire = userId;
  if (!stockage) return true;
  try {
    if (sontANous()) return true;
    for (const cle of Object.keys(stockage)) if (cle.startsWith(PREFIXE)) stockage.removeItem(cle);
    tailles.clear();
    if (userId) stockage.setItem(PROPRIETAIRE, userId);
    else stockage.removeItem(PROPRIETAIRE);
    return true;
  } catch {
    return false;
  }
}
