import { afterAll, beforeAll, expect, it } from 'vitest';
import { createBackend, type Backend } from '../backend';
import type { Context } from '../context';
import { addPerson, insert, person, signedIn } from '../testing';
import { moveAddresses } from './addresses';
import { createUploadSlot, storeObject } from './storage';

const [STUDENT, TEACHER, STRANGER] = [person(1), person(2), person(3)];
const BUCKET = 'homework-submissions';
const PDF = new Blob(['%PDF-1.7'], { type: 'application/pdf' });

let backend: Backend;
let context: Context;
let now = Date.now();

beforeAll(async () => {
  const settings = { secret: 'the key of this test', demoPassword: '' };
  backend = await createBackend({ clock: () => now, settings });
  context = { db: backend.db, clock: () => now, origin: 'http://127.0.0.1', settings, send: () => {} };
  await addPerson(backend, 1, 'eleve@x.test', 'student');
  await addPerson(backend, 2, 'prof@x.test', 'teacher');
  await addPerson(backend, 3, 'autre@x.test', 'student');
  await addPerson(backend, 4, 'agent@x.test', 'agent_female');
});
afterAll(() => backend.close());

const fetched = (address: string) => backend.handle(new Request(address));

it('takes one upload into a slot, for its path alone', async () => {
  const { storage } = await signedIn(backend, 'eleve@x.test');
  const slot = await createUploadSlot(context, { bucket: BUCKET, owner: STUDENT, contentType: 'application/pdf' });
  expect(slot.path).toMatch(new RegExp(`^${STUDENT}/[\\da-f-]{36}\\.pdf$`));

  const send = (path: string, file = PDF) => storage.from(BUCKET).uploadToSignedUrl(path, slot.token, file);
  expect((await send(`${STRANGER}/mine.pdf`)).error).not.toBeNull();
  expect((await send(slot.path, new Blob(['x'], { type: 'text/html' }))).error).toMatchObject({ statusCode: '415' });
  expect((await send(slot.path)).error).toBeNull(); // the refused file left the slot open
  expect((await send(slot.path)).error).not.toBeNull();
});

it('takes the bare bytes by address, once', async () => {
  const slot = await createUploadSlot(context, {
    bucket: 'support-attachments',
    owner: STUDENT,
    contentType: 'image/png',
  });
  const put = () =>
    backend.handle(
      new Request(slot.signedUrl, { method: 'PUT', body: 'png', headers: { 'content-type': 'image/png' } }),
    );
  expect((await put()).status).toBe(200);
  expect((await put()).status).toBe(400);
});

it.each([
  ['a photo without a type', BUCKET, STUDENT, '', 'photo.HEIC', 10, null],
  ['a text of a student', BUCKET, STUDENT, 'text/plain', 'a.txt', 10, 415],
  ['a text of a teacher', BUCKET, TEACHER, 'text/plain', 'a.txt', 10, null],
  ['a drawing that may carry a script', BUCKET, STUDENT, 'image/svg+xml', 'a.svg', 10, 415],
  ['a heavy photo to the office', 'support-attachments', STUDENT, 'image/jpeg', 'a.jpg', 2_000_000, 413],
  ['a heavy paper to the office', 'support-attachments', STUDENT, 'application/pdf', 'a.pdf', 2_000_000, null],
])('keeps to the limits: %s', async (_case, bucket, owner, contentType, filename, size, refusal) => {
  const stored = storeObject(context, { bucket, owner, contentType, filename, bytes: new Uint8Array(size) });
  expect(
    await stored.then(
      () => null,
      (error) => error.status,
    ),
  ).toBe(refusal);
});

it('signs a private file for its owner and for who may read a row that names it', async () => {
  const file = { bucket: BUCKET, owner: STUDENT, contentType: 'application/pdf', bytes: new Uint8Array([1, 2, 3]) };
  const { path, publicUrl } = await storeObject(context, file);
  const sign = async (email: string) => {
    const { storage } = await signedIn(backend, email);
    return (await storage.from(BUCKET).createSignedUrl(path, 3600)).data?.signedUrl ?? null;
  };
  expect((await fetched(publicUrl)).status).toBe(400);
  expect(await sign('prof@x.test')).toBeNull();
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
  expect((await fetched(address.replace(path, `${STUDENT}/other.pdf`))).status).toBe(400);
  now += 3_601_000;
  expect((await fetched(address)).status).toBe(400);
});

it('keeps stored addresses true when the backend comes up on another port', async () => {
  const [old, outside] = [
    'http://127.0.0.1:5180/storage/v1/object/public/book-files/a.pdf',
    'https://drive.test/a.pdf',
  ];
  await insert(backend, 'books', { id: person(60), title: 'Lecture', download_url: old, cover_url: outside });
  await insert(backend, 'corrected_exams', { id: person(61), student_id: STUDENT, photo_urls: JSON.stringify([old]) });
  await moveAddresses(backend.db, 'http://127.0.0.1:5181');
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
  expect((await publish('agent@x.test', BUCKET)).error).not.toBeNull();
  expect((await publish('agent@x.test')).error).toBeNull();
  const read = await fetched('http://127.0.0.1/storage/v1/object/public/appli-bureau/android.json');
  expect(await read.json()).toEqual({ version: '1.2.2' });
});
