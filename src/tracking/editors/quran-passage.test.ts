import { expect, it } from 'vitest';
import type { QuranEntry } from '../records/tracking-record';
import { changerPassage, etendrePassage, passageEntier } from './quran-passage';

const fin: QuranEntry = { surah: '2', juz: '3', verseFrom: '250', verseTo: '286', appreciation: 'good' };
const entiere: QuranEntry = { surah: 2, verseFrom: '1', verseTo: '286' };
const large = changerPassage(etendrePassage(entiere, true), { surahTo: '3' });

it.each<[string, QuranEntry, QuranEntry]>([
  [
    'a shorter surah takes the verses down',
    changerPassage(fin, { surah: '1' }),
    { ...fin, surah: '1', verseFrom: '7', verseTo: '7' },
  ],
  [
    'the numbers of an older record',
    changerPassage({ verseFrom: 3, verseTo: 12 }, { surah: '1' }),
    { surah: '1', verseFrom: '3', verseTo: '7' },
  ],
  ['Arabic digits, within the surah', changerPassage(fin, { verseTo: '٣٠٠' }), fin],
  ['no surah yet: any verse', changerPassage({}, { verseFrom: '300' }), { verseFrom: '300', verseTo: '' }],
  [
    'several surahs keep the verses until the last one is chosen',
    etendrePassage(entiere, true),
    { ...entiere, surahTo: '' },
  ],
  ['the last verse is one of the last surah', large, { ...entiere, surahTo: '3', verseTo: '200' }],
  ['back to one surah', etendrePassage(large, false), { ...entiere, verseTo: '200' }],
  [
    'the last surah taken back',
    changerPassage(large, { surahTo: '', verseTo: '999' }),
    { ...entiere, surahTo: '', verseTo: '999' },
  ],
  ['a whole surah', passageEntier({ surah: '114' }), { surah: '114', verseFrom: '1', verseTo: '6' }],
  ['whole surahs name no verse', passageEntier(large), { surah: 2, surahTo: '3' }],
])('%s', (_cas, passage, attendu) => expect(passage).toEqual(attendu));
