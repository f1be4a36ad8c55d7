/*
 * Puts into the browser what another version of the app may have left there, then checks what the
 * app makes of it. Spoilt copies in `localStorage` must not keep it from starting, nor cost a
 * write that still waits. Unsent writes of a former app are told to their owner but not sent, and
 * photos kept for a homework can still be sent or removed. The helpers that prepare this run
 * inside the page, so they use nothing from this module and get their values as arguments.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { FIREFOX } from './firefox';
import { bar, PASSWORD, phones, signIn } from './phone';

const phone = phones();

interface Spoilt {
  /** What stands in place of all that the shared cache has kept. */
  copy: string;
  /** Another version of the app has kept it. */
  version?: string;
}

/** Runs in the page. */
function spoilCopies({ copy, version }: Spoilt): number {
  // Only the shared cache's copies are spoilt; the session and the waiting writes lie under other
  // keys or elsewhere and stay whole.
  const keys = Object.keys(localStorage).filter((key) => key.startsWith('nuvrel:dedupe:'));
  for (const key of keys) localStorage.setItem(key, copy);
  const owner = localStorage.getItem('__dedupe_owner')!;
  // Replaces just the digits and dots at the end: an owner ending in `2.3.1` would end in `1.0.0`,
  // with what stands before it unchanged.
  if (version) localStorage.setItem('__dedupe_owner', owner.replace(/[\d.]+$/, version));
  return keys.length;
}

/** Signed in, with the copies from which the next first frame is drawn. */
async function usedPhone(): Promise<Page> {
  const page = await phone();
  page.removeAllListeners('pageerror'); // a copy may break a frame, not the app
  await signIn(page, 'dette');
  // The copies are written some time after signing in; spoiling them earlier would find too few.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.includes(':session-steps:')));
  return page;
}

// The number is how often the page loads. `{}` can be parsed and belongs to the running version,
// so it alone takes a second start; the other two cases get by with one.
it.each<[string, Spoilt, number]>([
  ['of a former version', { copy: '{}', version: '1.0.0' }, 1],
  ['whose fields are missing', { copy: '{}' }, 2],
  ['that are no JSON', { copy: '[{"id":' }, 1],
])('starts with copies %s, signed in, and sends what waits', async (which, spoilt, starts) => {
  const page = await usedPhone();
  await page.getByRole('button', { name: 'Mon profil' }).click();
  // The case's own name serves as the value, so the request can be told apart later.
  await page.getByLabel('Nationalité', { exact: true }).fill(which);
  // Offline before saving, so that the change has to wait on the phone while the copies are
  // spoilt.
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Enregistrer', exact: true }).click();
  await page.getByText('Profil mis à jour').waitFor();
  // Guards the test itself: with no copies to spoil, the start would prove nothing.
  expect(await page.evaluate(spoilCopies, spoilt)).toBeGreaterThan(3);

  let started = 0;
  page.on('load', () => (started += 1));
  // Listening begins before the network returns, as the waiting write may leave at once.
  const sent = page.waitForRequest((request) => request.method() === 'PATCH');
  await page.context().setOffline(false);
  await page.goto('/');
  await page.getByRole('link', { name: 'Mes sessions' }).waitFor();
  const request = await sent;
  if (!FIREFOX) expect(request.postDataJSON()).toMatchObject({ nationality: which }); // its driver doesn’t say
  expect(started).toBe(starts);
});

it('says so when starting once more doesn’t help', async () => {
  const page = await usedPhone();
  const kept = await page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  let started = 0;
  page.on('load', () => (started += 1));
  // Runs before the page's own scripts at every load, so whatever the app clears away is back, and
  // spoilt, at the next start.
  await page.addInitScript((all) => {
    for (const [key, value] of Object.entries(all)) {
      localStorage.setItem(key, key.startsWith('nuvrel:dedupe:') ? '{}' : value);
    }
  }, kept);
  await page.reload();
  await page.getByText("Cette page n'a pas pu s'afficher dans l'application.").waitFor();
  await page.getByRole('button', { name: 'Réessayer' }).waitFor();
  // One load from the reload and one more try by the app; a higher number would mean that it keeps
  // starting over.
  expect(started).toBe(2);
});

