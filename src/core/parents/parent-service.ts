/*
 * Reads a parent's children with their figures, and sends and lists the requests to have a child
 * added. The children come from the site's answer if it has one, else from the tables, else from
 * the last answer of the site stored on the device. On the way through the tables, rows are
 * gathered for all children at once, split by child and turned into figures by `bilanEnfant`,
 * which reads nothing itself. A request to add a child is written together with a notice to the
 * office, and both carry the id that the caller chose.
 */
import { backendClient } from '../backend-client';
import { dedupeFetch } from '../cache/query-cache';
import { askSite } from '../client/ask-site';
import type { Row } from '../client/database';
import { Failed, refusal } from '../client/failure';
import { type Result, safeQuery } from '../client/query';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../client/read-rows';
import { enFrancais } from '../client/refusals';
import { storedUserId } from '../client/stored-sign-in';
import { writeNow } from '../client/write-now';
import { compteEnAssiduite } from '../lessons/attendance';
import type { CourseRow } from '../lessons/course';
import { studentSessionIds } from '../lessons/courses-service';
import { officeTaskNotice } from '../notifications/create-notifications';
import { withFocus, withFocusMeta } from '../notifications/focus-links';
import { writeAndTell } from '../notifications/kept-notices';
import { cacheAnswer, getCachedAnswer } from '../offline/response-cache';
import { paymentState, type PaymentStatus } from '../sessions/payment-states';
import { jourParis } from '../time/paris';
import { trueNow } from '../time/true-time';

export interface ChildSummary {
  id: string;
  firstName: string;
  lastName: string;
  email: string;
  gender: string | null;
  relationship: string;
  isPrimary: boolean;
  activeSessions: number;
  totalCoursesDone: number;
  /**
   * Counts all courses of the child's sessions, those already done included.
   */
  totalCoursesPlanned: number;
  /** In percent, one decimal. */
  attendanceRate: number;
  /**
   * A number of instalments, not an amount.
   */
  unpaidPayments: number;
  lastCourseDate: string | null;
  /**
   * One decimal; null, not 0, when there is no usable score.
   */
  averageGrade: number | null;
}

// --- The children of a parent

const MY_CHILDREN = '/api/parent/my-children';

/** Rejects when the children could not be read and none are stored. */
export function fetchMyChildren(parentId: string): Promise<ChildSummary[]> {
  // `??` goes on to the tables for null alone: an empty list from the site is an answer and stays
  // one. The stored copy is asked for only after the tables have failed.
  return dedupeFetch(
    `students:children:${parentId}`,
    async () => (await childrenOfSite(parentId)) ?? childrenOfTables(parentId).catch(keptChildren(parentId)),
  );
}

/** Null when the site has no answer: the tables then tell. */
async function childrenOfSite(parentId: string): Promise<ChildSummary[] | null> {
  const { status, answer } = await askSite('POST', MY_CHILDREN);
  // A 200 is not enough: without `ok` and a real list the answer counts as none, and the caller
  // turns to the tables.
  if (status === 200 && answer.ok === true && Array.isArray(answer.children)) {
    // Someone else may have signed in while the site was answering, so the copy is stored only if
    // this parent is still the one on the device. Nothing waits for the storing. Path and parent
    // id are the key under which `keptChildren` looks.
    if (storedUserId() === parentId) void cacheAnswer(MY_CHILDREN, answer.children, parentId);
    return answer.children;
  }
  console.warn('[parent-service] my-children API:', status);
  return null;
}

/** As the site named them last: an update of the app takes all other copies of them away. */
const keptChildren = (parentId: string) => async (failure: unknown) => {
  const kept = await getCachedAnswer(MY_CHILDREN, parentId);
  // With no copy, the caller gets the failure of the tables. A stored empty list is a copy too,
  // and is given back.
  if (!kept) throw failure;
  return kept as ChildSummary[];
};

/**
 * The rows of one child, cut down to the columns that `bilanEnfant` needs, so that it can be
 * called with plain objects.
 */
export interface FaitsEnfant {
  sessions: Pick<Row<'sessions'>, 'id' | 'status'>[];
  cours: Pick<CourseRow, 'status' | 'absence_kind' | 'note' | 'course_date'>[];
  paiements: Pick<Row<'payments'>, 'status' | 'due_date'>[];
  evaluations: { score: number | string | null }[];
}

