/*
 * Deletes the local data, unless a running app holds it; then it names that app's address and ends
 * with code 1.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './install.mjs';
import { takeData } from './running.mjs';

const address = await takeData();
if (address) {
  console.error(`The app is running at ${address}: end it first (Ctrl+C there).`);
  process.exit(1);
}
rmSync(join(root, '.data'), { recursive: true, force: true });
console.log('The local data is gone. The next "npm start" makes the demo anew.');
