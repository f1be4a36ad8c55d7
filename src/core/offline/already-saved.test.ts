/*
 * Checks that a write reports what really happened when its answer is lost, its request is
 * repeated or it never arrives. A case prepares rows by SQL, launches a page, sets up the trouble,
 * writes through the page, and compares what the caller got with what the database holds. Phone
 * and database are shared by the whole run, so cases that reuse the fixed id delete its row first.
 */
import { expect, it, vi } from 'vitest';
import { phoneForTests } from '../../../testing/phone-for-tests';
import { estPanneReseau } from '../client/network-failure';

const { phone, launch, sql } = await phoneForTests();

/**
 * Asks the database directly, so the result does not depend on what the page believes or has
 * stored.
 */
const countOf = async (subject: string) =>
  (await sql('select id from support_threads where subject = $1', [subject])).length;

/**
 * Known before anything is sent, as with the id of a form: it lets a repeated insert be recognised
 * as the same one.
 */
const id = '00000000-0000-4000-8000-0000000000f1';
/** As web views do with a request whose connection was cut after it had arrived. */
const sentTwice = (method: string) => {
  // Taken before the spy replaces the method; calling `phone.backend.handle` inside the mock would
  // call the mock again.
  const handle = phone.backend.handle.bind(phone.backend);
  const spy = vi.spyOn(phone.backend, 'handle').mockImplementation(async (request) => {
    if (request.method !== method) return handle(request);
    // Restored before the request is handled, so that one request is doubled and later ones pass
    // normally.
    spy.mockImplementation(handle);
    // The body of a request can be read once, so the first handling gets a copy. The caller sees
    // the answer to the second.
    await handle(request.clone());
    return handle(request);
  });
};
/**
 * Dropped `after`: the backend has done the work and the answer alone is missing. With `before`,
 * as in `cut`, the request never reaches it.
 */
const lost = (method: string, times = 1) => phone.fault({ match: `^${method} /rest`, times, drop: 'after' });
const lostOnSlowLine = async (method: string) => {
  await lost(method);
  phone.setNetwork('slow');
};
const cut = (method: string) => phone.fault({ match: `^${method} /rest`, times: 1, drop: 'before' });

// `data` is what the caller must get, `saved` the number of rows with the new subject. For a
// delete that number is 0, as its row had the old subject.
it.each<['insert' | 'update' | 'delete', string, () => unknown, object]>([
  ['insert', 'arrived, its answer lost', () => lost('POST'), { data: [{ id }], saved: 1 }],
  ['insert', 'arrived, sent again by the web view', () => sentTwice('POST'), { data: [{ id }], saved: 1 }],
  ['insert', 'never arrived', () => cut('POST'), { data: null, saved: 0 }],
  ['update', 'arrived, its answer lost', () => lost('PATCH'), { data: [{ id }], saved: 1 }],
  ['update', 'arrived, its answer lost on a slow line', () => lostOnSlowLine('PATCH'), { data: [{ id }], saved: 1 }],
  ['update', 'arrived, sent again by the web view', () => sentTwice('PATCH'), { data: [{ id }], saved: 1 }],
  ['update', 'never arrived', () => cut('PATCH'), { data: null, saved: 0 }],
  ['delete', 'arrived, its answer lost', () => lost('DELETE'), { data: [{ id }], saved: 0 }],
  ['delete', 'arrived, sent again by the web view', () => sentTwice('DELETE'), { data: [{ id }], saved: 0 }],
])('%s that must be true now and %s: its caller learns the truth', async (kind, _case, trouble, expected) => {
  await sql('delete from support_threads where id = $1', [id]);
  // An update or delete needs a row to work on; an insert must find its id free.
  if (kind !== 'insert') await sql(`insert into support_threads (id, subject) values ($1, 'avant')`, [id]);
  const page = await launch('admin@nuvrel.test');
  const mutated = vi.fn();
  await page.run(async () => window.addEventListener('data-mutated', mutated));
  // Set up after the launch, so that requests made while the page starts don't use up the fault.
  await trouble();
  const { data, error } = await page.run(async ({ backendClient, ecritureImmediate }) => {
    const table = backendClient.from('support_threads');
    // Update and delete also ask for the old subject. Handled a second time they match no row, so
    // a plain answer would be an empty list although the change was made.
    const change = {
      insert: () => table.insert({ id, subject: 'après' }),
      update: () => table.update({ subject: 'après' }).eq('id', id).eq('subject', 'avant'),
      delete: () => table.delete().eq('id', id).eq('subject', 'avant'),
    };
    // `select('id')` asks for the written rows in the reply, which is where `[{ id }]` comes from.
    return ecritureImmediate(change[kind]().select('id'));
  });
  const saved = await countOf('après');
  expect({ data, saved }).toEqual(expected);
  // A network failure is reported exactly when the caller got no data.
  expect(estPanneReseau(error?.message)).toBe(data === null);
  // Other screens hear of a saved change once, even if it was sent twice, and of a lost one not at
  // all.
  expect(mutated).toHaveBeenCalledTimes(data ? 1 : 0);
});

