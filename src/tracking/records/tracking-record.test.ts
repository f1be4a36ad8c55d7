/*
 * Checks how structured records are recognised, how a subject picks their kind, what counts as
 * written content, and what a plan copy carries over. The two empty records below are the base
 * that later cases spread from, so changing what emptyTrackingV2 returns shifts those cases and
 * both plan tests.
 */
import { describe, expect, it } from 'vitest';
import {
  emptyTrackingV2,
  hasTrackingContent,
  isTrackingV2,
  trackingKindForSubject,
  trackingPlanCopy,
  type TrackingV2,
} from './tracking-record';

// The version is compared strictly, so the text '2' fails. 'tajwid' is no kind either: such
// lessons are stored under 'coran', as the next table shows.
it.each([
  [{ v: 2, kind: 'coran' }, true],
  [{ v: '2', kind: 'coran' }, false],
  [{ v: 2, kind: 'tajwid' }, false],
  [null, false],
  ['texte', false],
])('%j is a structured record: %s', (data, attendu) => {
  expect(isTrackingV2(data)).toBe(attendu);
});

it.each([
  ['Tajwid', 'coran'],
  ['Tajwîd', 'coran'],
  ["Qur'an", 'coran'],
  ['القرآن الكريم', 'coran'],
  ['Langue arabe', 'arabe'],
  [null, 'arabe'],
])('a lesson of %s is written as %s', (matiere, attendu) => {
  expect(trackingKindForSubject(matiere)).toBe(attendu);
});

const coran = emptyTrackingV2('coran') as Extract<TrackingV2, { kind: 'coran' }>;
const arabe = emptyTrackingV2('arabe') as Extract<TrackingV2, { kind: 'arabe' }>;

// One filled field anywhere is enough: in the passage case the first entry is empty and the second
// holds just a mark. Blank text is trimmed away first.
it.each<[string, TrackingV2, boolean]>([
  ['an empty Quran record', coran, false],
  ['an empty Arabic one', arabe, false],
  ['a programme and a level alone', { ...arabe, program: 'برنامج نوفريل', level: '3' }, false],
  ['blank remarks', { ...arabe, remarks: '  ' }, false],
  ['one mark for a passage', { ...coran, homework: { memo: [{}, { appreciation: 'good' }], review: [] } }, true],
  ['one page', { ...arabe, review: { pages: [{ to: 4 }] } }, true],
  ['the mark of an exam', { ...arabe, exam: { appreciation: 'good' } }, true],
])('%s has content: %s', (_cas, record, attendu) => {
  expect(hasTrackingContent(record)).toBe(attendu);
});

describe('the plan taken over by the next lesson', () => {
  it('has the passages without their marks, and a free line in each list', () => {
    const passage = { surah: '18', surahTo: null, juz: '15', verseFrom: '1', verseTo: '10', appreciation: 'good' };
    const copie = trackingPlanCopy({
      ...coran,
      appreciation: 'good',
      studentMessage: 'x',
      today: { memo: [passage], review: [] },
    });
    // toEqual ignores undefined properties, so the copied entry of an empty passage, whose surah
    // and verses are undefined, equals {}. toStrictEqual would fail here. A null surahTo is kept,
    // since just undefined is left out.
    expect(copie).toEqual({
      v: 2,
      kind: 'coran',
      today: { memo: [{ surah: '18', surahTo: null, juz: '15', verseFrom: '1', verseTo: '10' }], review: [{}] },
      homework: { memo: [{}], review: [{}] },
    });
  });

  it('has the pages without revision, exam and remarks', () => {
    const source = { ...arabe, program: 'p', level: '2', remarks: 'r', review: { rule: 'x' }, exam: { title: 'y' } };
    expect(trackingPlanCopy(source)).toEqual({ ...arabe, program: 'p', level: '2' });
    expect(trackingPlanCopy({ program: 'nuvrel' })).toBeNull();
  });
});
