import { Fragment, type ReactNode } from 'react';
import { useLangueAppli } from '../l10n/shell/langue-appli';

/** Keeps a time range, a mark or a phone number in its own order and on one line, whatever the text around it. */
export function Isole({ children }: { children: ReactNode }) {
  return (
    <bdi dir="ltr" className="whitespace-nowrap">
      {children}
    </bdi>
  );
}

/** "Adam Benali, Lina Benali": a name breaks only where it is wider than the line, and keeps its comma. */
export function Noms({ noms }: { noms: readonly string[] }) {
  const virgule = useLangueAppli() === 'ar' ? '،' : ',';
  return noms.map((nom, rang) => (
    <Fragment key={rang}>
      {rang > 0 && ' '}
      <span className="inline-block">
        <bdi>{nom}</bdi>
        {rang < noms.length - 1 && virgule}
      </span>
    </Fragment>
  ));
}

/** From the first Arabic word to the last one beside it. */
const ARABE = /(\p{Script=Arabic}(?:\P{L}*\p{Script=Arabic})*\p{M}*)/u;

/** What somebody has typed: a remark, a title. Its Arabic words say so, or a French voice would pass over them. */
export function TexteLibre({ children: texte, className }: { children: string; className?: string }) {
  return (
    <bdi className={className}>
      {texte.split(ARABE).map((bout, rang) =>
        rang % 2 ? (
          <span key={rang} lang="ar">
            {bout}
          </span>
        ) : (
          bout
        ),
      )}
    </bdi>
  );
}

/** "+966 50 123 4567", "UTC-05:00", "1 h 30", "16/20", "17:30 – 18:30", "14h00-15h30", "06 12 34 56 78". */
const CHIFFRES =
  /\+\d[\d .()\u00a0-]*\d|UTC[+-][\d:]+|(?<!\d)\d{1,5}[ \u00a0](?:min|h(?: \d\d)?)(?!\p{L})|(?<![\d:h])\d[\d:h]*(?:\s?[–→/-]\s?\d[\d:h]*|[ .\u00a0]\d{1,3}(?!\d))+/gu;

/** A running text whose figures keep their order, also in an Arabic line. */
export function TexteChiffre({ children: texte }: { children: string }) {
  const morceaux: ReactNode[] = [];
  let suite = 0;
  for (const trouve of texte.matchAll(CHIFFRES)) {
    morceaux.push(texte.slice(suite, trouve.index), <Isole key={trouve.index}>{trouve[0]}</Isole>);
    suite = trouve.index + trouve[0].length;
  }
  return [...morceaux, texte.slice(suite)];
}
