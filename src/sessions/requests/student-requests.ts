/*
 * Reads five families of requests from their tables, gives them one shape and writes their title
 * and facts in the reader's language. FAMILLES holds how each family is read and worded.
 * fetchStudentRequests runs them side by side through lireFamille, which adds lesson dates, and
 * mapRequest, which settles status and dates; it then sorts the list, looks up the sessions and
 * drops what does not concern the student. cancelStudentRequest relies on the family, kind,
 * session and `cancellable` flag set there.
 */
import { backendClient } from '../../core/backend-client';
import { refusal } from '../../core/client/failure';
import { jsonObject } from '../../core/client/json-object';
import type { Result } from '../../core/client/query';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { PLUS_ANNULABLE, withdrawRequest } from '../../core/sessions/withdraw-request';
import { trueNow } from '../../core/time/true-time';
import { heuresHebdo } from '../../core/time/weekly-times';
import { formatParisDay, formatShortDateTime } from '../../l10n/dates';
import type { Langue } from '../../l10n/langue';
import { jourDeFrance } from '../../l10n/time-zones';
import { ecrireHebdo } from '../../l10n/weekly-times';
import { cancelStudentChangeRequest } from '../../payments/subscriptions/subscriptions-service';
import { cancelPauseRequest } from '../pauses/pause-service';
import { cancelSlotChangeRequest } from '../slots/slot-change-service';
import { normalizeWeeklySlots } from '../slots/weekly-slots';
import { cancelSessionResumeRequest, cancelSessionStopRequest } from '../stops/session-stop-service';
import { normalizeRequestStatus, type RequestFamilyKey, type RequestStatus } from './request-families';
import { REQUEST_TEXTS } from './request-texts';

/**
 * What a row and a finished request share. The queries rename the columns of each table to these
 * names, as in `createdAt:created_at`, so that mapRequest needs no knowledge of the tables.
 */
interface Commun {
  id: string;
  /** In whose name it was asked. */
  student_id: string;
  /** The mode, type or kind that the family's table gives it. */
  kind?: string | null;
  /** The student's, as typed. */
  reason: string | null;
  /**
   * In a StudentRequest about a waiting resumption, this is when the resumption was asked for, if
   * that is known.
   */
  createdAt: string | null;
  /**
   * Null in a StudentRequest as long as a resumption waits, even if the pause itself was decided.
   */
  decidedAt: string | null;
  officeNote: string | null;
}

/** One request of a student, whatever it is about. */
export interface StudentRequest extends Commun {
  family: RequestFamilyKey;
  title: string;
  /** Its facts, a line each. */
  detail: string[];
  /**
   * Normalised by mapRequest; the word stored in the table stays in the row.
   */
  status: RequestStatus;
  /** The student can still take it back. */
  cancellable: boolean;
  /**
   * Null for a subscription, and for a lesson that was not found or has no session. A stop can't
   * be taken back without it.
   */
  sessionId: string | null;
  sessionRef: string | null;
  /** As stored. */
  subject: string | null;
}

/** A row of any family; each has some of the last columns. */
interface Row extends Commun {
  /**
   * As the table has it. 'resume_pending' is a word of its own here: it changes the title, the
   * dates and whether the request can be taken back.
   */
  status: string;
  /**
   * Read from the table for a pause, a stop or a slot change; lireFamille fills it in for a
   * lesson.
   */
  session_id?: string | null;
  original_course_id?: string | null;
  new_course_id?: string | null;
  /** Of the lesson concerned. */
  course_date?: string;
  requested_date?: string | null;
  request_data?: unknown;
  effective_at?: string | null;
  resume_requested_at?: string | null;
  expires_at?: string | null;
  current_slots?: unknown;
  requested_slots?: unknown;
  current_days_per_week?: number | null;
  requested_days_per_week?: number | null;
}

/**
 * For whom the texts are written. Only the slot changes use the zone.
 */
