/*
 * Tests that of several processes started together exactly one takes the data and the others learn
 * its address. Each start is a real Node process running the small server in `START`, since the
 * lock lives in a file and depends on process numbers. They share a file in a temporary folder
 * made for each case.
 */
import { spawn } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterEach, beforeEach, expect, it } from 'vitest';

let folder: string;
beforeEach(async () => (folder = await mkdtemp(join(tmpdir(), 'nuvrel-'))));
afterEach(() => rm(folder, { recursive: true }));

// Like "npm start": takes the data, finds a port, says where it is; ends when its input does.
const START = `
  import { createServer } from 'node:http';
  const { takeData, tellAddress } = await import(process.argv[1]);
  const file = process.argv[2];
  const other = await takeData(file);
  if (other) { console.log(other); process.exit(); }
  const server = createServer().listen(0, '127.0.0.1', () => {
    const address = 'http://127.0.0.1:' + server.address().port;
    tellAddress(address, file);
    console.log('first ' + address);
    process.stdin.on('end', () => process.exit()).resume();
  });`;

function start(file: string) {
  const module = pathToFileURL('scripts/running.mjs').href;
  // After `-e` the further arguments begin at `process.argv[1]`: the module's URL, then the file.
  const child = spawn(process.execPath, ['--input-type=module', '-e', START, module, file]);
  // Listens for the first output only: "first" with an address from the winner, the bare address
  // from the others.
  const said = new Promise<string>((resolve) => child.stdout.once('data', (text) => resolve(String(text).trim())));
  return { said, end: () => child.stdin.end() };
}

it.each([
  ['nobody was there', null],
  ['one was killed', '{"pid": 999999999, "address": "http://127.0.0.1:9"}'],
])('lets one of several starts at the same moment have the data: %s', { timeout: 60_000 }, async (_case, left) => {
  // The left-behind file names a process number meant to belong to nobody, so the starts have to
  // take over a stale claim instead of making the file.
  const file = join(folder, 'running.json');
  if (left) await writeFile(file, left);
  const starts = Array.from({ length: 5 }, () => start(file));
  const said = await Promise.all(starts.map((one) => one.said));
  // Ended only after all have spoken: were the winner gone earlier, a slower start could rightly
  // take the data as well.
  for (const { end } of starts) end();
  // "first …" sorts before "http…", so the winner stands at the front whatever the order of the
  // answers.
  const [first, ...others] = said.sort((a, b) => a.localeCompare(b));
  expect(first).toMatch(/^first /);
  expect(others).toEqual(others.map(() => first!.slice('first '.length)));
});
