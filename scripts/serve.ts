/*
 * Starts the local app: backend, demo data, Vite and a Postgres address in one process. It first
 * claims the data folder, then opens the port and publishes its address, and only then makes or
 * reopens the database. Until the site is ready, requests get a waiting page. On a signal the
 * parts close in turn and the claim is given back last.
 */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import { join } from 'node:path';
import { createServer as createVite } from 'vite';
import { DEMO_ACCOUNTS, DEMO_FACTOR } from '../backend/demo/demo';
import { createBackend } from '../backend/server/backend';
import { listen } from '../backend/server/listen';
import { servePostgres } from '../backend/server/postgres-address';
import { serve } from '../backend/server/server';
import { giveDataBack, takeData, tellAddress } from './running.mjs';

const THREE_DAYS = 3 * 86_400_000;
const DATA = '.data';
const POSTGRES = join(DATA, 'postgres');
const MADE = join(DATA, 'made.json');
/** What Vite gives to no page by itself; its list has to be repeated to add to it. */
const SECRET = ['.env', '.env.*', '*.{crt,pem,key,p12,pfx,cer,der}', '.npmrc', '.yarnrc.yml', '**/.git/**'];
/**
 * An empty setting counts as none, because of `||`.
 */
const demoPassword = process.env.DEMO_PASSWORD || 'nuvrel-demo';

const other = await takeData();
if (other) {
  console.log(`\nThe app of this folder is running already: ${other}\n`);
  process.exit(0);
}

// The port comes first: the demo stores addresses of files, and a second start is told this one while it is still busy.
const server = createServer();
/**
 * The `refresh` header makes a browser ask again after two seconds, so an early tab reaches the
 * app by itself.
 */
const wait = (_: unknown, response: ServerResponse) => response.writeHead(503, { refresh: '2' }).end('Un instant.');
server.on('request', wait);
const port = await listen(server, Number(process.env.PORT || 5180));
const address = `http://127.0.0.1:${port}`;
tellAddress(address);

/**
 * Must be set before `whyToStartAnew` runs, which compares it with the stored hash.
 */
const sources = sourcesHash();
const reason = whyToStartAnew();
if (reason) {
  if (reason !== 'first') console.log(`The demo data is made anew: ${reason}.`);
  // The marker goes before the database and returns only once the backend is made. A stop in
  // between leaves a database without a marker, which the next start reads as cut short and makes
  // anew.
  rmSync(MADE, { force: true });
  rmSync(POSTGRES, { recursive: true, force: true });
}
const backend = await createBackend({
  dataDir: POSTGRES,
  origin: address,
  demo: reason !== null,
  settings: { demoPassword, signInsAtOnce: 30, classroomUrl: process.env.CLASSROOM_URL },
});
if (reason) writeFileSync(MADE, JSON.stringify({ sources, at: Date.now() }));

const vite = await createVite({
  server: { middlewareMode: true, ws: { server }, fs: { deny: [...SECRET, '**/.data/**'] } },
  appType: 'spa',
});
// Taken off before the site is attached, or both would answer the same request.
server.off('request', wait);
const site = await serve(backend, { server, port, fallback: vite.middlewares });
const postgres = await servePostgres(backend, Number(process.env.PGPORT || 6180));

console.log(`
  Nuvrel         ${address}
  Postgres       ${postgres.address}
  What was sent  ${address}/local/sent

  Accounts, each with the password ${demoPassword}:
${DEMO_ACCOUNTS.map(({ email, who }) => `    ${email.padEnd(28)} ${who}`).join('\n')}

  Secret for the codes of ${DEMO_FACTOR.email}: ${DEMO_FACTOR.secret}

  Ctrl+C ends it.
`);

let ending = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    // A second Ctrl+C while things close is ignored, so nothing is closed twice.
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
  // Comes after the database has closed: a new start may open the same files as soon as the claim
  // is gone.
  giveDataBack();
  process.exit(0);
}

/**
 * Null means that the data is kept. "first" is a reason too, but the caller prints no notice for
 * it.
 */
function whyToStartAnew(): string | null {
  if (!existsSync(MADE)) return existsSync(POSTGRES) ? 'its making was cut short' : 'first';
  const made = JSON.parse(readFileSync(MADE, 'utf8')) as { sources: string; at: number };
  if (made.sources !== sources) return 'the tables, the demo or its password have changed';
  return Date.now() - made.at > THREE_DAYS ? 'it is older than three days' : null;
}

/** Changes when the tables, the demo or the password of its accounts change. */
function sourcesHash(): string {
  const hash = createHash('sha256').update(demoPassword);
  for (const folder of ['backend/schema', 'backend/demo']) {
    // Sorted, so that the hash doesn't hang on the order in which the folder is listed. Tests are
    // left out below: changing one keeps the demo data.
    for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
      if (/\.(sql|ts)$/.test(name) && !name.includes('.test.')) hash.update(readFileSync(join(folder, name)));
    }
  }
  return hash.digest('hex');
}
