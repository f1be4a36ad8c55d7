import { paymentState } from '../../core/sessions/payment-states';
import { chaineDe } from '../../core/sessions/session-chains';
import { enPause, estTerminee } from '../../core/sessions/session-states';
import { jourParis, parisDateParts } from '../../core/time/paris';
import type { MyPayments } from '../invoices/my-payments-data';
import type { Payment } from '../invoices/student-payments';
import type { Subscription } from './subscriptions-service';

/** A day ("2025-03-10"), which is that day in every zone, or an instant. The functions of `l10n/dates` write both. */
export type ChargeDate = string;

const JOUR_SEUL = /^\d{4}-\d\d-\d\d$/;
const QUATRE_SEMAINES = 28 * 24 * 3_600_000;

/** The day of the month of a monthly plan that starts now, as far as every month has it. */
export function billingDayOf(now: Date): number {
  return Math.min(28, parisDateParts(now).day);
}

/** To compare dates: a day alone counts from noon UTC. */
export function parseBillingDate(value: string | null | undefined): Date | null {
  const texte = value?.trim() ?? '';
  const instant = new Date(JOUR_SEUL.test(texte) ? `${texte}T12:00:00Z` : texte);
  return Number.isNaN(instant.getTime()) ? null : instant;
}

/** The Paris day of a charge. */
export const dayOfCharge = (date: ChargeDate) => (JOUR_SEUL.test(date) ? date : jourParis(new Date(date)));

/** Until the site has booked a charge, which may take it a day, that one is still to come: else it would be paid twice. */
function isAhead(date: string | null | undefined, now: Date): boolean {
  const charge = parseBillingDate(date);
  return charge !== null && charge.getTime() > now.getTime() - 24 * 3_600_000;
}

/** Of the sessions of a chain, what a card subscription can take. */
export function openToCharge(chain: MyPayments['chains'][number], payments: readonly Payment[]): Payment[] {
  return payments.filter(
    ({ status, session_id }) => paymentState(status).owedTo === 'card' && chain.some(({ id }) => id === session_id),
  );
}

interface NextCharge {
  /**
   * `last`: none comes after it. `paused`: it waits for the end of a pause. `suspended`: the card takes nothing. `over`: it
   * never will again.
   */
  kind: 'regular' | 'last' | 'paused' | 'suspended' | 'over';
  /** Null also when nobody knows it. */
  date: ChargeDate | null;
}

/** The next charge of a card subscription, as the latest renewal of its session stands. The first case that fits holds. */
export function nextCharge(
  plan: Subscription,
  { payments, chains, renewals, now }: Pick<MyPayments, 'payments' | 'chains' | 'renewals' | 'now'>,
): NextCharge {
  const chain = chaineDe(chains, plan.sessionId);
  const latest = chain.at(-1);
  if (latest?.status === 'suspended') return { kind: 'suspended', date: null };
  if (latest && enPause(latest)) return { kind: 'paused', date: null };

  const stops = latest !== undefined && (latest.auto_renew === false || estTerminee(latest));
  const due = openToCharge(chain, payments).map(({ due_date }) => due_date ?? '');
  const renewal = stops ? null : (renewals[latest?.id ?? plan.sessionId] ?? null);
  const date =
    plan.planType === 'monthly' ? monthlyDay(plan, due, now) : fourWeekDay(plan, { due, renewal, stops }, now);
  if (stops && (due.length === 0 || !date)) return { kind: 'over', date: null };
  const end = parseBillingDate(plan.cancelAt);
  if (end && (parseBillingDate(date) ?? now) >= end) return { kind: 'over', date: null };
  if (date && chain.some(({ paused_from }) => paused_from && dayOfCharge(date) >= paused_from)) {
    return { kind: 'paused', date: null };
  }
  return { kind: stops || latest?.stop_after_renewal ? 'last' : 'regular', date };
}

type Plan = Pick<Subscription, 'billingDay' | 'nextBillingAt' | 'activatedAt'>;

/** The renewal, where it doesn't come after a charge that is booked for what was due long before it. */
function fourWeekDay(
  { nextBillingAt, activatedAt }: Plan,
  { due, renewal, stops }: { due: readonly string[]; renewal: string | null; stops: boolean },
  now: Date,
): ChargeDate | null {
  const booked = isAhead(nextBillingAt, now) ? nextBillingAt : null;
  if (renewal && isAhead(renewal, now)) {
    const longBefore = new Date(Date.parse(renewal) - QUATRE_SEMAINES / 2).toISOString().slice(0, 10);
    const isForEarlier = booked && dayOfCharge(booked) < renewal && due.some((day) => day <= longBefore);
    return isForEarlier ? booked : renewal;
  }
  const began = parseBillingDate(activatedAt)?.getTime();
  if (booked || stops || began === undefined) return booked;
  const periods = Math.max(1, Math.ceil((now.getTime() - began) / QUATRE_SEMAINES));
  return new Date(began + periods * QUATRE_SEMAINES).toISOString();
}

/** The day of the month, from the month after the plan's first: today's only while something is due. */
function monthlyDay({ billingDay, nextBillingAt, activatedAt }: Plan, due: readonly string[], now: Date) {
  if (parseBillingDate(nextBillingAt)) return isAhead(nextBillingAt, now) ? nextBillingAt : null;
  if (!billingDay) return null;
  const { year, month } = parisDateParts(parseBillingDate(activatedAt) ?? now);
  for (let later = 0; ; later += 1) {
    const day = new Date(Date.UTC(year, month + later, billingDay)).toISOString().slice(0, 10);
    if (day > jourParis(now) || (isAhead(day, now) && due.some((one) => one <= day))) return day;
  }
}

// --- When sessions renew

/** By session: the Paris day on which it renews next, as far as that is known. */
export type Renewals = Readonly<Record<string, string>>;

/** What the backend says of them. */
export function renewalsOf(rows: readonly { session_id: string; next_renewal_date: string | null }[]): Renewals {
  return Object.fromEntries(
    rows.flatMap(({ session_id, next_renewal_date: day }) => (day ? [[session_id, day.slice(0, 10)]] : [])),
  );
}

/** The same from the lessons still planned: a session renews the day before its last one, today at the earliest. */
export function renewalDatesFromLessons(
  lessons: readonly { session_id: string | null; course_date: string }[],
  now: Date,
): Renewals {
  const aujourdhui = jourParis(now);
  const dates: Record<string, string> = {};
  for (const { session_id, course_date } of lessons) {
    if (!session_id) continue;
    const veille = new Date(`${jourParis(new Date(course_date))}T12:00:00Z`);
    veille.setUTCDate(veille.getUTCDate() - 1);
    const jour = veille.toISOString().slice(0, 10);
    dates[session_id] = [dates[session_id] ?? aujourdhui, jour].sort().at(-1)!;
  }
  return dates;
}
