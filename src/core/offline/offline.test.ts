import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { createPhone, type Page, type Phone } from './simulation/simulated-phone';

const PASSWORD = 'nuvrel-demo';
const NIGHT = 14 * 3_600_000;

let phone: Phone;
beforeAll(async () => {
  phone = await createPhone();
}, 60_000);
afterAll(() => phone.end());

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  phone.setNetwork('good');
  await phone.fault(null);
  phone.wipe();
});

/** Opens the app as its root does: who uses it, and the sending of what waits. */
async function launch(email?: string) {
  const page = await phone.openPage();
  const signIn = await page.run(async (app) => {
    const created = app.createSignIn(() => {});
    created.start();
    if (email) await created.login(email, PASSWORD);
    app.bootOfflineSync();
    return created;
  });
  return Object.assign(page, { signIn, user: () => signIn.getState().user?.email });
}

const threads = (page: Page) =>
  page.run(async ({ backendClient }) => {
    const { data, error } = await backendClient.from('support_threads').select('id, subject').order('created_at');
    return error ? error.message : data.map((row) => row.subject);
  });

const open = (page: Page, subject: string) =>
  page.run(async ({ backendClient, storedUserId }) =>
    backendClient.from('support_threads').insert({ student_id: storedUserId(), subject }),
  );

const onBackend = async (subject: string) =>
  (await phone.backend.db.full((tx) => tx.query('select id from support_threads where subject = $1', [subject])))
    .length;

it('keeps what is written without network over a restart and sends it once', async () => {
  const evening = await launch('eleve@nuvrel.test');
  const known = await threads(evening);
  expect(known).toContain('Problème de connexion');

  phone.setNetwork('none');
  expect(await threads(evening)).toEqual(known);
  expect(await open(evening, 'Écrit dans le métro')).toMatchObject({ error: null });
  evening.close();

  const later = await launch();
  expect(later.user()).toBe('eleve@nuvrel.test');
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
  expect(await onBackend('Écrit dans le métro')).toBe(0);

  phone.setNetwork('good');
  await phone.time.pass(5_000);
  expect(await onBackend('Écrit dans le métro')).toBe(1);
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
  later.close();
});

describe('the next morning', () => {
  it.each([
    ['without network', () => phone.setNetwork('none')],
    ['with a network that swallows everything', () => phone.setNetwork('dead')],
    ['with a backend that cuts every connection', () => phone.fault({ match: '.', times: 99, drop: 'before' })],
    ['with a backend out of order', () => phone.fault({ match: '.', times: 99, status: 503 })],
  ])('%s, the user and the data are there within 2.5 s, and fresh later without a sign-in', async (_case, trouble) => {
    const evening = await launch('eleve@nuvrel.test');
    const known = await threads(evening);
    evening.close();
    await phone.time.pass(NIGHT);

    await trouble();
    const opened = phone.time.now;
    const morning = await launch();
    expect(morning.user()).toBe('eleve@nuvrel.test');
    expect(await threads(morning)).toEqual(known);
    expect(phone.time.now - opened).toBeLessThanOrEqual(2_500);

    const subject = `Pendant la nuit ${_case}`;
    await phone.backend.db.full((tx) =>
      tx.query(
        `insert into support_threads (student_id, subject) select student_id, $1 from support_threads
         where subject = 'Problème de connexion'`,
        [subject],
      ),
    );
    phone.setNetwork('good');
    await phone.fault(null);
    await phone.time.pass(60_000);
    expect(await threads(morning)).toEqual([...known, subject]);
    expect(morning.user()).toBe('eleve@nuvrel.test');
    morning.close();
  });
});
