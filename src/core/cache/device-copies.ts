/** What the shared cache keeps on the device, so that the next start shows something at once. */
import { COPIES_PREFIX as PREFIXE, forget, keep, keptKeys, readKept, readKeptRecord } from '../client/device-storage';

export interface Valeur<T = unknown> {
  value: T;
  storedAt: number;
}

export const AGE_GARDE = 14 * 86_400_000;

const PROPRIETAIRE = '__dedupe_owner';
const COPIE_MAX = 500_000;
/** Local storage also holds the session, which must always find room. */
const COPIES_MAX = 2_000_000;

/** The size of each copy, the oldest first. */
const tailles = new Map<string, number>();
let proprietaire: string | null | undefined;

const trouvees = keptKeys(PREFIXE).map((cle) => {
  const texte = readKept(cle) ?? '';
  // The values themselves are read when somebody asks for them.
  return { cle, taille: texte.length, storedAt: Number(/"storedAt":(\d+)\}$/.exec(texte)?.[1] ?? 0) };
});
for (const { cle, taille, storedAt } of trouvees.sort((a, b) => a.storedAt - b.storedAt)) {
  if (Date.now() - storedAt > AGE_GARDE) forget(cle);
  else tailles.set(cle.slice(PREFIXE.length), taille);
}

/** Another tab may have changed the user: its copies are not ours, nor ours its. */
const sontANous = () => readKept(PROPRIETAIRE) === proprietaire;

export function clesCopiees(): Iterable<string> {
  return tailles.keys();
}

export function lireCopie(cle: string): Valeur | undefined {
  if (!tailles.has(cle) || !sontANous()) return undefined;
  const lue = readKeptRecord(PREFIXE + cle) as Valeur | null;
  return lue && 'value' in lue && typeof lue.storedAt === 'number' ? lue : undefined;
}

export function effacerCopie(cle: string): void {
  tailles.delete(cle);
  forget(PREFIXE + cle);
}

/** Keeps a value, given as JSON text; the oldest ones make room. */
export function ecrireCopie(cle: string, texte: string, storedAt: number): void {
  const copie = `{"value":${texte},"storedAt":${storedAt}}`;
  if (copie.length > COPIE_MAX || !sontANous()) return;
  tailles.delete(cle);
  tailles.set(cle, copie.length);
  let total = [...tailles.values()].reduce((somme, taille) => somme + taille, 0);
  for (const [ancienne, taille] of tailles) {
    if (total <= COPIES_MAX) break;
    effacerCopie(ancienne);
    total -= taille;
  }
  keep(PREFIXE + cle, copie); // without room the value stays in memory
}

/** Drops the copies of anybody else. */
export function garderCopiesDe(userId: string | null): void {
  proprietaire = userId;
  if (sontANous()) return;
  for (const cle of keptKeys(PREFIXE)) forget(cle);
  tailles.clear();
  if (userId) keep(PROPRIETAIRE, userId);
  else forget(PROPRIETAIRE);
}
