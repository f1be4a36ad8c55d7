// Runs with nothing installed: Node's own modules only.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Installs the packages when they are missing or older than the lock file. */
export function installPackages() {
  const lock = join(root, 'package-lock.json');
  const installed = join(root, 'node_modules/.package-lock.json');
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(lock).mtimeMs) return;
  console.log('Installing packages…');
  run('npm', ['ci', '--engine-strict', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']);
}

export const NO_CHROMIUM =
  'The browser tests need Chromium. Install it (for example: sudo apt install chromium), or name it in the setting CHROMIUM_PATH.';

/** The Chromium of the setting CHROMIUM_PATH, of PATH, or one that the system's package manager brings. */
export function findChromium() {
  const found = chromiumOnThisMachine();
  if (found || process.platform !== 'linux' || process.getuid?.() !== 0 || !onPath('apt-get')) return found;
  console.log('Installing Chromium…');
  spawnSync('apt-get', ['update', '-qq'], { stdio: 'ignore' });
  spawnSync('apt-get', ['install', '-y', '-qq', 'chromium'], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });
  return chromiumOnThisMachine();
}

function chromiumOnThisMachine() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  return ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'].map(onPath).find(Boolean);
}

function onPath(command) {
  return (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, command))
    .find((file) => existsSync(file));
}

/** Runs a command of the project to its end; a failure ends this process too, unless told otherwise. */
export function run(command, args, { env = {}, mayFail = false } = {}) {
  const { status } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, ...env },
  });
  if (status !== 0 && !mayFail) process.exit(status ?? 1);
  return status === 0;
}
