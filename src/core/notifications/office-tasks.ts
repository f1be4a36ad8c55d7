import { backendClient } from '../backend-client';
import { type Failure, refusal } from '../client/failure';
import { safeQuery } from '../client/query';

export const OFFICE_TASK_SCOPES = ['agents_male', 'agents_female', 'bureau'];

interface Task {
  taskKey: string | null;
  scope: string | null;
  status: string;
  handledBy: string | null;
}

/** A task that somebody else of the office has dealt with: an administrator doesn't see it. */
export function isHandledByAnother({ taskKey, scope, status, handledBy }: Task, viewerId: string): boolean {
  const officeTask = Boolean(taskKey) && OFFICE_TASK_SCOPES.includes(scope ?? '');
  return officeTask && ['done', 'cancelled'].includes(status) && Boolean(handledBy) && handledBy !== viewerId;
}

/** The opposite, as a filter of the backend. */
export function notHandledByAnother(viewerId: string): string {
  return [
    'task_key.is.null',
    'scope.is.null',
    `scope.not.in.(${OFFICE_TASK_SCOPES.join(',')})`,
    'status.is.null',
    'status.not.in.(done,cancelled)',
    'handled_by.is.null',
    `handled_by.eq.${viewerId}`,
  ].join(',');
}

// --- No screen calls these yet

export type NotificationStatus = 'pending' | 'in_progress' | 'done' | 'cancelled';

/** Moves an office task. */
export async function setNotificationStatus(
  id: string,
  status: NotificationStatus,
): Promise<{ success: true; affected: number } | Failure> {
  const moved = await safeQuery(
    backendClient.rpc('set_notification_task_status', { p_notification_id: id, p_status: status }),
  );
  if (!moved.success) return moved;
  const answer = (moved.data ?? {}) as { ok?: boolean; affected?: number; error?: string };
  if (answer.ok === false) return refusal(answer.error ?? '');
  return { success: true, affected: answer.affected ?? 0 };
}
