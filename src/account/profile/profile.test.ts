/*
 * Runs the account services against the backend of a test page and reads the tables by SQL to see
 * what was really stored. One page is opened for the whole file and each database test signs in as
 * the account it needs. Failures are made on purpose, by breaking one kind of request or losing
 * its answer, followed by a new sign-in before the next try. The tests share one database, so what
 * one writes is still there for those after it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { createAccount } from '../../../backend/server/auth/accounts';
import { openTestPage } from '../../../testing/test-page';
import type { AuthUser } from '../../core/auth/auth-user';
import { newUuid } from '../../core/client/query';
import { formatDossierNo } from './file-number';

let device: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only the type is named here and it vanishes at run time, so the service isn't loaded before
 * beforeAll does it.
 */
let profiles: typeof import('./profile-service');
let calendar: typeof import('../calendar/calendar-service');

beforeAll(async () => {
  // Comes before the imports: the services bring in backendClient as they load, and by then the
  // page has to be there.
  device = await openTestPage();
  profiles = await import('./profile-service');
  calendar = await import('../calendar/calendar-service');
});
afterAll(() => device.backend.close());

/**
 * Goes around the services under test, both to play somebody else's change and to check a row
 * without trusting their answer.
 */
const sql = (text: string, values: unknown[] = []) => device.backend.db.full((tx) => tx.query(text, values));
/**
 * Has just the fields that fetchProfile reads; the cast stands in for the rest of AuthUser.
 */
const userOf = (id: string) => ({ id, email: 'x@nuvrel.test', firstName: 'Sami', lastName: '' }) as AuthUser;

// 7.9 is cut, not rounded; 123456 is longer than the padding and stays whole. null counts as 0 and
// 'x' as NaN, neither above 0. Infinity is above 0, so the check for a finite number has to refuse
// it.
it.each([
  [42, 'D-00042'],
  ['17', 'D-00017'],
  [7.9, 'D-00007'],
  [123456, 'D-123456'],
  [0, null],
  [-3, null],
  [null, null],
  ['x', null],
  [Infinity, null],
])('writes the file number %s as %s', (value, text) => {
  expect(formatDossierNo(value)).toBe(text);
});

it('writes only what differs, trimmed, and nothing for an emptied field', () => {
  const before = { phone: '01', country: 'MA', nationality: 'Française', zoom_email: 'a@b.test' };
  // ' 01 ' trims to '01' and 'ma ' becomes 'MA', both as stored, so there is nothing to write.
  expect(profiles.changesOf(before, { phone: ' 01 ', country: 'ma ', zoom_email: 'a@b.test ' })).toEqual({});
  // '' turns into null, which differs from '01'. Nationality was not typed at all and so stays out
  // of the changes.
  expect(profiles.changesOf(before, { phone: '', country: ' dz' })).toEqual({ phone: null, country: 'DZ' });
});

it('writes nothing over what somebody else has changed meanwhile, and says what stands there', async () => {
  const id = await device.signIn('parent@nuvrel.test');
  // Kept as the old state on purpose: the saves below start from it although the row moves on.
  const before = await profiles.fetchProfile(userOf(DEMO.soeur));
  await sql(`update profiles set phone = '0700' where id = $1`, [DEMO.soeur]);
  // The phone has changed too, but saveProfile compares only the fields it is about to write.
  expect(await profiles.saveProfile(before, { nationality: 'Marocaine' })).toMatchObject({ success: true });
  // The stored '0700' is neither the old phone nor the new '0600', so the save is refused and
  // brings the current row along.
  const late = await profiles.saveProfile(before, { phone: '0600' });
  expect(late).toMatchObject({ success: false, code: 'changed', now: { phone: '0700' } });
  // Starting from that row, '0700' is the known value and the same change goes through.
  if ('now' in late) expect(await profiles.saveProfile(late.now, { phone: '0600' })).toMatchObject({ success: true });
  // The database has dropped the last sign of what was typed before.
  const typed = { ...before, nationality: 'Marocaine\ud83d' };
  // The typed text ends in half a surrogate pair that the stored one lacks. Both must count as the
  // same value, or this save would be refused as overtaken.
  expect(await profiles.saveProfile(typed, { nationality: 'Suisse' })).toMatchObject({ success: true });
  const rows = await sql('select phone, nationality from profiles where id = $1', [DEMO.soeur]);
  expect(rows).toEqual([{ phone: '0600', nationality: 'Suisse' }]);
  expect(id).toBe(DEMO.parent);
});

