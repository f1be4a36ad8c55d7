/*
 * Drives one trial of the app's offline writes from start to verdict. What the steps share, such
 * as threads, notices, open pages, random draws and the log, lives in the Trial that newTrial
 * makes, and the helpers change it in place. step chooses what happens next; sign-ins, notices and
 * the network are handled here, the reading and writing of threads in the functions from ./writes.
 * After the last step runTrial restores the network, gives both users time to send what waits, and
 * holds the backend's rows against what the Trial expects.
 */
import type { Fault, Page, Phone } from '../simulated-phone';
import { newTrial, openPage, type Trial } from './trial';
import { fillIn, insert, read, remove, restart, update, updateByOther } from './writes';
import { FIELDS, type FoundThread, lostWork } from './written-work';

const USERS = ['admin@nuvrel.test', 'agent@nuvrel.test'] as const;
const STEPS = 30;
const HOUR = 3_600_000;
const TROUBLES: Omit<Fault, 'match' | 'times'>[] = [
  { status: 403 },
  { status: 503 },
  { drop: 'before' },
  { drop: 'after' },
  { drop: 'silent' },
];

export interface TrialResult {
  seed: number;
  lost: string[];
  doubled: string[];
  /** What happened, step by step. */
  log: string[];
}

/**
 * Two users of one phone, one or two tabs, a network and a backend that fail at random, a clock that is set. At the end
 * every write that the app has accepted must stand on the backend once, unless another user changed it or the user was
 * told. The seed replays it.
 */
export async function runTrial(phone: Phone, seed: number): Promise<TrialResult> {
  const trial = newTrial(phone, seed);
  const { time } = phone;

  // signIn works through the first open page, so this has to come before it.
  await openPage(trial);
  await signIn(trial, USERS[0]);
  for (let i = 0; i < STEPS; i += 1) await step(trial);

  phone.setNetwork('good');
  await phone.fault(null);
  await time.pass(60_000);
  // What a user wrote who was signed out since is kept until then.
  for (const email of USERS) {
    // Each user gets two minutes signed in, as the outbox of the one is not sent under the other.
    await signIn(trial, email);
    await time.pass(120_000);
  }

  const found = await trial.sql<FoundThread>('delete from support_threads where category = $1 returning *', [
    trial.run,
  ]);
  const marked = await trial.sql<{ id: string; is_read: boolean }>(
    'delete from notifications where category = $1 returning id, is_read',
    [trial.run],
  );
  const unsaved = trial.told.flat();
  const lost = lostWork(trial.threads, found, unsaved);
  // An expected value of null, left by a marking with an unclear outcome, accepts both states.
  // With true, an unread notice is lost unless a failed write to notifications was reported.
  for (const { id, read: expected } of trial.notices) {
    const { is_read } = marked.find((one) => one.id === id)!;
    const refused = unsaved.some((item) => item.table === 'notifications');
    if (is_read ? expected === false : expected && !refused) lost.push(`notice ${id}: read ${is_read}`);
  }
  const subjects = found.map((row) => row.subject);
  // indexOf finds the first place of a subject, so each later row with it is a double: a, b, a
  // gives a.
  const doubled = subjects.filter((subject, i) => subjects.indexOf(subject) !== i);

  for (const page of trial.pages) page.close();
  phone.wipe();
  // The clock belongs to the phone, which outlives the trial, so its error must not carry over to
  // the next.
  time.clockError = 0;
  return { seed, lost, doubled, log: trial.log };
}

/**
 * The order of the tests matters: each takes the rolls that those above it left. A roll of 63
 * reads notices for the first user but restarts the app for the second, and 73 opens a tab or,
 * with two already open, changes the network.
 */
