import { chiffresLatins } from './digits';

/** Without accents, case, doubled spaces or Arabic digits, so that two spellings of a name compare equal. */
export function normalizeSearchText(value: string | null | undefined): string {
  return chiffresLatins(value ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim();
}

/** Every word of the query occurs somewhere in the fields; an empty query matches all. */
export function matchesSearch(query: string | null | undefined, fields: (string | null | undefined)[]): boolean {
  const words = normalizeSearchText(query).split(' ').filter(Boolean);
  const haystack = fields.map(normalizeSearchText).filter(Boolean).join(' ');
  return words.every((word) => haystack.includes(word));
}
