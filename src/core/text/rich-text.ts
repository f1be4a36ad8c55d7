/*
 * Turns office text with a small markup into blocks and spans, as data and not as HTML. Lines are
 * read one by one into an open paragraph or an open list, and opening one closes the other, so
 * blocks come out in the order of the text. Within a line, bold is found first and links are
 * sought in what lies between.
 */
import { MAIN_SITE_URL } from '../../settings';

export type Span = { type: 'text' | 'bold'; text: string } | { type: 'link'; href: string; text: string };

export type Block =
  | { type: 'image'; src: string; alt: string }
  | { type: 'paragraph'; lines: Span[][] }
  | { type: 'bullets' | 'numbers'; items: Span[][] };

const SITE_DOMAIN = new URL(MAIN_SITE_URL).hostname.replace(/^www\./, '');

/**
 * The image must fill the whole trimmed line; one in the middle of a sentence is not taken as an
 * image.
 */
const IMAGE = /^!\[([^\]\r\n]*)\]\((https:\/\/[^\s()<>"']+)\)$/;
const BULLET = /^[*•-][ \t]+(.*)$/s;
/**
 * At most three digits, so that a line starting with a year, such as "2026. Fin", doesn't become a
 * list.
 */
const NUMBER = /^\d{1,3}[.)][ \t]+(.*)$/s;
/**
 * This pattern and ADDRESS are global but keep no position between calls, because matchAll works
 * on a copy.
 */
const BOLD = /\*\*(.+?)\*\*/g;
const ADDRESS = /https?:\/\/[^\s<>"'`]+/g;
const END_OF_ADDRESS = new Set('.,;:!?)]}»"\'…');

/** Only the centre's own site may bring images into a message. */
function isSiteImage(address: string, domain = SITE_DOMAIN): boolean {
  try {
    const { protocol, username, password, hostname } = new URL(address);
    // The dot before the domain matters: without it, a foreign host whose name merely ends in the
    // same letters would pass.
    const ofSite = hostname === domain || hostname.endsWith(`.${domain}`);
    return protocol === 'https:' && !username && !password && ofSite;
  } catch {
    return false;
  }
}

function splitLinks(text: string): Span[] {
  const spans: Span[] = [];
  let done = 0;
  for (const { 0: found, index } of text.matchAll(ADDRESS)) {
    let end = found.length;
    // Marks at the end belong to the sentence: from "x?y=1)." the last two characters are cut.
    while (end > 1 && END_OF_ADDRESS.has(found.charAt(end - 1))) end--;
    const href = found.slice(0, end);
    if (index > done) spans.push({ type: 'text', text: text.slice(done, index) });
    spans.push({ type: 'link', href, text: href });
    // Counts from the shortened end, so the marks that were cut come out as text.
    done = index + end;
  }
  if (done < text.length) spans.push({ type: 'text', text: text.slice(done) });
  return spans;
}

export function parseInlineSpans(line: string): Span[] {
  const spans: Span[] = [];
  let done = 0;
  for (const { 0: found, 1: inner = '', index } of line.matchAll(BOLD)) {
    spans.push(...splitLinks(line.slice(done, index)));
    // Two pairs of asterisks around blanks keep their asterisks as text.
    spans.push(inner.trim() ? { type: 'bold', text: inner } : { type: 'text', text: found });
    done = index + found.length;
  }
  return [...spans, ...splitLinks(line.slice(done))];
}

/** The blocks of an office text; anything that is not in its small markup stays plain text. */
export function parseRichText(text: string | null | undefined, domain = SITE_DOMAIN): Block[] {
  const blocks: Block[] = [];
  let paragraph: Span[][] | null = null;
  let list: { type: 'bullets' | 'numbers'; items: Span[][] } | null = null;
  let afterList = false;

  const closeParagraph = () => {
    // A blank line is an empty span list, so this drops only blank lines at the end.
    while (paragraph?.at(-1)?.length === 0) paragraph.pop();
    if (paragraph?.length) blocks.push({ type: 'paragraph', lines: paragraph });
    paragraph = null;
  };
  const closeList = () => {
    if (list) blocks.push(list);
    list = null;
  };
  const addItem = (type: 'bullets' | 'numbers', item: string) => {
    closeParagraph();
    // A change between bullets and numbers starts a new list.
    if (list?.type !== type) closeList();
    list ??= { type, items: [] };
    list.items.push(parseInlineSpans(item));
  };

  for (const line of (text ?? '').split(/\r?\n/)) {
    // A blank line ends a list, stays inside an open paragraph, and gives nothing before the first
    // one.
    if (!line.trim()) {
      if (list) {
        closeList();
        afterList = true;
      } else if (!afterList) paragraph?.push([]);
      continue;
    }
    afterList = false;
    const image = IMAGE.exec(line.trim());
    // An image from elsewhere falls through to the paragraph below, where its address becomes a
    // link.
    if (image?.[2] && isSiteImage(image[2], domain)) {
      closeParagraph();
      closeList();
      blocks.push({ type: 'image', src: image[2], alt: (image[1] ?? '').trim() });
      continue;
    }
    const start = line.replace(/^[ \t]+/, '');
    const bullet = BULLET.exec(start);
    const number = bullet ? null : NUMBER.exec(start);
    if (bullet) addItem('bullets', bullet[1] ?? '');
    else if (number) addItem('numbers', number[1] ?? '');
    else {
      closeList();
      paragraph ??= [];
      paragraph.push(parseInlineSpans(line));
    }
  }
  closeParagraph();
  closeList();
  return blocks;
}
