// Runs with nothing installed: Node's own modules only.
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import { root } from './install.mjs';

export const RUNNING = join(root, '.data/running.json');

/** Where the app of this folder runs. Another may have its process number or its port by now, but hardly both. */
export async function runningAddress() {
  try {
    const { pid, address } = JSON.parse(readFileSync(RUNNING, 'utf8'));
    process.kill(pid, 0);
    const socket = connect(Number(new URL(address).port), '127.0.0.1');
    await once(socket, 'connect');
    socket.destroy();
    return String(address);
  } catch {
    return null;
  }
}
