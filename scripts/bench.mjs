/*
 * Runs `bench/bench.ts` through tsx once packages and Chromium are there; without Chromium it ends
 * with code 1.
 */
import { findChromium, installPackages, NO_CHROMIUM, run } from './install.mjs';

installPackages();
const chromium = findChromium();
if (!chromium) {
  console.error(NO_CHROMIUM);
  process.exit(1);
}
run(process.execPath, ['--import', 'tsx', 'bench/bench.ts'], { env: { CHROMIUM_PATH: chromium } });
