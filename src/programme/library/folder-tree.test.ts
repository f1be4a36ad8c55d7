/*
 * Checks building, searching and counting on one tree that is built once and shared by all cases.
 * `lire` reduces the tree to nested names and totals, so that order and nesting are compared
 * together. The search cases rely on a search leaving the shared tree as it was.
 */
import { expect, it } from 'vitest';
import { buildFolderTree, countFound, type FolderBook, type FolderTreeNode, searchFolderTree } from './folder-tree';

const dossier = (id: string, parentId: string | null, name = id, position = 0) => ({ id, parentId, name, position });
/**
 * The cast hides that the other fields are undefined.
 */
const livre = (title: string, folderId: string | null) => ({ title, folderId }) as FolderBook;

/**
 * Children are listed before their parent on purpose of the check: order of input mustn't matter.
 * "perdu" names an absent parent and becomes a root; "a" and "b" contain each other.
 */
const arbre = buildFolderTree(
  [
    dossier('dix', 'racine', 'Niveau 10'),
    dossier('deux', 'racine', 'niveau 2'),
    dossier('vide', 'deux', 'Vide'),
    dossier('racine', null, 'Programme', 2),
    dossier('perdu', 'ailleurs', 'Ancien', 1),
    dossier('a', 'b'),
    dossier('b', 'a'),
  ],
  [
    livre('Mots 10', 'deux'),
    livre('École', 'deux'),
    livre('mots 2', 'deux'),
    livre('Récits', 'dix'),
    livre('Seul', null),
    livre('Égaré', 'ailleurs'),
    livre('Tourne', 'a'),
  ],
);

/** "name (total): what is in it" */
const lire = (nodes: FolderTreeNode[]): unknown[] =>
  nodes.map(({ folder, children, books, totalBooks }) => [
    `${folder.name} ${totalBooks}`,
    ...lire(children),
    ...books.map(({ title }) => title),
  ]);

it('arranges folders and books as the office has filed them; a circle of folders is left out', () => {
  expect(lire(arbre.roots)).toEqual([
    ['Ancien 0'],
    ['Programme 4', ['niveau 2 3', ['Vide 0'], 'École', 'mots 2', 'Mots 10'], ['Niveau 10 1', 'Récits']],
  ]);
  expect(arbre.unfiled.map(({ title }) => title)).toEqual(['Égaré', 'Seul']);
});

// Totals in the names stay those of the whole tree, hence "Programme 4" where one book is found.
// The last number is what the search itself counts.
it.each<[string, string, unknown[], string[], number]>([
  ['a book, by its bare letters', ' ecole ', [['Programme 4', ['niveau 2 3', 'École']]], [], 1],
  ['an Arabic digit', 'mots ٢', [['Programme 4', ['niveau 2 3', 'mots 2']]], [], 1],
  ['two books of a folder', 'mots', [['Programme 4', ['niveau 2 3', 'mots 2', 'Mots 10']]], [], 2],
  ['a folder by its name, without its books', 'niveau 2', [['Programme 4', ['niveau 2 3']]], [], 1],
  ['an unfiled book', 'seul', [], ['Seul'], 1],
  ['nothing', 'xyz', [], [], 0],
])('finds %s', (_cas, query, dossiers, unfiled, count) => {
  const trouve = searchFolderTree(arbre, query);
  expect(lire(trouve.roots)).toEqual(dossiers);
  expect(trouve.unfiled.map(({ title }) => title)).toEqual(unfiled);
  expect(countFound(trouve)).toBe(count);
});
