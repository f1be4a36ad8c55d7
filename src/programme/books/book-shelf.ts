import { matchesSearch } from '../../core/text/search-match';
import type { Book } from './books-service';

const NOUVEAU_MS = 7 * 24 * 3_600_000;

/** For a week after the office has added it to the catalogue. */
export function estNouveau(livre: Pick<Book, 'createdAt'>, maintenant: number): boolean {
  return maintenant - Date.parse(livre.createdAt) < NOUVEAU_MS;
}

type Rangeable = Pick<Book, 'title' | 'description' | 'category' | 'createdAt'>;

/** Books without a category come last. */
const parCategorie = ({ category }: Rangeable) => category || 'zz';

const TRIS = {
  recent: (a: Rangeable, b: Rangeable) => Date.parse(b.createdAt) - Date.parse(a.createdAt),
  alpha: (a: Rangeable, b: Rangeable) => a.title.localeCompare(b.title),
  category: (a: Rangeable, b: Rangeable) =>
    parCategorie(a).localeCompare(parCategorie(b)) || a.title.localeCompare(b.title),
};
export type Tri = keyof typeof TRIS;

/** What is looked for, in the chosen order; books that are equal in it keep theirs. */
export function ranger<L extends Rangeable>(
  livres: readonly L[],
  { recherche, categorie, tri }: { recherche: string; categorie: string; tri: Tri },
): L[] {
  return livres
    .filter(
      ({ title, description, category }) =>
        (!categorie || category === categorie) && matchesSearch(recherche, [title, description, category]),
    )
    .sort(TRIS[tri]);
}
