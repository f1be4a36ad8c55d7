import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import { createPhone } from './simulated-phone';

export const PASSWORD = 'nuvrel-demo';

/** A simulated phone for the tests of one file, forgotten after each of them. */
export async function phoneForTests() {
  const phone = await createPhone();
  await phone.openPage(); // the first one takes long: it prepares the app's code
  phone.wipe();
  afterAll(() => phone.end());
  beforeEach(() => {
    for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  });
  afterEach(async () => {
    vi.restoreAllMocks();
    phone.setNetwork('good');
    await phone.fault(null);
    phone.wipe();
  });

  /** Opens the app as its root does: who uses it, and the sending of what waits. */
  async function launch(email?: string) {
    const page = await phone.openPage();
    const signIn = await page.run(async (app) => {
      const created = app.createSignIn(app.setDedupeOwner);
      created.start();
      if (email) await created.login(email, PASSWORD);
      app.bootOfflineSync();
      return created;
    });
    return Object.assign(page, { signIn, user: () => signIn.getState().user?.email });
  }

  const sql = <T = Record<string, unknown>>(text: string, params: unknown[] = []) =>
    phone.backend.db.full((tx) => tx.query<T>(text, params));

  return { phone, launch, sql };
}
