/*
 * Runs uploads against a whole backend, with three signed-in people and one session that joins the
 * first two. Files go either as a form to the site's route or in two steps, where the route hands
 * out a place and the storage then takes the bytes. The tests check that types, sizes and
 * ownership hold at both steps, and that a place can be filled once. The backend is shared by all
 * tests, so files stored by one remain for the next.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { contentTypeOf } from '../../src/core/files/file-types';
import { createBackend, type Backend } from '../server/backend';
import { addPerson, insert, person, signedIn } from '../server/testing';

const [ELEVE, PROF, AUTRE] = [person(1), person(2), person(3)];
/**
 * The order matters: `beforeAll` numbers these people from 1, which must agree with `person(1)` to
 * `person(3)` above.
 */
const PEOPLE = { eleve: 'student', prof: 'teacher', autre: 'student' };
type Who = keyof typeof PEOPLE;

let backend: Backend;
const clients = {} as Record<Who, { client: SupabaseClient; token: string }>;

beforeAll(async () => {
  backend = await createBackend();
  for (const [i, [name, role]] of Object.entries(PEOPLE).entries()) {
    await addPerson(backend, i + 1, `${name}@x.test`, role);
    const client = await signedIn(backend, `${name}@x.test`);
    clients[name as Who] = { client, token: (await client.auth.getSession()).data.session!.access_token };
  }
  // This session alone ties the teacher to a student. The corrections test rests on it: `eleve` is
  // the teacher's student, `autre` isn't.
  await insert(backend, 'sessions', { student_id: ELEVE, teacher_id: PROF });
});
afterAll(() => backend.close());

async function ask(who: Who, path: string, body: object) {
  const form = body instanceof FormData;
  // A form gets no content type here, because `Request` writes it itself with the boundary that
  // separates the fields.
  const headers = {
    authorization: `Bearer ${clients[who].token}`,
    ...(form ? {} : { 'content-type': 'application/json' }),
  };
  const request = { method: 'POST', headers, body: form ? body : JSON.stringify(body) };
  const response = await backend.handle(new Request(`http://127.0.0.1/api/${path}`, request));
  return { status: response.status, answer: (await response.json()) as Record<string, string> };
}

/**
 * The content is all zero bytes, so the cases differ only in declared type, name and size.
 */
const fileOf = (type: string, bytes = 10, name = 'a') => new File([new Uint8Array(bytes)], name, { type });

function formOf(file: File): FormData {
  const form = new FormData();
  form.append('file', file);
  return form;
}

const MIB = 1024 * 1024;

// The status is what the form route must answer; the two-step way has to accept or refuse the same
// files. The limit lies between 20,971,520 bytes, which pass, and 20,971,521, which don't.
it.each<[string, Who, File, number]>([
  ['a photo of 20 MiB', 'eleve', fileOf('image/jpeg', 20 * MIB), 200],
  ['a byte more', 'eleve', fileOf('image/jpeg', 20 * MIB + 1), 413],
  ['a file that no request may hold', 'eleve', fileOf('image/jpeg', 26 * MIB), 413],
  ['a photo without a type', 'eleve', fileOf('', 10, 'photo.HEIC'), 200],
  ['a PDF under a name of its phone', 'eleve', fileOf('application/x-pdf', 10, 'devoir.pdf'), 200],
  ['a text of a student', 'eleve', fileOf('text/plain'), 415],
  ['a text of a teacher', 'prof', fileOf('text/plain'), 200],
  ['a recording of a teacher', 'prof', fileOf('audio/ogg'), 200],
  ['a page that calls itself a photo', 'eleve', fileOf('image/png, text/html'), 415],
  ['a drawing that may carry a script', 'eleve', fileOf('image/svg+xml', 10, 'a.svg'), 415],
])('takes homework by both ways, or by none: %s', async (_case, who, file, status) => {
  const byForm = await ask(who, 'homework/upload', formOf(file));
  expect([byForm.status, typeof (byForm.answer.url ?? byForm.answer.error)]).toEqual([status, 'string']);

  // No size is sent, so for a photo that is too large the refusal has to come from the storage
  // when the bytes arrive.
  const { answer } = await ask(who, 'homework/upload', { filename: file.name, contentType: file.type });
  const { storage } = clients[who].client;
  const typed = new File([file], file.name, { type: contentTypeOf(file.type, file.name) });
  // Without a token there is nothing to upload to, and the route's own error stands in for the
  // storage's.
  const sent = answer.token
    ? await storage.from(answer.bucket!).uploadToSignedUrl(answer.path!, answer.token, typed)
    : { error: answer.error };
  expect(sent.error === null).toBe(status === 200);
});

