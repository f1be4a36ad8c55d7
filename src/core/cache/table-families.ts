/** Which key families a write to a table drops. */
export const TABLE_CACHE_PREFIXES: Record<string, readonly string[]> = {
  course_reports: ['reports:', 'reports-count:'],
  rattrapage_requests: ['rattrapages:', 'courses:'],
  session_pause_requests: ['pauses:', 'sessions:', 'courses:'],
  prayer_change_requests: ['prayer:'],
  subscriptions: ['subscriptions:', 'sessions:'],
  subscription_change_requests: ['subscriptions:'],
  support_threads: ['threads:', 'support:'],
  support_messages: ['threads:', 'support:'],
  support_settings: ['support-settings'],
  payments: ['payments:', 'sessions:'],
  courses: ['courses:', 'sessions:'],
  sessions: ['sessions:', 'courses:', 'students:'],
  session_students: ['sessions:', 'courses:', 'students:'],
  daily_tracking: ['tracking:', 'courses:'],
  teacher_absence_requests: ['absences:', 'courses:'],
  teacher_availability: ['teachers:', 'availability:'],
  registration_requests: ['registration-requests:'],
  site_content: ['site_content:'],
  profiles: ['students:', 'teachers:', 'profiles:'],
  notifications: ['notifications:'],
};

/** Dropped when a database function has written, or queued writes were sent. */
export const ALL_TABLES_PREFIXES: readonly string[] = [
  'courses:',
  'sessions:',
  'students:',
  'teachers:',
  'payments:',
  'subscriptions:',
  'rattrapages:',
  'absences:',
  'reports:',
  'pauses:',
  'tracking:',
];
