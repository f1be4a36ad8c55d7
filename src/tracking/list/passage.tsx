import { Fragment } from 'react';

/** From an Arabic word to the last one, or its number: "الوحدة 2". The number of a surah stands in brackets, outside. */
const ARABE = /([\p{Script=Arabic}\p{M}]+(?:[^\p{L}()→·•:]*(?:[\p{Script=Arabic}\p{M}]|\d))*)/u;

/**
 * "Sourates : الأعلى (87) → الضحى (93)": words of two scripts and their numbers, in the order in which they were put
 * together. In Arabic the arrow turns round with the text.
 */
export function Passage({ texte, lang }: { texte: string; lang: string }) {
  if (lang === 'ar') return texte.replaceAll('→', '←');
  return texte.split(ARABE).map((bout, i) => (i % 2 ? <bdi key={i}>{bout}</bdi> : <Fragment key={i}>{bout}</Fragment>));
}