/**
 * Works in two rounds, because the sessions and courses can be asked for only once the session ids
 * of each child are known. Within a round the reads run side by side.
 */
async function childrenOfTables(parentId: string): Promise<ChildSummary[]> {
  const liens = await lignesOuEchec(
    backendClient.from('parent_children').select('child_id, relationship, is_primary').eq('parent_id', parentId),
  );
  if (liens.length === 0) return [];

  // From here on the ids of all children go into shared queries; the rows are handed out to each
  // child at the end.
  const ids = liens.map(({ child_id }) => child_id);
  const [profils, leurs, paiements, evaluations] = await Promise.all([
    lignesOuEchec(backendClient.from('profiles').select('id, first_name, last_name, email, gender').in('id', ids)),
    Promise.all(ids.map(async (id) => ({ id, sessions: await studentSessionIds(id) }))),
    lignesAnnexes(backendClient.from('payments').select('status, due_date, student_id').in('student_id', ids)),
    lignesAnnexes(backendClient.from('student_evaluations').select('score, student_id').in('student_id', ids)),
  ]);
  // One list for all the children, read slice by slice below; `leurs` still tells which session
  // belongs to whom.
  const toutes = leurs.flatMap(({ sessions }) => sessions);
  const [sessions, cours] = await Promise.all([
    parTranches(toutes, (tranche) =>
      lignesAnnexes(backendClient.from('sessions').select('id, status').in('id', tranche)),
    ),
    parTranches(toutes, (tranche) =>
      lignesAnnexes(
        backendClient
          .from('courses')
          .select('status, absence_kind, note, course_date, session_id')
          .in('session_id', tranche),
      ),
    ),
  ]);

  // The profiles lead, not the links: a linked child whose profile does not come back is left out
  // of the list.
  return profils.map((profil) => {
    const lien = liens.find(({ child_id }) => child_id === profil.id);
    // Two children may follow the same session; it then counts for each of them, as each has a
    // list of ids of their own.
    const siennes = leurs.find(({ id }) => id === profil.id)?.sessions ?? [];
    return {
      id: profil.id,
      firstName: profil.first_name ?? '',
      lastName: profil.last_name ?? '',
      email: profil.email ?? '',
      gender: profil.gender,
      relationship: lien?.relationship || 'parent',
      isPrimary: lien?.is_primary === true,
      ...bilanEnfant({
        sessions: sessions.filter(({ id }) => siennes.includes(id)),
        cours: cours.filter(({ session_id }) => session_id !== null && siennes.includes(session_id)),
        paiements: paiements.filter(({ student_id }) => student_id === profil.id),
        evaluations: evaluations.filter(({ student_id }) => student_id === profil.id),
      }),
    };
  });
}

/** The figures of one child. */
export function bilanEnfant(
  { sessions, cours, paiements, evaluations }: FaitsEnfant,
  maintenant = new Date(trueNow()),
) {
  // Done courses serve three figures: their count, the top of the attendance rate and the date of
  // the last course.
  const faits = cours.filter(({ status }) => status === 'done');
  // The bottom of the attendance rate: with 7 done and 9 that count, 7 / 9 × 1000 rounds to 778,
  // which gives 77.8. When none counts the rate is 0, which avoids a division by zero.
  const tenus = cours.filter(compteEnAssiduite);
  // Missing scores must go before the conversion, since `Number(null)` and `Number('')` are 0 and
  // would pull the average down. Text that is no number becomes NaN and goes after it. Scores of
  // "14", null and 15.5 leave two notes, whose mean 14.75 is shown as 14.8.
  const notes = evaluations
    .filter(({ score }) => score !== null && score !== '')
    .map(({ score }) => Number(score))
    .filter((note) => !Number.isNaN(note));
  // The day in Paris, not the device's, decides whether an instalment is late.
  const aujourdhui = jourParis(maintenant);
  return {
    activeSessions: sessions.filter(({ status }) => status === 'active').length,
    totalCoursesDone: faits.length,
    totalCoursesPlanned: cours.length,
    attendanceRate: tenus.length > 0 ? Math.round((faits.length / tenus.length) * 1000) / 10 : 0,
    unpaidPayments: paiements.filter(
      ({ status, due_date }) => paymentState(normalizePaymentStatus(status, due_date, aujourdhui)).unpaid,
    ).length,
    lastCourseDate: faits.length > 0 ? new Date(Math.max(...faits.map(debut))).toISOString() : null,
    averageGrade:
      notes.length > 0 ? Math.round((notes.reduce((somme, note) => somme + note, 0) / notes.length) * 10) / 10 : null,
  };
}

