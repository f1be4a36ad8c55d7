/*
 * Follows changes from a write in the database to the app's client library over a real WebSocket,
 * and checks who hears what. The users sign in through the backend, join a channel and gather what
 * arrives; the writes go past them straight into the database. The tests share their rows and a
 * clock that is moved forward, and run in order: the lesson that the first one changes is deleted
 * by the second. Silence is checked only after something else has arrived, since nothing can be
 * awaited that shouldn't come.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { createBackend, type Backend } from '../backend';
import { serve } from '../server';
import { addPerson, insert, person, signedIn } from '../testing';

const SESSION = person(10);
const LESSON = person(20);
const HOUR = 3_600_000;

let backend: Backend;
let server: Awaited<ReturnType<typeof serve>>;
/**
 * Moved by the first test and never set back; the later tests sign in anew and so get tokens for
 * the new time.
 */
let now = Date.now();

beforeAll(async () => {
  backend = await createBackend({ clock: () => now });
  server = await serve(backend, { port: 0 });
  await addPerson(backend, 1, 'eleve@x.test', 'student');
  await addPerson(backend, 2, 'prof@x.test', 'teacher');
  await addPerson(backend, 3, 'autre@x.test', 'student');
  await addPerson(backend, 4, 'agent@x.test', 'agent_male');
  // People first, then the session that names them, then the lesson that names the session.
  await insert(backend, 'sessions', { id: SESSION, subject: 'Arabe', student_id: person(1), teacher_id: person(2) });
  await insert(backend, 'courses', { id: LESSON, session_id: SESSION, course_date: new Date(now), duration_min: 60 });
});
afterAll(async () => {
  await server.close();
  await backend.close();
});

const write = (sql: string) => backend.db.full((tx) => tx.query(sql));

/** A busy machine needs its time. */
const soon = (heard: () => void) => vi.waitFor(heard, 15_000);

/** What a user hears, each change as its kind, the key and the new note. */
async function listen(email: string, table: string, filter?: string) {
  const client = await signedIn(backend, email, `http://127.0.0.1:${server.port}`);
  const heard: unknown[] = [];
  // Waits for the system message that tells whether the changes are being followed, as a write
  // before it could be missed. Its status is the result, so a refused table gives "error" here
  // instead of an exception.
  const joined = await new Promise((resolve) =>
    client
      .channel(`test-${email}`)
      .on('system', {}, ({ status }) => resolve(status))
      .on('postgres_changes', { event: '*', schema: 'public', table, filter }, (change) => {
        // A deletion has no new row, so its id comes from the old one. For tables without a note
        // the third entry stays undefined.
        const { id, note } = change.new as { id?: string; note?: string };
        heard.push([change.eventType, id ?? (change.old as { id?: string }).id, note]);
      })
      .subscribe(),
  );
  return { heard, joined, client };
}

it('tells the student and the teacher of a lesson, and nobody else', async () => {
  const [student, teacher, stranger] = await Promise.all(
    ['eleve@x.test', 'prof@x.test', 'autre@x.test'].map((email) => listen(email, 'courses')),
  );
  // The stranger's join succeeds as well: what he may not read is held back at each change, not at
  // the door.
  expect([student!.joined, teacher!.joined, stranger!.joined]).toEqual(['ok', 'ok', 'ok']);

  await write(`update courses set note = 'Reporté' where id = '${LESSON}'`);
  const moved = ['UPDATE', LESSON, 'Reporté'];
  await soon(() => expect([student!.heard, teacher!.heard]).toEqual([[moved], [moved]]));

  // After an hour the tokens have expired: who sends the next one hears on, the other hears nothing.
  now += HOUR;
  const { data } = await student!.client.auth.refreshSession();
  await student!.client.realtime.setAuth(data.session!.access_token);
  // Messages on one socket keep their order, so an answer to this later join means that the token
  // sent before it has been received.
  await new Promise((resolve) => student!.client.channel('later').subscribe(resolve)); // the token has arrived
  await write(`update courses set note = 'Prévu' where id = '${LESSON}'`);
  // The student's second change comes first; only then does the silence of the other two mean
  // anything.
  await soon(() => expect(student!.heard).toHaveLength(2));
  expect(teacher!.heard).toEqual([moved]);
  expect(stranger!.heard).toEqual([]);
  for (const { client } of [student!, teacher!, stranger!]) await client.removeAllChannels();
});

