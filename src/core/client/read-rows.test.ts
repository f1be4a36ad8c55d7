/*
 * Checks that parTranches cuts ids into slices and joins the rows again, and that lignesAnnexes
 * tells a refused part from a backend that gave no decision. The requests are plain promises, so
 * no client is needed.
 */
import { describe, expect, it } from 'vitest';
import { Failed } from './failure';
import { lignesAnnexes, parTranches } from './read-rows';

const ids = (nombre: number) => Array.from({ length: nombre }, (_, i) => `id${i}`);

describe('rows of many ids', () => {
  it.each([
    ['no ids, no request', [], []],
    ['empty ids are none', [null, undefined, ''], []],
    ['as many as fit', ids(150), [150]],
    ['one more', ids(151), [150, 1]],
    ['each id once', [...ids(150), ...ids(350), null], [150, 150, 50]],
  ])('%s', async (_cas, demandes, tailles) => {
    const tranches: string[][] = [];
    const lues = await parTranches(demandes, async (tranche) => {
      tranches.push(tranche);
      return tranche;
    });
    // In the last case the two lists share their first 150 ids: 350 distinct ones remain, cut into
    // 150, 150 and 50.
    expect(tranches.map((tranche) => tranche.length)).toEqual(tailles);
    expect(lues).toEqual([...new Set(demandes.filter(Boolean))]);
  });

  it('are not read when one request of several fails', async () => {
    // 500 ids make slices of 150, 150, 150 and 50; id300 opens the third, so only that one fails.
    const lire = async (tranche: string[]) => {
      if (tranche.includes('id300')) throw new Error('503');
      return tranche;
    };
    await expect(parTranches(ids(500), lire)).rejects.toThrow('503');
  });
});

it.each([
  ['refused', 403, true],
  ['a table that the backend lacks', 404, true],
  ['the sign-in ran out', 401, false],
  ['too many requests', 429, false],
  ['the backend is down', 503, false],
  ['no answer', 0, false],
])('a part that is missing: %s', async (_cas, status, supportable) => {
  const part = lignesAnnexes(Promise.resolve({ data: null, error: { message: 'illisible' }, status }));
  await (supportable ? expect(part).resolves.toEqual([]) : expect(part).rejects.toThrow(Failed));
});
