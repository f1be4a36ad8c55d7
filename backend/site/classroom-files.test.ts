/*
 * Checks through the backend's request handler who may list and open a file of the classroom, and
 * that opening it marks it as viewed. One backend with a student, a linked parent and an unrelated
 * student serves the whole test, and its steps build on each other: the list is read before the
 * file is opened, and again after.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createBackend, type Backend } from '../server/backend';
import { addPerson, insert, person, signedIn } from '../server/testing';

const [ELEVE, PARENT, AUTRE] = [person(1), person(2), person(3)];
const FICHIER = person(9);
let backend: Backend;
const tokens = new Map<string, string>();

beforeAll(async () => {
  backend = await createBackend();
  for (const [i, role] of ['student', 'parent', 'student'].entries()) {
    await addPerson(backend, i + 1, `${i}@x.test`, role);
    const client = await signedIn(backend, `${i}@x.test`);
    tokens.set(person(i + 1), (await client.auth.getSession()).data.session!.access_token);
  }
  await insert(backend, 'parent_children', { parent_id: PARENT, child_id: ELEVE });
  const file = { id: FICHIER, student_id: ELEVE, name: 'a.html', type: 'text/html', data: Buffer.from('<b>') };
  await insert(backend, 'site.classroom_files', { ...file, received_at: new Date() });
});
afterAll(() => backend.close());

const ask = (who: string, path: string) =>
  backend.handle(
    new Request(`http://127.0.0.1/api/didazoz/fichiers${path}`, {
      headers: { authorization: `Bearer ${tokens.get(who)}` },
    }),
  );

it('gives the files of the classroom to their student and a parent alone, and notes the first opening', async () => {
  // Reduces a list to size and viewed or not; a refusal has no `fichiers` and gives undefined. The
  // size is 3, for the three bytes stored above.
  const seen = async (who: string) => {
    const response = await ask(who, `?eleve=${ELEVE}`);
    const { fichiers } = (await response.json()) as { fichiers?: { vuLe: string | null; taille: number }[] };
    return fichiers?.map(({ vuLe, taille }) => [taille, vuLe !== null]);
  };
  expect([await seen(ELEVE), await seen(PARENT), await seen(AUTRE)]).toEqual([[[3, false]], [[3, false]], undefined]);

  const opened = await ask(PARENT, `/${FICHIER}?eleve=${ELEVE}`);
  expect([opened.headers.get('content-disposition'), await opened.text()]).toEqual(['attachment', '<b>']);
  expect(await seen(ELEVE)).toEqual([[3, true]]);
  // In turn: the file under its student's id, the same file under the caller's own id, and a
  // malformed file id.
  const refused = [`/${FICHIER}?eleve=${ELEVE}`, `/${FICHIER}?eleve=${AUTRE}`, `/nichts?eleve=${AUTRE}`];
  expect(await Promise.all(refused.map(async (path) => (await ask(AUTRE, path)).status))).toEqual([403, 404, 400]);
});
