import { defineConfig } from 'oxlint';

const FEATURES = ['sessions', 'programme', 'tracking', 'homework', 'account', 'support', 'teacher'];

/** Imports point to the left. */
const ORDER = [['core', 'phone'], ['l10n'], ['ui'], FEATURES, ['shell']];

const layers = ORDER.slice(0, -1).flatMap((folders, rank) => {
  const forbidden = ORDER.slice(rank + 1).flat();
  // A relative import leaves the folder of src only with as many steps up as its file lies deep.
  return [1, 2, 3, 4, 5, 6].map((depth) => ({
    files: folders.map((folder) => `src/${folder}/${'*/'.repeat(depth - 1)}*.{ts,tsx}`),
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: `^(\\.\\./){${depth}}(${forbidden.join('|')})/`,
              message: 'Imports point to the left: core, phone → l10n → ui → features → shell.',
            },
          ],
        },
      ],
    },
  }));
});

/** They compare the device with itself: there, learning the true time in between would make one second an hour. */
const DEVICE_CLOCK = [
  'src/core/{auth,cache,client,files,offline,presence,realtime}/**',
  'src/core/notifications/kept-notices.ts',
  'src/core/time/true-time.ts',
  'src/phone/**',
  'src/ui/announce.tsx',
  'src/**/*.test.{ts,tsx}',
];

export default defineConfig({
  plugins: ['typescript', 'react', 'import', 'unicorn', 'oxc'],
  jsPlugins: ['./scripts/lint-clock.js'],
  categories: { correctness: 'error' },
  rules: {
    'import/no-cycle': 'error',
    'no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    'react/rules-of-hooks': 'error',
    'react/exhaustive-deps': 'error',
    // It takes an answer that comes later for one set at once.
    'react/set-state-in-effect': 'off',
    // It can't follow addresses that the bundler resolves ("?url").
    'import/default': 'off',
  },
  ignorePatterns: ['dist', '.data', '.cache', 'android'],
  overrides: [
    ...layers,
    { files: ['src/**/*.{ts,tsx}'], excludeFiles: DEVICE_CLOCK, rules: { 'clock/true-now': 'error' } },
  ],
});
