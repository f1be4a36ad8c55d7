/*
 * Splits a list held in memory into pages and draws the controls to move among them.
 * `usePagination` keeps the requested page and the page size, and derives the current page, the
 * totals and the slice to draw. `Pagination` holds no state: it draws the range, the size choice
 * and the page buttons from its props and reports clicks through callbacks, which the hook's
 * setters fit. Pages count from 1 throughout.
 */
import { ChevronLeft, ChevronRight, ChevronsLeft, ChevronsRight, type LucideIcon } from 'lucide-react';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { type LangueDonnees, textPicker } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { Isole } from './isolated';

export const PER_PAGE_OPTIONS = [10, 20, 50, 100];

const fr = {
  perPage: 'par page',
  of: 'sur',
  items: 'éléments',
  first: 'Première',
  previous: 'Précédent',
  next: 'Suivant',
  last: 'Dernière',
  pages: 'Pages',
};
type Labels = typeof fr;

const LABELS: Record<LangueDonnees, Labels> = {
  fr,
  en: {
    perPage: 'per page',
    of: 'of',
    items: 'items',
    first: 'First',
    previous: 'Previous',
    next: 'Next',
    last: 'Last',
    pages: 'Pages',
  },
  ar: {
    perPage: 'في الصفحة',
    of: 'من',
    items: 'عنصر',
    first: 'الأولى',
    previous: 'السابق',
    next: 'التالي',
    last: 'الأخيرة',
    pages: 'الصفحات',
  },
  ru: {
    perPage: 'на странице',
    of: 'из',
    items: 'элементов',
    first: 'Первая',
    previous: 'Назад',
    next: 'Далее',
    last: 'Последняя',
    pages: 'Страницы',
  },
};

interface Props {
  page: number;
  totalPages: number;
  perPage: number;
  totalItems: number;
  onPageChange: (page: number) => void;
  onPerPageChange?: (perPage: number) => void;
  /**
   * Has to include `perPage`, or the select can't show the current size.
   */
  perPageOptions?: number[];
  labels?: Partial<Labels>;
  compact?: boolean;
}

export function Pagination(props: Props) {
  const { page, totalPages, perPage, totalItems, onPageChange, onPerPageChange, compact = false } = props;
  // Labels given by the caller win one by one; the rest stay in the app's language.
  const t = { ...textPicker(LABELS, useLangueAppli()), ...props.labels };
  // With a single page, only the compact form vanishes; the full one still offers the count and
  // the page size.
  if (compact && totalPages <= 1) return null;
  // Page 3 of 45 items at 20 per page reads 41–45: (3 - 1) * 20 + 1 = 41, and 60 is cut to 45. An
  // empty list reads 0–0, not 1–0.
  const premier = totalItems === 0 ? 0 : (page - 1) * perPage + 1;
  const dernier = Math.min(page * perPage, totalItems);
  return (
    <div className="flex flex-wrap items-center justify-between gap-3">
      <div className="flex flex-wrap items-center gap-3 text-sm text-muted">
        <span>
          <b className="text-ink">
            <Isole>
              {premier}–{dernier}
            </Isole>
          </b>{' '}
          {t.of} <b className="text-ink">{totalItems}</b> {t.items}
        </span>
        {!compact && (
          <label className="flex items-center gap-2">
            <select
              value={perPage}
              onChange={(e) => {
                // The options carry no `value`, so the browser hands over their text: "50" becomes
                // 50.
                onPerPageChange?.(Number(e.target.value));
                // Under another size the old page number would stand for other rows, or for none.
                onPageChange(1);
              }}
              className="min-h-11 rounded-control border border-edge bg-surface px-2 text-md text-ink"
            >
              {(props.perPageOptions ?? PER_PAGE_OPTIONS).map((taille) => (
                <option key={taille}>{taille}</option>
              ))}
            </select>
            {t.perPage}
          </label>
        )}
      </div>
      {totalPages > 1 && (
        <nav aria-label={t.pages} className="flex max-w-full items-center overflow-x-auto">
          <Aller icone={ChevronsLeft} nom={t.first} inactif={page <= 1} aller={() => onPageChange(1)} />
          <Aller icone={ChevronLeft} nom={t.previous} inactif={page <= 1} aller={() => onPageChange(page - 1)} />
          {pageList(page, totalPages).map((p, i) =>
            p === null ? (
              <span key={`ecart-${i}`} className="px-1 text-muted">
                …
              </span>
            ) : (
              <button
                key={p}
                type="button"
                aria-current={p === page ? 'page' : undefined}
                onClick={() => onPageChange(p)}
                className="size-11 shrink-0 rounded-control font-semibold aria-[current]:bg-blue aria-[current]:text-white"
              >
                {p}
              </button>
            ),
          )}
          <Aller icone={ChevronRight} nom={t.next} inactif={page >= totalPages} aller={() => onPageChange(page + 1)} />
          <Aller
            icone={ChevronsRight}
            nom={t.last}
            inactif={page >= totalPages}
            aller={() => onPageChange(totalPages)}
          />
        </nav>
      )}
    </div>
  );
}

