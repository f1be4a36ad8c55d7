/*
 * Prints a board from a separate browser window, into which a small React tree is rendered with
 * its own styles. On a phone it opens a page of the site instead. The window must be opened,
 * filled and printed in that order, within the one call.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { afficherAlerte } from '../../core/alerts';
import { dateFormat } from '../../l10n/dates';
import { surTelephone } from '../../phone/phone';
import { pontNatif } from '../../phone/pont-natif';
import { type CourseBoard, courseBoardTitle } from './course-board';

const BLOQUEE =
  "La fenêtre d'impression a été bloquée par le navigateur. Autorisez les fenêtres surgissantes pour ce site.";

/** Opens the board in a window of its own, and there the system's dialog for printing or saving as PDF. */
export function printCourseBoard(board: CourseBoard, lang: string): void {
  // A phone's view of a page has neither a printer nor a second window: the board would take the app's place.
  if (surTelephone()) return pontNatif.ouvrirSite(`/${lang}/teacher-library`);
  // Opened directly within the click, since browsers tend to block windows that open later. A
  // blocked one comes back as null.
  const fenetre = window.open('', '_blank', 'width=900,height=700');
  if (!fenetre) return afficherAlerte(BLOQUEE);
  fenetre.document.documentElement.lang = 'fr';
  fenetre.document.title = courseBoardTitle(board);
  // `render` alone may return before the DOM is filled, and `print` would then catch an empty
  // page; `flushSync` has the sheet in place first.
  flushSync(() => createRoot(fenetre.document.body).render(<Feuille board={board} />));
  fenetre.focus();
  fenetre.print();
}

const STYLE = `
  @page { margin: 18mm; }
  @media screen { body { padding: 18mm; } }
  body { margin: 0; color: #121b2e; font: 11pt/1.5 system-ui, sans-serif; }
  h1 { margin: 0; font-size: 18pt; }
  table { width: 100%; margin: 6mm 0; border-collapse: collapse; font: inherit; }
  th, td { padding: 2mm 3mm; border: 1px solid #d5d8db; text-align: start; vertical-align: top; }
  th { background: #f0f1f2; font-size: 9pt; font-variant-caps: all-small-caps; letter-spacing: 0.05em; }
  tr { break-inside: avoid; }
  th:first-child { width: 8mm; }
  th:nth-child(2) { width: 32%; }
  td:first-child { text-align: center; }
  td:nth-child(2) { font-size: 15pt; font-weight: 600; }
  .notes { padding: 3mm 4mm; border: 1px solid #d5d8db; border-radius: 2mm; white-space: pre-line; }
  footer { margin-top: 6mm; color: #586274; font-size: 8pt; text-align: end; }
`;

const formatJour = dateFormat({ weekday: 'long', day: '2-digit', month: 'long', year: 'numeric' });

/**
 * Rendered in a root of its own, outside the app's providers, so it takes what it needs from the
 * board. The sheet is drawn once and its rows don't move, which makes the index good enough as a
 * key.
 */
function Feuille({ board }: { board: CourseBoard }) {
  const { studentName, courseDate, entries, notes } = board;
  return (
    <>
      <style>{STYLE}</style>
      <h1 dir="auto">{courseBoardTitle(board)}</h1>
      <p>
        <bdi>{studentName}</bdi>
        {courseDate && ` · ${formatJour(courseDate, 'fr')}`}
      </p>
      <table>
        <thead>
          <tr>
            <th />
            <th>Arabe</th>
            <th>Traduction</th>
            <th>Remarque</th>
          </tr>
        </thead>
        <tbody>
          {entries.map(({ ar, fr, note }, rang) => (
            <tr key={rang}>
              <td>{rang + 1}</td>
              <td dir="rtl">{ar}</td>
              <td dir="auto">{fr}</td>
              <td dir="auto">{note}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {notes && (
        <div dir="auto" className="notes">
          {notes}
        </div>
      )}
      <footer>Institut Nuvrel</footer>
    </>
  );
}
