import { chaineDe } from '../../core/sessions/session-chains';
import { enPause, type EtatDeSession } from '../../core/sessions/session-states';
import { jourCivil, jourParis, parisDateParts } from '../../core/time/paris';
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

type Plan = Pick<Subscription, 'planType' | 'billingDay' | 'nextBillingAt' | 'activatedAt'>;

interface Session {
  /** The Paris day on which it renews, as far as that is known. */
  renewalDate: string | null | undefined;
  /** It won't renew. */
  sansRenouvellement: boolean;
  /** Something is still to be paid for it: then one last charge comes, if its day is known and ahead. */
  resteDu?: boolean;
}

/** When a card subscription takes its next charge, whatever the state of its session. `zone` is the device's. */
export function nextChargeDate(
  plan: Plan | null | undefined,
  { renewalDate, sansRenouvellement, resteDu }: Session,
  now: Date,
  zone: string,
): ChargeDate | null {
  if (!plan) return null;
  const mensuel = plan.planType === 'monthly' && plan.billingDay;
  const connue =
    (parseBillingDate(plan.nextBillingAt) && plan.nextBillingAt) || (mensuel ? jourDuMois(plan, now, zone) : null);
  if (sansRenouvellement && resteDu) return isAhead(connue, now) ? connue : null;
  if (plan.planType !== '4weeks') return connue;
  if (sansRenouvellement) return null;
  if (renewalDate && parseBillingDate(renewalDate)) return renewalDate;
  if (isAhead(connue, now)) return connue;
  const activation = parseBillingDate(plan.activatedAt)?.getTime();
  if (activation === undefined) return null;
  const periodes = Math.max(1, Math.ceil((now.getTime() - activation) / QUATRE_SEMAINES));
  return new Date(activation + periodes * QUATRE_SEMAINES).toISOString();
}

/** The first billing day after the month in which the plan began that isn't over yet. */
function jourDuMois({ billingDay, activatedAt }: Plan, now: Date, zone: string): string {
  const aujourdhui = jourCivil(now, zone);
  const [annee, mois] = jourCivil(parseBillingDate(activatedAt) ?? now, zone)
    .split('-')
    .map(Number) as [number, number];
  for (let plusTard = 0; ; plusTard += 1) {
    const jour = new Date(Date.UTC(annee, mois + plusTard, billingDay!)).toISOString().slice(0, 10);
    if (jour >= aujourdhui) return jour;
  }
}

/** Whether a plan on a day of the month has had that day since something was due; where its charges are known, they tell. */
export function hadItsDay(
  { planType, billingDay, nextBillingAt }: Plan,
  due: string,
  now: Date,
  zone: string,
): boolean {
  if (planType !== 'monthly' || !billingDay || parseBillingDate(nextBillingAt)) return false;
  const [annee, mois, jour] = due.split('-').map(Number) as [number, number, number];
  const prelevement = new Date(Date.UTC(annee, billingDay < jour ? mois : mois - 1, billingDay));
  return prelevement.toISOString().slice(0, 10) < jourCivil(now, zone);
}

/** Whether a subscription charges as usual, not while its lessons are suspended or paused, or only until its end. */
export type ChargeState = { kind: 'normal' } | { kind: 'suspendu' } | { kind: 'fin_programmee'; date: string };

export function subscriptionChargeState(etat: {
  subStatus: string;
  cancelAt: string | null;
  session: EtatDeSession | undefined;
}): ChargeState {
  if (!['active', 'trialing', 'past_due'].includes(etat.subStatus)) return { kind: 'normal' };
  if (etat.session && (etat.session.status === 'suspended' || enPause(etat.session))) return { kind: 'suspendu' };
  return parseBillingDate(etat.cancelAt) ? { kind: 'fin_programmee', date: etat.cancelAt! } : { kind: 'normal' };
}

export function nextChargeInState(date: ChargeDate | null, etat: ChargeState): ChargeDate | null {
  if (!date || etat.kind === 'suspendu') return null;
  if (etat.kind === 'fin_programmee' && parseBillingDate(date)! >= parseBillingDate(etat.date)!) return null;
  return date;
}

/** What a card subscription takes by itself; a late or refused one waits for somebody to pay it. */
export const A_VENIR: readonly Payment['status'][] = ['pending', 'scheduled'];

/**
 * The next charge of a subscription, as the latest renewal of its session stands. `vient`: there will be one, though
 * maybe on an unknown day. `finit`: none after it.
 */
export function nextChargeOf(
  abonnement: Subscription,
  { payments, chains, renewals, now, zone }: Pick<MyPayments, 'payments' | 'chains' | 'renewals' | 'now' | 'zone'>,
): { etat: ChargeState; date: ChargeDate | null; vient: boolean; finit: boolean } {
  const { sessionId, status: subStatus, cancelAt, nextBillingAt } = abonnement;
  const chaine = chaineDe(chains, sessionId);
  const derniere = chaine.at(-1);
  const etat = subscriptionChargeState({ subStatus, cancelAt, session: derniere });
  const sansRenouvellement = derniere?.auto_renew === false || renewals.none.includes(derniere?.id ?? sessionId);
  const resteDu = payments.some(
    ({ status, session_id }) => A_VENIR.includes(status) && chaine.some(({ id }) => id === session_id),
  );
  // What a renewal costs may be charged some days after it.
  const resteAPrelever = resteDu && derniere?.id !== sessionId && isAhead(nextBillingAt, now);
  const renewalDate = resteAPrelever ? null : renewals.dates[derniere?.id ?? sessionId];
  const prevue = nextChargeDate(abonnement, { renewalDate, sansRenouvellement, resteDu }, now, zone);
  const date = isAhead(prevue, now) ? nextChargeInState(prevue, etat) : null; // the site may be behind with its dates
  const vient = date !== null || (etat.kind === 'normal' && !sansRenouvellement);
  // In a pause that the office has accepted nothing is charged; what is due then comes after it.
  const enPauseAlors = chaine.some(({ paused_from }) => paused_from && date && dayOfCharge(date) >= paused_from);
  const alors = enPauseAlors ? { etat: { kind: 'suspendu' } as const, date: null } : { etat, date };
  return { ...alors, vient, finit: sansRenouvellement };
}

// --- When sessions renew

export interface Renewals {
  /** By session: the Paris day on which it renews next. */
  dates: Readonly<Record<string, string>>;
  /** Sessions that won't renew. */
  none: readonly string[];
}

/** What the backend says of sessions that have all been read. One that was renewed already isn't one that ends. */
export function renewalsOf(
  rows: readonly { session_id: string; next_renewal_date: string | null }[],
  sessions: readonly { id: string; renewed_at?: unknown; parent_session_id: string | null }[],
): Renewals {
  const finit = (id: string) =>
    sessions.some((session) => session.id === id && !session.renewed_at) &&
    !sessions.some(({ parent_session_id }) => parent_session_id === id);
  return {
    dates: Object.fromEntries(
      rows.flatMap(({ session_id, next_renewal_date: jour }) => (jour ? [[session_id, jour.slice(0, 10)]] : [])),
    ),
    none: rows.filter((row) => !row.next_renewal_date && finit(row.session_id)).map(({ session_id }) => session_id),
  };
}

/** The same from the lessons still planned: a session renews the day before its last one, today at the earliest. */
export function renewalDatesFromLessons(
  lessons: readonly { session_id: string | null; course_date: string }[],
  now: Date,
): Record<string, string> {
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
