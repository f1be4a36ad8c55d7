import type { Course, RescheduleReason } from '../../core/lessons/course';

/** One lesson on the way from its first date to its present one. */
export interface ChainHop {
  course: Course;
  /** Why the lesson before it was moved; none on the first. */
  reason: RescheduleReason | null;
  /** The lesson before it was moved to the end of the session. */
  endOfSession: boolean;
}

export interface RescheduleChain {
  /** The lesson as first planned, then each date that it was moved to. */
  hops: ChainHop[];
  initial: Course;
  current: Course;
  moved: boolean;
  headline: RescheduleReason | null;
}

/** Two dates that lie closer than this are the same. */
export const CHAIN_MATCH_TOLERANCE_MS = 60_000;
export const MAX_CHAIN_HOPS = 12;

const REASONS: readonly unknown[] = [
  'absence_teacher',
  'absence_student',
  'absence_classmate',
  'platform_issue',
  'bureau_error',
  'exceptional',
  'moved',
] satisfies RescheduleReason[];

type Moment = string | null | undefined;

export function sameInstant(a: Moment, b: Moment): boolean {
  return Math.abs(Date.parse(a ?? '') - Date.parse(b ?? '')) < CHAIN_MATCH_TOLERANCE_MS;
}

export function normalizeRescheduleReason(value: unknown): RescheduleReason | null {
  return REASONS.includes(value) ? (value as RescheduleReason) : null;
}

/** The lesson that this one was moved to. Either side may be the only one that tells. */
export function nextHop(lesson: Course, lessons: readonly Course[]): Course | null {
  const autres = lessons.filter(({ id }) => id !== lesson.id);
  return (
    autres.find(({ date }) => sameInstant(date, lesson.rescheduledToDate)) ??
    autres.find(
      ({ date, originalDate, rescheduledFromDate }) =>
        (sameInstant(originalDate, lesson.date) || sameInstant(rescheduledFromDate, lesson.date)) &&
        Date.parse(date) !== Date.parse(lesson.date),
    ) ??
    null
  );
}

/** The lesson that this one replaces. */
export function previousHop(lesson: Course, lessons: readonly Course[]): Course | null {
  const autres = lessons.filter(({ id }) => id !== lesson.id);
  const origine = lesson.originalDate ?? lesson.rescheduledFromDate;
  return (
    autres.find(({ rescheduledToDate }) => sameInstant(rescheduledToDate, lesson.date)) ??
    (sameInstant(origine, lesson.date) ? null : autres.find(({ date }) => sameInstant(date, origine))) ??
    null
  );
}

function toChain(hops: ChainHop[]): RescheduleChain {
  const reasons = hops.slice(1).map(({ reason }) => reason);
  return {
    hops,
    initial: hops[0]!.course,
    current: hops.at(-1)!.course,
    moved: hops.length > 1,
    headline: reasons.includes('absence_teacher') ? 'absence_teacher' : (reasons[0] ?? null),
  };
}

const firstHop = (course: Course): ChainHop => ({ course, reason: null, endOfSession: false });

/** The lessons of one session, each with all the dates that it went through. */
export function buildRescheduleChains(lessons: readonly Course[]): RescheduleChain[] {
  const used = new Set<string>();
  const chains: RescheduleChain[] = [];

  for (const root of lessons.filter((lesson) => !previousHop(lesson, lessons))) {
    if (used.has(root.id)) continue;
    used.add(root.id);
    const hops = [firstHop(root)];
    while (hops.length <= MAX_CHAIN_HOPS) {
      const last = hops.at(-1)!.course;
      const next = nextHop(last, lessons);
      if (!next || used.has(next.id)) break;
      used.add(next.id);
      hops.push({
        course: next,
        reason: normalizeRescheduleReason(next.rescheduleReason) ?? 'moved',
        endOfSession: last.rescheduledMode === 'end_of_session',
      });
    }
    chains.push(toChain(hops));
  }

  // Lessons that replace each other in a circle, and what lies beyond the longest chain.
  const restants = lessons.filter(({ id }) => !used.has(id));
  return [...chains, ...restants.map((lesson) => toChain([firstHop(lesson)]))].sort((a, b) =>
    a.initial.date < b.initial.date ? -1 : Number(a.initial.date > b.initial.date),
  );
}
