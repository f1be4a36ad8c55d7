import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // A run must not depend on the zone of the machine that it happens on.
    env: { TZ: 'America/New_York' },
    silent: 'passed-only',
    // Limits are for tests that hang, and cost nothing else: a busy machine needs its time to load modules and pages.
    expect: { poll: { timeout: 60_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'rules and calls',
          include: ['{src,backend,scripts}/**/*.test.{ts,tsx}'],
          globalSetup: 'backend/schema/prepare.ts',
          setupFiles: 'testing/own-day.ts',
          testTimeout: 90_000,
          hookTimeout: 180_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          // After the others: the app's own time limits are real here, and a busy machine would overrun them.
          sequence: { groupOrder: 1 },
          globalSetup: 'e2e/setup.ts',
          setupFiles: 'e2e/own-day.ts',
          testTimeout: 240_000,
          hookTimeout: 180_000,
        },
      },
    ],
  },
});
