/*
 * Checks the rules behind offline writing as plain functions, with no network, database or mock.
 * It covers how waiting changes are laid over a stored read, how a write is built and ordered
 * against earlier ones, how fields merge, and which database functions only read. One small
 * builder makes a bare change from a query string; the other sends a whole request through the
 * address parser and the write builder. The tables of cases then compare the outcome with literal
 * values.
 */
import { describe, expect, it } from 'vitest';
import { mergeFields, sameValue } from './merge';
import { buildWrite, mustFollow } from './outbox-item';
import { applyPendingChanges, type Change, rowsOfBody } from './pending-changes';
import { isReadRpc, parseRestTarget } from './rest-target';

const REST = 'https://backend.test/rest/v1';
const A = '00000000-0000-4000-8000-00000000000a';
const B = '00000000-0000-4000-8000-00000000000b';

/**
 * The row id is taken only from a filter on `id` itself: `student_id=eq.adam` gives null, because
 * `id` must stand at the start or after `&`. A null body stays null, as a deletion has none.
 */
const change = (kind: Change['kind'], query: string, body: object | null): Change => ({
  kind,
  url: `${REST}/courses?${query}`,
  rowId: /(?:^|&)id=eq\.([^&]+)/.exec(query)?.[1] ?? null,
  body: body && JSON.stringify(body),
});

describe('changes that wait, laid over a read', () => {
  // Exactly the creation time of the first row, and one second before the second: `lte` must
  // therefore take the first and leave the other. Its `+` has to be encoded in a query, where it
  // would be read as a space.
  const TEN = '2027-01-04T10:00:00+00:00';
  const rows = [
    { id: A, student_id: 'adam', status: 'scheduled', created_at: TEN },
    { id: B, student_id: 'adam', status: 'done', created_at: '2027-01-04T10:00:01+00:00' },
  ];
  const [a, b] = rows;
  // Each case gives the waiting change, the query of the read and the rows expected. A filter on
  // `date`, which no row holds, leaves everything as it was, and `note` isn't added to a row read
  // without it. With `limit=2` and the newest first, the new row goes in front and pushes the
  // second one out.
  it.each<[string, Change, string, unknown]>([
    [
      'an update by id',
      change('update', `id=eq.${A}`, { status: 'done', note: 'x' }),
      '',
      [{ ...a, status: 'done' }, b],
    ],
    ['an update by other columns', change('update', 'status=eq.done', { status: 'x' }), '', [a, { ...b, status: 'x' }]],
    ['an update that can’t be judged', change('update', 'student_id=eq.adam&date=gt.2027', { status: 'x' }), '', rows],
    [
      'an update of all up to a time',
      change('update', `student_id=eq.adam&created_at=lte.${encodeURIComponent(TEN)}`, { status: 'x' }),
      `select=${encodeURIComponent('*')}`,
      [{ ...a, status: 'x' }, b],
    ],
    ['a deletion', change('delete', `id=eq.${A}`, null), '', [b]],
    [
      'a new row that the read asks for',
      change('insert', '', { id: 'c', student_id: 'adam' }),
      'student_id=eq.adam',
      [...rows, { id: 'c', student_id: 'adam' }],
    ],
    [
      'a new row where the newest come first',
      { ...change('insert', '', { id: 'c' }), createdAt: '2027-01-04T10:00:00Z' },
      'order=created_at.desc&limit=2',
      [{ id: 'c', created_at: '2027-01-04T10:00:00Z' }, a],
    ],
    ['a new row on a later page', change('insert', '', { id: 'c' }), 'order=created_at.desc&offset=2&limit=2', rows],
    ['a new row, and no more than so many asked for', change('insert', '', { id: 'c' }), 'limit=2', rows],
    ['a new row of somebody else', change('insert', '', { id: 'c', student_id: 'lina' }), 'student_id=eq.adam', rows],
    ['a new row and a filter that can’t be judged', change('insert', '', { id: 'c' }), 'or=(id.eq.c)', rows],
    [
      'an upsert of a row known by other columns',
      change('upsert', 'on_conflict=student_id,status', { student_id: 'adam', status: 'done' }),
      '',
      rows,
    ],
  ])('%s', (_case, waiting, query, expected) => {
    const body = applyPendingChanges([waiting], 'courses', new URL(`${REST}/courses?${query}`), JSON.stringify(rows));
    expect(JSON.parse(body)).toEqual(expected);
  });

  it('leaves what is no row as it is', () => {
    const waiting = [change('delete', `id=eq.${A}`, null)];
    // The last body is the very row that the deletion names, yet it stays, since it isn't in a
    // list. The text must come back identical: `settleInResponses` compares it to decide whether
    // to store the answer again.
    for (const body of ['no JSON', '12', JSON.stringify(a)]) {
      expect(applyPendingChanges(waiting, 'courses', new URL(`${REST}/courses`), body)).toBe(body);
    }
    expect(rowsOfBody('[1, {"id": 2}, null]')).toEqual([{ id: 2 }]);
  });
});

/**
 * The path must name a table or function, otherwise the parser returns null and the `!` hides it
 * until the builder fails.
 */
