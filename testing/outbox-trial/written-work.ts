import type { OutboxItem } from '../../src/core/offline/outbox-item';

export const FIELDS = ['priority', 'category_other', 'last_message_role'] as const;
export type Field = (typeof FIELDS)[number];

interface Change {
  value: string;
  by: 'app' | 'other';
  /** Nobody knows whether it was saved: the caller was told of a failure, or the app ended too early. */
  unsure?: boolean;
  /** Made while the phone had no whole copy of the row: it can't notice then that somebody else has changed it. */
  blind?: boolean;
  /** Set by somebody else since the phone lost its network. */
  unseen?: boolean;
  /** Somebody else's value of which the phone could not know: the user must hear that both have changed the field. */
  hides?: string;
}

/** A row that the app wrote, with all that was written to it. */
export interface Thread {
  id: string;
  subject: string;
  user: string;
  changes: Record<Field, Change[]>;
  deleted: boolean;
  unsure: boolean;
  /** Whether the phone has a whole copy. */
  known: boolean;
}

/** A notice that came while the trial ran. */
export interface Notice {
  id: string;
  shown: boolean;
  /** Null: both are right. */
  read: boolean | null;
}

export type FoundThread = { id: string; subject: string } & Record<Field, string | null>;

export function newThread(id: string, subject: string, user: string, unsure = false): Thread {
  const changes = { priority: [], category_other: [], last_message_role: [] };
  return { id, subject, user, changes, deleted: false, unsure, known: false };
}

/** What of the written work doesn't stand on the backend although the user was not told. */
export function lostWork(threads: Thread[], found: FoundThread[], unsaved: OutboxItem[]): string[] {
  return threads.flatMap(({ id, subject, changes, deleted, unsure }) => {
    const told = unsaved.filter((item) => item.rowId === id && item.status !== 'pending');
    const toldOf = (value: string) => told.find((item) => item.body?.includes(`"${value}"`));
    const row = found.find((one) => one.id === id);
    if (deleted) return !row || told.some((item) => item.kind === 'delete') ? [] : [`the deletion of ${subject}`];
    if (!row) return unsure || toldOf(subject) ? [] : [subject];
    return FIELDS.flatMap((field) => {
      const lost = [];
      // An alarm may be false: the first sending arrived, and what was asked of the backend later got a refusal.
      const possible = possibleValues(
        changes[field].map((change) => ({ ...change, unsure: change.unsure || Boolean(toldOf(change.value)) })),
      );
      if (!possible.includes(row[field]))
        lost.push(`${subject} ${field}: ${row[field]} instead of ${possible.join(' or ')}`);
      for (const { value, hides, by } of changes[field]) {
        if (hides && !toldOf(value)) lost.push(`${subject} ${field}: ${hides}, replaced by ${value} without a word`);
        const alone = changes[field].every((change) => change.by === 'app');
        if (by === 'app' && alone && toldOf(value)?.status === 'conflict') lost.push(`${value}: a false alarm`);
      }
      return lost;
    });
  });
}

/** The last value, or one before it as long as it isn't sure that the later ones were saved. */
function possibleValues(changes: Change[]): (string | null)[] {
  const lastSure = changes.findLastIndex((change) => !change.unsure);
  const values = changes.slice(Math.max(lastSure, 0)).map((change) => change.value);
  return lastSure < 0 ? [null, ...values] : values;
}
