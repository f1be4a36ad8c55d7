/*
 * Runs the rules for a Qur'an passage on plain objects, without any form: which verses are
 * reported as wrong, and what a passage becomes when it is extended, made whole or given another
 * surah. Each table row is a test of its own, named by its first cell.
 */
import { expect, it } from 'vitest';
import type { QuranEntry } from '../records/tracking-record';
import { changerSourate, etendrePassage, passageEntier, passageFaux } from './quran-passage';

const HORS = 'versesBeyond';
const INVERSES = 'versesReversed';

// The fourth cell is optional and names the fields at fault. A verse of '0' is a non-empty string,
// so it is read as the number 0 and falls below 1 instead of counting as not filled in.
it.each<[string, QuranEntry, string | undefined, string[]?]>([
  ['within the surah', { surah: '2', verseFrom: '250', verseTo: '286' }, undefined],
  ['one verse', { surah: '1', verseFrom: '7', verseTo: '7' }, undefined],
  ['beyond the surah', { surah: '75', verseFrom: '3', verseTo: '99' }, HORS, ['verseTo']],
  ['both beyond a shorter surah that was chosen after them', { surah: '1', verseFrom: '12', verseTo: '40' }, HORS],
  ['no verse is zero', { surah: '1', verseFrom: '0' }, HORS, ['verseFrom']],
  ['turned round', { surah: '75', verseFrom: '39', verseTo: '3' }, INVERSES],
  ['the numbers of an older record', { surah: 75, verseFrom: 39, verseTo: 3 }, INVERSES],
  ['no surah yet: any verse', { verseFrom: '300' }, undefined],
  [
    'over several surahs the last verse may be the smaller one',
    { surah: '2', surahTo: '3', verseFrom: '250', verseTo: '9' },
    undefined,
  ],
  [
    'each verse is one of its own surah',
    { surah: '2', surahTo: '3', verseFrom: '286', verseTo: '201' },
    HORS,
    ['verseTo'],
  ],
  ['the last surah not chosen yet', { surah: '2', surahTo: '', verseFrom: '250', verseTo: '999' }, undefined],
])('verses: %s', (_cas, passage, texte, champs) => {
  const faux = passageFaux(passage);
  expect(faux?.texte).toBe(texte);
  if (champs) expect(faux?.champs).toEqual(champs);
});

const entiere: QuranEntry = { surah: 2, verseFrom: '1', verseTo: '286' };

// toEqual takes a key that holds undefined as absent, so the last row passes although
// passageEntier sets both verses to undefined.
it.each<[string, QuranEntry, QuranEntry]>([
  ['several surahs keep the verses', etendrePassage(entiere, true), { ...entiere, surahTo: '' }],
  ['back to one surah', etendrePassage({ ...entiere, surahTo: '3' }, false), entiere],
  ['a whole surah', passageEntier({ surah: '114' }), { surah: '114', verseFrom: '1', verseTo: '6' }],
  ['whole surahs name no verse', passageEntier({ ...entiere, surahTo: '3' }), { surah: 2, surahTo: '3' }],
])('%s', (_cas, passage, attendu) => expect(passage).toEqual(attendu));

// The last cell is the juz' expected after the choice. Surah 2 gives none because juz' 2 starts
// inside it, at 2:142; surah 10 gives 11 because that juz' starts just before it, at 9:93.
it.each([
  ['in one juz’', { surah: '78', juz: '30' }, 'surah', '1', '1'],
  ['over two', { surah: '78', juz: '30' }, 'surah', '2', undefined],
  ['at the head of one', { surah: '2' }, 'surah', '67', '29'],
  ['right after a start within a surah', { surah: '2' }, 'surah', '10', '11'],
  ['the last', {}, 'surah', '114', '30'],
  ['none', { surah: '78', juz: '30' }, 'surah', undefined, undefined],
  ['several in one', { surah: '78', surahTo: '', juz: '30' }, 'surahTo', '114', '30'],
  ['several over two', { surah: '67', surahTo: '', juz: '29' }, 'surahTo', '78', undefined],
] as const)('another surah has its own juz’: %s', (_cas, avant, cle, choisie, juz) => {
  expect(changerSourate(avant, cle, choisie).juz).toBe(juz);
});