/**
 * In milliseconds, so that `Math.max` can find the latest course whatever the order of the rows.
 */
const debut = ({ course_date }: { course_date: string }) => Date.parse(course_date);

/** An open instalment is late from the day after it is due, a deferred one open from its day on. `aujourdhui`: in Paris. */
export function normalizePaymentStatus(
  status: PaymentStatus,
  dueDate: string | null,
  aujourdhui: string,
): PaymentStatus {
  // Only these two states depend on the calendar; any other is kept as stored.
  if (status !== 'pending' && status !== 'scheduled') return status;
  // The first ten characters are the day, whether the column holds a date or a full timestamp.
  const jour = dueDate?.slice(0, 10);
  // Days written year first sort as text in the order of time, so no date is parsed. Without a due
  // date the status stays as it is.
  if (!jour || jour > aujourdhui) return status;
  // Due on 2026-03-10, a "scheduled" instalment stays so on the 9th, is "pending" on the 10th and
  // "late" on the 11th.
  return jour < aujourdhui ? 'late' : 'pending';
}

// --- Asking the office to add a child

export interface ParentAddRequest {
  id: string;
  parentId: string;
  firstName: string;
  lastName: string;
  gender: string | null;
  birthDate: string | null;
  note: string | null;
  status: string;
  createdStudentId: string | null;
  handledAt: string | null;
  createdAt: string;
}

/** The newest first. Rejects when they can't be read. */
export async function fetchParentAddRequests(parentId: string): Promise<ParentAddRequest[]> {
  const reponse = await safeQuery(
    backendClient
      .from('parent_add_requests')
      .select('*')
      .eq('parent_id', parentId)
      .order('created_at', { ascending: false }),
  );
  // `safeQuery` reports a failure in its result, so it has to be thrown here to keep it apart from
  // an empty list.
  if (!reponse.success) throw new Failed(reponse);
  const rows: Row<'parent_add_requests'>[] = reponse.data ?? [];
  // An empty birth date or note becomes null, so that screens have one kind of "nothing" to test
  // for.
  return rows.map((row) => ({
    id: row.id,
    parentId: row.parent_id,
    firstName: row.first_name,
    lastName: row.last_name,
    gender: row.gender,
    birthDate: row.birth_date || null,
    note: row.note || null,
    status: row.status,
    createdStudentId: row.created_student_id,
    handledAt: row.handled_at,
    createdAt: row.created_at,
  }));
}

/**
 * What the form gives. The parent is not part of it: the id comes from the sign-in stored on the
 * device.
 */
export interface NewParentAddRequest {
  /** The same for all tries to send the same words. */
  id: string;
  firstName: string;
  lastName: string;
  /**
   * Anything but "male" or "female" is stored as null.
   */
  gender: string;
  birthDate?: string | null;
  note?: string | null;
}

/**
 * Gives a refusal in its result when nobody is signed in. Names and note are trimmed for the row,
 * and a note of blanks alone becomes null.
 */
export async function createParentAddRequest({
  id,
  firstName,
  lastName,
  gender,
  birthDate,
  note,
}: NewParentAddRequest): Promise<Result> {
  // Checked before the notice is built, so that without a sign-in neither the request nor its
  // notice goes out.
  const parentId = storedUserId();
  if (!parentId) return refusal(enFrancais('Session expirée. Reconnecte-toi.', 'signed_out'));
  // The link and the metadata name the request by the id its row will have, which is known before
  // the write.
  const avis = officeTaskNotice(gender, {
    category: 'request',
    severity: 'info',
    title: "Demande d'ajout d'étudiant (parent)",
    body: `${firstName} ${lastName}`,
    link: withFocus('/parent-management', id),
    metadata: withFocusMeta({ kind: 'parent_add_request', requestId: id }, id, 'parent_add_request'),
  });
  // "Sent" must be true: the request is made now or not at all.
  return writeAndTell({ table: 'parent_add_requests', id }, avis, () =>
    writeNow(
      backendClient.from('parent_add_requests').insert({
        id,
        parent_id: parentId,
        first_name: firstName.trim(),
        last_name: lastName.trim(),
        gender: gender === 'male' || gender === 'female' ? gender : null,
        birth_date: birthDate || null,
        note: note?.trim() || null,
      }),
    ),
  );
}
