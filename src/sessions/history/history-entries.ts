/*
 * Defines the entry shape used by the history panel, and the rules that name and sort entries
 * without fetching anything. Labels fall back to the stored code, so an unfamiliar action or role
 * stays readable. Each entry falls into one category, for the tabs, and one period, for the
 * headings.
 */
import { AUDIT_ACTION_LABELS } from './audit-action-labels';
import type { HistoryDetails } from './history-details';

/** One thing that was done to a session, to a lesson or to a payment of it. */
export interface SessionHistoryEntry {
  id: string;
  actorRole: string;
  actorName: string;
  actionType: string;
  entityType: string;
  entityLabel: string | null;
  details: HistoryDetails | null;
  createdAt: string;
}

// --- Names

export function auditActionLabel(action: string, lang: string): string {
  // The empty array lets an unlisted action fall through to the words made from its code:
  // "lesson_moved" would read "Lesson moved". Languages other than English get the French label.
  const [fr, en] = AUDIT_ACTION_LABELS[action] ?? [];
  const words = action.replaceAll('_', ' ').trim();
  return (lang === 'en' ? en : fr) ?? words.charAt(0).toUpperCase() + words.slice(1);
}

const ROLES: Record<string, readonly [fr: string, en: string] | undefined> = {
  admin: ['Administrateur', 'Administrator'],
  agent_male: ['Secrétariat (hommes)', 'Secretariat (male)'],
  agent_female: ['Secrétariat (femmes)', 'Secretariat (female)'],
  teacher: ['Professeur', 'Teacher'],
  student: ['Étudiant', 'Student'],
  parent: ['Parent', 'Parent'],
  system: ['Action automatique', 'Automatic action'],
};

export function auditRoleLabel(role: string, lang: string): string {
  return ROLES[role]?.[lang === 'en' ? 1 : 0] ?? role;
}

// --- Groups

export type HistoryCategory = 'course_changes' | 'deletions' | 'session_changes' | 'payments';

export function historyCategory({ actionType, entityType }: SessionHistoryEntry): HistoryCategory {
  // Must come before the course_ test below, which would also match course_delete and leave the
  // deletions empty.
  if (actionType === 'course_delete') return 'deletions';
  if (entityType === 'payment' || actionType.startsWith('payment_')) return 'payments';
  if (entityType === 'course' || actionType.startsWith('course_')) return 'course_changes';
  return 'session_changes';
}

export type HistoryPeriod = 'today' | 'yesterday' | 'this_week' | 'earlier';

/** By the days of the device. */
export function historyPeriod(createdAt: string, maintenant: Date): HistoryPeriod {
  const date = new Date(createdAt);
  // The Date constructor carries a day of zero or less into the month before, so this holds at the
  // start of a month.
  const minuit = (joursAvant: number) =>
    new Date(maintenant.getFullYear(), maintenant.getMonth(), maintenant.getDate() - joursAvant);
  if (date >= minuit(0)) return 'today';
  if (date >= minuit(1)) return 'yesterday';
  // Seven days back, not the calendar week: on 10 March this reaches back to 3 March at midnight,
  // and 2 March is earlier.
  return date >= minuit(7) ? 'this_week' : 'earlier';
}