/**
 * The button holds only an icon, so `nom` is both its tooltip and its accessible name. The icon is
 * mirrored in right-to-left text, to keep pointing the way one reads.
 */
function Aller(props: { icone: LucideIcon; nom: string; inactif: boolean; aller: () => void }) {
  const Icone = props.icone;
  return (
    <button
      type="button"
      title={props.nom}
      aria-label={props.nom}
      disabled={props.inactif}
      onClick={props.aller}
      className="grid size-11 shrink-0 place-items-center rounded-control disabled:text-neutral-line"
    >
      <Icone className="rtl:-scale-x-100" />
    </button>
  );
}

/** The numbers to show, null for a gap. */
function pageList(page: number, totalPages: number): (number | null)[] {
  // Both ends are included: `suite(4, 6)` gives 4, 5, 6. An end before the start gives an empty
  // list.
  const suite = (de: number, a: number) => Array.from({ length: Math.max(0, a - de + 1) }, (_, i) => de + i);
  // Up to seven pages are all listed. Beyond that come the first, the last and the neighbours of
  // the current one: page 5 of 10 gives 1, gap, 4, 5, 6, gap, 10, and page 1 gives 1, 2, gap, 10.
  if (totalPages <= 7) return suite(1, totalPages);
  return [
    1,
    ...(page > 3 ? [null] : []),
    ...suite(Math.max(2, page - 1), Math.min(totalPages - 1, page + 1)),
    ...(page < totalPages - 2 ? [null] : []),
    totalPages,
  ];
}

/** `vise`: the place in the list of what the page's address names, whose page opens; -1 for none. */
export function usePagination<T>(items: readonly T[], tailleInitiale = 20, vise = -1) {
  const [demandee, setPage] = useState(1);
  const [perPage, setPerPage] = useState(tailleInitiale);
  // An effect event reads the latest `vise` and `perPage` without making the effect depend on
  // them. Place 45 at 20 per page opens page 3: floor(45 / 20) + 1.
  const ouvrirSaPage = useEffectEvent(() => setPage(Math.floor(vise / perPage) + 1));
  const trouve = vise >= 0;
  useEffect(() => {
    if (trouve) ouvrirSaPage(); // once: a reload that moves it down the list moves nobody
  }, [trouve]);
  const totalItems = items.length;
  // An empty list still has one page. With zero, page 1 would be out of range and the correction
  // below would ask for another render each time.
  const totalPages = Math.max(1, Math.ceil(totalItems / perPage));
  // A list that shrank starts over, and stays there when it grows again.
  if (demandee > totalPages) setPage(1);
  // The state set above only counts from the next render, so this one corrects the page itself and
  // never slices past the end.
  const page = demandee > totalPages ? 1 : demandee;
  const slice = useMemo(() => items.slice((page - 1) * perPage, page * perPage), [items, page, perPage]);
  return { page, perPage, totalPages, totalItems, slice, setPage, setPerPage, reset: () => setPage(1) };
}