const written = (method: string, path: string, body: object | null, headers = {}) =>
  buildWrite(parseRestTarget(`${REST}/${path}`)!, {
    method,
    headers: new Headers(headers),
    body: body && JSON.stringify(body),
    userId: A,
  });

it('gives new rows an id that the backend takes over, and upserts none', () => {
  const several = written('POST', 'support_threads?columns=%22subject%22', [{ subject: 'a' }, { subject: 'b', id: B }]);
  expect(rowsOfBody(several.body).map((row) => typeof row.id)).toEqual(['string', 'string']);
  // The backend ignores fields that `columns` doesn't name, so an added id has to be listed there
  // too.
  expect(new URL(several.url).searchParams.get('columns')).toBe('"subject","id"');

  // An upsert may hit a row that already exists under another id, so its body goes out without a
  // new one.
  const upsert = written('POST', 'support_threads', { subject: 'a' }, { prefer: 'resolution=merge-duplicates' });
  expect([upsert.kind, upsert.body]).toEqual(['upsert', '{"subject":"a"}']);
  expect(written('POST', 'lesson_progress', { student_id: A }).body).toBe(`{"student_id":"${A}"}`);
});

// The later write comes first in each case, then the earlier one. Doubt counts as a reason to
// wait: `status=eq.done` might match row A, so the order is kept.
it.each([
  ['the same row', ['PATCH', `courses?id=eq.${A}`, {}], ['PATCH', `courses?id=eq.${A}`, {}], true],
  ['another row', ['PATCH', `courses?id=eq.${B}`, {}], ['PATCH', `courses?id=eq.${A}`, {}], false],
  ['perhaps the same row', ['PATCH', 'courses?status=eq.done', {}], ['PATCH', `courses?id=eq.${A}`, {}], true],
  [
    'a row that names a new one',
    ['POST', 'support_messages', { thread_id: A }],
    ['POST', 'support_threads', { id: A }],
    true,
  ],
  [
    'a function that is told a changed row',
    ['POST', 'rpc/move', { p_id: A }],
    ['PATCH', `courses?id=eq.${A}`, {}],
    true,
  ],
  ['a new row beside another', ['POST', 'support_threads', {}], ['POST', 'support_threads', {}], false],
  ['a new row in the place of a deleted one', ['POST', 'courses', {}], ['DELETE', `courses?id=eq.${A}`, null], true],
] as [string, Parameters<typeof written>, Parameters<typeof written>, boolean][])(
  'keeps the order of %s',
  (_case, later, earlier, expected) => {
    expect(mustFollow(written(...later), written(...earlier))).toBe(expected);
  },
);

describe('a merge with what others have saved', () => {
  const nine = '2027-01-04T09:00:00+00:00';
  const ten = '2027-01-04T10:00:00.000Z';
  const eleven = '2027-01-04T11:00:00+00:00';
  // The order is mine, theirs, base. With theirs and base both `a`, only the user changed the
  // note, so `b` is sent; with `c`, `d` and `s` both sides changed it, and that is a conflict. An
  // empty base raises none.
  it.each([
    ['sends what nobody else changed', { note: 'b' }, { note: 'a' }, { note: 'a' }, ['note'], []],
    ['leaves a field to the user that both changed', { status: 'c' }, { status: 'd' }, { status: 's' }, [], ['status']],
    ['has nothing to do when both agree', { status: 'd' }, { status: 'd' }, { status: 's' }, [], []],
    ['lets the later time of reading win', { read_at: ten }, { read_at: eleven }, { read_at: nine }, [], []],
    ['replaces an earlier time of reading', { read_at: ten }, { read_at: nine }, { read_at: null }, ['read_at'], []],
    ['sends a field whose former value is unknown', { note: 'b' }, { note: 'x' }, {}, ['note'], []],
  ])('%s', (_case, mine, theirs, base, applied, conflicting) => {
    const { apply, conflicts } = mergeFields(mine, theirs, base);
    expect([Object.keys(apply), conflicts.map((conflict) => conflict.field)]).toEqual([applied, conflicting]);
  });

  // Times are equal as instants, whatever their notation, and a bare date matches a time on that
  // day, but a bare year is no date. Half an emoji and a NUL character don't count as a
  // difference; a whole emoji does.
  it.each([
    [5, '5', true],
    [null, undefined, true],
    [null, '', false],
    [{ a: 1, b: [{ c: 1, d: 2 }] }, { b: [{ d: 2, c: 1 }], a: 1 }, true],
    ['2027-01-04T10:00:00+00:00', ten, true],
    ['2027', '2027-01-01T00:00:00Z', false],
    ['2027-01-04', ten, true],
    [ten, '2027-01-05', false],
    ['Bravo \ud83d', 'Bravo ', true],
    [{ notes: ['سوق\0'] }, { notes: ['سوق'] }, true],
    ['Bravo 👏', 'Bravo ', false],
  ])('compares %j with %j', (a, b, same) => expect(sameValue(a, b)).toBe(same));
});

// The first name is known by its prefix, the second only by the explicit list, and the third by
// neither, so it is treated as a write.
it.each([
  ['rpc_get_anything', true],
  ['rpc_teacher_courses_bundle', true],
  ['rpc_assign_exam_for_level', false],
])('%s only reads: %s', (name, reads) => expect(isReadRpc(name)).toBe(reads));
