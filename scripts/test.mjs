import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { findChromium, installPackages, root, run } from './install.mjs';

installPackages();
const chromium = findChromium();
const report = join(root, '.cache/tests.json');
rmSync(report, { force: true });

const checked = run('npm', ['run', '--silent', 'check'], { mayFail: true });
run('npx', ['vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${report}`], {
  env: { CHROMIUM_PATH: chromium },
  mayFail: true,
});

let passed = checked ? 1 : 0;
let failed = checked ? 0 : 1;
try {
  const { numPassedTests, numFailedTests, success, numFailedTestSuites } = JSON.parse(readFileSync(report, 'utf8'));
  passed += numPassedTests;
  // A file that could not even be loaded has no test to count.
  failed += numFailedTests || (success ? 0 : Math.max(1, numFailedTestSuites));
} catch {
  failed += 1;
}
console.log(`\n${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);
