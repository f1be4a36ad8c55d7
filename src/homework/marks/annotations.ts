import type { AnnotationMap, AnnotationObject, RotationMap } from './mark';
import { normalizeRotation, rotateAnnotationObjects, type PageSize } from './page-turns';

const MOST_STEPS = 50;

export interface AnnotationHistoryEntry {
  page: number;
  prev: readonly AnnotationObject[];
  rotation: number;
}

/** What a teacher has done to a work, with the way back. The newest step stands last in both lists. */
export interface Annotations {
  marks: AnnotationMap;
  rotations: RotationMap;
  undo: readonly AnnotationHistoryEntry[];
  redo: readonly AnnotationHistoryEntry[];
}

export const NO_ANNOTATIONS: Annotations = { marks: {}, rotations: {}, undo: [], redo: [] };

/** A new list for a page. One that `continues` the last change (typing in a text) makes no step of its own. */
export function withMarks(
  annotations: Annotations,
  page: number,
  marks: readonly AnnotationObject[],
  continues = false,
): Annotations {
  const { undo } = annotations;
  const last = undo.at(-1);
  const changed = { ...annotations, marks: { ...annotations.marks, [page]: marks }, redo: [] };
  if (!continues || last?.page !== page)
    return { ...changed, undo: [...undo, entry(annotations, page)].slice(-MOST_STEPS) };
  // A text that was placed and left empty is no step.
  const asBefore = last.prev.length === marks.length && last.prev.every((mark, place) => mark === marks[place]);
  return asBefore ? { ...changed, undo: undo.slice(0, -1) } : changed;
}

/** The page turned on by `turn` degrees (90, 180 or 270) with its marks. */
export function withTurn(annotations: Annotations, page: number, size: PageSize, turn: number): Annotations {
  const before = annotations.rotations[page] ?? 0;
  const marks = rotateAnnotationObjects(annotations.marks[page] ?? [], turn, size, before);
  return {
    ...withMarks(annotations, page, marks),
    rotations: { ...annotations.rotations, [page]: normalizeRotation(before + turn) },
  };
}

export function undone(annotations: Annotations): Annotations {
  const step = annotations.undo.at(-1);
  if (!step) return annotations;
  const redo = [...annotations.redo, entry(annotations, step.page)];
  return { ...putBack(annotations, step), undo: annotations.undo.slice(0, -1), redo };
}

export function redone(annotations: Annotations): Annotations {
  const step = annotations.redo.at(-1);
  if (!step) return annotations;
  const undo = [...annotations.undo, entry(annotations, step.page)];
  return { ...putBack(annotations, step), undo, redo: annotations.redo.slice(0, -1) };
}

function entry({ marks, rotations }: Annotations, page: number): AnnotationHistoryEntry {
  return { page, prev: marks[page] ?? [], rotation: rotations[page] ?? 0 };
}

function putBack(annotations: Annotations, { page, prev, rotation }: AnnotationHistoryEntry): Annotations {
  return {
    ...annotations,
    marks: { ...annotations.marks, [page]: prev },
    rotations: { ...annotations.rotations, [page]: rotation },
  };
}
