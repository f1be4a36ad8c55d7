/*
 * Speaks the wire protocol of Postgres over a bare socket to check how psql and the app share the
 * single session of the database. A client sends one command at a time and waits for its answer,
 * while the app's own queries run beside it through the backend. The start message has to come
 * before any command.
 */
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createBackend, type Backend } from './backend';
import { servePostgres } from './postgres-address';

let backend: Backend;
let postgres: Awaited<ReturnType<typeof servePostgres>>;

beforeAll(async () => {
  backend = await createBackend();
  postgres = await servePostgres(backend, 0);
});
afterAll(async () => {
  await postgres.close();
  await backend.close();
});

/** Sends commands as psql does; each answer comes back as text once Postgres is ready for the next. */
function psql() {
  const socket = connect(Number(new URL(postgres.address).port), '127.0.0.1');
  const send = (letter: string, body: string | Buffer) => {
    const length = Buffer.alloc(4);
    // The length counts its own four bytes and the body, but not the letter: "Q" with a body of 10
    // bytes says 14.
    length.writeUInt32BE(Buffer.byteLength(body) + 4);
    socket.write(Buffer.concat([Buffer.from(letter), length, Buffer.from(body)]));
    return new Promise<string>((resolve) => {
      let answer = Buffer.alloc(0);
      socket.on('data', function hear(chunk) {
        answer = Buffer.concat([answer, chunk]);
        // The message that ends an answer has six bytes: "Z", four of length, one of status.
        // Chunks may split anywhere, so the end of all that was gathered is looked at.
        if (answer.at(-6) !== 'Z'.charCodeAt(0)) return;
        socket.off('data', hear);
        resolve(answer.toString('latin1'));
      });
    });
  };
  return {
    start: () => send('', Buffer.from('\0\x03\0\0user\0postgres\0database\0postgres\0\0')),
    ask: (sql: string) => send('Q', `${sql}\0`),
    leave: () => socket.destroy(),
  };
}

const books = () => backend.db.full((tx) => tx.query(`select current_setting('search_path') as path, id from books`));

it('lets the app wait for the end of a transaction, and keeps its settings apart', async () => {
  const client = psql();
  await client.start();
  await client.ask('set search_path = auth');
  await client.ask('begin');
  await client.ask(`insert into public.books (title) values ('Lecture')`);
  let answered = false;
  // Not awaited, as it can't finish before the commit below; awaiting it here would block the test
  // for ever.
  const waiting = books().finally(() => (answered = true));
  expect(await client.ask('select 41 + 1')).toContain('42');
  expect(answered).toBe(false);
  await client.ask('commit');
  const [book] = await waiting;
  expect(book!.path).not.toBe('auth');
  // The app's turn in between reset the session, so psql's own path must have been put back for
  // this command.
  expect(await client.ask('show search_path')).toContain('auth');

  await client.ask('begin');
  await client.ask('delete from public.books');
  client.leave(); // what it left open is undone
  expect(await books()).toHaveLength(1);
});

it('refuses what would hold up everybody', async () => {
  const client = psql();
  await client.start();
  // The answer is an error followed by the usual ready message, so the client isn't left waiting.
  expect(await client.ask('copy public.books (title) from stdin')).toContain('use insert');
  client.leave();
});
