/*
 * Shows what a pause and a stop change, as a table of two columns, and offers a button that opens
 * this table in a dialog. The wording comes from one set of texts in the language of the app, the
 * look of each column from a small table of icons and classes. The comparison can also stand alone
 * with one column highlighted; the dialog shows it without a highlight.
 */
import { CirclePause, CircleQuestionMark, CircleStop } from 'lucide-react';
import { Fragment, useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonPrincipal, boutonTexte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { FOND } from '../../ui/tones';
import { PAUSE_STOP_TEXTS } from './pause-stop-texts';

/**
 * The keys serve three ends: the columns, the values of highlight, and the headings looked up in
 * the texts. Class names are written out whole, since Tailwind finds them by reading the source.
 */
const COLONNES = {
  pause: { signe: CirclePause, tete: 'text-amber-ink', choisie: FOND.amber },
  stop: { signe: CircleStop, tete: 'text-rose-ink', choisie: FOND.rose },
};
type Colonne = keyof typeof COLONNES;

/** What a pause and a stop change for the student, side by side; `highlight` is the one that is asked for. */
export function PauseStopComparison({ highlight }: { highlight?: Colonne }) {
  const t = textPicker(PAUSE_STOP_TEXTS, useLangueAppli());
  // Without a highlight no column matches, and both stay plain.
  const fond = (colonne: Colonne) => (colonne === highlight ? `${COLONNES[colonne].choisie} font-semibold` : '');
  // Each entry of rows gives two table rows: its subject across both columns, then the two cells.
  // The subject is also the key, so it must not occur twice in one language.
  return (
    <div className="flex flex-col gap-3 text-sm">
      <p>{t.notice}</p>
      <table className="w-full table-fixed border-separate border-spacing-0 @max-[16rem]:[&_td]:px-1 @max-[16rem]:[&_th]:px-1">
        <thead>
          <tr>
            {(['pause', 'stop'] as const).map((colonne) => {
              // Renamed with a capital because JSX takes a lower-case name for an HTML tag.
              const { signe: Signe, tete } = COLONNES[colonne];
              return (
                <th key={colonne} scope="col" className={`px-2.5 text-start align-top font-semibold ${tete}`}>
                  <Signe className="me-1.5 inline size-4 align-text-bottom" />
                  {t[colonne]}
                </th>
              );
            })}
          </tr>
        </thead>
        <tbody>
          {t.rows.map(([sujet, pause, stop]) => (
            <Fragment key={sujet}>
              <tr>
                <th colSpan={2} className="px-2.5 pt-3 pb-1 text-start text-xs font-semibold text-muted">
                  {sujet}
                </th>
              </tr>
              <tr>
                <td className={`rounded-control px-2.5 py-2 align-top ${fond('pause')}`}>{pause}</td>
                <td className={`rounded-control px-2.5 py-2 align-top ${fond('stop')}`}>{stop}</td>
              </tr>
            </Fragment>
          ))}
        </tbody>
      </table>
      <p className="font-semibold">{t.summary}</p>
    </div>
  );
}

export function PauseStopInfoButton() {
  const t = textPicker(PAUSE_STOP_TEXTS, useLangueAppli());
  const [ouvert, setOuvert] = useState(false);
  // Shared by the dialog and its foot button; closing removes the dialog from the tree altogether.
  const fermer = () => setOuvert(false);
  return (
    <>
      <button type="button" onClick={() => setOuvert(true)} className={boutonTexte}>
        <CircleQuestionMark />
        {t.button}
      </button>
      {ouvert && (
        <Dialogue
          titre={t.title}
          fermer={fermer}
          pied={
            <button type="button" onClick={fermer} className={boutonPrincipal}>
              {t.close}
            </button>
          }
        >
          <PauseStopComparison />
        </Dialogue>
      )}
    </>
  );
}
