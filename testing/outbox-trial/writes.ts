import { randomUUID } from 'node:crypto';
import type { Changes } from '../../src/core/client/database';
import type { Page } from '../simulated-phone';
import { openPage, type Trial } from './trial';
import { type Field, FIELDS, type FoundThread, newThread, type Thread } from './written-work';

export async function insert(trial: Trial, page: Page): Promise<void> {
  const subject = `${trial.run}-${trial.count()}`;
  const { data, error } = await page.run(async ({ backendClient }) =>
    backendClient.from('support_threads').insert({ subject, category: trial.run }).select('id').single(),
  );
  trial.log.push(`insert ${subject}: ${error?.message ?? 'accepted'}`);
  if (data) trial.threads.push(newThread(data.id, subject, trial.user!));
}

/** A form has one id for all its tries; its user taps again until it says that it is saved, or gives up. */
export async function fillIn(trial: Trial, page: Page): Promise<void> {
  const row = { id: randomUUID(), subject: `${trial.run}-${trial.count()}`, category: trial.run };
  let failed = true;
  for (let tries = 1 + trial.below(3); failed && tries > 0; tries -= 1) {
    const { error } = await page.run(async ({ backendClient, ecritureImmediate }) =>
      ecritureImmediate(backendClient.from('support_threads').insert(row)),
    );
    trial.log.push(`form ${row.subject}: ${error?.message ?? 'saved'}`);
    failed = error !== null;
  }
  trial.threads.push(newThread(row.id, row.subject, trial.user!, failed));
}

/** The phone may end the app at any moment: while it sends what waits, or before it has answered a write. */
export async function restart(trial: Trial, page: Page, thread: Thread | null): Promise<void> {
  const value = `${trial.run}-${trial.count()}`;
  const id = thread?.id ?? randomUUID();
  const field = trial.pick(FIELDS);
  let answer: { error: unknown } | null = null;
  page.start(({ flushOutbox }) => flushOutbox());
  page.start(async ({ backendClient }) => {
    const table = backendClient.from('support_threads');
    const row = { id, subject: value, category: trial.run };
    const change: Changes<'support_threads'> = { [field]: value };
    answer = await (thread ? table.update(change).eq('id', id) : table.insert(row));
  });
  await trial.phone.time.turns(trial.below(150));
  const heard = answer as { error: unknown } | null;
  // A refusal may have come that the app had no time to show.
  const unsure = heard ? heard.error !== null : trial.refusing || !page.sent.some((body) => body.includes(value));
  page.close();
  trial.log.push(
    `the app ends while it writes ${thread ? `${thread.subject} ${field}=` : ''}${value}; unsure: ${unsure}`,
  );
  if (thread) thread.changes[field].push({ value, by: 'app', unsure, blind: !thread.known });
  else trial.threads.push(newThread(id, value, trial.user!, unsure));
  trial.pages.splice(trial.pages.indexOf(page), 1);
  await openPage(trial);
}

/** One change, or two in a row without waiting for the first. */
export async function update(trial: Trial, page: Page, thread: Thread, field: Field, immediate = false): Promise<void> {
  const values = Array.from({ length: 1 + trial.below(2) }, () => `v${trial.count()}`);
  const results = await page.run(async ({ backendClient, ecritureImmediate }) =>
    Promise.all(
      values.map((value) => {
        const row: Changes<'support_threads'> = { [field]: value };
        const change = backendClient.from('support_threads').update(row).eq('id', thread.id);
        return immediate ? ecritureImmediate(change) : change;
      }),
    ),
  );
  const theirs = thread.changes[field].findLast(({ by }) => by === 'other');
  const mayHide = trial.offline && !immediate && thread.known && theirs?.unseen;
  const hides = mayHide && !(await waitsBlind(page, thread, field)) ? theirs.value : undefined;
  results.forEach(({ error }, i) => {
    trial.log.push(`update ${thread.subject} ${field}=${values[i]}: ${error?.message ?? 'accepted'}`);
    if (!error || immediate)
      thread.changes[field].push({
        value: values[i]!,
        by: 'app',
        unsure: error !== null,
        hides,
        blind: !thread.known,
      });
  });
}

/** Whether a change still waits that the phone made without a copy of the row: it replaces theirs before later ones. */
async function waitsBlind(page: Page, thread: Thread, field: Field): Promise<boolean> {
  const waiting = await page.run(({ readOutbox }) => readOutbox());
  const blind = thread.changes[field].filter((change) => change.blind);
  return blind.some(({ value }) => waiting.some(({ body }) => body?.includes(`"${value}"`)));
}

export async function remove(trial: Trial, page: Page, thread: Thread): Promise<void> {
  const { error } = await page.run(async ({ backendClient }) =>
    backendClient.from('support_threads').delete().eq('id', thread.id),
  );
  trial.log.push(`delete ${thread.subject}: ${error?.message ?? 'accepted'}`);
  thread.deleted = !error;
}

export async function updateByOther(trial: Trial, thread: Thread, field: Field): Promise<void> {
  const value = `other${trial.count()}`;
  const changed = await trial.sql(`update support_threads set ${field} = $2 where id = $1 returning id`, [
    thread.id,
    value,
  ]);
  trial.log.push(`other user: ${thread.subject} ${field}=${value}: ${changed.length} row`);
  // What was written while the phone had no copy of the row may wait, and then replaces it.
  const unsure = thread.changes[field].some(({ blind }) => blind);
  if (changed.length > 0) thread.changes[field].push({ value, by: 'other', unsure, unseen: trial.offline });
}

/** Lists ask for all columns or for a few. */
export async function read(trial: Trial, page: Page): Promise<void> {
  const columns = trial.pick(['*', '*', 'id, category', 'id, subject, priority']);
  const { data } = await page.run(async ({ backendClient }) =>
    backendClient.from('support_threads').select(columns).eq('category', trial.run),
  );
  const rows = (data ?? []) as unknown as Partial<FoundThread>[];
  trial.log.push(`read ${columns}: ${rows.length} rows`);
  const whole = rows.filter((row) => FIELDS.every((field) => field in row)).map(({ id }) => id);
  for (const thread of trial.threads) thread.known ||= whole.includes(thread.id);
}
