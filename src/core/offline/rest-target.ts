import { hashOf } from '../text/text-hash';

/** What a request to the backend asks for, read from its address. */
export interface RestTarget {
  kind: 'table' | 'rpc';
  /** The table, or the database function. */
  name: string;
  url: URL;
}

/** A signed-in user's request for a table or function, and the way to the backend. */
export interface RestRequest {
  target: RestTarget;
  method: string;
  headers: Headers;
  body: string | null;
  userId: string;
  /** Must be true now or not at all: never kept for later. */
  immediate: boolean;
  /** Done whole or not at all, also when it was kept. */
  whole: boolean;
  signal: AbortSignal | null;
  send: (change?: RequestInit, address?: string) => Promise<Response>;
}

export function parseRestTarget(address: string): RestTarget | null {
  const [, path] = address.split('/rest/v1/');
  const [first, second] = (path ?? '').split(/[?#]/)[0]!.split('/');
  if (!first) return null;
  const url = new URL(address);
  return first === 'rpc' && second ? { kind: 'rpc', name: second, url } : { kind: 'table', name: first, url };
}

const READ_RPC_PREFIXES = /^(rpc_get_|get_|fetch_|list_|search_|count_|is_|has_|does_)/;

/** Database functions that only read, although they are called with POST. */
const READ_RPCS = new Set([
  'rpc_get_teachers_full',
  'disponibilite_renouvellement',
  'rpc_public_satisfaction',
  'rpc_get_students_with_details',
  'rpc_get_sessions_full',
  'rpc_get_reports_full',
  'rpc_get_rattrapages_full',
  'rpc_get_absences_full',
  'rpc_teacher_busy_slots',
  'rpc_learners_busy',
  'rpc_weekly_slots_incoherents',
  'rpc_teacher_courses_bundle',
  'rpc_student_courses_bundle',
  'rpc_course_links',
  'rpc_next_renewal_dates',
  'public_teacher_ratings',
  'public_teacher_busy_slots',
  'public_teacher_busy_slots_bulk',
  'check_inscription_slots',
  'exam_label_matches_level',
  'exam_label_has_level',
  'teacher_has_student',
  'session_last_course_date',
  'verify_attestation',
  'get_attestation_shared',
  'rpc_session_course_stats',
  'rpc_session_last_course_dates',
  'rpc_salary_month_inputs',
  'rpc_teacher_slot_is_free',
  'student_can_subscribe',
  'public_teacher_ranking',
  'apercu_rattachement_session',
  'current_user_role',
]);

export function isReadRpc(name: string): boolean {
  return READ_RPCS.has(name) || READ_RPC_PREFIXES.test(name);
}

export function isRead(target: RestTarget, method: string): boolean {
  return method === 'GET' || method === 'HEAD' || (target.kind === 'rpc' && isReadRpc(target.name));
}

const NEVER_QUEUED_TABLES = new Set([
  'user_presence',
  'site_visits',
  'push_subscriptions',
  'stripe_webhook_events',
  'email_log',
  'inscription_slot_holds',
  'inscription_drafts',
]);

const PASS_THROUGH_RPC_PREFIXES = /^(rpc_presence_|cleanup_expired_)/;

/** Writes that are worth nothing later, and that no screen shows: sent straight on. */
export function passesThrough({ kind, name }: RestTarget): boolean {
  return kind === 'table' ? NEVER_QUEUED_TABLES.has(name) : PASS_THROUGH_RPC_PREFIXES.test(name);
}

/** Rows are added there by who may not read them: no screen shows them, and nobody is told of one that was refused. */
const LOGS = new Set(['audit_log']);
export const isLog = ({ table }: { table: string }) => LOGS.has(table);

/** Writes that change nothing which the shared cache holds. */
const NO_EVENT_TABLES = new Set([...LOGS, 'notifications', 'info_message_recipients']);

/** Every start of the app registers the phone: that must not make all screens load twice. */
const NO_EVENT_RPCS = /_appareil_push$/;

/** The table to name in "data-mutated" after a write; null when nothing is announced. */
export function announcedTable({ kind, name }: RestTarget): string | null {
  if (kind === 'rpc') return NO_EVENT_RPCS.test(name) ? null : '*';
  return NO_EVENT_TABLES.has(name) ? null : name;
}

/** The table whose cached values a read feeds; empty for a function that reads from many. */
export function tableReadBy({ kind, name }: RestTarget): string {
  if (kind === 'table') return name;
  return name.endsWith('_courses_bundle') ? 'courses' : '';
}

/** Names one read: the same request asked again has the same key. */
export function readKey(method: string, address: string, headers: Headers, body: string | null): string {
  const asked = ['accept', 'range', 'prefer'].map((name) => headers.get(name) ?? '');
  return [method, address, ...asked, body === null ? '' : hashOf(body).toString(16)].join('|');
}

export function addressOfKey(key: string): string {
  return key.split('|')[1] ?? '';
}
