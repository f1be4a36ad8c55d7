/*
 * Runs chains of steps from `NO_ANNOTATIONS` and checks the marks left on the page along with the
 * lengths of both histories. The marks are shared objects on purpose: `withMarks` compares them by
 * identity to see whether typing left anything behind.
 */
import { expect, it } from 'vitest';
import { NO_ANNOTATIONS, redone, undone, withMarks, withTurn, type Annotations } from './annotations';
import type { AnnotationObject } from './mark';

const mark = (left: number): AnnotationObject => ({
  type: 'Rect',
  originX: 'center',
  originY: 'center',
  left,
  top: 0,
  width: 1,
  height: 1,
});
const [a, b, c] = [mark(1), mark(2), mark(3)];

type Step = (annotations: Annotations) => Annotations;
const after = (...steps: Step[]) => steps.reduce((annotations, step) => step(annotations), NO_ANNOTATIONS);
/**
 * `marks` is the page's whole new list, not an addition to it.
 */
const put =
  (marks: AnnotationObject[], continues?: boolean, page = 0): Step =>
  (annotations) =>
    withMarks(annotations, page, marks, continues);

// The two numbers are the steps that can be undone and redone. After [a], then [a, b], then one
// undo, one step remains each way.
it.each<[string, Step[], AnnotationObject[], number, number]>([
  ['a step is taken back', [put([a]), put([a, b]), undone], [a], 1, 1],
  ['and made again', [put([a]), put([a, b]), undone, undone, redone, redone], [a, b], 2, 0],
  ['a new one ends what could be made again', [put([a]), undone, put([b])], [b], 1, 0],
  ['without steps nothing happens', [undone, redone], [], 0, 0],
  ['typing belongs to the step that began it', [put([a]), put([a, b]), put([a, c], true), undone], [a], 1, 1],
  ['a text left empty is no step', [put([a]), put([a, b]), put([a], true)], [a], 1, 0],
  ['typing on another page is a step', [put([a]), put([b], true, 1), undone], [a], 1, 1],
])('%s', (_case, steps, marks, undo, redo) => {
  const result = after(...steps);
  expect(result.marks[0] ?? []).toEqual(marks);
  expect([result.undo.length, result.redo.length]).toEqual([undo, redo]);
});

it('keeps the last fifty steps', () => {
  // Each of the 51 steps adds one mark. The oldest entry, the empty page, falls out, so going back
  // ends at the first mark.
  const drawn = Array.from({ length: 51 }, (_, left) => mark(left));
  const all = after(...drawn.map((_, last) => put(drawn.slice(0, last + 1))));
  // Sixty is more than the history holds; the surplus calls change nothing.
  const back = Array.from({ length: 60 }).reduce<Annotations>(undone, all);
  expect(back.marks[0]).toEqual([drawn[0]]);
});

it('takes back a turn with its marks, and turns again', () => {
  const page = { width: 1000, height: 1414 };
  const turned = withTurn(after(put([a])), 0, page, 90);
  expect(turned.rotations[0]).toBe(90);
  // One undo is enough, as the entry holds both the marks and the rotation.
  const back = undone(turned);
  expect([back.rotations[0], back.marks[0]]).toEqual([0, [a]]);
  expect(redone(back)).toMatchObject({ rotations: { 0: 90 }, marks: turned.marks });
});
