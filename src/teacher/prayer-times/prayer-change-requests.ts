import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { type Failure, refusal } from '../../core/client/failure';
import { lignesOuEchec } from '../../core/client/read-rows';
import { readNow, writeNow } from '../../core/client/write-now';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { trueNow } from '../../core/time/true-time';
import type { PrayerKey } from '../../sessions/slots/prayer-times';

/** A teacher's request to move one of the daily prayers. Its times are those of the Paris clock: "17:05". */
export interface PrayerChangeRequest {
  id: string;
  kind: 'prayer';
  prayer: PrayerKey;
  currentTime: string | null;
  proposedTime: string;
  proposedDuration: number | null;
  reason: string | null;
  status: string;
  createdAt: string;
  officeNote: string | null;
}

interface NewPrayerChange {
  /** The same for all tries to ask for the same. */
  id: string;
  teacherId: string;
  prayer: PrayerKey;
  currentTime: string;
  currentDuration: number;
  proposedTime: string;
  proposedDuration: number;
  reason: string;
}

const requests = () => backendClient.from('prayer_change_requests');

/** Refused as a "duplicate" while another request for this prayer waits, also one that an earlier try has made. */
export async function createPrayerChangeRequest(
  asked: NewPrayerChange,
): Promise<{ success: true; id: string } | Failure> {
  const { id, teacherId, prayer, proposedTime } = asked;
  const others = await readNow(
    requests()
      .select('id')
      .eq('teacher_id', teacherId)
      .eq('prayer', prayer)
      .eq('status', 'pending')
      .neq('id', id)
      .limit(1),
  );
  if (!others.success) return others;
  if (others.data?.length) return refusal('', 'duplicate') as Failure;

  const notice = requestNotice({
    requestType: 'prayer_change',
    teacherId,
    requestId: id,
    focusId: id,
    summary: `Demande modif horaire prière (${prayer}) → ${proposedTime}`,
  });
  const written = await writeAndTell({ table: 'prayer_change_requests', id }, notice, () =>
    writeNow(
      requests().insert({
        id,
        teacher_id: teacherId,
        prayer,
        previous_time: asked.currentTime || null,
        previous_duration: asked.currentDuration || null,
        proposed_time: proposedTime,
        proposed_duration: asked.proposedDuration || null,
        reason: asked.reason.trim() || null,
      }),
    ),
  );
  if (!written.success) return written;
  window.dispatchEvent(new Event('requests-changed'));
  return { success: true, id };
}

function mapRequest(row: Row<'prayer_change_requests'>): PrayerChangeRequest {
  return {
    id: row.id,
    kind: 'prayer',
    prayer: row.prayer as PrayerKey, // the table takes no other
    currentTime: row.previous_time,
    proposedTime: row.proposed_time,
    proposedDuration: row.proposed_duration,
    reason: row.reason,
    status: row.status,
    createdAt: row.created_at,
    officeNote: row.review_note,
  };
}

const newestOf = (teacherId: string) =>
  requests().select('*').eq('teacher_id', teacherId).order('created_at', { ascending: false });

/** The newest first. Rejects when they could not be read. */
export async function fetchTeacherPendingRequests(teacherId: string): Promise<PrayerChangeRequest[]> {
  return (await lignesOuEchec(newestOf(teacherId).eq('status', 'pending'))).map(mapRequest);
}

/**
 * The newest ten decisions, as far as they were asked for within so many days. Rejects when they could not be read. The
 * days aren't asked of the backend: without network, the device knows an answer by its address.
 */
export async function fetchTeacherRecentDecidedRequests(
  teacherId: string,
  days: number,
): Promise<PrayerChangeRequest[]> {
  const since = new Date(trueNow());
  since.setDate(since.getDate() - days);
  const decided = await lignesOuEchec(newestOf(teacherId).neq('status', 'pending').limit(10));
  return decided.filter(({ created_at }) => Date.parse(created_at) >= since.getTime()).map(mapRequest);
}
