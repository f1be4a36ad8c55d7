/*
 * Draws marks as SVG elements in page units, stretched over the page they belong to. Groups are
 * drawn recursively, each level adding its own placement; texts are set run by run from their
 * layout, and the other marks become one path each. The line of the pen takes another way: `inkOn`
 * writes straight to the path element behind `ink`, so it grows without React rendering anything.
 */
import type { Ref } from 'react';
import { MARGIN, outlineData } from './draw';
import type { AnnotationObject, TextMark } from './mark';
import { inkColor, strokeWidth, type Hand } from './new-marks';
import { between, scales, type Point } from './shape';
import { cssFont, textLayout } from './text-layout';

/**
 * What a finger is drawing or moving: a picture of few elements, since a canvas as large as the page would be filled
 * anew for each frame. `ink` is the line of the pen, see `inkOn`.
 */
export function MovingMarks({
  marks,
  height,
  ink,
}: {
  marks: readonly AnnotationObject[];
  height: number;
  ink: Ref<SVGPathElement>;
}) {
  return (
    <svg
      aria-hidden
      viewBox={`0 0 1000 ${height}`}
      preserveAspectRatio="none"
      className="pointer-events-none absolute inset-0 size-full"
    >
      <path ref={ink} fill="none" strokeLinecap="round" strokeLinejoin="round" />
      {marks.map((mark, place) => (
        <MovingMark key={place} mark={mark} />
      ))}
    </svg>
  );
}

function MovingMark({ mark }: { mark: AnnotationObject }) {
  const [scaleX, scaleY] = scales(mark);
  // SVG applies the rightmost step first: scale, then turn, then move. With scale 2, angle 90 and
  // the mark at (100, 200), its own point (10, 0) goes to (20, 0), (0, 20) and at last (100, 220).
  const transform = `translate(${mark.left} ${mark.top}) rotate(${mark.angle ?? 0}) scale(${scaleX} ${scaleY})`;
  return (
    <g transform={transform} opacity={mark.opacity}>
      {mark.type === 'Group' ? (
        mark.objects.map((member, place) => <MovingMark key={place} mark={member} />)
      ) : mark.type === 'Textbox' ? (
        <MovingText mark={mark} />
      ) : (
        <path
          d={outlineData(mark)}
          fill={(mark.type !== 'Line' && mark.fill) || 'none'}
          stroke={mark.stroke ?? 'none'}
          strokeWidth={mark.strokeWidth}
          strokeLinecap={mark.strokeLineCap}
          strokeLinejoin={mark.strokeLineJoin}
        />
      )}
    </g>
  );
}

function MovingText({ mark }: { mark: TextMark }) {
  const { width, height, runs } = textLayout(mark);
  // Runs are placed from the box's top left corner, but the mark's origin is its middle: a box of
  // 220 × 40 starts at (-110, -20). A leftwards run is anchored at its right end, hence its width
  // is added to `x`.
  const [left, top] = [-width / 2, -height / 2];
  return (
    <>
      {mark.backgroundColor && (
        <rect
          x={left - MARGIN}
          y={top - MARGIN}
          width={width + 2 * MARGIN}
          height={height + 2 * MARGIN}
          rx={MARGIN}
          fill={mark.backgroundColor}
        />
      )}
      {runs.map((run, place) => (
        <text
          key={place}
          x={left + run.x + (run.leftwards ? run.width : 0)}
          y={top + run.y}
          fill={run.style.fill}
          textDecoration={run.style.underline ? 'underline' : undefined}
          style={{
            font: cssFont(run.style),
            direction: run.leftwards ? 'rtl' : 'ltr',
            unicodeBidi: 'bidi-override',
            whiteSpace: 'pre',
          }}
        >
          {run.text}
        </text>
      ))}
    </>
  );
}

/** Lets a line grow with the finger's points. It runs like the stroke that `freehand` makes of them. */
export function inkOn(
  line: SVGPathElement,
  tool: 'pen' | 'highlighter',
  hand: Hand,
): (points: readonly Point[]) => void {
  line.setAttribute('stroke', inkColor(hand, tool));
  line.setAttribute('stroke-width', String(strokeWidth(hand, tool)));
  // Kept between calls: the finished curves, and the first point that has not yet bent one. So
  // each call must get the same list, only longer, and a new line needs a new `inkOn`.
  let [data, next] = ['', 1];
  return (points) => {
    const [x, y] = points.at(-1)!;
    data ||= `M${points[0]!.join(' ')}`;
    // The last point waits until it has a successor. Points A, B, C, D give a curve by B to the
    // middle of B and C, one by C to the middle of C and D, then a straight end to D.
    for (; next < points.length - 1; next++) {
      data += `Q${[...points[next]!, ...between(points[next]!, points[next + 1]!)].join(' ')}`;
    }
    // The straight end is not kept in `data`, so the next call replaces it. The 0.01 gives a
    // single point some length, so that its round cap shows as a dot.
    line.setAttribute('d', `${data}L${x + 0.01} ${y}`);
  };
}