it('saves the touched notification switches alone: another phone, or the child itself, may have changed the others', async () => {
  const prefs = await import('../notifications/preferences');
  const id = await device.signIn('eleve@nuvrel.test');
  const known = await prefs.fetchNotificationPrefs(id);
  await prefs.saveNotificationPrefs(id, known, { course_reminder: false });
  // Starts from the same old state as the save before. Sending all switches would put back the old
  // course_reminder.
  await prefs.saveNotificationPrefs(id, known, { subscription_event: false });
  expect(await prefs.fetchNotificationPrefs(id)).toEqual({
    ...known,
    course_reminder: false,
    subscription_event: false,
  });
});

it('tells the office of another Zoom address once it is written, also of a removed one', async () => {
  const id = await device.signIn('eleve@nuvrel.test');
  // With distinct, a notice stored for more than one recipient counts once.
  const told = () =>
    sql(
      `select distinct body, metadata ->> 'newZoomEmail' as address from notifications where title like 'Adresse Zoom%'`,
    );
  let profile = await profiles.fetchProfile(userOf(id));
  await device.breakDown('PATCH /rest/v1/profiles');
  expect(await profiles.saveProfile(profile, { zoom_email: 'adam@zoom.test' })).toMatchObject({ success: false });
  // The write failed, so the office must not have heard of an address that isn't stored.
  expect(await told()).toEqual([]);

  await device.signIn('eleve@nuvrel.test');
  expect(await profiles.saveProfile(profile, { zoom_email: 'adam@zoom.test' })).toMatchObject({ success: true });
  await expect.poll(told).toMatchObject([{ address: 'adam@zoom.test' }]);
  // Read again, since with the old profile the stored address would look like somebody else's
  // change.
  profile = await profiles.fetchProfile(userOf(id));
  // null takes the other path in saveProfile: the notice goes out after the write and isn't waited
  // for, hence the polling.
  await profiles.saveProfile(profile, { zoom_email: null });
  await expect.poll(told).toContainEqual({ address: '', body: expect.stringContaining('adresse Zoom : (vide).') });
});

it('makes a profile for an account without one, and never after a failed read', async () => {
  const account = { id: newUuid(), email: 'neuf@nuvrel.test', password: 'nuvrel-demo' };
  await createAccount(device.backend.db, account);
  const id = await device.signIn(account.email);
  const made = () => sql('select first_name, role from profiles where id = $1', [id]);
  await device.breakDown('GET /rest/v1/profiles');
  // A failed read must reject; taken for an empty list, it would lead to an insert.
  await expect(profiles.fetchProfile(userOf(id))).rejects.toThrow();
  expect(await made()).toEqual([]);
  await device.signIn(account.email);
  // The role handed in has no effect: fetchProfile inserts 'student' whatever the user object
  // says.
  expect(await profiles.fetchProfile({ ...userOf(id), role: 'admin' })).toMatchObject({ id, first_name: 'Sami' });
  expect(await made()).toEqual([{ first_name: 'Sami', role: 'student' }]);
});

it('gives each user one calendar address, and a new one only when the old has ended', async () => {
  const id = await device.signIn('adulte@nuvrel.test');
  // Two calls at the same moment, neither finding an address yet, must still agree on one.
  const [token, again] = await Promise.all([calendar.fetchCalendarToken(id), calendar.fetchCalendarToken(id)]);
  expect(again).toBe(token);
  await device.breakDown('PATCH /rest/v1/calendar_tokens');
  expect(await calendar.renewCalendarToken(id)).toMatchObject({ success: false });
  const stored = () => sql('select token from calendar_tokens where user_id = $1', [id]);
  expect(await stored()).toEqual([{ token }]);
  await device.signIn('adulte@nuvrel.test');
  // One answer is lost, yet the renewal must report success with the very token that the table
  // holds.
  await device.loseAnswers('PATCH /rest/v1/calendar_tokens', 1);
  const renewed = await calendar.renewCalendarToken(id);
  expect(renewed).toEqual({ success: true, data: (await stored())[0]?.token });
});
