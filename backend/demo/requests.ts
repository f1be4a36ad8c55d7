/*
 * Builds demo rows for five tables of requests and for an audit log of renewals. Small helpers
 * fill in the columns that requests share, and each entry of the returned object adds its own.
 * Nothing is written to the database here: the rows go back keyed by table, which is the form that
 * insertRows takes. Dates are offsets from `times`, so a request is equally old whenever the demo
 * is built, while ids are hashed from fixed words and stay the same.
 */
import type { Row } from '../server/database';
import { lessonId, sessionId, type PlanName } from './lessons';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** What families have asked the office for, in every state that it can have, and how sessions were renewed. */
export function requestRows(times: Times): Rows {
  const { at } = times;
  /** Made so many days ago. */
  const asked = (student: Name, days: number, status: string, data: Row) => ({
    ...data,
    id: demoId(`demande ${student} ${days} ${status}`),
    student_id: person(student),
    status,
    created_at: at(-days, 18, 20),
  });
  // Two stops of one student with the same age and status would get one id, since asked hashes
  // just these three. `data` is spread after the session's id and could replace it, but not the
  // id, student or status, which asked writes last.
  const stop = (plan: PlanName, student: Name, days: number, status: string, data: Row = {}) => {
    const { created_at, ...row } = asked(student, days, status, { session_id: sessionId(plan), ...data });
    // This table keeps the moment as requested_at. created_at has been taken out of `row`, because
    // insertRows turns each key it finds into a column of the insert.
    return { kind: 'stop', ...row, requested_at: created_at };
  };
  // Each pair becomes an hour's lesson at half past: slots([1, 17], [4, 17]) gives day 1 and day
  // 4, both at 17:30.
  const slots = (...times: [dow: number, hour: number][]) =>
    times.map(([dow, hour]) => ({ dow, hour, minute: 30, duration_min: 60 }));
  // Requests spread this first, so their later keys win: the pending one keeps the session but
  // turns `kind` into frequency_change.
  const slotChange = { kind: 'slot_change', session_id: sessionId('coran-adam') };
  const oldSession = { session_id: sessionId('coran-adam-1') };
  // The id is a hash of these exact words, typographic apostrophe included, so the subscription's
  // own row has to be named with the same string.
  const subscription = { subscription_id: demoId('abonnement d’Adam') };
  // The id holds the plan alone, so a plan can have one renewal here; a second would repeat the
  // id.
  const renewal = (plan: PlanName, days: number, action_type: string, details: Row) => ({
    id: demoId(`renouvellement ${plan}`),
    actor_role: 'system',
    action_type,
    entity_type: 'session',
    entity_id: sessionId(plan),
    details,
    created_at: at(-days, 6),
  });

  // Keep each answer between the request and today when changing days: the refused one is asked at
  // -32 and handled at -31. The slot change approved at -12 is decided in the very minute it was
  // made, 18:20. Adam's renewal, logged 15 days ago, starts on day -14 and ends on day 13, which
  // is 28 days counting both ends.
  return {
    rattrapage_requests: [
      asked('adam', 32, 'refused', {
        original_course_id: lessonId('coran-adam-1', '1/-4'),
        requested_duration_min: 60,
        mode: 'end_of_session',
        reason: 'Match de football',
        handled_at: at(-31, 10),
        handled_note: 'Il fallait prévenir 24 heures avant le cours.',
      }),
      asked('adam', 33, 'cancelled', {
        original_course_id: lessonId('coran-adam-1', '1/-4'),
        requested_date: at(-25, 17),
        requested_duration_min: 60,
        mode: 'reschedule',
      }),
    ],
    session_pause_requests: [
      asked('adam', 40, 'resumed', {
        ...oldSession,
        reason: 'Vacances au Maroc',
        validated_at: at(-39, 9),
        effective_at: at(-33, 0),
        expires_at: at(57, 0),
      }),
      asked('adam', 28, 'rejected', {
        ...oldSession,
        reason: 'Examens',
        validated_at: at(-27, 9),
        bureau_note: 'La session se termine dans quelques jours.',
      }),
      asked('adam', 26, 'cancelled', oldSession),
      asked('lina', 1, 'pending', { session_id: sessionId('coran-lina'), reason: 'Classe de neige' }),
    ],
    session_stop_requests: [
      stop('coran-adam-1', 'adam', 36, 'cancelled'),
      stop('coran-adam-1', 'adam', 30, 'rejected', {
        decided_at: at(-29, 11),
        decision_reason: 'Nous en avons parlé au téléphone : Adam continue.',
      }),
      stop('arabe-binome', 'adam', 1, 'pending', { reason: 'Trop de cours cette année' }),
      stop('tajwid-groupe', 'sarah', 9, 'approved', { reason: 'Moving house', decided_at: at(-8, 10) }),
    ],
    session_slot_change_requests: [
      asked('adam', 12, 'approved', {
        ...slotChange,
        current_slots: slots([1, 17], [4, 17]),
        requested_slots: slots([1, 17], [5, 17]),
        decided_at: at(-12, 18, 20),
      }),
      asked('adam', 11, 'rejected', {
        ...slotChange,
        requested_slots: slots([6, 9]),
        decided_at: at(-10, 9),
        decision_note: 'Le professeur ne travaille pas le samedi matin.',
      }),
      asked('adam', 10, 'cancelled', { ...slotChange, requested_slots: slots([3, 17]) }),
      asked('adam', 1, 'pending', {
        ...slotChange,
        kind: 'frequency_change',
        current_days_per_week: 2,
        requested_days_per_week: 3,
        reason: 'Adam prépare un concours',
      }),
    ],
    subscription_change_requests: [
      asked('adam', 20, 'approved', {
        ...subscription,
        request_type: 'billing_date_change',
        request_data: { billing_day: 5 },
        reviewed_at: at(-19, 9),
      }),
      asked('adam', 15, 'rejected', {
        ...subscription,
        request_type: 'cancellation',
        reason: 'Je préfère payer à la main',
        reviewed_at: at(-14, 9),
        review_note: 'Un prélèvement est en cours.',
      }),
      asked('adam', 2, 'pending', {
        ...subscription,
        request_type: 'frequency_change',
        request_data: { new_plan_type: 'monthly', billing_day: 5 },
      }),
    ],
    audit_log: [
      renewal('coran-adam', 15, 'session_auto_renewed_pending_payment', {
        parent_ref: 'NVR-1041',
        new_start: times.day(-14),
        new_end: times.day(13),
        price: 96,
      }),
      renewal('coran-youssef', 16, 'session_renewed', {}),
    ],
  };
}
