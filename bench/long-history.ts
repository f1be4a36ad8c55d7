/*
 * Creates a student with a long past and times the page of their sessions in a browser. The rows
 * go straight into the backend that serves the page. The opening is timed once, the taps one after
 * another on the open page, and the median of the taps is returned.
 */
import type { Browser } from 'playwright-core';
import { DEMO } from '../backend/demo/demo';
import { createAccount } from '../backend/server/auth/accounts';
import type { Backend } from '../backend/server/backend';
import { PASSWORD, signIn } from '../e2e/phone';
import { answerMs, asOnAPhone, median } from './phone';

/**
 * Fixed, so that the account, the profile and the sessions all refer to it.
 */
const STUDENT = '00000000-0000-4000-8000-000000000040';

/** Ten subjects, each renewed three times, with 15 lessons in four weeks: 40 sessions, 600 lessons. */
async function addStudent({ db }: Backend): Promise<void> {
  await createAccount(db, { id: STUDENT, email: 'fidele@nuvrel.test', password: PASSWORD });
  await db.full(async (tx) => {
    await tx.query(
      `insert into profiles (id, email, first_name, role) values ($1, 'fidele@nuvrel.test', 'Fidèle', 'student')`,
      [STUDENT],
    );
    // Each run of four numbers is one chain: n % 4 is the block, and blocks 1 to 3 point to the
    // session of n - 1. Block 0 starts 98 days ago and block 3 starts 14 days ago, so the active
    // session is half over. For n = 39 the block is 3 and the reference NVR-2039.
    await tx.query(
      `insert into sessions (id, parent_session_id, ref, student_id, teacher_id, subject, status, start_date, end_date,
         weekly_slots, created_at)
       select own.id, case when block > 0 then before.id end, 'NVR-' || 2000 + n, $1, $2,
         (array['Coran', 'Langue arabe', 'Tajwîd'])[1 + n % 3], case block when 3 then 'active' else 'ended' end,
         start, start + 28, '[{}, {}, {}, {}]', start - 10
       from generate_series(0, 39) n,
         lateral (select n % 4 as block, current_date - 98 + 28 * (n % 4) as start) b,
         lateral (select md5('session ' || n)::uuid as id) own, lateral (select md5('session ' || n - 1)::uuid as id) before`,
      [STUDENT, DEMO.prof],
    );
    // The last lesson starts 14 × 44 = 616 hours after the first, under 26 days, so it stays
    // within the 28 of its session. The condition on the student keeps the demo's own sessions
    // out.
    await tx.query(
      `insert into courses (session_id, course_date, duration_min, status)
       select id, at, 60, case when at < now() then 'done' else 'scheduled' end
       from sessions, generate_series(0, 14) n, lateral (select start_date + n * interval '44 hours' as at) l
       where student_id = $1`,
      [STUDENT],
    );
  });
}

/** The sessions of somebody who has been here for long: how long their page takes to open, and to answer a tap. */
export async function longHistory(
  browser: Browser,
  address: string,
  backend: Backend,
): Promise<{ ms: number; tapMs: number }> {
  await addStudent(backend);
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const page = await context.newPage();
  await page.goto(address);
  await signIn(page, 'fidele');
  const tile = page.getByRole('link', { name: 'Mes sessions' });
  await tile.waitFor();
  await page.waitForTimeout(1000);
  await asOnAPhone(page);
  // The reference of the last session created, n = 39, which is an active one.
  const ms = await answerMs(tile, 'NVR-2039');

  const taps: number[] = [];
  // Each entry is what to tap and, where given, the words passed on as the expected answer. The
  // order matters: a detail must be closed before the next tap, and the history unfolded before
  // its next page can be asked for.
  for (const [button, words] of [
    ['Détail', 'Période'],
    ['Fermer'],
    ['Détail', 'Période'],
    ['Fermer'],
    ['Historique des sessions'],
    ['Suivant'],
  ] as const) {
    // Lets the previous tap's work come to rest, so that it is not charged to the next one.
    await page.waitForTimeout(500);
    taps.push(
      await answerMs(page.locator('button, summary', { hasText: button }).or(page.getByLabel(button)).first(), words),
    );
  }
  await context.close();
  return { ms, tapMs: median(taps) };
}