async function step(trial: Trial): Promise<void> {
  const { time } = trial.phone;
  const page = trial.pick(trial.pages);
  // Deleted and unsure threads are left out, as nothing definite could be expected of a further
  // change to them.
  const there = trial.threads.filter((one) => !one.deleted && !one.unsure && one.user === trial.user).slice(-3);
  const thread = there.length > 0 ? trial.pick(there) : null;
  const dice = trial.below(100);
  if (!trial.user) setNetwork(trial, 'good');
  if (!trial.user || dice < 3) return signIn(trial, trial.pick(USERS));
  if (dice < 13 || !thread) return insert(trial, page);
  if (dice < 17) return fillIn(trial, page);
  if (dice < 37) return update(trial, page, thread, trial.pick(FIELDS), dice < 21);
  if (dice < 47) return updateByOther(trial, thread, trial.pick(FIELDS));
  if (dice < 50) return remove(trial, page, thread);
  if (dice < 59) return read(trial, page);
  if (dice < 62) return receiveNotice(trial);
  if (dice < 65 && trial.user === USERS[0]) return readNotices(trial, page);
  // Half of the restarts interrupt a change to the thread, the others a new insert.
  if (dice < 72) return restart(trial, page, trial.pick([thread, null]));
  if (dice < 75 && trial.pages.length < 2) {
    trial.log.push('second tab');
    return openPage(trial);
  }
  // Repeated entries weigh the choice: good and none two in five each, dead one in five.
  if (dice < 84) return setNetwork(trial, trial.pick(['good', 'good', 'none', 'none', 'dead']));
  if (dice < 92) {
    const trouble = trial.pick(TROUBLES);
    const match = trial.pick(['^(POST|PATCH) /rest', '^GET /rest', '^POST /auth', '.']);
    trial.log.push(`fault: ${JSON.stringify(trouble)} for ${match}`);
    // Never taken back within a trial, so later writes without an answer can take a refusal into
    // account.
    trial.refusing ||= trouble.status === 403;
    return trial.phone.fault({ match, times: 1 + trial.below(3), ...trouble });
  }
  if (dice < 94) {
    time.clockError = trial.pick([0, -2, -26, 30]) * HOUR;
    return void trial.log.push(`the phone's clock is ${time.clockError / HOUR} h ahead`);
  }
  const seconds = trial.pick([1, 5, 50, 4_000]);
  trial.log.push(`${seconds} s pass`);
  return time.pass(seconds * 1000);
}

async function signIn(trial: Trial, email: string): Promise<void> {
  const id = await trial.pages[0]!.run(async ({ createSignIn, storedUserId }) => {
    const signedIn = createSignIn(() => {});
    if (storedUserId() && email !== trial.user) await signedIn.logout();
    if (!storedUserId()) await signedIn.login(email, 'nuvrel-demo');
    return storedUserId();
  });
  // Runs while trial.user still names the previous user, or the comparison would find no change.
  if (email !== trial.user) for (const thread of trial.threads) thread.known = false; // the copies are gone
  trial.user = id && email;
  trial.log.push(`signed in: ${trial.user}`);
}

async function receiveNotice(trial: Trial): Promise<void> {
  const { time } = trial.phone;
  await time.pass(1);
  const text = `insert into notifications (user_id, category, title, created_at)
    select id, $1, 'Cours annulé', $2 from profiles where email = $3 returning id`;
  const [row] = await trial.sql<{ id: string }>(text, [trial.run, new Date(time.now).toISOString(), USERS[0]]);
  trial.notices.push({ id: row!.id, shown: false, read: false });
  trial.log.push(`notice ${trial.notices.length}`);
}

/** The user looks at the notices, and may mark them all as read. */
async function readNotices(trial: Trial, page: Page): Promise<void> {
  const marks = trial.below(2) === 0;
  const { ids, success } = await page.run(async (app) => {
    const me = app.storedUserId()!;
    const shown = await app.fetchUserNotifications(me).catch(() => []);
    const marked = marks && shown.length > 0 ? await app.markAllNotificationsRead(me) : null;
    return { ids: shown.map(({ id }) => id), success: marked?.success };
  });
  trial.log.push(`${ids.length} notices shown, marked: ${success}`);
  for (const notice of trial.notices) {
    // Being shown adds up over several looks, so a notice seen once remains seen when a later list
    // fails to load.
    notice.shown ||= ids.includes(notice.id);
    if (success !== undefined) notice.read = notice.read || (success && notice.shown ? true : null);
  }
}

function setNetwork(trial: Trial, network: 'good' | 'none' | 'dead'): void {
  trial.log.push(`network: ${network}`);
  // Only 'none' counts as offline; with 'dead' the other user's changes are no longer noted as
  // unseen.
  trial.offline = network === 'none';
  const changes = trial.threads.flatMap((thread) => Object.values(thread.changes).flat());
  if (!trial.offline) for (const change of changes) change.unseen = false;
  trial.phone.setNetwork(network);
}