interface Lecteur {
  langue: Langue;
  /** The zone in which weekly times are written. */
  tz: string;
}

interface Famille {
  lire: (personnes: readonly string[]) => Promise<Row[]>;
  /** The title, then the facts that are known. */
  ecrire: (row: Row, lecteur: Lecteur) => [string, ...(string | null | undefined | false)[]];
}

/**
 * The keys also decide what fetchStudentRequests reads. A new family needs an entry here and a
 * case in cancelStudentRequest.
 */
const FAMILLES: Record<RequestFamilyKey, Famille> = {
  course_change: {
    lire: (personnes) =>
      lignesOuEchec(
        backendClient
          .from('rattrapage_requests')
          .select(
            'id, student_id, status, reason, kind:mode, createdAt:created_at, decidedAt:handled_at, officeNote:handled_note, original_course_id, new_course_id, requested_date',
          )
          .in('student_id', [...personnes]),
      ),
    // A fact that is missing leaves an empty or undefined entry, which mapRequest filters out. A
    // mode other than the two named, or none, counts as a reschedule.
    ecrire({ kind, course_date, requested_date }, { langue }) {
      const t = REQUEST_TEXTS[langue];
      return [
        kind === 'end_of_session' ? t.eos : kind === 'no_makeup' ? t.noMakeup : t.reschedule,
        course_date && t.aboutCourse(formatShortDateTime(course_date, langue)),
        requested_date && t.newDate(formatShortDateTime(requested_date, langue)),
      ];
    },
  },
  subscription: {
    lire: (personnes) =>
      lignesOuEchec(
        backendClient
          .from('subscription_change_requests')
          .select(
            'id, student_id, status, reason, kind:request_type, createdAt:created_at, decidedAt:reviewed_at, officeNote:review_note, request_data',
          )
          .in('student_id', [...personnes]),
      ),
    ecrire({ kind, request_data }, { langue }) {
      const t = REQUEST_TEXTS[langue];
      // Without a readable object all three are undefined, and the title stands alone.
      const { billing_day, new_plan_type, plan_type } = jsonObject(request_data) ?? {};
      // The new plan wins; `plan_type` serves only where the new one is null or absent.
      const formule = new_plan_type ?? plan_type;
      if (kind === 'cancellation') return [t.subCancel];
      // The day may be stored as text or as a number: "5" and 5 both give 5. An empty one or 0
      // adds no line.
      if (kind === 'billing_date_change')
        return [t.subBillingDate, !!billing_day && t.newBillingDay(Number(billing_day))];
      // Every remaining kind takes this title, but only a real frequency change names the plan.
      // 'monthly' passes true, any other plan false.
      return [t.subFrequency, kind === 'frequency_change' && !!formule && t.newFrequency(formule === 'monthly')];
    },
  },
  session_pause: {
    lire: (personnes) =>
      lignesOuEchec(
        backendClient
          .from('session_pause_requests')
          .select(
            'id, student_id, status, reason, createdAt:created_at, decidedAt:validated_at, officeNote:bureau_note, session_id, effective_at, expires_at, resume_requested_at',
          )
          .in('student_id', [...personnes]),
      ),
    // One row serves for the pause and for its resumption, so the stored status picks the title.
    ecrire({ status, effective_at, expires_at }, { langue }) {
      const t = REQUEST_TEXTS[langue];
      // Without a start there is no line about the window; with a start but no end, the open
      // wording is used.
      const [debut, fin] = [formatParisDay(effective_at, langue), formatParisDay(expires_at, langue)];
      return [
        status === 'resume_pending' ? t.resume : t.pause,
        debut && jourDeFrance(fin ? t.pauseWindow(debut, fin) : t.pauseWindowOpen(debut), langue),
      ];
    },
  },
  session_stop: {
    lire: (personnes) =>
      lignesOuEchec(
        backendClient
          .from('session_stop_requests')
          .select(
            'id, student_id, status, reason, kind, createdAt:requested_at, decidedAt:decided_at, officeNote:decision_reason, session_id',
          )
          .in('student_id', [...personnes]),
      ),
    ecrire({ kind }, { langue }) {
      const t = REQUEST_TEXTS[langue];
      return [kind === 'resume' ? t.renewalReactivation : t.stop];
    },
  },
  slot_change: {
    lire: (personnes) =>
      lignesOuEchec(
        backendClient
          .from('session_slot_change_requests')
          .select(
            'id, student_id, status, reason, kind, createdAt:created_at, decidedAt:decided_at, officeNote:decision_note, session_id, current_slots, requested_slots, current_days_per_week, requested_days_per_week',
          )
          .in('student_id', [...personnes]),
      ),
    ecrire(row, { langue, tz }) {
      const t = REQUEST_TEXTS[langue];
      // Weekly times are converted as of the day of the request, so that its text doesn't shift
      // with the clocks later: 18:00 in Paris is 18:00 in Algiers in winter, but 17:00 in summer.
      // Only a row without a date uses the present. No slots give '', and so no line.
      const ecrits = (creneaux: unknown) =>
        normalizeWeeklySlots(creneaux)
          .map((creneau) => ecrireHebdo(heuresHebdo(creneau, tz, new Date(row.createdAt ?? trueNow())), langue))
          .join(' · ');
      const actuels = ecrits(row.current_slots);
      const demandes = ecrits(row.requested_slots);
      // A number that is not known shows as '?', so 2 and null give "2" and "?"; a 0 would stay 0.
      const nombres = [row.current_days_per_week ?? '?', row.requested_days_per_week ?? '?'] as const;
      return [
        row.kind === 'frequency_change' ? t.perWeek(...nombres) : t.slotChange,
        actuels && t.currentSlots(actuels),
        demandes && t.requestedSlots(demandes),
      ];
    },
  },
};

