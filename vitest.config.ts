import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // A run must not depend on the zone of the machine that it happens on.
    env: { TZ: 'America/New_York' },
    silent: 'passed-only',
    projects: [
      {
        extends: true,
        test: {
          name: 'rules and calls',
          include: ['{src,backend,scripts}/**/*.test.{ts,tsx}'],
          globalSetup: 'backend/schema/prepare.ts',
          // A busy machine needs its time to load a test's modules; a test that hangs still ends.
          testTimeout: 30_000,
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          // After the others: a page has time limits of its own, which a busy machine would overrun.
          sequence: { groupOrder: 1 },
          globalSetup: 'e2e/setup.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
});
