/*
 * Reads and writes the single settings row that holds the hours, email and closed messages of both
 * offices. Reading goes through a cache under one key, then maps the columns to one set of hours
 * per side and fills gaps from the defaults. Saving checks both sides, updates the row and then
 * forces a reload, so that later loads see the new values. A failed read rejects, while a refused
 * or failed save comes back as a result with an error text.
 */
import { backendClient } from '../../core/backend-client';
import { dedupeFetch, invalidateDedupe } from '../../core/cache/query-cache';
import type { Row } from '../../core/client/database';
import { backendFailure, Failed } from '../../core/client/failure';
import { withoutKeys } from '../../core/client/query';
import { writeNow } from '../../core/client/write-now';
import { DEFAULT_SUPPORT_SETTINGS, type OfficeHours, type OfficeSide, type SupportSettings } from './office-hours';

const KEY = 'support-settings';
const FIVE_MINUTES = 300_000;

/** How the two offices work. Fails when that was never read on this device: nobody may be told then that one is closed. */
export function loadSupportSettings(force = false): Promise<SupportSettings> {
  // The cached entry has to go first, or dedupeFetch could answer with it instead of reading
  // again.
  if (force) invalidateDedupe(KEY);
  return dedupeFetch(KEY, readSettings, FIVE_MINUTES);
}

async function readSettings(): Promise<SupportSettings> {
  // maybeSingle gives null data and no error when the row doesn't exist. Only that case leads to
  // the full defaults below; an error is thrown, so it can't pass for real hours.
  const { data, error, status } = await backendClient.from('support_settings').select('*').eq('id', 1).maybeSingle();
  if (error) throw new Failed(backendFailure({ error, status }));
  return data ? mapSettings(data) : DEFAULT_SUPPORT_SETTINGS;
}

/**
 * Days and hours without a suffix belong to the brothers, while emails and messages name their
 * side in both cases. Take care with this when adding a column.
 */
function mapSettings(row: Row<'support_settings'>): SupportSettings {
  return {
    brothers: hoursOf(DEFAULT_SUPPORT_SETTINGS.brothers, {
      openDays: row.open_days,
      openHour: row.open_hour,
      closeHour: row.close_hour,
      email: row.email_brothers,
      closedMessageFr: row.closed_message_fr_brothers,
      closedMessageEn: row.closed_message_en_brothers,
      closedMessageAr: row.closed_message_ar_brothers,
      closedMessageRu: row.closed_message_ru_brothers,
    }),
    sisters: hoursOf(DEFAULT_SUPPORT_SETTINGS.sisters, {
      openDays: row.open_days_sisters,
      openHour: row.open_hour_sisters,
      closeHour: row.close_hour_sisters,
      email: row.email_sisters,
      closedMessageFr: row.closed_message_fr_sisters,
      closedMessageEn: row.closed_message_en_sisters,
      closedMessageAr: row.closed_message_ar_sisters,
      closedMessageRu: row.closed_message_ru_sisters,
    }),
    updatedAt: row.updated_at,
    updatedBy: row.updated_by,
  };
}

/**
 * The same fields as OfficeHours, each of which may be null. A required field added there makes
 * both calls in mapSettings fail to compile until its column is read.
 */
type Stored = { [field in keyof OfficeHours]: OfficeHours[field] | null };

/** What is missing, or can't be used, is as it was built in; older databases know no Russian words. */
function hoursOf(usual: OfficeHours, stored: Stored): OfficeHours {
  // The type check keeps a stored 0, which is midnight; a plain || would replace it with the usual
  // hour.
  const hour = (value: unknown, otherwise: number) => (typeof value === 'number' ? value : otherwise);
  // The email uses ||, so a blank one falls back to the usual, but the messages use ??, so one
  // stored empty stays empty. An empty list of days is kept too, since it is still an array.
  return {
    openDays: Array.isArray(stored.openDays) ? stored.openDays : usual.openDays,
    openHour: hour(stored.openHour, usual.openHour),
    closeHour: hour(stored.closeHour, usual.closeHour),
    email: stored.email || usual.email,
    closedMessageFr: stored.closedMessageFr ?? usual.closedMessageFr,
    closedMessageEn: stored.closedMessageEn ?? usual.closedMessageEn,
    closedMessageAr: stored.closedMessageAr ?? usual.closedMessageAr,
    closedMessageRu: stored.closedMessageRu ?? '',
  };
}

// --- No screen calls these yet

type Update = Record<OfficeSide, OfficeHours> & { actorId: string };

/** What is wrong with the hours of an office, in French as all that the office reads. */
function problemOf({ openDays, openHour, closeHour, email }: OfficeHours): string | null {
  // Equal hours are refused as well: 8 to 8 fails, and so does a span over midnight such as 20 to
  // 2.
  if (closeHour <= openHour) return "heure de fermeture doit être > heure d'ouverture";
  if (openDays.length === 0) return 'au moins un jour ouvert est requis';
  return email.trim() ? null : 'email obligatoire';
}

/**
 * Both sides are checked before anything is written, brothers first, and the first problem ends
 * the call. A wrong value on one side therefore keeps the other from being saved too.
 */
export async function updateSupportSettings(update: Update): Promise<{ ok: true } | { ok: false; error: string }> {
  const { brothers, sisters, actorId } = update;
  for (const [side, hours] of [['frères', brothers] as const, ['sœurs', sisters] as const]) {
    const problem = problemOf(hours);
    if (problem) return { ok: false, error: `Côté ${side} : ${problem}` };
  }
  // One object for both sides, so they are saved in the same update. Emails are trimmed here;
  // messages go in as typed.
  const row = {
    open_days: [...brothers.openDays],
    open_hour: brothers.openHour,
    close_hour: brothers.closeHour,
    email_brothers: brothers.email.trim(),
    closed_message_fr_brothers: brothers.closedMessageFr,
    closed_message_en_brothers: brothers.closedMessageEn,
    closed_message_ar_brothers: brothers.closedMessageAr,
    closed_message_ru_brothers: brothers.closedMessageRu,
    open_days_sisters: [...sisters.openDays],
    open_hour_sisters: sisters.openHour,
    close_hour_sisters: sisters.closeHour,
    email_sisters: sisters.email.trim(),
    closed_message_fr_sisters: sisters.closedMessageFr,
    closed_message_en_sisters: sisters.closedMessageEn,
    closed_message_ar_sisters: sisters.closedMessageAr,
    closed_message_ru_sisters: sisters.closedMessageRu,
    updated_by: actorId,
  };
  // select('id') asks for the changed rows back, which tells an update that touched nothing from
  // one that worked.
  const write = (values: Partial<typeof row>) =>
    writeNow(backendClient.from('support_settings').update(values).eq('id', 1).select('id'));
  let written = await write(row);
  // A database without the Russian columns refuses the whole update, so it is sent once more
  // without them. The other values are then saved, the Russian messages are not, and the result is
  // still ok.
  if (!written.success && written.code === 'missing_column') {
    written = await write(withoutKeys(row, ['closed_message_ru_brothers', 'closed_message_ru_sisters']));
  }
  if (!written.success) return { ok: false, error: written.error };
  // No error and no row either means that the update changed nothing, which is reported as a
  // refusal.
  if (!written.data?.length) return { ok: false, error: 'Action non autorisée' };
  // Awaited, so that a load made after this call returns can find the saved values already in the
  // cache.
  await loadSupportSettings(true).catch(() => null); // it is saved all the same
  return { ok: true };
}
