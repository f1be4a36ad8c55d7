import type { Course } from './course';

export function getCoursesInRangeOrThrow(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  throw new Error('…');
}

export function getCoursesInRange(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  throw new Error('…');
}

export function fetchCoursesInRange(
  from: string,
  to: string,
  studentId?: string | null,
  teacherId?: string | null,
): Promise<Course[]> {
  throw new Error('…');
}

/** Whether two sessions of one subject have a student in common. */
export function sessionsShareStudent(sessionA: string, sessionB: string): Promise<boolean> {
  throw new Error('…');
}
