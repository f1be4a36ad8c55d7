import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './install.mjs';

const running = join(root, '.data/running.json');
if (existsSync(running)) {
  const { pid, address } = JSON.parse(readFileSync(running, 'utf8'));
  if (alive(pid)) {
    console.error(`The app is running at ${address}: end it first (Ctrl+C there).`);
    process.exit(1);
  }
}
rmSync(join(root, '.data'), { recursive: true, force: true });
console.log('The local data is gone. The next "npm start" makes the demo anew.');

function alive(pid) {
  try {
    process.kill(pid, 0);
    return true;
  } catch {
    return false;
  }
}
