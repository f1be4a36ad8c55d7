/*
 * Runs the notification modules against the backend of a test device, from filling an inbox to
 * reading, counting and changing it. The device is opened before the modules are imported, and a
 * single device serves the whole run. Rows and the signed-in user therefore carry over from one
 * test to the next: the inbox tests empty a user's rows before filling them, and a test that
 * replaces `fetch` calls `device.reconnect()` once it is done.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { Row } from '../../../backend/server/database';
import { openTestDevice } from '../../../testing/test-device';

let device: Awaited<ReturnType<typeof openTestDevice>>;
let service: typeof import('./notifications-service');
let creation: typeof import('./create-notifications');

beforeAll(async () => {
  device = await openTestDevice();
  service = await import('./notifications-service');
  creation = await import('./create-notifications');
});
afterAll(() => device.backend.close());

/** The user's inbox holds these rows alone, each a minute older than the one before. */
async function fillInbox(userId: string, rows: Row[]): Promise<void> {
  await device.backend.db.full(async (tx) => {
    await tx.query('delete from notifications where user_id = $1', [userId]);
    for (const [rank, row] of rows.entries()) {
      // The defaults come first, so a row may replace them, for example with its own `category`.
      // `created_at` is set afterwards and follows from the rank alone.
      const all: Row = { user_id: userId, category: 'course', ...row };
      // Months count from 0, so 11 is December. Negative minutes roll back into the hour before:
      // rank 0 gives 10:00, rank 1 gives 09:59.
      all.created_at = new Date(Date.UTC(2026, 11, 13, 10, -rank)).toISOString();
      const columns = Object.keys(all);
      const values = columns.map((_, i) => `$${i + 1}`);
      // An array in a template is joined by commas, which makes both lists valid SQL:
      // `(user_id,category,title,created_at) values ($1,$2,$3,$4)`. Keys and values of the same
      // object come in the same order, so each value meets its column.
      await tx.query(`insert into notifications (${columns}) values (${values})`, Object.values(all));
    }
  });
}
const titles = (list: { title: string }[]) => list.map((n) => n.title);

describe('the own inbox', () => {
  it('is read newest first, by folder, and follows each change', async () => {
    const eleve = await device.signIn('eleve@nuvrel.test');
    await fillInbox(eleve, [
      { title: 'Session annulée', metadata: { tn: 1 } },
      { title: 'devoir', metadata: { focus_id: '7' }, severity: 'danger' },
      { title: 'ouverte', is_read: true, status: 'in_progress' },
      { title: 'lue', is_read: true },
    ]);
    const { fetchUserNotifications, fetchNotificationFolderCounts, countUnreadNotificationsRaw } = service;

    expect(titles(await fetchUserNotifications(eleve))).toEqual(['Session annulée', 'devoir', 'ouverte', 'lue']);
    // The row with `tn: 1` is the newest. Were it dropped after the limit instead of before, this
    // list would be empty.
    expect(titles(await fetchUserNotifications(eleve, { limit: 1, excludeTeacherEvents: true }))).toEqual(['devoir']);
    expect(titles(await fetchUserNotifications(eleve, { folder: 'read_open' }))).toEqual(['ouverte']);
    // Unread are the first two rows. "ouverte" is read but in progress; "lue" is read without a
    // status given here and counts as done.
    expect(await fetchNotificationFolderCounts(eleve)).toEqual({ unread: 2, readOpen: 1, readDone: 1, total: 4 });
    // The raw count leaves out the planning notice, so "devoir" remains; its severity `danger`
    // takes it out of the next count too.
    expect(await countUnreadNotificationsRaw(eleve)).toBe(1);
    expect(await countUnreadNotificationsRaw(eleve, { includeUrgent: false })).toBe(0);

    const [planning] = await fetchUserNotifications(eleve);
    expect(planning).toMatchObject({ status: 'pending', isRead: false, body: '' });
    // This count includes the planning notice, hence 2. It is shared under a key, so the 1 after
    // the change also shows that marking as read drops the stored number.
    expect(await service.countUnreadNotifications(eleve)).toBe(2);
    await service.markNotificationRead(planning!.id);
    expect(await service.countUnreadNotifications(eleve)).toBe(1);
    // Marking as read writes no status: `done` is derived from `is_read`, as `pending` was before.
    expect((await fetchUserNotifications(eleve))[0]).toMatchObject({ status: 'done', isRead: true });
    expect(await service.markAllNotificationsRead(eleve)).toEqual({ success: true, count: 1 });
    // Unread again, the planning notice is the one row that `onlyRead` must spare; the other three
    // are read by now.
    await service.markNotificationUnread(planning!.id);
    await service.deleteAllOwnNotifications(eleve, { onlyRead: true });
    expect(titles(await fetchUserNotifications(eleve))).toEqual(['Session annulée']);
  });

  it('could not be read is another answer than empty', async () => {
    const eleve = await device.signIn('eleve@nuvrel.test');
    // Signing in needs the backend, so the network fails only from here on.
    vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
    await expect(service.fetchUserNotifications(eleve)).rejects.toThrow('no_answer');
    await expect(service.countUnreadNotifications(eleve)).rejects.toThrow();
    // Reading rejects, whereas creating resolves with a failure that its caller has to check.
    expect(await creation.notifyUser(eleve, { category: 'course', title: 'T', body: 'B' })).toMatchObject({
      success: false,
      code: 'no_answer',
    });
    device.reconnect();
  });
});

