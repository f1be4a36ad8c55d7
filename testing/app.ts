/** The modules that a simulated page loads, each page its own copy of them. */
export { jetonAcces } from '../src/core/client/access-token';
export { storedUserId } from '../src/core/client/stored-sign-in';
export { enregistrerLangue, lireLangueDuCompte } from '../src/l10n/shell/langue-du-compte';
export { createSignIn } from '../src/core/auth/sign-in';
export { backendClient } from '../src/core/backend-client';
export { ecritureImmediate, lectureImmediate } from '../src/core/client/write-now';
export { bootOfflineSync, flushOutbox } from '../src/core/offline/replay';
export { idbCount } from '../src/core/offline/offline-store';
export { readOutbox } from '../src/core/offline/outbox';
export { setDedupeOwner } from '../src/core/cache/owner';
export { trueNow } from '../src/core/time/true-time';
export { getCoursesInRange } from '../src/core/lessons/courses-service';
export { fetchUserNotifications, markAllNotificationsRead } from '../src/core/notifications/notifications-service';
export { fetchMyChildren } from '../src/core/parents/parent-service';
export { confirmerCours } from '../src/tracking/validation/confirm-lesson';
export { lireLecon } from '../src/tracking/validation/lesson-to-confirm';
export { createCourseReport } from '../src/support/reports/course-report-service';
