/*
 * Checks which parts of a mixed text get isolated or tagged as Arabic. Square brackets in an
 * expected text show those parts, and the same text without them is the input. `TexteChiffre` uses
 * no hooks and is called as a plain function; `TexteLibre` is rendered to markup.
 */
import { createElement, isValidElement, type ReactNode } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it } from 'vitest';
import { TexteChiffre, TexteLibre } from './isolated';

/** The text with what keeps its own order in brackets. */
const marque = (texte: string) =>
  (TexteChiffre({ children: texte }) as ReactNode[])
    .map((morceau) => (isValidElement<{ children: string }>(morceau) ? `[${morceau.props.children}]` : morceau))
    .join('');

// Round brackets belong to the text and stay. The last two rows hold lone numbers, which must not
// be isolated.
it.each([
  'النتيجة [16/20]',
  'النتيجة [14.5/20] في الامتحان',
  'الحصة [17:30 – 18:30] يوم الاثنين',
  'من [14h00-15h30]',
  'الإثنين [17:30 → 18:30] · [1 h 30]',
  'مدة الحصة [45 min].',
  'اتصل بالرقم [+33 6 12 34 56 78]',
  'اتصل بالرقم [+966 50 123 4567]',
  'اتصل بالرقم [06 12 34 56 78].',
  'الفترة [12/12/2026 – 19/12/2026]',
  'بتوقيتك المحلي: Toronto ([UTC-05:00])',
  'الصفحتان 14 و15',
  '3 حصص',
])('%s', (attendu) => {
  expect(marque(attendu.replace(/[[\]]/g, ''))).toBe(attendu);
});

// A match may not begin right after a digit, and no separator follows, so the text comes back
// whole.
it('reads a long row of digits once', () => {
  const texte = '1'.repeat(200_000); // minutes, if every digit began a search of its own
  expect(marque(texte)).toBe(texte);
});

// Digits and commas between Arabic words stay inside one span; a French word such as “puis” ends
// it.
it.each(['Très bien, continue !', '[أحسنت، واصِلْ]!', 'Revois [سورة الفاتحة 3، والإخلاص], puis [الناس] (page 4).'])(
  'marks the Arabic words of “%s”',
  (attendu) => {
    const ecrit = renderToStaticMarkup(createElement(TexteLibre, null, attendu.replace(/[[\]]/g, '')));
    expect(ecrit).toBe(`<bdi>${attendu.replaceAll('[', '<span lang="ar">').replaceAll(']', '</span>')}</bdi>`);
  },
);
