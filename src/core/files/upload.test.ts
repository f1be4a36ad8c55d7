/*
 * Checks how homework files are sent, against a test backend: first the check of name, type and
 * size, then the way to the storage, then the bytes that can be read back. One page serves all
 * tests, and a user signs in before each. Single requests are broken or cut so that a file has to
 * take its second try or the site's form. Stored files are counted before and after, not against
 * fixed numbers.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { openTestPage } from '../../../testing/test-page';
import { formatTaille } from './file-size';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * `typeof import` is only a type and loads nothing: the modules themselves are loaded in
 * `beforeAll`, once the page is open.
 */
let upload: typeof import('./upload');
let signer: typeof import('./signed-files');

beforeAll(async () => {
  page = await openTestPage();
  upload = await import('./upload');
  signer = await import('./signed-files');
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  await page.signIn('eleve@nuvrel.test');
});

const MIB = 1024 * 1024;
/**
 * A new File at each call. Arrivals are remembered by File object, so two photos with the same
 * name and bytes are still two uploads.
 */
const photo = (name = 'photo.jpg') => new File(['la page 1 GPSLatitude="48,51N"'], name, { type: 'image/jpeg' });
const stored = async () =>
  (
    await page.backend.db.full((tx) =>
      tx.query(`select name from storage.objects where bucket_id = 'homework-submissions'`),
    )
  ).length;

const PDF_OU_IMAGE = 'Formats acceptés : PDF ou image.';
const DOCUMENTS = 'Formats acceptés : PDF, image, document Word / Excel / PowerPoint, texte ou audio.';
/**
 * What a file gets that has passed the check, since the upload itself is broken down in that test.
 */
const SENT = 'unavailable';

// 20 × 1024 × 1024 = 20,971,520 bytes pass, one more doesn't. Ending or type is enough: `scan`
// passes by its type, `photo.HEIC` by its ending in lower case. `pdf` has no dot, hence no ending,
// and no type either.
it.each<[string, string, number, string, string]>([
  ['a.jpg', 'image/jpeg', 20 * MIB, SENT, SENT],
  ['a.jpg', 'image/jpeg', 20 * MIB + 1, 'Fichier trop lourd (max 20 Mo)', 'Fichier trop lourd (max 20 Mo)'],
  ['scan', 'application/pdf', 1, SENT, SENT],
  ['scan.pdf', 'application/pdf', 0, 'Ce fichier est vide.', 'Ce fichier est vide.'],
  ['photo.HEIC', '', 1, SENT, SENT],
  ['lettre.docx', 'application/msword', 1, PDF_OU_IMAGE, SENT],
  ['dictée.wma', 'audio/x-ms-wma', 1, PDF_OU_IMAGE, SENT],
  ['film.mp4', 'video/mp4', 1, PDF_OU_IMAGE, DOCUMENTS],
  ['pdf', '', 1, PDF_OU_IMAGE, DOCUMENTS],
])('%s (%s) of %i bytes: a student’s “%s”, a teacher’s “%s”', async (name, type, size, student, teacher) => {
  await page.breakDown('upload');
  const file = new File([new Uint8Array(size)], name, { type });
  const errorOf = async (documentsProfesseur: boolean) => {
    const result = await upload.uploadHomeworkFile(file, { documentsProfesseur });
    return result.success || result.error;
  };
  expect([await errorOf(false), await errorOf(true)]).toEqual([student, teacher]);
});

it.each([
  ['straight to the storage', () => Promise.resolve()],
  ['also when its answer gets lost', () => page.loseAnswers('PUT /storage', 1)],
  ['also when the line was cut before it', () => page.loseAnswers('POST /api/homework/upload', 1)],
  ['by the site when the storage can’t be reached', () => page.breakDown('PUT /storage')],
])('sends a file once, without the place of a photo, %s', async (_case, trouble) => {
  await trouble();
  const before = await stored();
  const file = photo();
  // The second call starts when the first has ended and finds the file among those that have
  // arrived, so it sends nothing.
  const [first, again] = [await upload.uploadHomeworkFile(file), await upload.uploadHomeworkFile(file)];
  expect(again).toEqual(first);
  expect(await stored()).toBe(before + 1);
  const opened = await fetch(await signer.urlSignee(first.success ? first.url : ''));
  expect([opened.headers.get('content-type'), await opened.text()]).toEqual([
    'image/jpeg',
    'la page 1 GPSLatitude="      "',
  ]);
});

it('gives each of the two ways ten minutes', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const network = globalThis.fetch;
  const sending: string[] = [];
  vi.stubGlobal('fetch', (input: string, init: RequestInit) => {
    // Only requests that carry the file are held until their signal aborts. The others go through,
    // as the place for the file has to be handed out first.
    if (typeof init.body === 'string' || !init.body) return network(input, init);
    sending.push(init.method!);
    return new Promise((_, reject) => init.signal!.addEventListener('abort', () => reject(init.signal!.reason)));
  });
  const result = upload.uploadHomeworkFile(photo());
  await vi.waitFor(() => expect(sending).toEqual(['PUT']));
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(sending).toEqual(['PUT']);
  // The tenth minute ends the PUT. A timeout isn't tried again there, so the next request is the
  // form's POST, with ten minutes of its own.
  await vi.advanceTimersByTimeAsync(60_000);
  await vi.waitFor(() => expect(sending).toEqual(['PUT', 'POST']));
  await vi.advanceTimersByTimeAsync(10 * 60_000);
  expect(await result).toMatchObject({ success: false, code: 'no_answer' });
  vi.useRealTimers();
  page.reconnect();
});

it('names the first file that is refused, before any is sent', async () => {
  const before = await stored();
  const [un, deux, trois] = [photo('1.jpg'), new File(['x'], 'notes.txt', { type: 'text/plain' }), photo('3.jpg')];
  expect(await upload.uploadHomeworkFiles([un, deux, trois])).toMatchObject({ file: deux, error: PDF_OU_IMAGE });
  expect(await stored()).toBe(before);
  expect(await upload.uploadHomeworkFiles([un, trois])).toMatchObject({
    files: [{ name: '1.jpg' }, { name: '3.jpg' }],
  });
  expect(await stored()).toBe(before + 2);
});

it.each([
  [512, '512 o'],
  [200 * 1024, '200 Ko'],
  [1.5 * MIB, '1.5 Mo'],
])('%i bytes are %s', (bytes, written) => expect(formatTaille(bytes)).toBe(written));
