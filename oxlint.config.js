import { defineConfig } from 'oxlint';

/** Imports point to the left. */
const ORDER = [
  ['core', 'phone'],
  ['l10n'],
  ['ui'],
  ['support'],
  ['payments'],
  ['sessions'],
  ['account', 'programme'],
  ['homework', 'tracking', 'teacher'],
  ['shell'],
];

const layers = ORDER.flatMap((folders, rank) =>
  folders.flatMap((folder) => {
    const beside = folder === 'core' || folder === 'phone' ? [] : folders.filter((other) => other !== folder);
    const forbidden = [...beside, ...ORDER.slice(rank + 1).flat()];
    if (forbidden.length === 0) return [];
    // A relative import leaves the folder of src only with as many steps up as its file lies deep.
    return [1, 2, 3, 4, 5, 6].map((depth) => ({
      files: [`src/${folder}/${'*/'.repeat(depth - 1)}*.{ts,tsx}`],
      rules: {
        'no-restricted-imports': [
          'error',
          {
            patterns: [
              {
                regex: `^(\\.\\./){${depth}}(${forbidden.join('|')})/`,
                message: `Imports point to the left: ${ORDER.map((names) => names.join(', ')).join(' → ')}.`,
              },
            ],
          },
        ],
      },
    }));
  }),
);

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
