import { expect, it } from 'vitest';
import { clampVerseText } from '../records/tracking-record';
import { findPortions, PORTION_LABELS, quranRowKey, togglePortion, verseCountOfSurahLabel } from './verse-range';

const { sourate: SOURATES } = PORTION_LABELS;

it('takes a portion off with its verses, and puts a new one at the end', () => {
  const baqara = { kind: 'sourate', sourate: SOURATES[1], from: '1', to: '20' } as const;
  const ancien = { juz: "Juz' 2" }; // stored before rows had a kind
  const sans = togglePortion([baqara, ancien], 'sourate', SOURATES[1]!);
  expect(sans).toEqual([ancien]);
  expect(togglePortion(sans, 'juz', "Juz' 2")).toEqual([]);
  expect(togglePortion(sans, 'sourate', SOURATES[1]!)).toEqual([ancien, { kind: 'sourate', sourate: SOURATES[1] }]);
  expect([ancien, { sourate: 'الناس (114)' }].map(quranRowKey)).toEqual(["juz:Juz' 2", 'sourate:الناس (114)']);
});

it.each([
  ['الناس (114) ', '٩', '6'],
  ['البقرة (2)', '0', '1'],
  ['البقرة (2)', '1a2', '12'],
  ['البقرة (2)', '', ''],
  ['An-Naba', '300', '300'],
  [undefined, '300', '300'],
])('keeps the verses of %s within the surah: %s', (label, typed, verse) =>
  expect(clampVerseText(typed, verseCountOfSurahLabel(label))).toBe(verse),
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
