/*
 * Merges a teacher's prayer-change and absence requests into one sorted list, and filters that
 * list for the tabs of a screen. Filtering works on the list already fetched and keeps its order.
 */
import { fetchMyAbsenceRequests, type TeacherAbsenceRequest } from '../absences/teacher-absence-service';
import {
  fetchTeacherPendingRequests,
  fetchTeacherRecentDecidedRequests,
  type PrayerChangeRequest,
} from '../prayer-times/prayer-change-requests';

export type TeacherRequestItem = PrayerChangeRequest | TeacherAbsenceRequest;

const DECIDED_FOR_DAYS = 60;

/** What waits comes first, then the newest. Rejects when any of it could not be read. */
export async function fetchTeacherRequests(teacherId: string): Promise<TeacherRequestItem[]> {
  const lists = await Promise.all([
    fetchTeacherPendingRequests(teacherId),
    fetchTeacherRecentDecidedRequests(teacherId, DECIDED_FOR_DAYS),
    fetchMyAbsenceRequests(teacherId),
  ]);
  const waits = ({ status }: TeacherRequestItem) => Number(status === 'pending');
  // Number(true) is 1, so a pending b against a decided a gives 1 and b moves ahead. Equal waits
  // give 0, and the later createdAt then decides.
  return lists.flat().sort((a, b) => waits(b) - waits(a) || Date.parse(b.createdAt) - Date.parse(a.createdAt));
}

export const REQUEST_TABS = ['all', 'pending', 'decided'] as const;
export type RequestTab = (typeof REQUEST_TABS)[number];

export function requestsUnder(tab: RequestTab, requests: readonly TeacherRequestItem[]): TeacherRequestItem[] {
  return requests.filter(({ status }) => tab === 'all' || (status === 'pending') === (tab === 'pending'));
}
