/*
 * Tries out file storage against one backend that all tests share: who may sign, publish and read,
 * which headers go out, and how stored addresses move. Files enter either through store, with full
 * rights, or through a signed-in client, and are read back by handing requests straight to the
 * backend. Rows, files and the clock carry over from one test to the next, so order matters: the
 * test on caching reads the android.json that the test on publishing uploaded.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createBackend, type Backend } from '../backend';
import { addPerson, insert, person, signedIn } from '../testing';
import { moveAddresses } from './addresses';
import { storeObject } from './storage';

const [STUDENT, TEACHER] = [person(1), person(2)];
const BUCKET = 'homework-submissions';
const PUBLIC = 'http://127.0.0.1/storage/v1/object/public';

let backend: Backend;
/**
 * The backend asks for the time through a closure over this variable, so adding to it lets time
 * pass without waiting.
 */
let now = Date.now();

beforeAll(async () => {
  backend = await createBackend({ clock: () => now });
  await addPerson(backend, 1, 'eleve@x.test', 'student');
  await addPerson(backend, 2, 'prof@x.test', 'teacher');
  await addPerson(backend, 3, 'autre@x.test', 'student');
  await addPerson(backend, 4, 'agent@x.test', 'agent_female');
});
afterAll(() => backend.close());

const fetched = (address: string, headers = {}) => backend.handle(new Request(address, { headers }));
/**
 * Stores with full rights, past the access rules of a signed-in person, so a test can set up a
 * file for any owner or bucket.
 */
const store = (file: Parameters<typeof storeObject>[2]) =>
  backend.db.full((tx) => storeObject(tx, { origin: 'http://127.0.0.1' }, file));

it('signs a private file for its owner and for who may read a row that names it', async () => {
  const file = { bucket: BUCKET, owner: STUDENT, contentType: 'application/pdf', bytes: new Uint8Array([1, 2, 3]) };
  const { path, publicUrl } = await store(file);
  const sign = async (email: string) => {
    const { storage } = await signedIn(backend, email);
    return (await storage.from(BUCKET).createSignedUrl(path, 3600)).data?.signedUrl ?? null;
  };
  // The plain public address of a file in a private bucket is refused, although storing the file
  // hands one out.
  expect((await fetched(publicUrl)).status).toBe(400);
  expect(await sign('prof@x.test')).toBeNull();
  // This row is the only thing that changes between the teacher's two attempts: it names the file
  // and the teacher may read it. The other student has no part in it and stays refused.
  const homework = { id: person(50), student_id: STUDENT, teacher_id: TEACHER, created_by: TEACHER, title: 'Lecture' };
  await insert(backend, 'book_homeworks', {
    ...homework,
    attachments: JSON.stringify([{ url: publicUrl, name: 'a' }]),
  });
  expect(await sign('prof@x.test')).not.toBeNull();
  expect(await sign('autre@x.test')).toBeNull();

  const address = (await sign('eleve@x.test'))!;
  const response = await fetched(`${address}&download=devoir.pdf`);
  expect(new Uint8Array(await response.arrayBuffer())).toEqual(file.bytes);
  expect(response.headers.get('content-disposition')).toContain('devoir.pdf');
  expect(response.headers.get('access-control-allow-origin')).toBe('*');
  // The link was signed for 3600 seconds. The pattern takes 3600 or 3590 to 3599, so a few seconds
  // may already be gone.
  expect(response.headers.get('cache-control')).toMatch(/^private, max-age=3(600|59\d)$/);
  // The signature holds for one path only: the same link with another file name, even in the same
  // owner's folder, is refused.
  expect((await fetched(address.replace(path, `${STUDENT}/other.pdf`))).status).toBe(400);
  // 3601 seconds, one more than the link lives. The clock isn't set back, so the tests below run
  // in this later time.
  now += 3_601_000;
  expect((await fetched(address)).status).toBe(400);
});

it('gives a private file to nobody who merely writes down its address', async () => {
  const { path, publicUrl } = await store({
    bucket: BUCKET,
    owner: STUDENT,
    contentType: 'image/png',
    bytes: new Uint8Array([1]),
  });
  // Tries to insert a testimonial that names the file, then to sign the file, and gives the error
  // code of the first with the success of the second.
  const thank = async (email: string, n: number) => {
    const client = await signedIn(backend, email);
    const words = { author_name: 'A', quote: 'Merci', gender: 'male', consent: true };
    const { error } = await client
      .from('student_testimonials')
      .insert({ user_id: person(n), photo_url: publicUrl, ...words });
    const { data } = await client.storage.from(BUCKET).createSignedUrl(path, 60);
    return [error?.code, data !== null];
  };
  // 42501 is PostgreSQL's code for insufficient privilege. The stranger goes before the owner,
  // while no testimonial names the file yet; otherwise the second result could come from the
  // owner's row.
  expect(await thank('autre@x.test', 3)).toEqual(['42501', false]);
  expect(await thank('eleve@x.test', 1)).toEqual([undefined, true]);
});

