import { Fragment } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';

/** From an Arabic word to the last one, or its number: "الوحدة 2". The number of a surah stands in brackets, outside. */
const ARABE = /([\p{Script=Arabic}\p{M}]+(?:[^\p{L}()→·•:]*(?:[\p{Script=Arabic}\p{M}]|\d))*)/u;

/** In an Arabic line "9 → 16" is read from the right. */
export function tournerFleches(texte: string, lang: string): string {
  return lang === 'ar' ? texte.replaceAll('→', '←') : texte;
}

/**
 * "Sourates : الأعلى (87) → الضحى (93)": a line put together of words in two scripts and their numbers, in its order.
 */
export function Passage({ texte }: { texte: string }) {
  const langue = useLangueAppli();
  if (langue === 'ar') return tournerFleches(texte, langue);
  return texte.split(ARABE).map((bout, i) =>
    i % 2 ? (
      <bdi key={i} lang="ar">
        {bout}
      </bdi>
    ) : (
      <Fragment key={i}>{bout}</Fragment>
    ),
  );
}
