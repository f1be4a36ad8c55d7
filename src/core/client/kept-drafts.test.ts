/*
 * Checks that what a draft kept wins over the whole record and that what it lacks comes from the
 * whole, nested objects included.
 */
import { expect, it } from 'vitest';
import { filledUp } from './kept-drafts';

const WHOLE = { id: 'new', note: '', said: { status: 'done', minutes: 0 }, open: null as { id: string } | null };

it.each<[string, Partial<typeof WHOLE> | null, object]>([
  ['nothing', null, WHOLE],
  ['a form that had less', { id: 'old', note: 'Page 3' }, { ...WHOLE, id: 'old', note: 'Page 3' }],
  [
    'a part that had less',
    { said: { status: 'cancelled' } as typeof WHOLE.said },
    { said: { status: 'cancelled', minutes: 0 } },
  ],
  ['what is there only sometimes', { open: { id: 'a' } }, { open: { id: 'a' } }],
])('fills up %s', (_what, kept, whole) => {
  // toMatchObject looks only at the fields a case lists.
  expect(filledUp(WHOLE, kept)).toMatchObject(whole);
});
