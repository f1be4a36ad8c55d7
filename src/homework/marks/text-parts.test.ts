/*
 * Checks how a text is cut into letters and how looks stay attached to them as the text is
 * restyled or retyped. Parts are compared as stored ranges, or read back through `reds`, which
 * shows what each letter ends up with.
 */
import { describe, expect, it } from 'vitest';
import type { TextMark } from './mark';
import { letters, runsLeftwards, styledLetters, withLook, withText } from './text-parts';

/**
 * The base fill is black, so a letter is red only through a part.
 */
const text = (words: string, styles: TextMark['styles'] = []) =>
  ({ type: 'Textbox', text: words, styles, fill: 'black', fontWeight: 'normal' }) as TextMark;

const red = { fill: 'red' };
/** The letters that are red, as one reads them. */
const reds = (mark: TextMark) =>
  styledLetters(mark).flatMap((letter) => (letter.style.fill === 'red' ? letter.text : []));

it.each([
  ['with vowel signs', 'مَدْرَسَةٌ', ['مَ', 'دْ', 'رَ', 'سَ', 'ةٌ']],
  ['shadda and a vowel', 'رِّ', ['رِّ']],
])('letters %s count once', (_case, word, expected) => expect(letters(word)).toEqual(expected));

it.each([
  ['(خبز)', true],
  ['15 page', false],
  ['15/20 ✓', null],
])('%s runs leftwards: %s', (words, expected) => expect(runsLeftwards(words)).toBe(expected));

describe('a part of a text', () => {
  it('is counted by letters, line breaks left out', () => {
    // The range counts UTF-16 units, vowel signs and the break included: 7 lies after three
    // letters and the break, 11 two letters further, hence 3 to 5.
    const mark = withLook(text('قَلَمٌ\nوَكِتَابٌ'), red, [7, 11]);
    expect(mark.styles).toEqual([{ start: 3, end: 5, style: red }]);
    expect(reds(mark)).toEqual(['وَ', 'كِ']);
  });

  it('never splits lam and alif, which are one sign', () => {
    // Only lam is red; alif joins it and takes its look.
    expect(reds(text('سلام', [{ start: 1, end: 2, style: red }]))).toEqual(['لا']);
  });

  it('takes further looks, and gives them up when the whole text takes one', () => {
    const both = withLook(withLook(text('abcd'), red, [0, 2]), { fontWeight: 'bold' }, [1, 3]);
    expect(both.styles).toEqual([
      { start: 0, end: 1, style: red },
      { start: 1, end: 2, style: { ...red, fontWeight: 'bold' } },
      { start: 2, end: 3, style: { fontWeight: 'bold' } },
    ]);
    // Dropping `fill` empties the first part, and leaves the other two equal, so they merge.
    const whole = withLook(both, { fill: 'blue' });
    expect(whole).toMatchObject({ fill: 'blue', styles: [{ start: 1, end: 3, style: { fontWeight: 'bold' } }] });
  });

  it.each([
    ['before it', 'xxabcd', ['b']],
    ['inside it', 'abbbcd', ['b', 'b', 'b']],
    ['after it', 'abcdxx', ['b']],
    ['instead of it', 'aXcd', []],
    ['nothing is left', '', []],
  ])('keeps its look while one types %s', (_case, typed, expected) => {
    // For `abbbcd`, `ab` and `cd` match at the ends; the two new letters copy the red `b` before
    // them.
    expect(reds(withText(text('abcd', [{ start: 1, end: 2, style: red }]), typed))).toEqual(expected);
  });
});
