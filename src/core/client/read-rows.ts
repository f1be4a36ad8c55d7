import type { Selected } from './database-parts';
import { backendFailure, Failed, mayBeDone } from './failure';

/** Ids for a filter: each once, none empty. */
export function distincts(ids: readonly (string | null | undefined)[]): string[] {
  return [...new Set(ids.filter((id) => !!id))] as string[];
}

/** More ids than these don't fit into the address of a request. */
const IDS_PAR_REQUETE = 150;

/**
 * Reads what belongs to ids, however many: in slices, all at once. One that fails fails them all. Nothing is asked for
 * no ids. The order is that of the ids' slices: sort what has to be in another.
 *
 *   const profils = await parTranches(ids, (tranche) => lignesOuEchec(profils().in('id', tranche)));
 */
export async function parTranches<T>(
  ids: readonly (string | null | undefined)[],
  lire: (tranche: string[]) => Promise<T[]>,
  taille = IDS_PAR_REQUETE,
): Promise<T[]> {
  const tous = distincts(ids);
  const tranches = Array.from({ length: Math.ceil(tous.length / taille) }, (_, i) =>
    tous.slice(i * taille, (i + 1) * taille),
  );
  return (await Promise.all(tranches.map(lire))).flat();
}

interface Reponse<T> {
  data: T[] | null;
  error: { message: string; code?: string } | null;
  status: number;
}

export type RowsRequest<T> = PromiseLike<Reponse<T>> & Selected<T>;

/** The rows without which a load can say nothing: a failure is the load's. */
export async function lignesOuEchec<T>(requete: RowsRequest<T>): Promise<T[]> {
  const { data, error, status } = await requete;
  if (error) throw new Failed(backendFailure({ error, status }));
  return Array.isArray(data) ? data : [];
}

/**
 * The rows of a part: when the backend refuses them, the rest is still worth showing. A backend or a network that is
 * down for a moment is no refusal: the load fails, or half an answer would be kept in place of the last whole one.
 */
export async function lignesAnnexes<T>(requete: RowsRequest<T>): Promise<T[]> {
  const { data, error, status } = await requete;
  const failure = error && backendFailure({ error, status });
  if (failure && mayBeDone(failure)) throw new Failed(failure);
  return Array.isArray(data) ? data : [];
}
