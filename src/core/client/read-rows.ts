import { estPanneReseau } from './network-failure';

/** Ids for a filter: each once, none empty. */
export function distincts(ids: readonly (string | null | undefined)[]): string[] {
  return [...new Set(ids.filter((id) => !!id))] as string[];
}

interface Reponse {
  data: unknown;
  error: { message: string } | null;
}

/** The rows without which a load can say nothing: a failure is the load's. */
export async function lignesOuEchec<T>(requete: PromiseLike<Reponse>, lecture: string): Promise<T[]> {
  const { data, error } = await requete;
  if (error) {
    console.error(`${lecture}:`, error.message);
    throw new Error(`${lecture}: ${error.message}`);
  }
  return Array.isArray(data) ? data : [];
}

/**
 * The rows of a part: when the backend refuses them, the rest is still worth showing. A network that went away midway
 * is no refusal: the load fails, or half an answer would be kept in place of the last whole one.
 */
export async function lignes<T>(requete: PromiseLike<Reponse>): Promise<T[]> {
  const { data, error } = await requete;
  if (error && estPanneReseau(error.message)) throw new Error(error.message);
  return Array.isArray(data) ? data : [];
}
