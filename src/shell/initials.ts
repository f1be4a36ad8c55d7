export function initialsOf(firstName: string | null | undefined, lastName: string | null | undefined): string {
  // By character, not by text unit: a letter beyond the basic plane stays whole.
  const initiale = (nom: string | null | undefined) => [...(nom ?? '').trim()][0] ?? '';
  return (initiale(firstName) + initiale(lastName)).toUpperCase() || '?';
}