/** Runs in the page: the store of the app before this one, with writes that it has kept for 40 days and never sent. */
async function leaveFormerApp({ email, password }: { email: string; password: string }) {
  const json = { 'content-type': 'application/json' };
  const login = { method: 'POST', headers: json, body: JSON.stringify({ email, password }) };
  // Signs in by a plain request, because the writes need a real user's id before the app itself
  // has a session.
  const session = await (await fetch('/auth/v1/token?grant_type=password', login)).json();
  const headers = { apikey: 'local-public-key', authorization: `Bearer ${session.access_token}`, ...json };
  const read = async (path: string) => (await fetch(`/rest/v1/${path}`, { headers })).json();
  // An existing hand-in and thread are used, so the writes point at real rows and would have an
  // effect if they were sent.
  const [handIn] = await read('book_homework_submissions?attachment_urls=not.is.null&limit=1');
  const [thread] = await read('support_threads?limit=1');

  // Builds one kept write, `days` old. What `more` holds is spread last and so replaces the usual
  // address, method or headers.
  const write = (days: number, table: string, kind: string, row: Record<string, unknown>, more = {}) => ({
    id: crypto.randomUUID(),
    createdAt: new Date(Date.now() - days * 86_400_000).toISOString(),
    userId: session.user.id,
    origin: location.origin,
    url: `${location.origin}/rest/v1/${table}`,
    method: 'POST',
    headers: { apikey: 'local-public-key', ...json },
    body: JSON.stringify(row),
    table,
    kind,
    rowId: null,
    base: null,
    fields: Object.keys(row),
    status: 'pending',
    attempts: 0,
    lastError: null,
    conflicts: null,
    conflictReason: null,
    force: false,
    ...more,
  });
  const { homework_id, student_id } = handIn;
  // Sent with the merging header below, this would overwrite the existing hand-in with "Page 3"
  // and empty its attachments, which makes a wrongly sent write visible.
  const pages = { homework_id, student_id, content: 'Page 3', attachment_url: null, attachment_urls: null };
  const handInUrl = `${location.origin}/rest/v1/book_homework_submissions?on_conflict=homework_id,student_id`;
  const merging = { apikey: 'local-public-key', ...json, prefer: 'resolution=merge-duplicates' };
  // The id is chosen here, so the test can later ask the server for exactly this message.
  const message = { id: crypto.randomUUID(), thread_id: thread.id, author_id: session.user.id, author_role: 'student' };
  const kept = [
    write(40, 'book_homework_submissions', 'upsert', pages, { url: handInUrl, headers: merging }),
    write(39, 'support_messages', 'insert', { ...message, body: 'Je ne pourrai pas venir demain' }),
    write(38, 'notifications', 'update', { is_read: true, read_at: null }, { method: 'PATCH' }),
    write(37, 'enregistrer_appareil_push', 'rpc', { p_jeton: 'jeton' }),
    { id: '', userId: 'somebody else' }, // the first that the update meets
  ];
  // The upgrade handler runs only if the database doesn't exist yet at this version, so this must
  // come before anything else creates it.
  const opening = indexedDB.open('nuvrel-offline', 1);
  opening.onupgradeneeded = () => {
    const db = opening.result;
    const responses = db.createObjectStore('responses', { keyPath: 'key' });
    for (const index of ['table', 'savedAt']) responses.createIndex(index, index);
    const outbox = db.createObjectStore('outbox', { keyPath: 'id' });
    outbox.createIndex('createdAt', 'createdAt');
    for (const item of kept) outbox.add(item);
    db.createObjectStore('history', { keyPath: 'id' }).createIndex('syncedAt', 'syncedAt');
  };
  await new Promise((done) => (opening.onsuccess = done));
  // An open connection could hold up a later upgrade or deletion of the database.
  opening.result.close();
  return {
    pages: handIn.attachment_urls as string[],
    now: `book_homework_submissions?id=eq.${handIn.id}&select=content,attachment_urls`,
    sent: `support_messages?id=eq.${message.id}`,
    headers,
  };
}

