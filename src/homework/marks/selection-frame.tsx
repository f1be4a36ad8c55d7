import { RotateCw, Trash2 } from 'lucide-react';
import type { PointerEvent } from 'react';
import { frameCorners, type Frame } from './frames';
import { around, type Point } from './shape';

/** Chosen marks in their frame: a drag moves them, the handles outside it size and turn them, the bin takes them away. */
export function SelectionFrame({
  frame,
  scale,
  page,
  removeLabel,
  onMove,
  onSize,
  onTurn,
  onRemove,
}: {
  frame: Frame;
  /** Pixels for a page unit. */
  scale: number;
  /** How large the page is shown, in px. */
  page: Point;
  removeLabel: string;
  onMove: (event: PointerEvent) => void;
  /** `fixed` is the corner that stays. */
  onSize: (event: PointerEvent, fixed: Point) => void;
  onTurn: (event: PointerEvent) => void;
  onRemove: () => void;
}) {
  const [middleX, middleY] = frame.middle.map((length) => length * scale) as [number, number];
  // A finger needs 44 px; handles stand clear of them.
  const [width, height] = [Math.max(44, frame.width * scale + 12), Math.max(44, frame.height * scale + 12)];
  const corners = frameCorners({ ...frame, middle: [middleX, middleY], width: width + 36, height: height + 36 });
  // The corner next to the page's edge stays free: there would be no room for a handle.
  const towards = (corner: Point) => Math.hypot(corner[0] - page[0] / 2, corner[1] - page[1] / 2);
  const size = corners.reduce((best, corner, place) => (towards(corner) < towards(corners[best]!) ? place : best), 0);
  const at = (place: number) => {
    const [x, y] = corners[place % 4]!;
    return { left: inside(x, page[0]), top: inside(y, page[1]) };
  };
  return (
    <>
      <div
        className="absolute cursor-move touch-none rounded-mark border-2 border-blue"
        style={{
          left: middleX,
          top: middleY,
          width,
          height,
          transform: `translate(-50%, -50%) rotate(${frame.angle}deg)`,
        }}
        onPointerDown={onMove}
      />
      <div
        className={`${handle} cursor-nwse-resize`}
        style={at(size)}
        onPointerDown={(event) => onSize(event, frameCorners(frame)[(size + 2) % 4]!)}
      >
        <span className="size-4 rounded-full border-2 border-white bg-blue" />
      </div>
      <div className={`${handle} cursor-grab`} style={at(size + 1)} onPointerDown={onTurn}>
        <span className={knob}>
          <RotateCw className="size-4" />
        </span>
      </div>
      <button
        type="button"
        aria-label={removeLabel}
        className={handle}
        style={at(size + 3)}
        onPointerDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          event.stopPropagation();
          onRemove();
        }}
      >
        <span className={`${knob} text-alert`}>
          <Trash2 className="size-4" />
        </span>
      </button>
    </>
  );
}

const handle = 'absolute grid size-11 -translate-1/2 touch-none place-items-center';
const knob = 'grid size-7 place-items-center rounded-full border border-line bg-surface shadow-float';

function inside(place: number, length: number): number {
  return Math.min(Math.max(place, 22), length - 22);
}

/** The frame that is drawn to choose several marks. */
export function Framing({ corners, scale }: { corners: readonly [Point, Point]; scale: number }) {
  const { middle, width, height } = around(corners);
  return (
    <div
      className="absolute -translate-1/2 border border-dashed border-blue bg-blue/10"
      style={{ left: middle[0] * scale, top: middle[1] * scale, width: width * scale, height: height * scale }}
    />
  );
}
