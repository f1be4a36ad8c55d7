/*
 * Sends a running server bodies and queries that are too long, too deep or broken, and checks that
 * each gets its own status instead of stopping the process. One backend, one server and two
 * students serve all the cases, so damage done by one case would show in those after it. Most
 * cases go over HTTP with the first student's token; the body without a length goes straight to
 * the backend. The last case cuts the connection in the middle of an upload and watches the error
 * log.
 */
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { createBackend, type Backend } from './backend';
import { serve } from './server';
import { addPerson, person, signedIn } from './testing';

let backend: Backend;
let server: Awaited<ReturnType<typeof serve>>;
let address: string;
let authorization: string;

beforeAll(async () => {
  backend = await createBackend();
  server = await serve(backend, { port: 0 });
  address = `http://127.0.0.1:${server.port}`;
  await addPerson(backend, 1, 'eleve@x.test', 'student');
  await addPerson(backend, 2, 'autre@x.test', 'student');
  const { data } = await (await signedIn(backend, 'eleve@x.test')).auth.getSession();
  authorization = `Bearer ${data.session!.access_token}`;
});
afterAll(async () => {
  await server.close();
  await backend.close();
});

/**
 * deep(3) gives "[[[]]]": valid JSON at whatever depth, so only the nesting can be the reason for
 * a refusal.
 */
const deep = (levels: number) => '['.repeat(levels) + ']'.repeat(levels);
const prefs = (value: string) => ({ method: 'PATCH', body: `{"notification_prefs":${value}}` });
const OWN = `profiles?id=eq.${person(1)}`;

// The rows come in contrasts: 6000 brackets as nesting are refused, while the same 6000 inside a
// JSON string are plain text and pass. In the row with "or", 501 brackets close 500 conditions and
// the outer list, so the text is balanced and only its depth is at fault.
it.each<[string, string, RequestInit, number]>([
  ['a body that a phone sends', OWN, prefs(deep(20)), 204],
  ['a body of many levels', OWN, prefs(deep(6000)), 400],
  ['brackets inside a text', OWN, prefs(`"${'['.repeat(6000)}"`), 204],
  ['a filter', `notifications?metadata=cs.${'['.repeat(7000)}`, {}, 400],
  ['a list of values', `notifications?metadata=in.("${'['.repeat(7000)}")`, {}, 400],
  ['conditions in conditions', `notifications?or=(${'not.and('.repeat(500)}id.is.null${')'.repeat(501)}`, {}, 400],
  ['a long way into JSON', `notifications?select=metadata${'->a'.repeat(500)}`, {}, 400],
  ['tables in tables', `courses?select=${'sessions(courses('.repeat(6)}id${'))'.repeat(6)}`, {}, 400],
  ['a pattern full of stars', `books?title=like.${'*a'.repeat(3000)}`, {}, 400],
])('bears %s', async (_case, path, init, status) => {
  const headers = { authorization, 'content-type': 'application/json' };
  const response = await fetch(`${address}/rest/v1/${path}`, { ...init, headers });
  expect(response.status).toBe(status);
  // Others go on as if nothing had happened.
  const { data } = await (await signedIn(backend, 'autre@x.test')).from('profiles').select('email');
  // The query names no id, yet one row comes back of the two students there are.
  expect(data).toEqual([{ email: 'autre@x.test' }]);
});

it.each([
  ['a sign-in of 2 MiB', '/auth/v1/token?grant_type=password', 2, {}, 413],
  ['a form without its border', '/api/homework/upload', 0, { 'content-type': 'multipart/form-data' }, 400],
  ['a student’s book, unread, on the same connection', '/storage/v1/object/book-files/a.pdf', 2, {}, 400],
])('refuses %s', async (_case, path, mebibytes, headers, status) => {
  // The extra byte puts 2 MiB just over the round size, 2,097,153 bytes, and with 0 still leaves a
  // body of one byte to send.
  const body = new Uint8Array(mebibytes * 1024 * 1024 + 1);
  const response = await fetch(address + path, { method: 'POST', body, headers: { authorization, ...headers } });
  expect(response.status).toBe(status);
});

it('counts a body whose length nobody told', async () => {
  const body = new ReadableStream({
    // The stream gives 64 KiB whenever there is room, so the test can only end if the reader stops
    // by itself.
    pull: (stream) => stream.enqueue(new Uint8Array(64 * 1024)), // without end
  });
  const request = { method: 'POST', body, duplex: 'half' } as RequestInit;
  const response = await backend.handle(new Request(`${address}/auth/v1/token?grant_type=password`, request));
  expect(response.status).toBe(413);
});

it('takes an upload that the network cut for no failure of its own', async () => {
  const failures = vi.spyOn(console, 'error');
  const handled = vi.spyOn(backend, 'handle');
  const socket = connect(server.port, '127.0.0.1');
  // It promises 100 bytes and sends one, which leaves the server waiting for the other 99.
  socket.write(
    `POST /rest/v1/profiles HTTP/1.1\r\nhost: x\r\nauthorization: ${authorization}\r\ncontent-length: 100\r\n\r\n{`,
  );
  // The cut has to come after the backend has taken the request; sooner, there would be no
  // handling to disturb.
  await vi.waitFor(() => expect(handled).toHaveBeenCalled());
  socket.destroy();
  // The handling may end either way; what counts is that it has ended before the log is looked at.
  await Promise.allSettled(handled.mock.results.map(({ value }) => value));
  expect(failures).not.toHaveBeenCalled();
});