/** The office sometimes closes these in words of its own. */
const CLOSES_AUTREMENT: readonly RequestFamilyKey[] = ['session_pause', 'session_stop', 'slot_change'];

function mapRequest(
  family: RequestFamilyKey,
  row: Row,
  lecteur: Lecteur,
): Omit<StudentRequest, 'sessionRef' | 'subject'> {
  // The default covers the pauses, whose query selects no kind.
  const { id, student_id, kind = null, reason, officeNote } = row;
  // What the office has handled was the pause; its resumption waits.
  const reprise = row.status === 'resume_pending';
  // The later date puts a resumption in the list where it was asked for, not where the pause was.
  // If it is missing, the date of the pause stands in.
  const createdAt = (reprise && row.resume_requested_at) || row.createdAt;
  const decidedAt = reprise ? null : row.decidedAt;
  // This takes the `decidedAt` from above, not the row's: the date on which the pause was handled
  // must not count as a decision on the resumption. The two families outside CLOSES_AUTREMENT pass
  // null, so their stored word alone counts.
  const status = normalizeRequestStatus(row.status, CLOSES_AUTREMENT.includes(family) ? decidedAt : null);
  // The first entry is the title, the rest are facts: a title, undefined and a date leave one line
  // of detail.
  const [title, ...detail] = FAMILLES[family].ecrire(row, lecteur);
  return {
    id,
    student_id,
    family,
    kind,
    title,
    detail: detail.filter((ligne) => typeof ligne === 'string' && ligne !== '') as string[],
    reason,
    status,
    createdAt,
    decidedAt,
    officeNote,
    // A resumption waits too, but can't be taken back.
    cancellable: family === 'session_pause' ? row.status === 'pending' : status === 'pending',
    sessionId: row.session_id ?? null,
  };
}