it('gives each photo a place of its own, which serves its owner, once', async () => {
  const photo = { filename: 'image.jpg', contentType: 'image/jpeg' };
  // The two requests are identical, yet must not share a path; otherwise the first upload below
  // would succeed.
  const [one, two] = [await ask('eleve', 'homework/upload', photo), await ask('eleve', 'homework/upload', photo)];
  expect(one.answer.path).toMatch(new RegExp(`^${ELEVE}/[\\da-f-]{36}\\.jpg$`));
  const files = clients.eleve.client.storage.from('homework-submissions');
  // The token is the first photo's, whatever the path. The order of the three calls counts: a
  // foreign path is refused, the right one is then still free, and a second use of it fails.
  const send = (path: string) => files.uploadToSignedUrl(path, one.answer.token!, fileOf('image/jpeg'));
  expect((await send(two.answer.path!)).error).not.toBeNull();
  expect((await send(one.answer.path!)).error).toBeNull();
  expect((await send(one.answer.path!)).error).not.toBeNull();

  // Gives the content type under which the file is served, or null when the storage signs no
  // address for this person.
  const sign = async (who: Who) => {
    const { data } = await clients[who].client.storage.from(one.answer.bucket!).createSignedUrl(one.answer.path!, 60);
    return data && (await backend.handle(new Request(data.signedUrl))).headers.get('content-type');
  };
  expect([await sign('eleve'), await sign('autre')]).toEqual(['image/jpeg', null]);
});

it.each<[string, Who, string, number]>([
  ['the teacher', 'prof', ELEVE, 200],
  ['a student whom the teacher never had', 'prof', AUTRE, 403],
  ['another student', 'autre', ELEVE, 403],
  ['nobody named', 'prof', '', 400],
])('takes corrections of the teacher’s own students: %s', async (_case, who, studentId, status) => {
  const { status: given, answer } = await ask(who, 'corrections/upload', { studentId });
  // A refusal must not name a bucket either.
  expect([given, answer.bucket]).toEqual([status, status === 200 ? 'corrections' : undefined]);
  if (status !== 200) return;
  const send = (type: string) =>
    clients[who].client.storage.from(answer.bucket!).uploadToSignedUrl(answer.path!, answer.token!, fileOf(type));
  expect((await send('image/png')).error).toMatchObject({ statusCode: '415' });
  expect((await send('application/pdf')).error).toBeNull(); // the refused file left the place open
});

// The largest sizes that pass are 1,572,864 bytes for a JPEG and 5,242,880 for a PDF; one byte
// more gives 413 on the declared size alone, before anything is uploaded.
it.each([
  ['image/jpeg', 1.5 * MIB, 200],
  ['image/jpeg', 1.5 * MIB + 1, 413],
  ['application/pdf', 5 * MIB, 200],
  ['application/pdf', 5 * MIB + 1, 413],
  ['image/gif', 10, 415],
])('takes a file for the office by its address: %s, %i bytes', async (contentType, size, status) => {
  const { status: given, answer } = await ask('eleve', 'support/upload', { filename: 'a', contentType, size });
  expect(given).toBe(status);
  // Called three times in turn: one byte over the declared size gives 400 and leaves the place
  // free, the exact size gives 200, and repeating it gives 400 because the place is taken.
  const put = async (bytes: number) => {
    const headers = { 'content-type': contentType, 'x-upsert': 'false' };
    const request = { method: 'PUT', headers, body: new Uint8Array(bytes) };
    return (await backend.handle(new Request(answer.signedUrl!, request))).status;
  };
  if (status !== 200) return;
  // What was said of its size isn't believed.
  expect([await put(size + 1), await put(size), await put(size)]).toEqual([400, 200, 400]);
});
