import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { createServer as createVite } from 'vite';
import { DEMO_ACCOUNTS } from '../backend/demo/demo';
import { createBackend } from '../backend/server/backend';
import { listen } from '../backend/server/listen';
import { servePostgres } from '../backend/server/postgres-address';
import { serve } from '../backend/server/server';

const THREE_DAYS = 3 * 86_400_000;
const DATA = '.data';
const RUNNING = join(DATA, 'running.json');
const MADE = join(DATA, 'made.json');

const other = readJson<{ pid: number; address: string }>(RUNNING);
if (other && (await answers(other.address))) {
  console.log(`\nThe app of this folder is running already: ${other.address}\n`);
  process.exit(0);
}

const reason = whyToStartAnew();
if (reason) {
  rmSync(DATA, { recursive: true, force: true });
  if (reason !== 'first') console.log(`The demo data is made anew: ${reason}.`);
}
mkdirSync(DATA, { recursive: true });

// The demo stores addresses of files, so the port is settled first.
const port = await freePort(Number(process.env.PORT || 5180));
const address = `http://127.0.0.1:${port}`;
const settings = { demoPassword: process.env.DEMO_PASSWORD || 'nuvrel-demo' };
const backend = await createBackend({
  dataDir: join(DATA, 'postgres'),
  origin: address,
  demo: reason !== null,
  settings,
});
if (reason) writeFileSync(MADE, JSON.stringify({ sources: sourcesHash(), at: Date.now() }));

const vite = await createVite({
  server: { middlewareMode: true, ws: { port: port + 2000 }, hmr: { port: port + 2000 } },
  appType: 'spa',
});
const site = await serve(backend, { port, fallback: vite.middlewares });
const postgres = await servePostgres(backend, Number(process.env.PGPORT || port + 1000));
writeFileSync(RUNNING, JSON.stringify({ pid: process.pid, address }));

console.log(`
  Nuvrel         ${address}
  Postgres       ${postgres.address}
  What was sent  ${address}/local/sent

  Accounts, each with the password ${settings.demoPassword}:
${DEMO_ACCOUNTS.map(({ email, who }) => `    ${email.padEnd(28)} ${who}`).join('\n')}

  Ctrl+C ends it.
`);

let ending = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    if (ending) return;
    ending = true;
    void end();
  });
}

async function end(): Promise<void> {
  await postgres.close();
  await site.close();
  await vite.close();
  await backend.close();
  rmSync(RUNNING, { force: true });
  process.exit(0);
}

function whyToStartAnew(): string | null {
  const made = readJson<{ sources: string; at: number }>(MADE);
  if (!made) return existsSync(DATA) ? 'its making was cut short' : 'first';
  if (made.sources !== sourcesHash()) return 'the tables or the demo have changed';
  return Date.now() - made.at > THREE_DAYS ? 'it is older than three days' : null;
}

/** Changes when the tables or the demo change. */
function sourcesHash(): string {
  const hash = createHash('sha256');
  for (const folder of ['backend/schema', 'backend/demo', 'backend/site']) {
    for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
      if (/\.(sql|ts|json)$/.test(name) && !name.includes('.test.')) hash.update(readFileSync(join(folder, name)));
    }
  }
  return hash.digest('hex');
}

async function freePort(wanted: number): Promise<number> {
  const server = createServer();
  const port = await listen(server, wanted);
  await new Promise((closed) => server.close(closed));
  return port;
}

function readJson<T>(file: string): T | null {
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as T;
  } catch {
    return null;
  }
}

async function answers(address: string): Promise<boolean> {
  try {
    return (await fetch(`${address}/local/sent`, { signal: AbortSignal.timeout(2000) })).ok;
  } catch {
    return false;
  }
}
