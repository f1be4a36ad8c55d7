/*
 * Shows a column of ruled pages to draw on, with a few buttons below that act on the marks. App
 * holds the marks and turns of all pages in one value, and the tool, selection and zoom beside it;
 * each Page hands its share to CorrectionPageCanvas and sends changed marks back through
 * withMarks. Undo, redo and turn drop the selection first. The current state is also put on window
 * with some of its setters, where a script can reach it.
 */
import { useCallback, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { NO_ANNOTATIONS, redone, undone, withMarks, withTurn } from '../../src/homework/marks/annotations';
import { useColumnZoom } from '../../src/homework/marks/column-zoom';
import { CorrectionPageCanvas } from '../../src/homework/marks/correction-page-canvas';
import type { AnnotationObject, MarkTool } from '../../src/homework/marks/mark';
import { withFormat, withoutChosen, withStamp, type Selection } from '../../src/homework/marks/selection';
import { CORRECTION_STAMPS, startFormat } from '../../src/homework/marks/tools';
import '../../src/ui/style.css';

/**
 * The picture has to be encoded, since the bare # of a colour would start a fragment and cut the
 * address off. The 20 rules run from y 120 to 120 + 19 × 62 = 1298, within the height of 1414.
 */
const paper = `data:image/svg+xml,${encodeURIComponent("<svg xmlns='http://www.w3.org/2000/svg' width='1000' height='1414'><rect width='1000' height='1414' fill='#fbf8ee'/>" + Array.from({ length: 20 }, (_, i) => `<path stroke='#b9cbe4' stroke-width='2' d='M0 ${120 + i * 62}h1000'/>`).join('') + "<text x='900' y='172' text-anchor='end' font-size='40'>السوق كبير وجميل، فيه ناس كثيرون</text></svg>")}`;
const size = { width: 1000, height: 1414 };
/**
 * ?pages=30 gives 30 pages; without it there are 3, and a value that is not a number gives none.
 */
const query = new URLSearchParams(location.search);

function App() {
  const [all, setAll] = useState(NO_ANNOTATIONS);
  const [tool, setTool] = useState<MarkTool>('pen');
  const [selection, setSelection] = useState<Selection | null>(null);
  const [zoom, setZoom] = useState(1);
  const { area, column, zoomTo } = useColumnZoom({ zoom, onZoom: setZoom });
  const narrow = innerWidth < 600;
  // This runs at each render, so window holds the values of the latest one. A script that calls
  // setAll with a function builds on the current marks, not on the copy it read earlier.
  Object.assign(window, {
    all,
    setAll,
    setTool: (next: MarkTool) => (setSelection(null), setTool(next)),
    selection,
    zoom,
    zoomTo,
    withTurn,
    withFormat,
  });
  // The limit of 1100 holds before zooming: a window 1280 wide gives 1100, and 1650 at zoom 1.5.
  // The 32 leaves room for the column's padding on both sides.
  const width = Math.round(Math.min(innerWidth - 32, 1100) * zoom);
  const list = selection ? (all.marks[selection.page] ?? []) : [];
  // Pressing a button would otherwise move the focus to it, away from a text that is being typed.
  const keep = (event: React.MouseEvent) => event.preventDefault();
  return (
    <div className="flex h-dvh flex-col">
      <div ref={area} className="min-h-0 flex-1 overflow-auto bg-neutral-line">
        <div ref={column} className="grid w-max min-w-full justify-center gap-4 p-4">
          {Array.from({ length: Number(query.get('pages') ?? 3) }, (_, index) => (
            <Page key={index} {...{ index, all, setAll, tool, selection, setSelection, width, narrow }} />
          ))}
        </div>
      </div>
      <div className="flex gap-2 overflow-x-auto p-2" onMouseDown={keep}>
        <button onClick={() => (setSelection(null), setAll(undone))}>undo</button>
        <button onClick={() => (setSelection(null), setAll(redone))}>redo</button>
        <button onClick={() => (setSelection(null), setAll((a) => withTurn(a, 0, size, 90)))}>turn</button>
        {selection && (
          <>
            <button
              onClick={() => (
                setAll((a) => withMarks(a, selection.page, withoutChosen(list, selection))),
                setSelection(null)
              )}
            >
              bin
            </button>
            <button
              onClick={() =>
                setAll((a) => withMarks(a, selection.page, withFormat(list, selection, { fontWeight: 'normal' })))
              }
            >
              thin
            </button>
            <button
              onClick={() =>
                setAll((a) => withMarks(a, selection.page, withFormat(list, selection, { fill: '#2563eb' })))
              }
            >
              blue
            </button>
            <button
              onClick={() => (
                setAll((a) => withMarks(a, selection.page, withStamp(list, selection, CORRECTION_STAMPS[0]))),
                setSelection(null)
              )}
            >
              stamp
            </button>
            <button onClick={() => setSelection(null)}>done</button>
          </>
        )}
      </div>
    </div>
  );
}

function Page({ index, all, setAll, tool, selection, setSelection, width, narrow }: any) {
  const rotation = all.rotations[index] ?? 0;
  // A quarter turn swaps the sides: at width 700 the page is about 990 high upright, and 495 when
  // turned by 90 or 270.
  const height = rotation % 180 ? (width * 1000) / 1414 : width * 1.414;
  // The updater gets the latest marks, not those of the render that made this callback, so the
  // callback can stay the same between renders.
  const onChange = useCallback(
    (marks: readonly AnnotationObject[], continues?: boolean) =>
      setAll((a: any) => withMarks(a, index, marks, continues)),
    [setAll, index],
  );
  return (
    <div className="relative" style={{ width, height }}>
      <img src={paper} className="size-full" alt="" />
      <CorrectionPageCanvas
        index={index}
        page={size}
        rotation={rotation}
        displayWidth={width}
        marks={all.marks[index] ?? NONE}
        tool={tool}
        color="#dc2626"
        strokeScale={0.0035}
        format={startFormat(narrow)}
        diacriticGlyph={'\u064e'}
        narrow={narrow}
        selection={selection?.page === index ? selection : null}
        onSelect={setSelection}
        onChange={onChange}
        labels={{ deleteSelected: 'Delete', text: 'Text' }}
      />
    </div>
  );
}
/**
 * One shared list gives a page without marks the same value at each render; a new [] would look
 * like a change.
 */
const NONE: AnnotationObject[] = [];

createRoot(document.getElementById('root')!).render(<App />);
