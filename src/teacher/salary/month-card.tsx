/*
 * Draws the headline card of a salary month: the net pay, whether it has been paid, and the days
 * it covers. A paid month returns early with its own green card. The other months share a second
 * layout, in which a running one is dashed, muted and marked with ≈. Both layouts embed Days,
 * which turns the month's two bounds into a phrase.
 */
import { CircleCheck, Lock } from 'lucide-react';
import { ecrireMontant } from '../../l10n/money';
import { Badge } from '../../ui/badge';
import { carte } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { FOND, TRAIT } from '../../ui/tones';
import type { SalaryMonthData } from './settled-months';
import { useSalaryTexts } from './use-salary-texts';

/** The one figure of a month. What isn't settled looks like a forecast: nobody should count on it. */
export function MonthCard({ data, phone }: { data: SalaryMonthData; phone: string | null }) {
  const { t, site, dayOf } = useSalaryTexts();
  const { state, paidAt, closed } = data;
  // The summary has to exist by now: the salary page draws this card only when the state is
  // neither 'unknown' nor 'pending'.
  const net = ecrireMontant(data.summary!.netSalary, 'EGP');
  const lock = closed && (
    <Badge>
      <Lock className="me-1 size-3.5" />
      {t.closed}
    </Badge>
  );
  if (state === 'paid') {
    return (
      <section className={`rounded-card border p-4 ${FOND.emerald} ${TRAIT.emerald}`}>
        <div className="flex flex-wrap items-center gap-2">
          <CircleCheck />
          <h2 className="flex-1 font-semibold">{paidAt ? t.paidOn(dayOf(paidAt)) : site('tch.sal.paid')}</h2>
          {lock}
        </div>
        <p className="my-1 text-2xl font-semibold text-ink">
          <Isole>{net}</Isole>
        </p>
        <p className="text-sm">
          <Days data={data} />
        </p>
      </section>
    );
  }
  // Paid months have returned above, so this one flag decides the border, heading, badge, weight
  // of the figure and closing words together.
  const live = state === 'live';
  return (
    <section className={live ? 'rounded-card border-2 border-dashed border-edge p-4' : `${carte} p-4`}>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h2 className="font-semibold">{live ? t.netSoFar : site('tch.sal.netSalary')}</h2>
        <Badge color="warning">{live ? t.unpaidLive : t.unpaidSettled}</Badge>
        {lock}
      </div>
      <p className={`my-1 text-2xl ${live ? 'text-muted' : 'font-semibold'}`}>
        <Isole>{live ? `≈ ${net}` : net}</Isole>
      </p>
      <p className="text-sm text-muted">
        <Days data={data} />
        {live && `${t.langue === 'ar' ? '،' : ','} ${t.paidOnceValidated}`}
      </p>
      {phone && (
        <p className="text-sm text-muted">
          {t.wallet}
          <Isole>{phone}</Isole>
        </p>
      )}
    </section>
  );
}

/** A salary month is no calendar month: from which day to which the lessons are. */
function Days({ data: { periodStart, periodEnd } }: { data: SalaryMonthData }) {
  const { t, day } = useSalaryTexts();
  // periodEnd is the first day after the month, so the last lesson day is one day earlier:
  // '2026-12-01' becomes '2026-11-30'. A bare date is parsed as UTC and toISOString writes UTC, so
  // the reader's time zone or a clock change can't shift the day.
  const last = new Date(Date.parse(periodEnd) - 86_400_000).toISOString().slice(0, 10);
  return t.lessonsFrom(day(periodStart), day(last));
}