it('keeps stored addresses true when the backend comes up on another port', async () => {
  const [old, outside] = [
    'http://127.0.0.1:5180/storage/v1/object/public/book-files/a.pdf',
    'https://drive.test/a.pdf',
  ];
  // One column holds plain text and the other a JSON list, so both forms of a stored address are
  // moved. The outside address must come through unchanged.
  await insert(backend, 'books', { id: person(60), title: 'Lecture', download_url: old, cover_url: outside });
  await insert(backend, 'corrected_exams', { id: person(61), student_id: STUDENT, photo_urls: JSON.stringify([old]) });
  await moveAddresses(backend.db, 'http://127.0.0.1:5181');
  // The two tables are joined without a condition, so the single row expected here relies on there
  // being just one corrected exam.
  const [row] = await backend.db.full((tx) =>
    tx.query(`select download_url, cover_url, photo_urls from books, corrected_exams where books.id = '${person(60)}'`),
  );
  const moved = old.replace('5180', '5181');
  expect(row).toEqual({ download_url: moved, cover_url: outside, photo_urls: [moved] });
});

it('lets the office alone publish, and everybody read', async () => {
  const publish = async (email: string, bucket = 'appli-bureau') => {
    const { storage } = await signedIn(backend, email);
    return storage.from(bucket).upload('android.json', '{"version":"1.2.2"}', { upsert: true });
  };
  expect((await publish('eleve@x.test')).error).not.toBeNull();
  // The office's right to publish ends at the public buckets: the same upload into the private one
  // fails.
  expect((await publish('agent@x.test', BUCKET)).error).not.toBeNull();
  expect((await publish('agent@x.test')).error).toBeNull();
  // Set with full rights, behind the agent's back. The same person is refused while suspended, so
  // the role alone isn't enough to publish.
  const suspend = (status: string) =>
    backend.db.full((tx) => tx.query('update profiles set status = $1 where id = $2', [status, person(4)]));
  await suspend('suspended');
  expect((await publish('agent@x.test')).error).not.toBeNull();
  await suspend('active');
  const read = await fetched(`${PUBLIC}/appli-bureau/android.json`);
  expect(await read.json()).toEqual({ version: '1.2.2' });
});

it('lets browsers keep books, and ask whether they have changed', async () => {
  const book = { bucket: 'book-files', path: 'a.pdf', contentType: 'application/pdf' };
  const read = async (etag = '') => {
    const { status, headers } = await fetched(`${PUBLIC}/book-files/a.pdf`, { 'if-none-match': etag });
    return { status, etag: headers.get('etag')!, keep: headers.get('cache-control') };
  };
  await store({ ...book, bytes: new Uint8Array([1]) });
  const first = await read();
  expect(first).toMatchObject({ status: 200, keep: 'public, max-age=3600' });
  // A matching etag gives 304 with the same etag and lifetime as the full answer, so the browser
  // can go on keeping its copy.
  expect(await read(first.etag)).toEqual({ ...first, status: 304 });
  // The same path with other bytes: the old etag no longer matches, and the whole file is sent
  // again.
  await store({ ...book, bytes: new Uint8Array([2]) });
  expect((await read(first.etag)).status).toBe(200);
  // The newest version of the app is asked for each time.
  expect((await fetched(`${PUBLIC}/appli-bureau/android.json`)).headers.get('cache-control')).toBe('no-cache');
});

// The last value says whether content-disposition must be there, which makes the browser save the
// file instead of showing it. HTML and SVG can carry scripts that would run on the app's own
// address; the third case hides HTML behind an image type in one header.
it.each([
  ['text/html', 'a.html', true],
  ['image/svg+xml', 'a.svg', true],
  ['image/png, text/html', 'a', true],
  ['image/png', 'a.png', false],
  ['application/pdf', 'b.pdf', false],
])('shows no page on the app’s own address: %s', async (contentType, path, saved) => {
  await store({ bucket: 'book-covers', path, contentType, bytes: new Uint8Array([1]) });
  const { headers } = await fetched(`${PUBLIC}/book-covers/${path}`);
  // The nosniff header is expected in all cases, since it keeps a browser from guessing another
  // type than the one declared.
  expect([headers.has('content-disposition'), headers.get('x-content-type-options')]).toEqual([saved, 'nosniff']);
});
