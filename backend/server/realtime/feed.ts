/*
 * Turns the database's notices of changed rows into socket messages for the users who may read
 * those rows. A socket joins a topic in `connect`; after a delay `#listen` puts the channel into
 * the shared set from which later batches are served. Notices gather in `#waiting` until
 * `#passAll` drains them, `#pass` reads the rows as each user, and `#tell` sends a channel what
 * its entries match. `open` must finish before a channel listens, because it loads the published
 * tables against which subscriptions are checked.
 */
import { owesCode } from '../auth/factors';
import { readToken } from '../auth/tokens';
import type { FeedSocket } from '../backend';
import type { Claims, Context } from '../context';
import type { Row } from '../database';
import { readColumns, readRecords, type Change, type Columns } from './records';

interface Entry {
  /**
   * Numbered from 1 within one join; the join's reply and every later change message quote it, so
   * the app can tell which of its entries matched.
   */
  id: number;
  event: 'INSERT' | 'UPDATE' | 'DELETE' | '*';
  schema: string;
  table: string;
  filter?: string;
}

interface Channel {
  topic: string;
  socket: FeedSocket;
  entries: Entry[];
  /** Read anew for each change: a channel whose token has expired hears nothing until the app sends the next one. */
  token: string;
}

type Frame = [joinRef: string | null, ref: string | null, topic: string, event: string, payload: Payload];
type Payload = { config?: { postgres_changes?: Omit<Entry, 'id'>[] }; access_token?: unknown } | null;

/** A hosted service takes from milliseconds to seconds after the join until it listens to the database. */
const LISTENS_AFTER_MS = 100;

/** The change feed: tells each listener of the changes in the rows that this user may read. */
export class Feed {
  /**
   * Holds channels only once `#listen` has accepted them; until then a channel is known to its
   * socket's `joined` map alone and gets no changes.
   */
  #channels = new Set<Channel>();
  #waiting: Change[] = [];
  /**
   * Set while `#passAll` runs, so that batches go out one after the other and `close` can wait for
   * the last.
   */
  #passing: Promise<void> | null = null;
  #columns: Columns = new Map();
  #published = new Set<string>();
  #stopHearing: () => Promise<void> = async () => {};

  constructor(private context: Pick<Context, 'db' | 'clock' | 'settings'>) {}

