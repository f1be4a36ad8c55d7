import { askSite } from '../../core/client/ask-site';
import { Failed, siteFailure } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { rowInSpite } from '../../core/offline/lost-answer';
import type { AvailabilityWindow, BusySlot, PrayerSlot } from '../../sessions/slots/free-slots';
import { normalizeWeeklySlots, type WeeklySlot } from '../../sessions/slots/weekly-slots';

/** The placement test that the office asks of a new student, as the site keeps it. */
export type EvalSubmissionStatus = { found: false } | ({ found: true } & PlacementTest);

export interface PlacementTest {
  /** To hand in; waiting for the office; assessed. */
  state: 'todo' | 'sent' | 'done';
  /** The payment of the registration is confirmed. */
  paid: boolean;
  testUrl: string | null;
  testTitle: string | null;
  filesCount: number;
  submittedAt: string | null;
  /** The lesson times booked with the registration were given up, and booked again. */
  slotReleasedAt: string | null;
  slotReclaimedAt: string | null;
}

const texte = (valeur: unknown) => (typeof valeur === 'string' && valeur ? valeur : null);
const liste = <T>(valeur: unknown) => (Array.isArray(valeur) ? (valeur as T[]) : []);

export async function fetchPlacementTest(): Promise<EvalSubmissionStatus> {
  const asked = await askSite('GET', '/api/inscription/eval-submission');
  const { ok, answer } = asked;
  if (!ok) throw new Failed(siteFailure(asked));
  if (answer.found !== true) return { found: false };
  const state = answer.state ?? (answer.pending === true ? 'todo' : 'sent');
  return {
    found: true,
    state: state === 'sent' || state === 'done' ? state : 'todo',
    paid: answer.paid === true,
    testUrl: texte(answer.testUrl),
    testTitle: texte(answer.testTitle),
    filesCount: Number(answer.filesCount) || 0,
    submittedAt: texte(answer.submittedAt),
    slotReleasedAt: texte(answer.slotReleasedAt),
    slotReclaimedAt: texte(answer.slotReclaimedAt),
  };
}

/**
 * Asks the site to do something about the test. Without an answer, and after a refusal that may only say that it was
 * done before, the test itself tells.
 */
async function act(path: `/api/${string}`, body: object, done: (test: PlacementTest) => boolean): Promise<Result> {
  const asked = await askSite('POST', path, body);
  if (asked.ok && !asked.answer.error) return { success: true };
  const failure = siteFailure(asked);
  const found = await rowInSpite(failure, async () => {
    const test = await fetchPlacementTest().catch(() => null);
    return { data: test?.found && done(test) ? [test] : null };
  });
  return found ? { success: true } : failure;
}

/** Hands in the pages of the filled-in test, by the addresses that their uploads gave. */
export function sendPlacementTest(files: readonly string[], message: string): Promise<Result> {
  return act(
    '/api/inscription/eval-submission',
    { files, message: message.trim() },
    ({ state, filesCount }) => state === 'sent' && filesCount === files.length,
  );
}

/** What lesson times can be booked again; all times are on the Paris clock. */
export interface SlotReclaimOffer {
  expectedSlots: number;
  durationMin: number;
  previousSlots: WeeklySlot[];
  availability: AvailabilityWindow[];
  booked: BusySlot[];
  prayers: PrayerSlot[];
  teacherName: string | null;
}

/** "none": no lesson time was given up. */
export async function fetchReclaimOffer(): Promise<SlotReclaimOffer | 'none'> {
  const asked = await askSite('GET', '/api/inscription/reclaim-slot');
  const { ok, answer } = asked;
  if (!ok) throw new Failed(siteFailure(asked));
  if (answer.found !== true) return 'none';
  return {
    expectedSlots: Number(answer.expectedSlots) || 1,
    durationMin: Number(answer.durationMin) || 60,
    previousSlots: normalizeWeeklySlots(answer.previousSlots),
    availability: liste(answer.availability),
    booked: liste(answer.busy),
    prayers: liste(answer.prayers),
    teacherName: texte(answer.teacherName),
  };
}

/** Books weekly lesson times again. The error may be "slot_taken" or "test_first". */
export function reclaimSlots(slots: readonly WeeklySlot[]): Promise<Result> {
  const sent = slots.map(({ dow, hour, minute, durationMin }) => ({
    day_of_week: dow,
    start_hour: hour,
    start_min: minute,
    duration_min: durationMin,
  }));
  return act('/api/inscription/reclaim-slot', { slots: sent }, ({ slotReclaimedAt }) => slotReclaimedAt !== null);
}
