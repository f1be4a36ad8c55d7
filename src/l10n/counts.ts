/** The plural ending of French, English and Spanish words, which 0 and 1 go without: `${n} cours prévu${s(n)}`. */
export function s(nombre: number, fin = 's'): string {
  return nombre > 1 ? fin : '';
}

const regles: Partial<Record<'ru' | 'ar', Intl.PluralRules>> = {};

/** Built when they are first asked for: most starts of the app need none. */
function regleDe(langue: 'ru' | 'ar', nombre: number): Intl.LDMLPluralRule {
  return (regles[langue] ??= new Intl.PluralRules(langue)).select(nombre);
}

/** A number with its Russian word, as after 1, 2 and 5: "1 урок", "2 урока", "5 уроков". */
export function compterRu(nombre: number, un: string, deux: string, cinq: string): string {
  const regle = regleDe('ru', nombre);
  return `${nombre} ${regle === 'one' ? un : regle === 'few' ? deux : cinq}`;
}

/** A number with its Arabic word. One and two are words of their own: "حصة واحدة", "حصتان", "3 حصص", "11 حصة". */
export function compterAr(nombre: number, un: string, deux: string, trois: string, onze: string): string {
  if (nombre === 1) return un;
  if (nombre === 2) return deux;
  return `${nombre} ${regleDe('ar', nombre) === 'few' ? trois : onze}`;
}

/** "1er", "2e"; of a feminine word "1re", "2e". */
export function ordinalFr(nombre: number, feminin = false): string {
  return `${nombre}${nombre !== 1 ? 'e' : feminin ? 're' : 'er'}`;
}

/** First to sixth, of a masculine word. */
export const ORDINAUX_AR = ['الأول', 'الثاني', 'الثالث', 'الرابع', 'الخامس', 'السادس'];
