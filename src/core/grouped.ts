/** What belongs together under one key, in the order given: the rows of a day, of a month. */
export function grouper<T>(liste: readonly T[], cleDe: (un: T) => string): [cle: string, groupe: T[]][] {
  const groupes = new Map<string, T[]>();
  for (const un of liste) {
    const cle = cleDe(un);
    const groupe = groupes.get(cle);
    if (groupe) groupe.push(un);
    else groupes.set(cle, [un]);
  }
  return [...groupes];
}
