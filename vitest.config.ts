import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['{src,backend}/**/*.test.{ts,tsx}'],
    // A run must not depend on the zone of the machine that it happens on.
    env: { TZ: 'America/New_York' },
  },
});
