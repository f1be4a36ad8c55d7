/*
 * Follows stored files from their plain address to a signed one that opens, with a test backend
 * and a clock that the test moves. A screen names its files with `resoudre`, then `signer` asks
 * for what is missing, and the next `resoudre` gives the result. The long test is one timeline
 * from 12:00, each step building on the addresses of the one before.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openTestDevice } from '../../../testing/test-device';

let device: Awaited<ReturnType<typeof openTestDevice>>;

beforeAll(async () => {
  // Only the date is faked: timers go on by themselves, so that requests still come to an end.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-20T12:00:00Z') });
  device = await openTestDevice();
});
afterAll(async () => {
  await device.backend.close();
  vi.useRealTimers();
});

const STOCKAGE = 'https://x.example/storage/v1/object';

// The path is decoded where it can be: `100%.png` is no valid encoding and stays as it is. Another
// bucket, or no path, gives null.
it.each([
  [`${STOCKAGE}/public/corrections/a/mon%20devoir.pdf?x=1`, { bucket: 'corrections', path: 'a/mon devoir.pdf' }],
  [`${STOCKAGE}/sign/support-attachments/100%.png`, { bucket: 'support-attachments', path: '100%.png' }],
  [`${STOCKAGE}/public/book-files/a.pdf`, null],
  [`${STOCKAGE}/public/corrections/`, null],
  [null, null],
])('the file of %s', async (adresse, fichier) => {
  const { cheminDepuisUrl } = await import('./signed-files');
  expect(cheminDepuisUrl(adresse)).toEqual(fichier);
});

it.each([
  ['a/photo.HEIC?x=1', undefined, true],
  ['a/1000012345', 'image/jpeg', true],
  ['a/1000012345', 'application/pdf', false],
])('%s of type %s: a picture or not', async (address, type, picture) => {
  const { estImage } = await import('./signed-files');
  expect(estImage(address, type)).toBe(picture);
});

it('signs a file once for all screens of half an hour, and in time before its address ends', async () => {
  const { Signataire } = await import('./use-signataire');
  const eleve = await device.signIn('eleve@nuvrel.test');
  const [remise] = await device.backend.db.full((tx) =>
    tx.query<{ url: string }>(
      `select attachment_url as url from book_homework_submissions where student_id = $1 and attachment_url is not null`,
      [eleve],
    ),
  );
  const stockee = remise!.url;
  const inconnue = stockee.replace(/[^/]+$/, 'perdu.pdf');
  const demandes = vi.fn(fetch);
  vi.stubGlobal('fetch', demandes);
  const dansMinutes = (n: number) => vi.setSystemTime(Date.now() + n * 60_000);
  const ouvre = async (adresse: string) => (await fetch(adresse)).status;

  const ecran = new Signataire();
  // Until something is signed, the stored address itself comes back. `resoudre` is handed to `map`
  // without its object, so it must work unbound.
  expect([stockee, stockee, inconnue, '', null].map(ecran.resoudre)).toEqual([stockee, stockee, inconnue, '', '']);
  const signature = ecran.signer();
  ecran.resoudre(stockee); // drawn again while the answer is on its way
  expect(await signature).toBe(true);
  // The same file was named three times, the unknown one once: two requests do for all.
  expect(demandes).toHaveBeenCalledTimes(2);
  const signee = ecran.resoudre(stockee);
  expect([await ouvre(stockee), await ouvre(signee)]).toEqual([400, 200]);
  // What can't be signed leads nowhere else, though it names another host.
  const ailleurs = inconnue.replace(new URL(inconnue).origin, 'https://ailleurs.test');
  const { urlSignee } = await import('./signed-files');
  expect([ecran.resoudre(ailleurs), await urlSignee(ailleurs)]).toEqual([inconnue, inconnue]);

  // Another screen shows the file by the same address, so that it isn't downloaded again.
  dansMinutes(24);
  // 12:24, within the half hour: the second screen gets an address that is new to it, the first
  // learns nothing new.
  const suivant = new Signataire();
  suivant.resoudre(stockee);
  ecran.resoudre(stockee);
  expect([await suivant.signer(), await ecran.signer()]).toEqual([true, false]);
  expect(suivant.resoudre(stockee)).toBe(signee);

  // A busy service is no refusal.
  dansMinutes(7);
  const faute = { match: 'POST /storage', times: 1, status: 429 };
  await device.backend.handle(
    new Request('http://127.0.0.1/local/faults', { method: 'PUT', body: JSON.stringify(faute) }),
  );
  // 12:31, past the half hour: a new address is due, but the old one is valid until 13:00 and
  // stays in use while the service fails.
  expect(ecran.resoudre(stockee)).toBe(signee);
  await ecran.signer();
  ecran.resoudre(stockee);
  // After the failure `signer` brings nothing until `reessayer` allows another try.
  expect([await ecran.signer(), ecran.reessayer()]).toEqual([false, true]);
  expect(ecran.resoudre(stockee)).toBe(signee);
  expect(await ecran.signer()).toBe(true);

  dansMinutes(30);
  // 13:01: the address of 12:00 has ended, the one signed at 12:31 still opens.
  expect([await ouvre(signee), await ouvre(ecran.resoudre(stockee))]).toEqual([400, 200]);

  // Somebody sets the phone's clock back: the address would outlive its hour.
  const avant = ecran.resoudre(stockee);
  // Back to 12:01, before the present address was signed: its age can't be told any more, so a new
  // one is fetched.
  dansMinutes(-60);
  ecran.resoudre(stockee);
  expect(await ecran.signer()).toBe(true);
  expect(ecran.resoudre(stockee)).not.toBe(avant);
});