// The row with this id already says "avant". A user who may update it gets the new text saved, one
// who may not gets `23505`, the code for a duplicate key, unless the text is the same. Where
// `code` is left out, `toEqual` still demands that there be none.
it.each<[string, string, string, () => unknown, object]>([
  ['it may change', 'admin@nuvrel.test', 'après', () => {}, { code: undefined, subject: 'après' }],
  ['it may change, its try lost', 'admin@nuvrel.test', 'après', () => cut('POST'), { subject: 'après' }],
  ['it may not change', 'eleve@nuvrel.test', 'après', () => {}, { code: '23505', subject: 'avant' }],
  ['it need not change', 'eleve@nuvrel.test', 'avant', () => {}, { code: undefined, subject: 'avant' }],
])(
  'a form whose earlier try had arrived unnoticed, with a row that %s',
  async (_case, email, typed, trouble, expected) => {
    await sql('delete from support_threads where id = $1', [id]);
    await sql(
      `insert into support_threads (id, student_id, subject) select $1, id, 'avant' from profiles where email = $2`,
      [id, email],
    );
    const page = await launch(email);
    const read = () =>
      page.run(async ({ backendClient }) =>
        backendClient.from('support_threads').select('subject').eq('id', id).single(),
      );
    // Reads the old subject through the page before the write, so that an answer from before the
    // change exists.
    await read();
    await trouble();
    const { error } = await page.run(async ({ backendClient, ecritureImmediate, storedUserId }) =>
      ecritureImmediate(
        backendClient.from('support_threads').insert({ id, student_id: storedUserId(), subject: typed }),
      ),
    );
    const [saved] = await sql('select subject from support_threads where id = $1', [id]);
    expect({ code: error?.code, ...saved }).toEqual(expected);
    // Without a network the page has to answer from the device, and must give the row as saved
    // now, not the one read before the write.
    phone.setNetwork('none');
    expect((await read()).data).toEqual(saved);
  },
);

it('an insert with the id of a form is saved once, however often it is sent, but never over the row of somebody else', async () => {
  const page = await launch('eleve@nuvrel.test');
  // A plain insert, without `ecritureImmediate`: the repeated id has to be recognised here too.
  const insert = (id: string) =>
    page.run(async ({ backendClient, storedUserId }) =>
      backendClient.from('support_threads').insert({ id, student_id: storedUserId(), subject: 'Un formulaire' }),
    );
  const [other] = await sql(`insert into support_threads (subject) values ('À un autre') returning id`, []);
  const own = '00000000-0000-4000-8000-0000000000f2';
  // The awaits run one after the other, so the second insert starts when the first has been
  // answered. The third uses the id of a row that is not the pupil's and must fail.
  const errors = [await insert(own), await insert(own), await insert(String(other!.id))].map(
    ({ error }) => error?.code,
  );
  expect(errors).toEqual([undefined, undefined, '23505']);
  expect(await countOf('Un formulaire')).toBe(1);
});

it('what somebody has changed since it arrived stays, where no form gave it an id', async () => {
  const page = await launch('eleve@nuvrel.test');
  const handle = phone.backend.handle.bind(phone.backend);
  const spy = vi.spyOn(phone.backend, 'handle').mockImplementation(async (request) => {
    if (request.method !== 'POST') return handle(request);
    // Only the first POST meets the trouble; whatever the page sends afterwards is handled
    // normally.
    spy.mockImplementation(handle);
    await handle(request);
    // Stands for somebody else's change, made after the insert arrived and before its sender knows
    // of it.
    await sql(`update support_threads set subject = 'Changé' where subject = 'Sans identifiant'`);
    throw new TypeError('Failed to fetch');
  });
  const { error } = await page.run(async ({ backendClient, ecritureImmediate, storedUserId }) =>
    ecritureImmediate(
      backendClient.from('support_threads').insert({ student_id: storedUserId(), subject: 'Sans identifiant' }),
    ),
  );
  // The caller learns of success although the row no longer matches what was sent, and the later
  // subject is not overwritten.
  expect([error, await countOf('Changé')]).toEqual([null, 1]);
});
