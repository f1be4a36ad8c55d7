/*
 * Creates a student with one long support conversation, opens it in a browser and scrolls up until
 * the oldest message is there. Opening is timed from the tap on the conversation's row. Each
 * scroll is timed inside the page, from the jump to the top until the list has changed its length,
 * and the median is returned.
 */
import type { Browser } from 'playwright-core';
import { createAccount } from '../backend/server/auth/accounts';
import type { Backend } from '../backend/server/backend';
import { PASSWORD, signIn } from '../e2e/phone';
import { answerMs, asOnAPhone, median } from './phone';

/**
 * Serves as the id of the student and of the thread as well, so the statements below need a single
 * parameter.
 */
const STUDENT = '00000000-0000-4000-8000-000000000060';
const MESSAGES = 500;

async function addTalk({ db }: Backend): Promise<void> {
  await createAccount(db, { id: STUDENT, email: 'bavard@nuvrel.test', password: PASSWORD });
  await db.full(async (tx) => {
    await tx.query(
      `insert into profiles (id, email, first_name, role, preferred_lang) values ($1, 'bavard@nuvrel.test', 'Zayd', 'student', 'fr')`,
      [STUDENT],
    );
    await tx.query(`insert into support_threads (id, student_id, subject) values ($1, $1, 'Livre du niveau 3')`, [
      STUDENT,
    ]);
    // Even numbers are written by the student, odd ones by an admin found among the existing
    // profiles, so the backend must already have one. Messages are 3 hours apart: number 500 is
    // from now, number 1 is 499 × 3 = 1497 hours old, about 62 days. The conversation thus spans
    // several months.
    await tx.query(
      `insert into support_messages (thread_id, author_id, author_role, body, created_at)
       select $1, case n % 2 when 0 then $1 else (select id from profiles where role = 'admin' limit 1) end,
         case n % 2 when 0 then 'student' else 'admin' end,
         'Message ' || n || E'.\nVoici **ce qui** manque : https://nuvrel.test/page/' || n, now() - (${MESSAGES} - n) * interval '3 hours'
       from generate_series(1, ${MESSAGES}) n`,
      [STUDENT],
    );
  });
}

/** How long a conversation of 500 messages takes to open, and to scroll up from one month to the month before. */
export async function longTalk(
  browser: Browser,
  address: string,
  backend: Backend,
): Promise<{ ms: number; scrollMs: number }> {
  await addTalk(backend);
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const page = await context.newPage();
  await page.goto(address);
  await signIn(page, 'bavard');
  await page.getByRole('link', { name: 'Support' }).click();
  const row = page.getByRole('button', { name: 'Livre du niveau 3' });
  await row.waitFor();
  await page.waitForTimeout(1000);
  await asOnAPhone(page);
  // The newest message, so the time ends when the bottom of the conversation can be read.
  const ms = await answerMs(row, `Message ${MESSAGES}.`);

  const frames: number[] = [];
  // The dot keeps "Message 10." and "Message 100." from matching. The loop goes on until the very
  // first message has been loaded, however many steps that takes.
  while ((await page.getByText(/^Message 1\./).count()) === 0) {
    frames.push(
      await page.getByRole('dialog').evaluate(async (dialog) => {
        const list = dialog.querySelector('ol')!;
        const before = list.childElementCount;
        const start = performance.now();
        // The list itself does not scroll; its nearest positioned ancestor does. Reaching the top
        // is what makes older messages load.
        list.offsetParent!.scrollTop = 0;
        // Looks once per frame, so the result is exact to about one frame.
        while (list.childElementCount === before) await new Promise(requestAnimationFrame);
        return performance.now() - start;
      }),
    );
  }
  await context.close();
  return { ms, scrollMs: median(frames) };
}
