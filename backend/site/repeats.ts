import type { Context } from '../server/context';
import type { Database } from '../server/database';

const MINUTE = 60_000;

interface Form {
  who: string;
  path: string;
  /** The session that it changes, if any. */
  about: string;
  words: string;
}

const answered = new WeakMap<Database, Set<Form & { at: number; answer: Promise<Response> }>>();

/** "session-pause" of "session-pause/create" */
const matterOf = (path: string) => path.slice(0, path.lastIndexOf('/'));

/**
 * An answer can be lost after the work was done: the app then asks again, and a browser repeats a cut request by itself.
 * The same form of the same user within a minute gets the first answer. Another step in the same matter, or other words
 * about the same session, make it a new wish; a refused one may pass the next time.
 */
export async function once({ db, clock }: Context, form: Form, work: () => Promise<Response>): Promise<Response> {
  const recent = answered.get(db) ?? new Set();
  answered.set(db, recent);
  const now = clock();
  for (const earlier of recent) {
    const own = earlier.who === form.who;
    const same = earlier.path === form.path && earlier.words === form.words;
    const nextStep = earlier.path !== form.path && matterOf(earlier.path) === matterOf(form.path);
    const changed = earlier.path === form.path && earlier.about !== '' && earlier.about === form.about;
    if (Math.abs(now - earlier.at) >= MINUTE || (own && !same && (nextStep || changed))) recent.delete(earlier);
    else if (own && same) return (await earlier.answer).clone();
  }

  const entry = { ...form, at: now, answer: work() };
  recent.add(entry);
  let done = false;
  try {
    const answer = await entry.answer;
    done = answer.ok;
    return answer.clone();
  } finally {
    if (!done) recent.delete(entry);
  }
}
