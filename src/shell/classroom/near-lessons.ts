import { trueNow } from '../../core/time/true-time';

const HEURE = 3_600_000;

/** A person's lessons from yesterday to the next week, as the shell's parts share them. */
export function coursProches<T>(
  lire: (personneId: string, professeur: boolean, de: Date, a: Date) => T,
  { personneId, professeur }: { personneId: string; professeur: boolean },
): T {
  const maintenant = trueNow();
  const [de, a] = [new Date(maintenant - 24 * HEURE), new Date(maintenant + 8 * 24 * HEURE)];
  return lire(personneId, professeur, de, a);
}
