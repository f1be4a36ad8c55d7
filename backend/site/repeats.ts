import type { Context } from '../server/context';
import type { Database } from '../server/database';

const MINUTE = 60_000;

interface Form {
  who: string;
  path: string;
  words: string;
}

const recent = new WeakMap<Database, (Form & { at: number; answer: Promise<Response> })[]>();

/**
 * An answer can be lost after the work was done: the app then asks again, and a browser repeats a cut request by itself.
 * The same form of the same user within a minute gets the first answer. A refused one may pass the next time, and
 * another step in the same matter ("session-pause/…") makes it a new wish.
 */
export async function once({ db, clock }: Context, form: Form, work: () => Promise<Response>): Promise<Response> {
  const now = clock();
  const matter = (path: string) => path.slice(0, path.lastIndexOf('/'));
  const kept = (recent.get(db) ?? []).filter(
    ({ at, who, path }) =>
      Math.abs(now - at) < MINUTE && !(who === form.who && path !== form.path && matter(path) === matter(form.path)),
  );
  recent.set(db, kept);
  const first = kept.find(({ who, path, words }) => who === form.who && path === form.path && words === form.words);
  if (first) return (await first.answer).clone();

  const entry = { ...form, at: now, answer: work() };
  kept.push(entry);
  const forget = () =>
    recent.set(
      db,
      (recent.get(db) ?? []).filter((other) => other !== entry),
    );
  const answer = await entry.answer.catch((error: unknown) => {
    forget();
    throw error;
  });
  if (!answer.ok) forget();
  return answer.clone();
}