it('sends one profile to who asked for that one, and a deletion with its key alone', async () => {
  const { heard, client } = await listen('agent@x.test', 'profiles', `id=eq.${person(4)}`);
  // Changes the profiles of all four people, of which the filter lets one through.
  await write(`update profiles set phone = '1'`);
  await soon(() => expect(heard).toEqual([['UPDATE', person(4), undefined]]));
  await client.removeAllChannels();

  const lessons = await listen('agent@x.test', 'courses');
  await write(`delete from courses where id = '${LESSON}'`);
  // The listener had asked for whole records, yet the note is missing: only the key is sent of a
  // row that is gone.
  await soon(() => expect(lessons.heard).toEqual([['DELETE', LESSON, undefined]]));
  await lessons.client.removeAllChannels();
});

it('goes on when a listener sends what the app never would', async () => {
  // A bare socket, because the client library wouldn't send such messages.
  const odd = new WebSocket(`ws://127.0.0.1:${server.port}/realtime/v1/websocket`);
  await new Promise((open) => odd.once('open', open));
  const entry = { event: '*', schema: 'public', table: 'profiles' };
  // The form of a Phoenix message: reference of the join, reference of the message, topic, event,
  // payload. The token is a number where a text belongs.
  const join = (config: object) => odd.send(JSON.stringify(['1', '1', 'odd', 'phx_join', { access_token: 5, config }]));
  join({ postgres_changes: [entry] });
  // With the reply in hand the odd listener has been dealt with before the ordinary one joins, so
  // the next change meets both.
  await new Promise((reply) => odd.once('message', reply));

  const { heard, client } = await listen('agent@x.test', 'profiles', `id=eq.${person(4)}`);
  await write(`update profiles set phone = '3'`);
  await soon(() => expect(heard).toHaveLength(1));
  join({ postgres_changes: [null] });
  // An entry that is null costs the sender its connection; without that close the test would run
  // into its time limit.
  await new Promise((closed) => odd.once('close', closed));
  await client.removeAllChannels();
});

it('leaves out of a record what the listener may not see', async () => {
  const client = await signedIn(backend, 'prof@x.test', `http://127.0.0.1:${server.port}`);
  const heard: object[] = [];
  await new Promise((resolve) =>
    client
      .channel('people')
      .on('system', {}, resolve)
      .on('postgres_changes', { event: 'UPDATE', schema: 'public', table: 'profiles' }, (change) =>
        heard.push(change.new),
      )
      .subscribe(),
  );
  await write(`update profiles set phone = '2', timezone = 'Asia/Tokyo' where id = '${person(1)}'`);
  // The teacher gets the new phone number, but null for the time zone although it was just
  // written: the column stays in the record without its value.
  await soon(() => expect(heard).toMatchObject([{ id: person(1), phone: '2', timezone: null }]));
  await client.removeAllChannels();
});

it('hears nothing at all with one table that isn’t published, and says so', async () => {
  const { joined, client } = await listen('agent@x.test', 'audit_log');
  // The join is answered with an error, so the app can tell this from a table where nothing
  // happens.
  expect(joined).toBe('error');
  await client.removeAllChannels();
});

it('reads once a user for many changes', async () => {
  const { heard, client } = await listen('agent@x.test', 'courses');
  // Watched only from here on, so that what signing in and joining read isn't counted.
  const reads = vi.spyOn(backend.db, 'as');
  // One statement makes 300 lessons, and so 300 changes at once. A read for each change would give
  // 300 calls; fewer than five are allowed, and still every change has to be heard.
  await write(
    `insert into courses (session_id, course_date, duration_min)
     select '${SESSION}', now() + n * interval '1 day', 60 from generate_series(1, 300) n`,
  );
  await soon(() => expect(heard).toHaveLength(300));
  expect(reads.mock.calls.length).toBeLessThan(5);
  await client.removeAllChannels();
});

it('tells the phone that gave the code, and nothing to one with the password alone', async () => {
  const own = await listen('agent@x.test', 'sessions');
  // Raises the sessions that the agent has at this moment. The second phone signs in further down,
  // so its session stays at the password alone.
  await write(`update auth.sessions set aal = 'aal2' where user_id = '${person(4)}'`);
  // With a verified factor on the account, a password by itself no longer opens the rows.
  await write(`insert into auth.mfa_factors (user_id, status, secret) values ('${person(4)}', 'verified', 'x')`);
  // The token in use still states the old level; a new one has to be fetched and then sent to the
  // open socket.
  await own.client.auth.refreshSession();
  await own.client.realtime.setAuth();
  const other = await listen('agent@x.test', 'sessions');
  const passed = ({ client }: typeof own) => new Promise((resolve) => client.channel('later').subscribe(resolve));
  await passed(own); // the token has arrived
  await write(`update sessions set subject = 'Coran'`);
  await soon(() => expect(own.heard).toHaveLength(1));
  // One more round trip on the other phone's socket: a change sent to it before the reply would
  // have arrived by now.
  await passed(other);
  expect(other.heard).toEqual([]);
  await Promise.all([own, other].map(({ client }) => client.removeAllChannels()));
});
