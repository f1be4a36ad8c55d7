/*
 * Puts the drawing layer on 30 blank pages and lets a test steer it from outside. Stage owns the
 * annotations, tool, selection and zoom, and gives each StagePage its own marks, its turn, and the
 * selection if it lies there. Changes travel back through one shared callback together with the
 * page's index. Each render sets window.stage anew with the first page's marks, the zoom, a way to
 * choose a tool and compareAll, so a test has to read it again after an action.
 */
import { useCallback, useState } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { NO_ANNOTATIONS, undone, withMarks, withTurn } from '../../src/homework/marks/annotations';
import { useColumnZoom } from '../../src/homework/marks/column-zoom';
import { CorrectionPageCanvas } from '../../src/homework/marks/correction-page-canvas';
import type { AnnotationObject, MarkTool } from '../../src/homework/marks/mark';
import type { PageSize } from '../../src/homework/marks/page-turns';
import { withFormat, withStamp, type Selection } from '../../src/homework/marks/selection';
import { CORRECTION_STAMPS, startFormat } from '../../src/homework/marks/tools';
import '../../src/ui/style.css';
import { compareAll } from './both-libraries';

const PAGE: PageSize = { width: 1000, height: 1414 };
const NONE: AnnotationObject[] = [];
/**
 * Settled once at load, so the pages share one object that stays the same between renders.
 */
const FORMAT = startFormat(innerWidth < 600);

/** The least that a tool around the drawing layer does. Tests choose tools and look at the marks through `window`. */
function Stage() {
  const [annotations, setAnnotations] = useState(NO_ANNOTATIONS);
  const [tool, setTool] = useState<MarkTool | null>('pen');
  const [selection, setSelection] = useState<Selection | null>(null);
  const [zoom, setZoom] = useState(1);
  const { area, column } = useColumnZoom({ zoom, onZoom: setZoom });
  // In a window 390 wide the page is 358, and 716 at zoom 2.
  const width = Math.round((innerWidth - 32) * zoom);

  // Needs no dependencies, because the setter is stable and the updater receives the latest
  // annotations.
  const change = useCallback((page: number, marks: readonly AnnotationObject[], continues?: boolean) => {
    setAnnotations((before) => withMarks(before, page, marks, continues));
  }, []);
  // Truthy only with a selection on a page that has a list of marks, so the buttons below can use
  // selection.page unchecked.
  const chosen = selection && annotations.marks[selection.page];
  // Makes a handler that drops the selection before it acts, for actions after which the chosen
  // marks may be gone or different. Blue goes without it, so the marks stay chosen for a further
  // change.
  const free = (next: () => void) => () => {
    setSelection(null);
    next();
  };
  const stage = {
    marks: annotations.marks[0] ?? NONE,
    zoom,
    // flushSync has the new tool rendered before setTool returns; otherwise a test could touch the
    // page while the old tool is still in use.
    setTool: (next: MarkTool) => flushSync(free(() => setTool(next))),
  };
  Object.assign(window, { stage: { ...stage, compareAll } });
  return (
    <div className="flex h-dvh flex-col">
      <div ref={area} className="min-h-0 flex-1 overflow-auto bg-neutral-line">
        <div ref={column} className="grid w-max min-w-full justify-center gap-4 p-4">
          {Array.from({ length: 30 }, (_, index) => (
            <StagePage
              key={index}
              {...{ index, width, tool, change }}
              rotation={annotations.rotations[index] ?? 0}
              marks={annotations.marks[index] ?? NONE}
              selection={selection?.page === index ? selection : null}
              select={setSelection}
            />
          ))}
        </div>
      </div>
      <div className="flex gap-4 p-2" onMouseDown={(event) => event.preventDefault()}>
        <button onClick={free(() => setAnnotations(undone))}>Undo</button>
        <button onClick={free(() => setAnnotations((before) => withTurn(before, 0, PAGE, 90)))}>Turn</button>
        {chosen && (
          <>
            <button onClick={() => change(selection.page, withFormat(chosen, selection, { fill: '#2563eb' }))}>
              Blue
            </button>
            <button onClick={free(() => change(selection.page, withStamp(chosen, selection, CORRECTION_STAMPS[0])))}>
              Stamp
            </button>
            <button onClick={free(() => {})}>Done</button>
          </>
        )}
      </div>
    </div>
  );
}

function StagePage({
  index,
  width,
  rotation,
  tool,
  marks,
  selection,
  select,
  change,
}: {
  index: number;
  width: number;
  rotation: number;
  tool: MarkTool | null;
  marks: readonly AnnotationObject[];
  selection: Selection | null;
  select: (selection: Selection | null) => void;
  /**
   * The page comes first here, while the canvas reports only marks and continues; the callback
   * below adds the index.
   */
  change: (page: number, marks: readonly AnnotationObject[], continues?: boolean) => void;
}) {
  // At width 358 an upright page is about 506 high, and one turned by 90 about 253.
  const proportion = rotation % 180 === 0 ? PAGE.height / PAGE.width : PAGE.width / PAGE.height;
  return (
    <div className="relative bg-white" style={{ width, height: width * proportion }}>
      <img alt="" className="size-full" />
      <CorrectionPageCanvas
        index={index}
        page={PAGE}
        rotation={rotation}
        displayWidth={width}
        marks={marks}
        tool={tool}
        color="#dc2626"
        strokeScale={0.0035}
        format={FORMAT}
        diacriticGlyph={'\u064e'}
        narrow={innerWidth < 600}
        selection={selection}
        onSelect={select}
        onChange={useCallback((list, continues) => change(index, list, continues), [change, index])}
        labels={{ deleteSelected: 'Delete', text: 'Text' }}
      />
    </div>
  );
}

// The container is made here, so the surrounding HTML needs no element for it.
createRoot(document.body.appendChild(document.createElement('div'))).render(<Stage />);