it('tells what the former app has never sent, and sends none of it', async () => {
  const page = await phone();
  // Before signing in, so that the old store is already there when the app gets its user.
  const before = await page.evaluate(leaveFormerApp, { email: 'eleve@nuvrel.test', password: PASSWORD });
  await signIn(page, 'eleve');
  const told = page.getByRole('alertdialog', { name: 'Non enregistré' });
  await told.getByText('Je ne pourrai pas venir demain').waitFor();
  // Just the homework and the message are listed, in the order of their age; the read
  // notification, the device's registration and the other person's entry are not.
  expect(await told.getByText('•').textContent()).toMatch(/:\n• Devoir\n• Message\n/);

  const read = async (path: string) => (await page.request.get(`/rest/v1/${path}`, { headers: before.headers })).json();
  // Read straight from the server with the earlier session's headers, so what the app displays
  // plays no part.
  expect(await read(before.sent)).toEqual([]);
  const [handIn] = await read(before.now);
  expect(handIn.content).not.toBe('Page 3');
  expect(handIn.attachment_urls).toEqual(expect.arrayContaining(before.pages));
});

/** Runs in the page: what an app has kept that had one form for all new work. */
async function leaveFormerPages(ownersNamed: boolean) {
  // Needs a user who is signed in, since the names of both the draft and the pages contain that
  // id.
  const { user } = JSON.parse(localStorage.getItem('nuvrel-auth')!) as { user: { id: string } };
  const typed = { matiere: 'Coran', kind: 'devoir', title: 'Les métiers' };
  // Subject and title lie in `localStorage`, the photos in IndexedDB; the app has to bring the two
  // together again.
  localStorage.setItem(`nuvrel:draft:${user.id}:nouveau devoir:${user.id}`, JSON.stringify(typed));
  const opening = indexedDB.open('nuvrel-pages', 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore('pages');
  await new Promise((done) => (opening.onsuccess = done));
  const writing = opening.result.transaction('pages', 'readwrite');
  const pages = [1, 2].map((n) => new File([`${n}`], `devoir-photo-${n}.jpg`, { type: 'image/jpeg' }));
  const owner = { student: { id: user.id, name: 'Adam Benali' }, addresses: [undefined, undefined] };
  // Spreading `false` adds nothing, so without `ownersNamed` the form has neither `student` nor
  // `addresses`.
  const form = { id: crypto.randomUUID(), at: null, pages, ...(ownersNamed && owner) };
  writing.objectStore('pages').put(form, [user.id, `nouveau ${user.id}`]);
  // A `put` is certain only once its transaction is complete; going on earlier could let the app
  // look before the photos are there.
  await new Promise((done) => (writing.oncomplete = done));
  opening.result.close();
}

it.each([false, true])(
  'still has the photos of a former app, with subject and title (it named their owner: %s)',
  async (named) => {
    const page = await phone();
    await signIn(page, 'eleve');
    await page.evaluate(leaveFormerPages, named);
    await bar(page).getByText('Devoirs').click();
    // The label proves that both halves were found: title and subject from the draft, the number
    // of pages from the database.
    const goOn = page.getByRole('button', {
      name: 'Pages pas encore envoyées : continuer (Les métiers · Coran · 2 pages)',
    });
    await goOn.click();
    await page.getByRole('dialog').getByRole('button', { name: 'Envoyer le devoir' }).click();
    await page.getByText('Devoir envoyé à ton professeur ✅ (2 fichiers)').waitFor();
    // Once sent, the pages must no longer be offered, or they could be handed in twice.
    expect(await goOn.count()).toBe(0);
  },
);

it.each([
  ['the student has no lessons any more', 'nouvelle', /nothing/],
  ['neither lessons nor homework can be read', 'eleve', /rpc_student_courses_bundle|book_homeworks/],
])('still has them where %s', async (_case, account, unread) => {
  const page = await phone();
  // Set before signing in, so the very first reads fail too. In the first case the pattern is one
  // that the app's requests aren't expected to match, so everything loads.
  await page.route(unread, (route) => route.abort());
  await signIn(page, account);
  await page.evaluate(leaveFormerPages, true);
  await bar(page).getByText('Devoirs').click();
  // The pages can at least be removed here, even though there is no lesson or homework list to
  // attach them to.
  await page.getByRole('button', { name: 'Retirer : Les métiers · Coran · 2 pages' }).waitFor();
});
