const LETTRE = /\p{L}/u;
const LETTRE_ARABE = /\p{Script=Arabic}/u;
const LETTRE_NON_ARABE = /(?!\p{Script=Arabic})\p{L}/u;

/**
 * A name, a title or a remark inside a sentence of the app: written in the other direction, or in both, it keeps its own
 * order and leaves the sentence in its. A bidi isolate doesn't reach over a line's end, so each line has one.
 */
export function isoler(texte: string, langue: string): string {
  const autreSens = langue === 'ar' ? LETTRE_NON_ARABE : LETTRE_ARABE;
  return autreSens.test(texte) ? texte.replace(/\S(?:.*\S)?/g, '\u2068$&\u2069') : texte;
}

/** "photo.jpg : Ce fichier est vide." */
export function direDe(nom: string, dit: string, langue: string): string {
  return orienter(`${isoler(nom, langue)}${langue === 'fr' ? ' :' : ':'} ${isoler(dit, langue)}`, langue);
}

/** A text of the app that may begin with a name: where the direction is taken from the first letter, it is the language's. */
export function orienter(texte: string, langue: string): string {
  const premiere = LETTRE.exec(texte)?.[0];
  if (!premiere || LETTRE_ARABE.test(premiere) === (langue === 'ar')) return texte;
  return (langue === 'ar' ? '\u200f' : '\u200e') + texte;
}
