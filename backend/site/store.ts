/*
 * Sets up the site's own schema in a database, then runs work there with full rights. The script
 * runs at the first call for each `db` object, and later calls wait for that same run. Its
 * statements can be repeated on a database that already has them, since they use `if not exists`
 * or `or replace`.
 */
import type { Queryable } from '../server/database';
import type { Context } from '../server/context';

/** What the site keeps for itself, beside the tables that it shares with the app. */
const STORE = `
  create schema if not exists site;
  create table if not exists site.password_resets (
    token_hash text primary key,
    user_id uuid not null,
    expires_at timestamptz not null
  );
  create table if not exists site.trial_lessons (
    id uuid primary key,
    teacher_id uuid not null,
    starts_at timestamptz not null,
    duration_min integer not null
  );
  create table if not exists site.waiting_pushes (notification_id uuid primary key);
  create or replace view site.members as
    select id as session_id, student_id from public.sessions where student_id is not null
    union select session_id, student_id from public.session_students;
  create or replace view site.session_teachers as
    select id as session_id, teacher_id from public.sessions where teacher_id is not null
    union select session_id, teacher_id from public.courses where teacher_id is not null and session_id is not null;
  create or replace view site.devices as
    select user_id, jeton as device from public.appareils_push
    union all select user_id, endpoint from public.push_subscriptions;
  grant usage on schema site to service_role;
  grant select, insert, update, delete on all tables in schema site to service_role;
`;

/**
 * Holds the promise, not a flag, so that a call arriving during the setup can wait for it. Weak
 * keys let a discarded `db` be collected.
 */
const ready = new WeakMap<object, Promise<unknown>>();

/** One transaction with full rights, with the site's own tables at hand. */
export async function siteWork<T>(context: Context, work: (tx: Queryable) => Promise<T>): Promise<T> {
  const { db } = context;
  // Nothing is awaited between the check and the `set`, so two simultaneous calls can't both start
  // the script.
  if (!ready.has(db)) ready.set(db, db.engine.exec(STORE));
  await ready.get(db);
  return db.full(work);
}
