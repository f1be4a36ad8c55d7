/*
 * Checks when a book counts as new, and how the shelf is filtered and ordered. All dates are
 * fixed, so no result depends on the day of the run.
 */
import { expect, it } from 'vitest';
import { estNouveau, ranger, type Tri } from './book-shelf';

const AJOUT = '2026-12-01T10:00:00Z';

it.each([
  ['6 days and 23 hours', '2026-12-08T09:00:00Z', true],
  ['7 days', '2026-12-08T10:00:00Z', false],
])('a book added %s ago is new: %s', (_cas, maintenant, attendu) => {
  expect(estNouveau({ createdAt: AJOUT }, Date.parse(maintenant))).toBe(attendu);
});

/**
 * `jour` goes into the date as it is, so it needs two digits: 5 would give `2026-12-5`, which is
 * not an ISO date.
 */
const livre = (title: string, category: string | null, jour: number, description: string | null = null) => ({
  title,
  category,
  description,
  createdAt: `2026-12-${jour}T10:00:00Z`,
});
/**
 * Dictées and Zèbres share day 12, so their order here is the one the default sort has to keep.
 */
const LIVRES = [
  livre('Règles', 'Tajwîd', 11),
  livre('école', null, 13),
  livre('Dictées', 'Tajwîd', 12, 'Pour la Récitation'),
  livre('Zèbres', 'arabe', 12),
];

it.each<[string, { recherche?: string; categorie?: string; tri?: Tri }, string[]]>([
  ['the newest first, equal ones as they came', {}, ['école', 'Dictées', 'Zèbres', 'Règles']],
  ['by title, whatever the accents', { tri: 'alpha' }, ['Dictées', 'école', 'Règles', 'Zèbres']],
  ['by category, then by title', { tri: 'category' }, ['Zèbres', 'Dictées', 'Règles', 'école']],
  ['of one category', { categorie: 'Tajwîd' }, ['Dictées', 'Règles']],
  ['with both words, in any of their texts', { recherche: 'recitation TAJWID' }, ['Dictées']],
])('shows the books %s', (_cas, choix, titres) => {
  // `choix` is spread last, so each case states just what differs from the defaults.
  const montres = ranger(LIVRES, { recherche: '', categorie: '', tri: 'recent', ...choix });
  expect(montres.map(({ title }) => title)).toEqual(titres);
});
