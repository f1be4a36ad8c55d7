/** What each of these screens watches; other screens name their tables themselves. */
export const REALTIME_TABLES_STUDENTS = [
  'profiles',
  'sessions',
  'session_students',
  'payments',
  'subscriptions',
] as const;

/**
 * Spread into FEED_TABLES below, as are the other three lists, so adding a name here also widens
 * that set. Names that stand in several lists, such as 'sessions', are kept once by the Set.
 */
export const REALTIME_TABLES_VALIDATIONS = ['courses', 'sessions', 'session_students', 'daily_tracking'] as const;

export const REALTIME_TABLES_PAYMENTS = [
  'payments',
  'sessions',
  'subscriptions',
  'subscription_change_requests',
] as const;

/**
 * 'teacher_salary_payments' is a table of its own: a change in 'payments' does not concern a
 * screen that watches only this list. `as const` makes the list readonly for the type checker.
 */
export const REALTIME_TABLES_SALARY = [
  'salary_periods',
  'teacher_salary_snapshots',
  'courses',
  'sessions',
  'session_students',
  'daily_tracking',
  'profiles',
  'teacher_salary_payments',
  'teacher_salary_adjustments',
  'teacher_loans',
] as const;

/** The tables whose changes the backend's feed publishes. */
export const FEED_TABLES: ReadonlySet<string> = new Set([
  ...REALTIME_TABLES_STUDENTS,
  ...REALTIME_TABLES_VALIDATIONS,
  ...REALTIME_TABLES_PAYMENTS,
  ...REALTIME_TABLES_SALARY,
  'book_assignments',
  'book_homework_submissions',
  'book_homeworks',
  'books',
  'corrected_exams',
  'course_reports',
  'library_folders',
  'prayer_change_requests',
  'rattrapage_requests',
  'session_pause_requests',
  'session_slot_change_requests',
  'session_stop_requests',
  'student_evaluations',
  'support_messages',
  'support_threads',
  'teacher_absence_requests',
]);
