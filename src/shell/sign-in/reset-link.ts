/** The token of a password-reset link, pasted whole or alone; null when there is none in the text. */
export function lireJetonReinitialisation(colle: string): string | null {
  const texte = colle.trim();
  const adresse = lireAdresse(texte);
  if (adresse?.protocol === 'https:' || adresse?.protocol === 'http:') return adresse.searchParams.get('reset') || null;
  return /^[\w-]{20,}$/.test(texte) ? texte : null;
}

/** Older web views don't know `URL.canParse`. */
function lireAdresse(texte: string): URL | null {
  try {
    return new URL(texte);
  } catch {
    return null;
  }
}
