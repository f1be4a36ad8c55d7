/*
 * Runs the message service against a test page with a backend: the order of what it fetches,
 * marking as read when an answer is lost or the call comes twice, and the choice of source
 * language. The first test signs in and changes stored data; the table at the end calls a pure
 * function.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./info-messages-service');

beforeAll(async () => {
  page = await openTestPage();
  // Imported only once the page is open, so that code which runs on loading the module finds it
  // set up. The `typeof import` above is a type and loads nothing.
  service = await import('./info-messages-service');
});
afterAll(() => page.backend.close());

it('puts what is unread first, the latest on top, and keeps when it was first read', async () => {
  const userId = await page.signIn('abonnee@nuvrel.test');
  const [nouveau, ...lus] = await service.fetchInfoMessages(userId);
  expect(nouveau).toMatchObject({ title: 'Une sortie au marché', readAt: null });
  expect(lus).toHaveLength(30);
  expect(lus.every(({ readAt }) => readAt)).toBe(true);
  const envois = lus.map(({ sentAt }) => sentAt!);
  expect(envois).toEqual([...envois].sort().reverse());

  const lire = async () => {
    const messages = await service.fetchInfoMessages(userId);
    return Date.parse(messages.find((un) => un.title === nouveau!.title)!.readAt ?? '');
  };
  await page.loseAnswers('PATCH /rest/v1/info_message_recipients', 1);
  expect(await service.markInfoMessageRead(nouveau!.recipientId)).toMatchObject({ success: true });
  const lu = await lire();
  expect(lu).toBeGreaterThan(0);
  await service.markInfoMessageRead(nouveau!.recipientId); // on another phone
  // The second update asks for a null read_at and so matches no row: the first time stays.
  expect(await lire()).toBe(lu);
});

it.each([
  ['its own language', { lang: 'en', audience: 'teacher' }, 'en'],
  ['Arabic to teachers', { lang: null, audience: 'teacher' }, 'ar'],
  ['French to others', { lang: null, audience: 'student' }, 'fr'],
])('a message is in %s', (_cas, message, langue) => {
  expect(service.infoMessageSourceLang(message)).toBe(langue);
});
