import { build } from 'vite';
import type { TestProject } from 'vitest/node';
import { createBackend } from '../backend/server/backend';
import { serve } from '../backend/server/server';
import { builtApp } from '../scripts/built-app';
import { TESTS_AT } from '../testing/tests-at';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
    /** How far the journeys' clocks are ahead of the true time, in milliseconds. */
    ahead: number;
  }
}

/** The built app and a backend with demo data in memory, for all journeys. */
export default async function setup({ provide }: TestProject) {
  process.env.VITE_BACKEND_URL = 'https://real.nuvrel.test'; // with this setting, no journey would get anywhere
  await build({ mode: 'test', logLevel: 'warn', build: { outDir: '.cache/e2e', emptyOutDir: true } });
  const ahead = TESTS_AT - Date.now();
  const backend = await createBackend({ demo: true, clock: () => Date.now() + ahead });
  const site = await serve(backend, { port: 0, fallback: builtApp('.cache/e2e') });
  provide('ahead', ahead);
  provide('address', `http://127.0.0.1:${site.port}`);
  return async () => {
    await site.close();
    await backend.close();
  };
}
