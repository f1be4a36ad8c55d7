/*
 * Shows a student's manuals as a searchable, sortable and paged list. The full list comes in from
 * the page; the choices of search, category and order are kept here, and at each render `ranger`
 * turns both into the books to show, which are then cut into pages. A book that the focus target
 * points at is looked up in that ordered list, so that its page can be found. Reading marks are
 * not kept here: a card hands its book back through `marquer`, and the new state returns with the
 * next list.
 */
import { BookOpen, ChevronLeft, ChevronRight, Search } from 'lucide-react';
import { useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { SectionCard } from '../../ui/cards';
import { badge, boutonIcone } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { ChampListe } from '../../ui/field';
import { usePagination } from '../../ui/pagination';
import { ChampRecherche } from '../../ui/search-field';
import { useFocusTarget } from '../../ui/use-focus-target';
import { ManualCard } from './book-cards';
import { ranger, type Tri } from './book-shelf';
import type { StudentBook } from './books-service';
import { MY_BOOKS_TEXTS } from './my-books-texts';

const PAR_PAGE = 12;

interface Props {
  /**
   * All manuals of the student, unfiltered: the category choices and the number in the header are
   * taken from this list, not from the search result.
   */
  manuels: StudentBook[];
  nouveau: (livre: StudentBook) => boolean;
  marquer: (livre: StudentBook) => void;
}

/** The books to read: searched, sorted, twelve a page. */
export function Manuels({ manuels, nouveau, marquer }: Props) {
  const t = MY_BOOKS_TEXTS[useLangueAppli()];
  // An empty text means no restriction, for the search as for the category.
  const [choix, setChoix] = useState({ recherche: '', categorie: '', tri: 'recent' as Tri });
  const montres = ranger(manuels, choix);
  const { isFocused, rowFocusProps } = useFocusTarget();
  // The position counts in the filtered and sorted list, as the pages do; one taken from `manuels`
  // would lead to the wrong page. With twelve a page, index 14 is on the second one. It is -1 when
  // no shown book is meant.
  const vise = montres.findIndex(({ id }) => isFocused(id));
  const { slice, page, totalPages, setPage } = usePagination(montres, PAR_PAGE, vise);

  // `category || []` drops null and empty categories, since `flatMap` flattens an empty array to
  // nothing, and the set removes repeats. The plain sort goes by character codes, so "Tajwîd"
  // comes before "arabe" here, though the shelf sorted by category has them the other way round.
  const categories = [...new Set(manuels.flatMap(({ category }) => category || []))].sort();
  // Any change goes back to page one, because the old page may not exist in the new result: with
  // 30 books on three pages, a search from page three that leaves 5 has a single page.
  const choisir = (change: Partial<typeof choix>) => {
    setChoix({ ...choix, ...change });
    setPage(1);
  };
  // The header counts all manuals while the search field is told how many were found. The category
  // list is left out when no book has one, and the page buttons when everything fits on one page.
  return (
    <SectionCard
      title={t.booksTitle}
      icon={BookOpen}
      headerAccent="blue"
      action={<span className={`${badge} bg-surface`}>{manuels.length}</span>}
      padded={false}
    >
      <div className="flex flex-wrap gap-2 p-3">
        <ChampRecherche
          trouves={montres.length}
          libelle={t.search}
          value={choix.recherche}
          onChange={(e) => choisir({ recherche: e.target.value })}
          className="grow basis-full"
        />
        {categories.length > 0 && (
          <ChampListe
            libelle={t.sortCategory}
            libelleCache
            value={choix.categorie}
            onChange={(e) => choisir({ categorie: e.target.value })}
            className="grow"
          >
            <option value="">{t.allCategories}</option>
            {categories.map((une) => (
              <option key={une}>{une}</option>
            ))}
          </ChampListe>
        )}
        <ChampListe
          libelle={t.sort}
          libelleCache
          value={choix.tri}
          onChange={(e) => choisir({ tri: e.target.value as Tri })}
          className="grow"
        >
          <option value="recent">{t.sortRecent}</option>
          <option value="alpha">{t.sortAlpha}</option>
          <option value="category">{t.sortCategory}</option>
        </ChampListe>
      </div>
      {slice.length === 0 && (
        <div className="px-4 pb-4">
          <EmptyState icon={Search} title={t.emptyFiltered} />
        </div>
      )}
      <ul className="grid gap-px border-t border-line bg-line *:bg-surface *:p-4 sm:max-lg:grid-cols-2 sm:max-lg:*:last:odd:col-span-2">
        {slice.map((livre) => (
          <li key={livre.id} {...rowFocusProps(livre.id)}>
            <ManualCard livre={livre} nouveau={nouveau(livre)} marquer={() => marquer(livre)} />
          </li>
        ))}
      </ul>
      {totalPages > 1 && (
        <nav className="flex items-center justify-center gap-3 border-t border-line p-2">
          <button
            type="button"
            aria-label={`${t.page} ${page - 1}`}
            disabled={page <= 1}
            onClick={() => setPage(page - 1)}
            className={boutonIcone}
          >
            <ChevronLeft className="rtl:-scale-x-100" />
          </button>
          <span>
            {t.page} <b>{page}</b> {t.of} {totalPages}
          </span>
          <button
            type="button"
            aria-label={`${t.page} ${page + 1}`}
            disabled={page >= totalPages}
            onClick={() => setPage(page + 1)}
            className={boutonIcone}
          >
            <ChevronRight className="rtl:-scale-x-100" />
          </button>
        </nav>
      )}
    </SectionCard>
  );
}
