import { Fragment, type ReactNode } from 'react';

/** A text of the app with its "<b>…</b>" in bold. Nothing else in it is read as markup. */
export function renderBoldMarkup(texte: string): ReactNode {
  let gras = false;
  return texte.split(/(<\/?b>)/).map((morceau, i) => {
    if (/^<\/?b>$/.test(morceau)) {
      gras = morceau === '<b>';
      return null;
    }
    return gras ? <strong key={i}>{morceau}</strong> : <Fragment key={i}>{morceau}</Fragment>;
  });
}