/** The rows of a family; those about a lesson learn its date and its session. */
async function lireFamille(family: RequestFamilyKey, personnes: readonly string[]): Promise<Row[]> {
  // Only lesson changes have an `original_course_id`. For the other families no lesson is found
  // below, and their rows come back unchanged.
  const rows = await FAMILLES[family].lire(personnes);
  const cours = await parTranches(
    rows.map(({ original_course_id }) => original_course_id),
    (ids) =>
      lignesAnnexes(backendClient.from('courses').select('id, session_id, course_date, original_date').in('id', ids)),
  );
  return rows.map((row) => {
    const { session_id, course_date, original_date } = cours.find(({ id }) => id === row.original_course_id) ?? {};
    // A lesson that moved itself has the new date by now; it was about the one for which it had been added.
    const avant = row.new_course_id === row.original_course_id ? original_date : course_date;
    // A lesson moved from 3 to 10 May has 10 May as `course_date` and 3 May as `original_date`;
    // the request then shows 3 May. Without an original date the current one is used.
    return session_id ? { ...row, session_id, course_date: avant ?? course_date } : row;
  });
}

/**
 * Everything that a student has asked the office for, the newest first. Rejects when a part could not be read. `personnes`:
 * for whom the user acts. What is asked for a session that two of them share is asked in the name of the one who pays.
 */
export async function fetchStudentRequests(
  studentId: string,
  lecteur: Lecteur,
  personnes: readonly string[] = [],
): Promise<StudentRequest[]> {
  const familles = Object.keys(FAMILLES) as RequestFamilyKey[];
  // One family that fails rejects the whole call, so a partial list is never returned as complete.
  const lues = await Promise.all(
    familles.map(async (family) => {
      // The student may also be among `personnes`; the set keeps each id once. This reads the
      // requests of all these people, and the filter at the end narrows them down.
      const rows = await lireFamille(family, [...new Set([studentId, ...personnes])]);
      return rows.map((row) => mapRequest(family, row, lecteur));
    }),
  );
  // Dates are compared as text, which follows time as long as they share one format. Requests
  // without a date go last.
  const demandes = lues.flat().sort((a, b) => (b.createdAt ?? '').localeCompare(a.createdAt ?? ''));
  const sessions = await parTranches(
    demandes.map(({ sessionId }) => sessionId),
    (ids) =>
      lignesAnnexes(
        backendClient
          .from('sessions')
          .select('id, ref, subject, student_id, session_students(student_id)')
          .in('id', ids),
      ),
  );
  return demandes.flatMap((demande) => {
    const session = sessions.find(({ id }) => id === demande.sessionId);
    // The request, the session and each enrolment all carry a `student_id`; one match is enough to
    // keep the request.
    const eleves = [demande, session, ...(session?.session_students ?? [])];
    // If A pays for a session shared with B, a pause asked in A's name also appears for B, through
    // the enrolments. A's subscription change has no session and is dropped from B's list.
    if (!eleves.some((un) => un?.student_id === studentId)) return [];
    return { ...demande, sessionRef: session?.ref ?? null, subject: session?.subject ?? null };
  });
}

/** Takes a request back, in the way of its family. */
export async function cancelStudentRequest(request: StudentRequest): Promise<Result> {
  const { id, family, kind, sessionId, cancellable } = request;
  // The flag was set when the list was read. A request that could not be taken back then is
  // refused before any call is made.
  if (!cancellable) return refusal(PLUS_ANNULABLE);
  switch (family) {
    case 'course_change':
      return withdrawRequest('rattrapage_requests', id);
    case 'subscription':
      return cancelStudentChangeRequest(id);
    case 'slot_change':
      return cancelSlotChangeRequest(id);
    case 'session_pause':
      return cancelPauseRequest(id);
    case 'session_stop':
      // Stops and resumptions are taken back by session, not by the request's own id, so nothing
      // can be done without one.
      if (!sessionId) return refusal(enFrancais('Session inconnue', 'gone'));
      return kind === 'resume' ? cancelSessionResumeRequest(sessionId) : cancelSessionStopRequest(sessionId);
  }
}
