/*
 * Lists the settled months of a teacher in a foldable block, a page at a time, and reports a tap
 * to the parent. It keeps no choice of its own: the month on show comes in as a prop and is marked
 * by comparing keys, so the mark moves only when the parent passes another month.
 */
import { CalendarClock, Inbox, Lock } from 'lucide-react';
import { ecrireMontant } from '../../l10n/money';
import { Badge } from '../../ui/badge';
import { ligne } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Isole } from '../../ui/isolated';
import { Pagination, usePagination } from '../../ui/pagination';
import { Fold } from './lessons-of-month';
import { monthKey, type SalaryMonth } from './salary-period';
import type { SalaryMonthEntry } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

/**
 * The pager is drawn only beyond this number: 10 settled months fit on one page, 11 make two.
 */
const MONTHS_A_PAGE = 10;

interface Props {
  /**
   * May hold months without figures, too; they are dropped before counting and paging.
   */
  months: SalaryMonthEntry[];
  /** The one that is shown. */
  month: SalaryMonth;
  /**
   * Receives the tapped entry itself, which carries more than a year and a month; the caller
   * should rely on those two only.
   */
  choisir: (month: SalaryMonth) => void;
}

/** The months that the office has settled, paid or not; a tap shows one. */
export function MyMonths({ months, month, choisir }: Props) {
  const { t, site, monthName, dayOf } = useSalaryTexts();
  // Null means that there are no figures yet. A month settled at 0 is kept, which a plain truth
  // test would lose. The filter is also what makes the asserted net in the rows hold.
  const settled = months.filter(({ net }) => net !== null);
  // Paging runs over the filtered list, so the number in the heading and the pages agree. What
  // remains in pages is handed to Pagination as it is.
  const { slice, setPage, ...pages } = usePagination(settled, MONTHS_A_PAGE);
  return (
    <Fold icone={CalendarClock} ton="blue" titre={t.myMonths} nombre={settled.length}>
      {settled.length === 0 && <EmptyState dansUneCarte icon={Inbox} title={site('tch.sal.noPayslip')} />}
      <ul className="divide-y divide-line border-t border-line">
        {slice.map((one) => (
          <li key={monthKey(one)}>
            <button
              type="button"
              aria-current={monthKey(one) === monthKey(month) ? 'true' : undefined}
              className={`${ligne} flex-wrap justify-between -outline-offset-3 active:bg-neutral-soft aria-[current]:bg-blue-soft`}
              onClick={() => choisir(one)}
            >
              <span>
                <b className="flex items-center gap-1.5">
                  {monthName(one)}
                  {one.closed && <Lock aria-label={t.closed} className="size-4 text-muted" />}
                </b>
                {one.paidAt && <span className="text-sm text-muted">{dayOf(one.paidAt)}</span>}
              </span>
              <span className="flex flex-col items-end gap-1">
                <Isole>{ecrireMontant(one.net!, 'EGP')}</Isole>
                <Badge color={one.paid ? 'success' : 'warning'}>{one.paid ? t.paid : t.unpaid}</Badge>
              </span>
            </button>
          </li>
        ))}
      </ul>
      {pages.totalPages > 1 && (
        <div className="border-t border-line px-4 py-3">
          <Pagination {...pages} compact onPageChange={setPage} />
        </div>
      )}
    </Fold>
  );
}
