import { backendClient } from '../backend-client';
import { lignesAnnexes, parTranches } from '../client/read-rows';
import { fullName } from './full-name';

/** The full names of people by their ids. Whoever the user may not see is missing. */
export async function fetchNames(ids: readonly (string | null | undefined)[]): Promise<Map<string, string>> {
  const people = await parTranches(ids, (slice) =>
    lignesAnnexes(backendClient.from('profiles').select('id, first_name, last_name').in('id', slice)),
  );
  return new Map(people.map(({ id, first_name, last_name }) => [id, fullName(first_name, last_name)]));
}
