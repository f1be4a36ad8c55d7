import { expect, vi } from 'vitest';
import { WebSocket } from 'ws';
import { createBackend, type Backend } from '../backend/server/backend';
import { estDuBureau } from '../src/core/auth/auth-user';
import { presenterNotification } from '../src/l10n/notices/presentation';

const ADDRESS = 'http://127.0.0.1:5180';

export interface TestDevice {
  backend: Backend;
  /** Signs a demo account in and gives its id. */
  signIn: (email: string) => Promise<string>;
  /** Puts the backend back in place of a network that a test has replaced. */
  reconnect: () => void;
}

/**
 * The local backend with its demo people in place of the network, and what a web view has that Node lacks.
 * Call it before anything that loads the backend client.
 */
export async function openTestDevice(): Promise<TestDevice> {
  const backend = await checkNotices(await createBackend({ demo: true }));
  const kept: Record<string, string> = Object.create({
    getItem: (key: string) => (Object.hasOwn(kept, key) ? kept[key] : null),
    setItem: (key: string, value: string) => void (kept[key] = value),
    removeItem: (key: string) => void delete kept[key],
  });
  vi.stubGlobal('localStorage', kept);
  vi.stubGlobal('WebSocket', WebSocket);
  const reconnect = () =>
    vi.stubGlobal('fetch', (input: RequestInfo | URL, init?: RequestInit) =>
      backend.handle(new Request(input instanceof Request ? input : new URL(input, ADDRESS), init)),
    );
  reconnect();
  const { openSignIn } = await import('../src/core/client/access-token');
  return {
    backend,
    reconnect,
    signIn: async (email) => (await openSignIn(email, 'nuvrel-demo'))!.user.id,
  };
}

/** As the backend closes: what a test has written to people must be readable in their languages. */
async function checkNotices(backend: Backend): Promise<Backend> {
  const read = () =>
    backend.db.full((tx) =>
      tx.query<{ id: string; title: string; metadata: Record<string, unknown> | null; role: string }>(
        'select n.id, title, metadata, role from notifications n join profiles p on p.id = user_id',
      ),
    );
  const known = new Set((await read()).map(({ id }) => id));
  const untranslated = ({ title, metadata, role }: Awaited<ReturnType<typeof read>>[number]) =>
    (role !== 'teacher' ? ['en', 'ar', 'ru', 'es'] : /\p{Script=Arabic}/u.test(title) ? [] : ['ar'])
      .filter((lang) => presenterNotification({ title, body: '', metadata }, lang).titre === title)
      .map((lang) => `"${title}" has no title in "${lang}" (l10n/notices/titles.ts)`);
  return {
    ...backend,
    async close() {
      const written = (await read()).filter(({ id, role }) => !known.has(id) && !estDuBureau(role));
      await backend.close();
      expect([...new Set(written.flatMap(untranslated))]).toEqual([]);
    },
  };
}
