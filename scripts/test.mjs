import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { findChromium, installPackages, NO_CHROMIUM, root, run } from './install.mjs';

// Whatever ends this process, its last line is this one.
let passed = 0;
let failed = 1;
process.on('exit', () => console.log(`\n${passed} passed, ${failed} failed`));

installPackages();
const chromium = findChromium();
const report = join(root, '.cache/tests.json');
rmSync(report, { force: true });

const checked = run('npm', ['run', '--silent', 'check'], { mayFail: true });
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
const succeeded = run('npx', ['vitest', 'run', ...reporters, ...(chromium ? [] : ['--project=!journeys'])], {
  env: { CHROMIUM_PATH: chromium },
  mayFail: true,
});
if (!chromium) console.error(NO_CHROMIUM);

const counted = readReport();
passed = counted.numPassedTests + (checked ? 1 : 0);
// A file that could not even be loaded has no test to count, nor has an error outside all tests.
failed = Math.max(counted.numFailedTests, succeeded ? 0 : 1) + (checked ? 0 : 1) + (chromium ? 0 : 1);
process.exitCode = failed === 0 ? 0 : 1;

function readReport() {
  try {
    return JSON.parse(readFileSync(report, 'utf8'));
  } catch {
    return { numPassedTests: 0, numFailedTests: 1 };
  }
}
