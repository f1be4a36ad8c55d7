/** What each of these screens watches; other screens name their tables themselves. */
export const REALTIME_TABLES_STUDENTS = ['profiles', 'sessions', 'session_students', 'payments', 'subscriptions'];

export const REALTIME_TABLES_VALIDATIONS = ['courses', 'sessions', 'session_students', 'daily_tracking'];

export const REALTIME_TABLES_PAYMENTS = ['payments', 'sessions', 'subscriptions', 'subscription_change_requests'];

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
];
