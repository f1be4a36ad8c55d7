import { jourParis } from '../../core/time/paris';
import { dateFormat, formatDayAndMonth } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { monthKey, type SalaryMonth } from './salary-period';
import { SALARY_TEXTS } from './salary-texts';

const formatMonth = dateFormat({ month: 'long' });
const formatLongDay = dateFormat({ day: '2-digit', month: 'long', year: 'numeric' });

/** The texts of the salary pages, and dates as they stand beside them. */
export function useSalaryTexts() {
  const langue = useLangueAppli();
  const { t: site } = useLang();
  const t = textPicker(SALARY_TEXTS, langue);
  return {
    t,
    site,
    /** "Novembre 2026" */
    monthName(month: SalaryMonth): string {
      const name = formatMonth(`${monthKey(month)}-01`, t.langue);
      return `${name.charAt(0).toUpperCase()}${name.slice(1)} ${month.year}`;
    },
    day: (date: string) => formatDayAndMonth(date, t.langue),
    /** The day that an instant has at the office. */
    dayOf: (instant: string | null) => (instant ? formatLongDay(jourParis(new Date(instant)), t.langue) : ''),
  };
}
