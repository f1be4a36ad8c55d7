const CHIFFRES_ARABES = /[٠-٩]/g;

/** Teachers have Arabic keyboards: their digits count as digits, and are stored as 0 to 9. */
export function chiffresLatins(texte: string): string {
  return texte.replace(CHIFFRES_ARABES, (chiffre) => String(chiffre.charCodeAt(0) - 0x0660));
}

/** The digits alone, in Latin form: what a field for whole numbers keeps of what was typed. */
export function chiffresSeuls(texte: string): string {
  return chiffresLatins(texte).replace(/[^0-9]/g, '');
}

/**
 * The same key by key: a point ends the number, and what follows it isn't taken, or 7.5 would become 75. `fini`: what
 * stood before the point; keep what comes back for the next key.
 */
export function entierTape(texte: string, fini: string | null): { entier: string; fini: string | null } {
  const [avant = '', ...reste] = texte.split(/[.,٫]/);
  const entier = chiffresSeuls(avant);
  if (reste.length > 0) return { entier, fini: entier };
  const continue_ = fini !== null && entier.length > fini.length && entier.startsWith(fini);
  return continue_ ? { entier: fini, fini } : { entier, fini: null };
}

/**
 * A mark or an amount, for `Number`: "١٤٫٥" and "14,5" are 14.5. What is no number stays as it was typed, for the form to
 * refuse: without its "/", "12,5/20" would become 12.52.
 */
export function decimalTape(texte: string): string {
  return chiffresLatins(texte).trimStart().replace(/[,٫]/g, '.');
}
