/*
 * Checks the three decisions about a family's spaces in one table: what is seen, which spaces can
 * be chosen, and which one opens by itself. Each row overrides a few fields of a base family, and
 * all three functions get the same result. Testing them together shows how they must agree: a lone
 * child is still 'choix' for espaceVu while seulEspace already names it.
 */
import { expect, it } from 'vitest';
import { espacesAOuvrir, espaceVu, seulEspace, type Famille } from './family-space';

/**
 * A parent who doesn't study, with two children and nobody chosen yet. Names stand in for ids.
 */
const MERE: Famille = {
  parentId: 'mère',
  etudie: false,
  enfants: ['Adam', 'Lina'],
  choisi: null,
  section: 'accueil',
  page: null,
  accueilli: null,
  profilChoisi: false,
};
/**
 * For a parent who doesn't study, this page adds the own id to the choice, but seulEspace doesn't
 * count it.
 */
const PROFIL = { section: 'page', page: '/my-profile' } as const;
const ENFANTS = ['Adam', 'Lina'];

// After the name and the changed fields come the results of espaceVu, espacesAOuvrir and
// seulEspace, in that order.
it.each<[string, Partial<Famille>, ReturnType<typeof espaceVu>, string[], string | null]>([
  ['the children are not read yet', { enfants: null }, null, [], null],
  ['two children: the parent chooses', {}, 'choix', ENFANTS, null],
  ['a chosen child', { choisi: 'Lina' }, { de: 'Lina' }, ENFANTS, null],
  ['a child that is no longer linked', { choisi: 'Omar' }, 'choix', ENFANTS, null],
  ['one child opens by itself', { enfants: ['Adam'] }, 'choix', ['Adam'], 'Adam'],
  ['no child: the parent’s page, in every section', { enfants: [], section: 'devoirs' }, 'parent', [], null],
  [
    'the first child comes while the parent fills in that page',
    { enfants: ['Adam'], accueilli: 'accueil' },
    'parent',
    ['Adam'],
    null,
  ],
  ['… and opens in the next section', { enfants: ['Adam'], accueilli: 'devoirs' }, 'choix', ['Adam'], 'Adam'],
  ['the parent’s page, asked for', { section: 'page', page: '/parent-dashboard', enfants: null }, 'parent', [], null],
  ['a parent who studies', { etudie: true, choisi: 'mère' }, { de: 'mère' }, ['mère', ...ENFANTS], null],
  ['who studies and has no child', { etudie: true, enfants: [] }, 'choix', ['mère'], 'mère'],
  ['a parent who doesn’t study has no space', { choisi: 'mère' }, 'choix', ENFANTS, null],
  ['but a profile: a choice more on that page', PROFIL, 'choix', ['mère', ...ENFANTS], null],
  [
    'the own one is chosen over an open child',
    { ...PROFIL, choisi: 'Adam', profilChoisi: true },
    { de: 'mère' },
    ['mère', ...ENFANTS],
    null,
  ],
  [
    '… and forgotten on other pages',
    { section: 'page', page: '/my-books', choisi: 'Adam', profilChoisi: true },
    { de: 'Adam' },
    ENFANTS,
    null,
  ],
  ['without a child it is the only one', { ...PROFIL, enfants: [] }, { de: 'mère' }, ['mère'], null],
])('%s', (_cas, situation, vu, espaces, seul) => {
  // The row is spread last, so its fields win, including an explicit null.
  const famille = { ...MERE, ...situation };
  expect([espaceVu(famille), espacesAOuvrir(famille), seulEspace(famille)]).toEqual([vu, espaces, seul]);
});
