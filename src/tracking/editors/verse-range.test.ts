/*
 * Tests how portions of the Quran are toggled and keyed, which verse ranges count as wrong and how
 * a search by digits matches labels.
 */
import { expect, it } from 'vitest';
import { findPortions, PORTION_LABELS, quranRowKey, rowFaux, togglePortion } from './verse-range';

const { sourate: SOURATES } = PORTION_LABELS;

it('takes a portion off with its verses, and puts a new one at the end', () => {
  const baqara = { kind: 'sourate', sourate: SOURATES[1], from: '1', to: '20' } as const;
  const ancien = { juz: "Juz' 2" }; // stored before rows had a kind
  // Rows are matched by kind and label alone, so the verses 1 to 20 don't keep this one on the
  // list.
  const sans = togglePortion([baqara, ancien], 'sourate', SOURATES[1]!);
  expect(sans).toEqual([ancien]);
  expect(togglePortion(sans, 'juz', "Juz' 2")).toEqual([]);
  expect(togglePortion(sans, 'sourate', SOURATES[1]!)).toEqual([ancien, { kind: 'sourate', sourate: SOURATES[1] }]);
  expect([ancien, { sourate: 'الناس (114)' }].map(quranRowKey)).toEqual(["juz:Juz' 2", 'sourate:الناس (114)']);
});

// Verse 9 lies beyond the six of surah 114, and verse 0 is out of range as well. Bounds compare as
// numbers: as text, "3" would come after "12". Without a number in brackets the verse count is
// unknown, so 300 passes.
it.each([
  ['الناس (114) ', '2', '9', 'versesBeyond'],
  ['البقرة (2)', '0', '', 'versesBeyond'],
  ['البقرة (2)', '12', '3', 'versesReversed'],
  ['البقرة (2)', '3', '12', undefined],
  ['An-Naba', '1', '300', undefined],
  [undefined, '', '300', undefined],
])('knows what is wrong with the verses of %s from "%s" to "%s"', (sourate, from, to, texte) =>
  expect(rowFaux({ sourate, from, to })?.texte).toBe(texte),
);

it.each(['11', ' ١١ '])('finds surahs by the digits %s', (search) =>
  expect(findPortions(SOURATES, search).map((label) => /\d+/.exec(label)![0])).toEqual([
    '11',
    '110',
    '111',
    '112',
    '113',
    '114',
  ]),
);
