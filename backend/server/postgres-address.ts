import { createServer, type Socket } from 'node:net';
import type { Backend } from './backend';
import type { Database } from './database';
import { listen } from './listen';

/** Opens the backend's own database to psql, on this machine alone. */
export async function servePostgres(
  { db }: Pick<Backend, 'db'>,
  port: number,
): Promise<{ address: string; close(): Promise<void> }> {
  const clients = new Map<Socket, Promise<void>>();
  const server = createServer((socket) => {
    clients.set(
      socket,
      talk(socket, db).finally(() => clients.delete(socket)),
    );
  });
  const own = await listen(server, port);
  return {
    address: `postgres://postgres@127.0.0.1:${own}/postgres`,
    async close() {
      const closed = new Promise((resolve) => server.close(resolve));
      for (const socket of clients.keys()) socket.destroy();
      await Promise.all([...clients.values(), closed]);
    },
  };
}

const PROTOCOL_3 = 196_608;
const LONGEST_START = 10_000;

/**
 * The database has one session. A client holds it from its first message until Postgres is ready for the next command
 * outside a transaction; the app's calls wait for as long, and find their own settings afterwards.
 */
async function talk(socket: Socket, db: Database): Promise<void> {
  const turn = new Turn(db);
  let waiting = Buffer.alloc(0);
  let started = false;
  socket.on('error', () => socket.destroy());
  try {
    for await (const chunk of socket) {
      waiting = Buffer.concat([waiting, chunk as Buffer]);
      for (;;) {
        // Only the first messages have no letter in front of their length.
        const letter = started ? 1 : 0;
        if (waiting.length < letter + 4) break;
        const length = letter + waiting.readUInt32BE(letter);
        if (!started && (length < 8 || length > LONGEST_START)) return;
        if (waiting.length < length) break;
        const message = waiting.subarray(0, length);
        waiting = waiting.subarray(length);
        if (started && message[0] === 'X'.charCodeAt(0)) return;
        if (!started && message.readUInt32BE(4) !== PROTOCOL_3) {
          socket.write('N'); // it asks for encryption: none here
          continue;
        }
        started = true;
        socket.write(await turn.run(message));
      }
    }
  } catch (error) {
    if (!socket.destroyed) console.error('[postgres]', error);
  } finally {
    await turn.end().catch((error) => console.error('[postgres]', error));
    socket.destroy();
  }
}

const COPY_IN = /^Q[^]*\bcopy\b[^;]*\bfrom\s+stdin\b/i;
const NO_COPY = `do $$ begin raise feature_not_supported using message = 'copy from stdin is not possible here: use insert'; end $$`;

type Settings = [name: string, value: string][];

class Turn {
  #giveBack: (() => void) | null = null;
  /** Of the side that doesn't have the session at present: the app while psql works, else psql. */
  #others: Settings = [];
  #notices: [channel: string, payload: string][] = [];

  constructor(private db: Database) {}

  async run(message: Uint8Array): Promise<Buffer> {
    if (!this.#giveBack) await this.#take();
    const { engine } = this.db;
    // The embedded database would wait for the lines of a "copy from stdin" for ever, and everybody with it.
    const sent = COPY_IN.test(Buffer.from(message).toString('latin1')) ? command(NO_COPY) : new Uint8Array(message);
    const answer = await engine.runExclusive(() => engine.execProtocolRaw(sent));
    const { shown, notices, idle } = readAnswer(Buffer.from(answer));
    this.#notices.push(...notices);
    if (idle) await this.#leave();
    return shown;
  }

  /** The client has gone, maybe in the middle of a transaction. */
  async end(): Promise<void> {
    if (!this.#giveBack) return;
    await this.#ask('rollback');
    await this.#leave();
  }

  async #take(): Promise<void> {
    await new Promise<void>((taken) => {
      void this.db.engine._runExclusiveTransaction(
        () =>
          new Promise<void>((done) => {
            this.#giveBack = done;
            taken();
          }),
      );
    });
    await this.#changeSettings();
  }

  async #leave(): Promise<void> {
    try {
      await this.#changeSettings();
    } finally {
      this.#giveBack?.();
      this.#giveBack = null;
    }
    // The change feed listens in the same session, and Postgres told psql in its place.
    const notices = this.#notices.splice(0);
    if (notices.length === 0) return;
    await this.db.full((tx) =>
      tx.query('select pg_notify(n ->> 0, n ->> 1) from jsonb_array_elements($1) n', [JSON.stringify(notices)]),
    );
  }

  async #changeSettings(): Promise<void> {
    const present = await this.#ask(
      `select name, setting from pg_settings where source = 'session' union all select 'role', current_setting('role')`,
    );
    await this.#ask('reset session authorization; reset role; reset all');
    const wanted = this.#others.map(([name, value]) => `set_config(${literal(name)}, ${literal(value)}, false)`);
    if (wanted.length > 0) await this.#ask(`select ${wanted.join(', ')}`);
    this.#others = present;
  }

  async #ask(sql: string): Promise<Settings> {
    const { engine } = this.db;
    const messages = await engine.runExclusive(() => engine.execProtocolStream(command(sql), { syncToFs: false }));
    return messages.flatMap(
      (message) => ('fields' in message && message.name === 'dataRow' ? [message.fields] : []) as Settings,
    );
  }
}

/** The message that sends a command as text. */
function command(sql: string): Uint8Array {
  const text = Buffer.from(`${sql}\0`);
  const head = Buffer.from('Q\0\0\0\0');
  head.writeUInt32BE(text.length + 4, 1);
  return new Uint8Array(Buffer.concat([head, text]));
}

function literal(text: string): string {
  return `'${text.replaceAll("'", "''")}'`;
}

/** Takes the notices out of an answer and looks whether Postgres is ready for the next command. */
function readAnswer(answer: Buffer) {
  const shown: Buffer[] = [];
  const notices: [string, string][] = [];
  let idle = false;
  for (let at = 0; at < answer.length;) {
    const end = at + 1 + answer.readUInt32BE(at + 1);
    const message = answer.subarray(at, end);
    const letter = String.fromCharCode(message[0]!);
    if (letter === 'A') {
      const [channel = '', payload = ''] = message.toString('utf8', 9).split('\0');
      notices.push([channel, payload]);
    } else shown.push(message);
    if (letter === 'Z') idle = message[5] === 'I'.charCodeAt(0);
    at = end;
  }
  return { shown: Buffer.concat(shown), notices, idle };
}
