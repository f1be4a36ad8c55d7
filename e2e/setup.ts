import type { TestProject } from 'vitest/node';
import { build } from 'vite';
import { createBackend } from '../backend/server/backend';
import { serve } from '../backend/server/server';
import { builtApp } from '../scripts/built-app';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** The built app and a backend with demo data in memory, for all journeys. */
export default async function setup({ provide }: TestProject) {
  process.env.VITE_BACKEND_URL = 'https://real.nuvrel.test'; // with this setting, no journey would get anywhere
  await build({ mode: 'test', logLevel: 'warn', build: { outDir: '.cache/e2e', emptyOutDir: true } });
  const backend = await createBackend({ demo: true });
  const site = await serve(backend, { port: 0, fallback: builtApp('.cache/e2e') });
  provide('address', `http://127.0.0.1:${site.port}`);
  return async () => {
    await site.close();
    await backend.close();
  };
}
