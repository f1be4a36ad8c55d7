// Runs with nothing installed: Node's own modules only.
import { once } from 'node:events';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { dirname, join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { root } from './install.mjs';

const FILE = join(root, '.data/running.json');
const SHORT_MS = 10_000;

/**
 * Takes the data of this folder for this process; where another has it, gives that one's address and takes nothing.
 * Two at once would write over each other's rows, so the file is made before anybody looks who else is there.
 */
export async function takeData(file = FILE) {
  mkdirSync(dirname(file), { recursive: true });
  for (;;) {
    try {
      writeFileSync(file, JSON.stringify({ pid: process.pid }), { flag: 'wx' });
      return null;
    } catch (error) {
      if (error.code !== 'EEXIST') throw error;
    }
    const address = await addressOfHolder(file);
    if (address) return address;
    // Left behind by a process that was killed. Another start may think the same at this moment: the last one has it.
    writeFileSync(file, JSON.stringify({ pid: process.pid }));
    await sleep(300);
    if (holderOf(file)?.pid === process.pid) return null;
  }
}

/** Tells others where the app of this process answers. */
export function tellAddress(address, file = FILE) {
  writeFileSync(file, JSON.stringify({ pid: process.pid, address }));
}

export function giveDataBack(file = FILE) {
  rmSync(file, { force: true });
}

/** Null once nobody has the data. One that starts has no address yet, one that ends answers no more: that is soon over. */
async function addressOfHolder(file) {
  for (const end = Date.now() + SHORT_MS; Date.now() < end; await sleep(100)) {
    const holder = holderOf(file);
    if (!holder) return null;
    if (holder.address && (await answers(holder.address))) return holder.address;
  }
  // Another process has the number of the one that was killed.
  return null;
}

function holderOf(file) {
  let text;
  try {
    text = readFileSync(file, 'utf8');
  } catch {
    return null;
  }
  try {
    const holder = JSON.parse(text);
    process.kill(holder.pid, 0);
    return holder;
  } catch (error) {
    return error instanceof SyntaxError ? {} : null; // half written, or gone
  }
}

async function answers(address) {
  const socket = connect(Number(new URL(address).port), '127.0.0.1');
  try {
    await once(socket, 'connect');
    return true;
  } catch {
    return false;
  } finally {
    socket.destroy();
  }
}
