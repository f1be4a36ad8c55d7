/*
 * Checks isShared for each mode, and holds askerOf against the database function access.asker, so
 * that the rule in the app and the one in the database can't drift apart.
 */
import { beforeAll, expect, it } from 'vitest';
import type { Database } from '../../../backend/server/database';
import { openDatabase } from '../../../backend/server/open-database';
import { askerOf } from './asker';
import { isShared } from './shared-sessions';

const [ADAM, LINA, NADIA] = [1, 2, 3].map((n) => `00000000-0000-4000-8000-00000000000${n}`) as [string, string, string];

let db: Database;
beforeAll(async () => {
  db = await openDatabase({ clock: Date.now });
});

it.each([
  [null, false],
  ['individuel', false],
  ['binome', true],
  ['groupe', true],
])('a session with the mode %s is shared: %s; the database lets the same people ask for it', async (mode, shared) => {
  expect(isShared({ mode })).toBe(shared);
  // Four payers and five groups of people make 20 comparisons for each mode.
  for (const payer_student_id of [null, ADAM, LINA, NADIA]) {
    for (const people of [[ADAM], [LINA], [NADIA], [NADIA, ADAM], [NADIA, ADAM, LINA]]) {
      const session = { student_id: ADAM, payer_student_id, mode };
      // Builds a sessions row from JSON, so no session has to be stored; columns that aren't given
      // are null.
      const asked = 'select access.asker(jsonb_populate_record(null::sessions, $1), $2) as asker';
      const [row] = await db.full((tx) => tx.query(asked, [session, people]));
      expect(askerOf(session, people), JSON.stringify({ session, people })).toBe(row!.asker);
    }
  }
});
