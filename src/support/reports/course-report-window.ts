import type { Course } from '../../core/lessons/course';
import { trueNow } from '../../core/time/true-time';

/** A problem can be reported from so many minutes after a lesson's start until so many hours after its end. */
export const REPORT_OPENS_AFTER_MIN = 15;
export const REPORT_CLOSES_AFTER_H = 24;

const MINUTE = 60_000;
const HEURE = 60 * MINUTE;

export interface CourseReportWindow {
  endsAt: Date;
  opensAt: Date;
  closesAt: Date;
}

/** Null when the start can't be read. */
export function courseReportWindow(
  start: string | Date | null | undefined,
  durationMin: number | null | undefined,
): CourseReportWindow | null {
  const debut = start ? new Date(start).getTime() : Number.NaN;
  if (Number.isNaN(debut)) return null;
  const fin = debut + (durationMin && durationMin > 0 ? durationMin : 60) * MINUTE;
  return {
    endsAt: new Date(fin),
    opensAt: new Date(debut + REPORT_OPENS_AFTER_MIN * MINUTE),
    closesAt: new Date(fin + REPORT_CLOSES_AFTER_H * HEURE),
  };
}

export type CourseReportState = 'superseded' | 'too_early' | 'open' | 'closed';

/** A lesson that was cancelled or moved is reported on the one that replaced it. */
export function courseReportState(
  start: string | Date | null | undefined,
  durationMin: number | null | undefined,
  now = new Date(trueNow()),
  status?: Course['status'] | null,
): CourseReportState {
  if (status === 'cancelled' || status === 'reported') return 'superseded';
  const fenetre = courseReportWindow(start, durationMin);
  if (!fenetre || now >= fenetre.closesAt) return 'closed';
  return now < fenetre.opensAt ? 'too_early' : 'open';
}

/** The lessons that can be reported now, the latest first. */
export function reportableCourses<C extends Pick<Course, 'date' | 'durationMin' | 'status'>>(
  courses: readonly C[],
  now = new Date(trueNow()),
): C[] {
  return courses
    .filter((c) => courseReportState(c.date, c.durationMin, now, c.status) === 'open')
    .sort((a, b) => Date.parse(b.date) - Date.parse(a.date));
}