  async open(): Promise<this> {
    this.#columns = await readColumns(this.context.db);
    const tables = await this.context.db.full((tx) =>
      tx.query<{ name: string }>('select tablename as name from pg_publication_tables'),
    );
    this.#published = new Set(tables.map(({ name }) => name));
    this.#stopHearing = await this.context.db.listen('feed', (notice) => {
      if (this.#channels.size === 0) return;
      this.#waiting.push(JSON.parse(notice) as Change);
      this.#passing ??= this.#passAll();
    });
    return this;
  }

  async close(): Promise<void> {
    await this.#stopHearing();
    await this.#passing;
    for (const { socket } of this.#channels) socket.close();
  }

  connect(socket: FeedSocket): void {
    const joined = new Map<string, Channel>();
    const leave = (topic: string) => {
      const channel = joined.get(topic);
      if (channel) this.#channels.delete(channel);
      joined.delete(topic);
    };

    const hear = ([joinRef, ref, topic, event, payload]: Frame) => {
      const reply = (status: 'ok' | 'error', response: object) =>
        socket.send(JSON.stringify([joinRef, ref, topic, 'phx_reply', { status, response }]));

      if (event === 'phx_join') {
        const asked = payload?.config?.postgres_changes ?? [];
        // Checked before `leave`, so a refused join keeps the channel that already stands under
        // this topic.
        const odd = asked.find(({ filter }) => filter && !filter.startsWith('id=eq.'));
        if (odd) return reply('error', { reason: `Unknown filter: ${odd.filter}` });
        // A second join of a topic replaces the first; otherwise the old channel would stay in the
        // shared set with nothing left to remove it.
        leave(topic);
        const entries = asked.map((entry, i) => ({ ...entry, id: i + 1 })); // the client library takes 0 for none
        const channel = { topic, socket, entries, token: String(payload?.access_token ?? '') };
        joined.set(topic, channel);
        reply('ok', { postgres_changes: entries });
        if (entries.length === 0) return;
        // Compares the object, not the topic: after a leave, a new join or a closed socket the map
        // holds another channel or none, and this timer does nothing.
        setTimeout(() => joined.get(topic) === channel && this.#listen(channel), LISTENS_AFTER_MS);
        return;
      }
      if (event === 'access_token') {
        const channel = joined.get(topic);
        // Changes the very object that `#channels` holds, so the next batch already uses the new
        // token.
        if (channel) channel.token = String(payload?.access_token ?? '');
        return;
      }
      if (event === 'phx_leave') leave(topic);
      if (event === 'phx_leave' || event === 'heartbeat') reply('ok', {});
    };
    socket.on('message', (data) => {
      const frame = frameOf(String(data));
      try {
        if (frame) hear(frame);
      } catch {
        socket.close(); // a frame of another form than the app's must not end the backend
      }
    });
    socket.on('close', () => {
      for (const topic of joined.keys()) leave(topic);
    });
  }

  /** One table that isn't published ends the channel's whole subscription, and only this message says so. */
  #listen(channel: Channel): void {
    const odd = channel.entries.find(({ table }) => !this.#published.has(table));
    if (!odd) this.#channels.add(channel);
    const news = odd
      ? { status: 'error', message: `Unable to subscribe to changes with given parameters: ${odd.table}` }
      : { status: 'ok', message: 'Subscribed to PostgreSQL' };
    const payload = { ...news, extension: 'postgres_changes', channel: channel.topic.replace('realtime:', '') };
    channel.socket.send(JSON.stringify([null, null, channel.topic, 'system', payload]));
  }

  async #passAll(): Promise<void> {
    // The notices of one transaction come one after the other: wait for the last of them.
    await Promise.resolve();
    while (this.#waiting.length > 0) {
      // `splice(0)` empties the queue while taking it, so notices that arrive during the reads
      // form the next batch. A failed batch is logged and not tried again.
      await this.#pass(this.#waiting.splice(0)).catch((error) => console.error('[feed]', error));
    }
    this.#passing = null;
  }

  /** One read a user, however many changes there are and channels the user has open. */
  async #pass(changes: Change[]): Promise<void> {
    const { clock, settings, db } = this.context;
    const users = new Map<string, { caller: Claims; channels: Channel[] }>();
    for (const channel of this.#channels) {
      const caller = readToken(channel.token, settings.secret, clock());
      if (!caller) continue;
      const name = `${caller.sub} ${caller.aal}`; // with the password alone one may be another listener
      const user = users.get(name) ?? { caller, channels: [] };
      user.channels.push(channel);
      users.set(name, user);
    }
    for (const { caller, channels } of users.values()) {
      // Rows that none of the user's channels asked for aren't read, and without wanted changes
      // `owesCode` isn't asked either.
      const wanted = changes.filter((change) => channels.some((channel) => entriesFor(channel, change).length > 0));
      if (wanted.length === 0 || (await owesCode(caller, db))) continue;
      for (const { change, record } of await readRecords(db, caller, wanted)) {
        for (const channel of channels) this.#tell(channel, change, record);
      }
    }
  }

  #tell({ topic, socket, entries }: Channel, change: Change, record: Row): void {
    // Matched again for each channel, since the rows were read for all channels of the user
    // together.
    const ids = entriesFor({ entries }, change);
    if (ids.length === 0) return;
    const data = {
      type: change.type,
      schema: 'public',
      table: change.table,
      commit_timestamp: new Date(this.context.clock()).toISOString(),
      columns: this.#columns.get(change.table),
      record,
      old_record: change.type === 'INSERT' ? {} : change.key,
      errors: null,
    };
    socket.send(JSON.stringify([null, null, topic, 'postgres_changes', { ids, data }]));
  }
}

/**
 * A filter is compared as text: key `{ id: 7 }` matches `id=eq.7` but not `id=eq.07`. Entries of a
 * schema other than `public` never match.
 */
function entriesFor({ entries }: Pick<Channel, 'entries'>, { type, table, key }: Change): number[] {
  return entries
    .filter(
      (entry) =>
        entry.schema === 'public' &&
        entry.table === table &&
        (entry.event === '*' || entry.event === type) &&
        (!entry.filter || entry.filter === `id=eq.${key.id}`),
    )
    .map(({ id }) => id);
}

function frameOf(text: string): Frame | null {
  try {
    const frame: unknown = JSON.parse(text);
    // Checks only the length of the list, not its elements; a payload of the wrong shape may throw
    // in `hear`, which closes the socket.
    return Array.isArray(frame) && frame.length === 5 ? (frame as Frame) : null;
  } catch {
    return null;
  }
}