describe('office tasks', () => {
  it('go to the administrators and to the agents of the side they are about', async () => {
    await device.signIn('eleve@nuvrel.test');
    const payload = { category: 'request', title: 'Ajout', body: 'B', link: '/requests' };
    // The count is that of the receivers: an administrator and an agent for the female side, the
    // administrator alone for the male side.
    expect(await creation.notifyBureau('female', payload, 1234)).toEqual({ success: true, count: 2 });
    expect(await creation.notifyBureau('male', payload, 1234)).toEqual({ success: true, count: 1 });
    const written = await device.backend.db.full((tx) =>
      tx.query(`select p.role, n.scope, n.task_key from notifications n join profiles p on p.id = n.user_id
                where n.title = 'Ajout' order by n.scope, p.role`),
    );
    // The key joins category, link and the number passed: `request`, `/requests`, `1234`. It is
    // the same for both sides; the scope tells them apart.
    const task_key = 'request:/requests:1234';
    expect(written).toEqual([
      { role: 'admin', scope: 'agents_female', task_key },
      { role: 'agent_female', scope: 'agents_female', task_key },
      { role: 'admin', scope: 'agents_male', task_key },
    ]);
  });

  it('disappear for an administrator once an agent has dealt with them', async () => {
    const agent = await device.signIn('agent@nuvrel.test');
    // The administrator signs in last, since the inbox is read as the user signed in at that time.
    const admin = await device.signIn('admin@nuvrel.test');
    // Meets every condition for being hidden. Each row below except the first two changes one of
    // them and so stays visible.
    const task = { task_key: 'k', scope: 'bureau', status: 'done', handled_by: agent };
    // The second row has no status, so the filter of the backend lets it through. Mapped, it
    // becomes `done` because it is read, and the check on the device removes it.
    await fillInbox(admin, [
      { title: "traitée par l'agent", ...task },
      { title: 'lue sans statut', ...task, status: null, is_read: true },
      { title: 'traitée par moi', ...task, handled_by: admin },
      { title: 'en cours', ...task, status: 'in_progress' },
      { title: 'sans tâche', ...task, task_key: null },
    ]);
    const seen = await service.fetchUserNotifications(admin, { viewerRole: 'admin' });
    expect(titles(seen)).toEqual(['traitée par moi', 'en cours', 'sans tâche']);
    // Without the role of the viewer nothing is hidden.
    expect(await service.fetchUserNotifications(admin)).toHaveLength(5);
  });
});

it('the office hears of a request without an e-mail where e-mails are off, and of nothing else', async () => {
  const { notify } = await import('./office-notices');
  const studentId = await device.signIn('eleve@nuvrel.test');
  const request = { kind: 'report', studentId, focusId: null, details: '' } as const;
  const bodies: unknown[] = [];
  // Kept before the stub replaces it, so that requests are noted and still reach the backend.
  const pass = fetch;
  vi.stubGlobal('fetch', async (path: string, init: RequestInit) => {
    bodies.push([path, JSON.parse(String(init.body))]);
    return pass(path, init);
  });
  await notify('bureau-new-request', request);
  localStorage.setItem('emails_disabled', 'true');
  await notify('bureau-new-request', request);
  await notify('support-reply', { threadId: 't' });
  device.reconnect();
  // Exactly two requests: the reply to support is just logged while e-mails are off. The first
  // notice must also have left the device once answered, or the second call would have sent it
  // again.
  expect(bodies).toEqual([
    ['/api/notify/bureau-new-request', { ...request, skipEmail: false }],
    ['/api/notify/bureau-new-request', { ...request, skipEmail: true }],
  ]);
});
