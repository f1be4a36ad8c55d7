import { askSite } from '../../core/client/ask-site';
import { Failed, mayBeDone, siteFailure } from '../../core/client/failure';
import { jsonObject } from '../../core/client/json-object';
import type { Result } from '../../core/client/query';
import { storedUserId } from '../../core/client/stored-sign-in';
import { rowInSpite } from '../../core/offline/lost-answer';
import { isBrowserOffline } from '../../core/offline/offline-status';
import { cacheAnswer, getCachedAnswer } from '../../core/offline/response-cache';
import type { AvailabilityWindow, BusySlot, PrayerSlot } from '../../sessions/slots/free-slots';
import { normalizeWeeklySlots, type WeeklySlot } from '../../sessions/slots/weekly-slots';

/** The placement test that the office asks of a new student, as the site keeps it. */
export type EvalSubmissionStatus = { found: false } | ({ found: true } & PlacementTest);

export interface PlacementTest {
  /** Whose it is, where the site says so. */
  studentId: string | null;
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

const about = (path: string, studentId: string | null) =>
  `/api/inscription/${path}${studentId ? `?studentId=${encodeURIComponent(studentId)}` : ''}` as const;

/**
 * The test of a student; for a child, whose space is open, the child's alone. Without an answer of the site it is as the
 * site said last: its pages may be photographed where there is no network.
 */
export async function fetchPlacementTest(studentId: string | null): Promise<EvalSubmissionStatus> {
  const userId = storedUserId() ?? '';
  const childId = studentId === userId ? null : studentId;
  const path = about('eval-submission', childId);
  const asked = await askSite('GET', path);
  const failure = asked.ok ? null : siteFailure(asked);
  if (!failure && storedUserId() === userId) void cacheAnswer(path, asked.answer, userId);
  const answer = !failure ? asked.answer : mayBeDone(failure) && jsonObject(await getCachedAnswer(path, userId));
  if (!answer) throw new Failed(failure!);
  if (answer.found !== true || (childId && answer.studentId !== childId)) return { found: false };
  const state = answer.state ?? (answer.pending === true ? 'todo' : 'sent');
  return {
    found: true,
    studentId: texte(answer.studentId),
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

/** Sent without an answer, by path and contents: nobody knows what became of them. */
const unanswered = new Set<string>();

/**
 * Asks the site to do something about the test of this student. Without an answer it asks once more: the site takes both
 * as one, and says what is true. A refusal holds; only after a try without an answer, the test itself tells whether that
 * one had arrived.
 */
async function act(
  path: 'eval-submission' | 'reclaim-slot',
  body: { studentId: string | null; [what: string]: unknown },
  done: (test: PlacementTest) => boolean,
): Promise<Result> {
  const form = JSON.stringify([path, body]);
  const ask = () => askSite('POST', `/api/inscription/${path}`, body);
  let asked = await ask();
  if (!asked.ok && mayBeDone(siteFailure(asked))) {
    unanswered.add(form);
    if (!isBrowserOffline()) asked = await ask();
  }
  if (asked.ok && !asked.answer.error) {
    unanswered.delete(form);
    return { success: true };
  }
  const failure = siteFailure(asked);
  if (!unanswered.has(form)) return failure;
  const found = await rowInSpite(failure, async () => {
    const test = await fetchPlacementTest(body.studentId).catch(() => null);
    return { data: test?.found && done(test) ? [test] : null };
  });
  return found ? { success: true } : failure;
}

/** Hands in the pages of the filled-in test, by the addresses that their uploads gave. */
export function sendPlacementTest(
  studentId: string | null,
  files: readonly string[],
  message: string,
): Promise<Result> {
  return act(
    'eval-submission',
    { studentId, files, message: message.trim() },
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
export async function fetchReclaimOffer(studentId: string | null): Promise<SlotReclaimOffer | 'none'> {
  const asked = await askSite('GET', about('reclaim-slot', studentId));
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
export function reclaimSlots(studentId: string | null, slots: readonly WeeklySlot[]): Promise<Result> {
  const sent = slots.map(({ dow, hour, minute, durationMin }) => ({
    day_of_week: dow,
    start_hour: hour,
    start_min: minute,
    duration_min: durationMin,
  }));
  return act('reclaim-slot', { studentId, slots: sent }, ({ slotReclaimedAt }) => slotReclaimedAt !== null);
}
