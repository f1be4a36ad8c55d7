/*
 * Checks the settings service against a test backend: how stored values and defaults are merged,
 * that a failed read is reported, and who may save what. The tests share one page and one loaded
 * module, so settings cached by one may still be there for the next.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestPage } from '../../../testing/test-page';
import { DEFAULT_SUPPORT_SETTINGS } from './office-hours';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only a type; the module itself is loaded in beforeAll once the page is open, whereas a static
 * import would run before that.
 */
let service: typeof import('./support-settings-service');

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./support-settings-service');
});
afterAll(() => page.backend.close());

const store = (sql: string) => page.backend.db.full((tx) => tx.query(sql));

it('takes what the office has set, and the usual for what it hasn’t', async () => {
  await page.signIn('eleve@nuvrel.test');
  // The null days and the blank email should come back as the usual values, while 9 and 'Congés'
  // are kept.
  await store(`update support_settings set open_days = null, open_hour = 9, email_sisters = '',
    closed_message_fr_sisters = 'Congés'`);
  const { brothers, sisters } = await service.loadSupportSettings();
  expect(brothers).toMatchObject({ openDays: [0, 1, 2, 3, 6], openHour: 9, closeHour: 17, closedMessageRu: '' });
  expect(sisters).toMatchObject({ email: DEFAULT_SUPPORT_SETTINGS.sisters.email, closedMessageFr: 'Congés' });
});

it('says nothing of an office that was never read', async () => {
  await page.signIn('eleve@nuvrel.test');
  await page.breakDown('support_settings');
  // The true forces a fresh read; settings cached earlier could otherwise answer and hide the
  // failure.
  await expect(service.loadSupportSettings(true)).rejects.toThrow();
});

it('is set by the office alone, with hours that make sense', async () => {
  const { brothers, sisters } = DEFAULT_SUPPORT_SETTINGS;
  const actorId = await page.signIn('eleve@nuvrel.test');
  const set = (change: object, id = actorId) =>
    service.updateSupportSettings({ brothers: { ...brothers, ...change }, sisters, actorId: id });
  // The first three are turned down by the checks before any write. The last has valid hours, so
  // it is the student's account that is refused, whatever the wording.
  expect([await set({ closeHour: 8 }), await set({ openDays: [] }), await set({ email: ' ' }), await set({})]).toEqual([
    { ok: false, error: "Côté frères : heure de fermeture doit être > heure d'ouverture" },
    { ok: false, error: 'Côté frères : au moins un jour ouvert est requis' },
    { ok: false, error: 'Côté frères : email obligatoire' },
    { ok: false, error: expect.any(String) as string },
  ]);
  const office = await page.signIn('admin@nuvrel.test');
  expect(await set({ closeHour: 20 }, office)).toEqual({ ok: true });
  // Loaded without force, so 20 shows only if saving has refreshed the cache.
  expect((await service.loadSupportSettings()).brothers.closeHour).toBe(20);
});
