/*
 * Checks how office texts are split into blocks and how a line is split into spans. Blocks are
 * compared as one-line outlines, which keeps the tables short; spans are compared in full, because
 * there the exact href and text matter.
 */
import { describe, expect, it } from 'vitest';
import { parseInlineSpans, parseRichText, type Block, type Span } from './rich-text';

/** A block in one line: what it is, then its lines. */
function outline(block: Block): string {
  // Bold and link spans get angle brackets with their type, so a link can't pass for plain text in
  // an expected outline.
  const text = (spans: Span[]) =>
    spans.map((span) => (span.type === 'text' ? span.text : `<${span.type} ${span.text}>`)).join('');
  if (block.type === 'image') return `image ${block.src} ${block.alt}`;
  // Lines are joined with a bar, so an empty line inside a paragraph shows as two bars in a row.
  const lines = block.type === 'paragraph' ? block.lines : block.items;
  return `${block.type} ${lines.map(text).join('|')}`;
}

describe('blocks', () => {
  // The lookalikes fail for different reasons: "-a" and "1.5 kg" have no space after the mark, and
  // "2026." has more than three digits.
  it.each<[string, string | null, string[]]>([
    ['nothing', null, []],
    ['a blank line stays inside a paragraph', 'Bonjour\n\nMerci', ['paragraph Bonjour||Merci']],
    ['blank lines at the end are dropped', 'Bonjour\r\n\r\n\r\n', ['paragraph Bonjour']],
    ['a blank line ends a list', '- a\n- b\n\n- c', ['bullets a|b', 'bullets c']],
    ['another kind of list', '- a\n1. b', ['bullets a', 'numbers b']],
    ['any number starts a list', '  5) b', ['numbers b']],
    ['what only looks like a list', '-a\n1.5 kg\n2026. Fin', ['paragraph -a|1.5 kg|2026. Fin']],
    ['text after a list', '• a\nsuite', ['bullets a', 'paragraph suite']],
    ['markup of another kind', '<img src=x onerror=alert(1)>', ['paragraph <img src=x onerror=alert(1)>']],
  ])('%s', (_case, text, expected) => {
    expect(parseRichText(text).map(outline)).toEqual(expected);
  });
});

describe('images come from the site alone', () => {
  // A refused image isn't dropped: its line becomes a paragraph in which the address is a link.
  // The closing bracket stays outside the link.
  const lien = (address: string) => [`paragraph ![plan](<link ${address}>)`];
  it.each([
    ['https://nuvrel.example/a.png', ['image https://nuvrel.example/a.png plan']],
    ['https://cdn.nuvrel.example/a.png', ['image https://cdn.nuvrel.example/a.png plan']],
    ['http://nuvrel.example/a.png', lien('http://nuvrel.example/a.png')],
    ['https://evil.example/a.png', lien('https://evil.example/a.png')],
    ['https://evilnuvrel.example/a.png', lien('https://evilnuvrel.example/a.png')],
    ['https://nuvrel.example@evil.example/a.png', lien('https://nuvrel.example@evil.example/a.png')],
    ['https://moi@nuvrel.example/a.png', lien('https://moi@nuvrel.example/a.png')],
  ])('%s', (address, expected) => {
    // The domain is passed in, so the cases don't depend on the site in the settings.
    expect(parseRichText(`![plan](${address})`, 'nuvrel.example').map(outline)).toEqual(expected);
  });
});

// Covers marks next to an address, bold without content, an address inside bold, which gets no
// link, and a scheme other than http or https, which stays text.
it.each<[string, Span[]]>([
  [
    '(voir https://a.example/x?y=1).',
    [
      { type: 'text', text: '(voir ' },
      { type: 'link', href: 'https://a.example/x?y=1', text: 'https://a.example/x?y=1' },
      { type: 'text', text: ').' },
    ],
  ],
  ['** **', [{ type: 'text', text: '** **' }]],
  ['**https://a.example**', [{ type: 'bold', text: 'https://a.example' }]],
  ['javascript:alert(1)', [{ type: 'text', text: 'javascript:alert(1)' }]],
])('spans of %s', (line, expected) => {
  expect(parseInlineSpans(line)).toEqual(expected);
});
