/** The modules that a simulated page loads, each page its own copy of them. */
export { jetonAcces } from '../../auth/session';
export { storedUserId } from '../../auth/stored-session';
export { createSignIn } from '../../auth/sign-in';
export { backendClient } from '../../client/backend-client';
export { ecritureImmediate } from '../../client/write-now';
export { bootOfflineSync, flushOutbox } from '../replay';
export { readOutbox } from '../outbox';
export { setDedupeOwner } from '../../cache/query-cache';
export { getCoursesInRangeOrThrow } from '../../lessons/courses-service';
export { fetchUserNotificationsOrThrow } from '../../notifications/notifications-service';
export { fetchMyChildrenOrThrow } from '../../parents/parent-service';
