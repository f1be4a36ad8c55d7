import { backendClient } from '../backend-client';
import { askSite } from '../client/ask-site';
import type { Row, TableName } from '../client/database';
import { isDecision } from '../client/network-failure';
import { newUuid } from '../client/query';
import { storedUserId } from '../client/stored-sign-in';
import { lectureImmediate } from '../client/write-now';
import { keep, readKeptRecord } from '../device-storage';
import { announceMutation } from '../offline/mutation-event';
import { isBrowserOffline } from '../offline/offline-status';
import { sendAfterWrites } from '../offline/replay';
import { withWebLock } from '../offline/web-lock';
import { elapsedSince, trueNow } from '../time/true-time';

const KEY = 'nuvrel:notices';
/** By then a write has arrived, or never will: also one whose page the phone has ended. */
const WRITE_IS_OVER = 60_000;
const TOO_OLD = 30 * 24 * 3_600_000;
const OVER_SINCE = 7 * 24 * 3_600_000;

/** What the site is asked to tell somebody. */
export interface SiteNotice {
  path: `/api/notify/${string}` | '/api/attendance/absences-consecutives';
  body: object;
  /** The day that it is about: told long after it, it would read as if that were to come. */
  about?: string;
}

/** The row of which a notice tells: its table, and values that stand there only once it is written. */
export type ToldRow = { [T in TableName]: { table: T } & { readonly [Column in keyof Row<T>]?: string } }[TableName];

interface Waiting extends SiteNotice {
  userId: string;
  at: number;
  /** Null once it is written for certain. */
  row: ToldRow | null;
}

const waiting = () => (readKeptRecord(KEY) ?? {}) as Record<string, Waiting>;

function change(id: string, notice?: Waiting): boolean {
  const { [id]: _, ...others } = waiting();
  return keep(KEY, notice ? { ...others, [id]: notice } : others);
}

/** Told although the user had been shown a failure: another try of the same form needs no second notice. */
const told = new Set<string>();

/** Has the site tell somebody. Until it has answered, the notice stays on the device and is sent again. */
export async function tell(notice: SiteNotice, id = newUuid()): Promise<void> {
  const userId = storedUserId();
  const kept = userId && change(id, { ...notice, userId, at: Date.now(), row: null });
  await (kept ? sendNotices() : askSite('POST', notice.path, notice.body));
}

/**
 * Writes a row of which somebody has to hear. The notice is on the device before the write leaves: when the answer is
 * lost, or the phone ends the app, it is sent as soon as the row is found, and dropped when there is none.
 */
export async function writeAndTell<T extends { success: boolean }>(
  row: ToldRow,
  notice: SiteNotice,
  write: () => Promise<T>,
): Promise<T> {
  const userId = storedUserId();
  const id = JSON.stringify(row);
  if (userId && !told.has(id)) change(id, { ...notice, userId, at: Date.now(), row });
  const result = await write();
  if (result.success && !told.delete(id)) void tell(notice, id);
  return result;
}

/** The row with this id stands there: what waits to be told of it can go. */
export function tellOfRow(id: string): void {
  for (const [name, notice] of Object.entries(waiting())) {
    if (notice.row && 'id' in notice.row && notice.row.id === id) change(name, { ...notice, row: null });
  }
  void sendNotices();
}

function sendNotices(): Promise<void> {
  return withWebLock('notices', async () => {
    for (const [id, notice] of Object.entries(waiting())) {
      if (isBrowserOffline()) return;
      if (notice.userId !== storedUserId()) continue;
      const settled = await settle(id, notice);
      const same = waiting()[id]?.at === notice.at; // the row may have been written again meanwhile
      if (settled && same) change(id);
    }
  });
}

/** Whether nothing is left to do for a notice. */
async function settle(id: string, { path, body, about, at, row }: Waiting): Promise<boolean> {
  const age = elapsedSince(at);
  // An empty battery sets the clock to the year 2000: what looks old is tried once more, and goes only after an answer.
  const isLast = (answered: number) => age > TOO_OLD && ![0, 401, 503].includes(answered);
  if (row) {
    if (age < WRITE_IS_OVER) return false;
    const { table, ...values } = row;
    const read = await lectureImmediate(backendClient.from(table).select('id').match(values));
    if (read.error) return isLast(read.status);
    if (read.data.length === 0) return true;
    told.add(id);
    announceMutation({ table }); // no screen knows of it yet
  }
  if (about && trueNow() - Date.parse(about) > OVER_SINCE) return true;
  // The site takes the same request again within a minute as one.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    const { status, ok, answer } = await askSite('POST', path, body);
    // The site says why it refuses; a school's filter, or a web server that has no site behind it, settles nothing.
    if (status !== null) return ok || (isDecision(status) && 'error' in answer) || isLast(status);
  }
  return false;
}

sendAfterWrites(sendNotices);
