import { readdirSync } from 'node:fs';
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

/** The same inside `core`. Its other files are free to all. */
const CORE = [
  ['text', 'time'],
  ['client'],
  ['offline'],
  ['backend-client'],
  ['cache', 'forcing', 'people'],
  ['notifications', 'presence', 'realtime'],
  ['auth'],
  ['files', 'timezone'],
  ['sessions'],
  ['lessons'],
  ['parents'],
];

const unplaced = readdirSync(new URL('src/core', import.meta.url), { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !CORE.flat().includes(entry.name))
  .map(({ name }) => name);
if (unplaced.length > 0) throw new Error(`CORE in oxlint.config.js needs a place for ${unplaced.join(', ')}.`);

/** What a folder of this rank must leave alone; `way` leads from its files to the other folders. */
const forbid = (order, rank, way, beside = []) => ({
  regex: `^${way}(${[...beside, ...order.slice(rank + 1).flat()].join('|')})(/|$)`,
  message: `Imports point to the left: ${order.map((names) => names.join(', ')).join(' → ')}.`,
});

const restrict = (files, ...patterns) => ({ files, rules: { 'no-restricted-imports': ['error', { patterns }] } });

const layers = ORDER.slice(0, -1).flatMap((folders, rank) =>
  folders.flatMap((folder) => {
    const beside = folder === 'core' || folder === 'phone' ? [] : folders.filter((other) => other !== folder);
    // A relative import leaves the folder of src only with as many steps up as its file lies deep.
    return [1, 2, 3, 4, 5, 6].map((depth) =>
      restrict(
        [`src/${folder}/${'*/'.repeat(depth - 1)}*.{ts,tsx}`],
        forbid(ORDER, rank, `(\\.\\./){${depth}}`, beside),
      ),
    );
  }),
);

const insideCore = CORE.flatMap((names, rank) =>
  names.flatMap((name) => {
    const beside = names.filter((other) => other !== name);
    return [
      restrict([`src/core/${name}.ts`], forbid(ORDER, 0, '\\.\\./'), forbid(CORE, rank, '\\./', beside)),
      restrict(
        [`src/core/${name}/*.{ts,tsx}`],
        forbid(ORDER, 0, '(\\.\\./){2}'),
        forbid(CORE, rank, '\\.\\./', beside),
      ),
    ];
  }),
).map((override) => ({ ...override, excludeFiles: ['**/*.test.ts'] }));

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
    ...insideCore,
    { files: ['src/**/*.{ts,tsx}'], excludeFiles: DEVICE_CLOCK, rules: { 'clock/true-now': 'error' } },
  ],
});
