import { normalizeSearchText } from '../../core/text/search-match';
import type { Book } from '../books/books-service';

/** A folder of the library, as the office arranges them. */
export interface LibraryFolder {
  id: string;
  parentId: string | null;
  name: string;
  position: number;
}

/** Without an institute it is a common resource, for every school. */
export type FolderBook = Pick<Book, 'id' | 'title' | 'kind' | 'folderId' | 'instituteId' | 'downloadUrl'>;

export interface FolderTreeNode {
  folder: LibraryFolder;
  children: FolderTreeNode[];
  books: FolderBook[];
  /** With those of all folders inside. */
  totalBooks: number;
}

export interface FolderTree {
  roots: FolderTreeNode[];
  /** Books of no folder, or of one that isn't there. */
  unfiled: FolderBook[];
}

/** Names as people sort them: 2 before 10, whatever the case and the accents. */
const { compare } = new Intl.Collator(['fr', 'ar'], { numeric: true, sensitivity: 'base' });

/** Folders in a circle hang under no root, and are left out with their books. */
export function buildFolderTree(folders: readonly LibraryFolder[], books: readonly FolderBook[]): FolderTree {
  const byId = new Map<string | null, FolderTreeNode>(
    folders.map((folder) => [folder.id, { folder, children: [], books: [], totalBooks: 0 }]),
  );
  const roots: FolderTreeNode[] = [];
  const unfiled: FolderBook[] = [];
  for (const node of byId.values()) (byId.get(node.folder.parentId)?.children ?? roots).push(node);
  for (const book of books) (byId.get(book.folderId)?.books ?? unfiled).push(book);

  const arrangeBooks = (some: FolderBook[]) => some.sort((a, b) => compare(a.title, b.title));
  /** Gives the number of books in them all. */
  const arrange = (nodes: FolderTreeNode[]): number => {
    nodes.sort((a, b) => a.folder.position - b.folder.position || compare(a.folder.name, b.folder.name));
    return nodes.reduce((sum, node) => {
      node.totalBooks = arrangeBooks(node.books).length + arrange(node.children);
      return sum + node.totalBooks;
    }, 0);
  };
  arrange(roots);
  return { roots, unfiled: arrangeBooks(unfiled) };
}

/**
 * What a search leaves of the tree: books by their title, folders by their name or by what is in them.
 * Without a query it is the tree itself.
 */
export function searchFolderTree(tree: FolderTree, query: string): FolderTree {
  const sought = normalizeSearchText(query);
  if (!sought) return tree;
  const matches = (text: string) => normalizeSearchText(text).includes(sought);
  const foundBooks = (books: FolderBook[]) => books.filter(({ title }) => matches(title));
  const found = (nodes: FolderTreeNode[]): FolderTreeNode[] =>
    nodes
      .map((node) => ({ ...node, children: found(node.children), books: foundBooks(node.books) }))
      .filter(({ folder, children, books }) => children.length > 0 || books.length > 0 || matches(folder.name));
  return { roots: found(tree.roots), unfiled: foundBooks(tree.unfiled) };
}

/** How many a search has found: books, and folders that are there for their name alone. */
export function countFound({ roots, unfiled }: FolderTree): number {
  const count = (nodes: readonly FolderTreeNode[]): number =>
    nodes.reduce((sum, { children, books }) => sum + (books.length + count(children) || 1), 0);
  return unfiled.length + count(roots);
}

/** The ids of these folders and of all inside them. */
export function folderIds(nodes: readonly FolderTreeNode[]): string[] {
  return nodes.flatMap(({ folder, children }) => [folder.id, ...folderIds(children)]);
}
