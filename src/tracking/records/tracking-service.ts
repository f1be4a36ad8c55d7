import { backendClient } from '../../core/backend-client';
import { dedupeFetch } from '../../core/cache/query-cache';
import type { Row } from '../../core/client/database';
import { type Failure, refusal } from '../../core/client/failure';
import { newUuid, type QueryResult, type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { lectureImmediate, rowsNow, writeNow } from '../../core/client/write-now';
import { tellOfRow, writeAndTell } from '../../core/notifications/kept-notices';
import { sameValue } from '../../core/offline/merge';
import { trueNow } from '../../core/time/true-time';
import type { TrackingData } from './tracking-record';
import { mapTemplate, type TemplateRow, type TrackingTemplate } from './tracking-template';

/** What the teacher has written of one lesson. */
export interface DailyTracking {
  id: string;
  courseId: string;
  /** Null: of the whole class. */
  studentId: string | null;
  templateId: string | null;
  data: TrackingData;
  createdBy: string;
  createdAt: string;
  updatedAt: string;
  /** The family has opened it since it was last written. */
  isRead: boolean;
  readAt: string | null;
}

export function mapTracking(row: Row<'daily_tracking'>): DailyTracking {
  return {
    id: row.id,
    courseId: row.course_id,
    studentId: row.student_id || null,
    templateId: row.template_id,
    data: typeof row.data === 'object' && row.data !== null ? (row.data as TrackingData) : {},
    createdBy: row.created_by,
    createdAt: row.created_at,
    updatedAt: row.updated_at,
    isRead: row.is_read === true,
    readAt: row.read_at || null,
  };
}

export type Attendance = 'present' | 'absent_justified' | 'absent_unjustified';

/** Whether one student of a group was there, also where that is so. */
export interface CourseStudentAbsence {
  id: string;
  studentId: string;
  status: Attendance;
  reason: string | null;
}

export type SaveResult = { success: true; id: string } | Failure;

const suivis = () => backendClient.from('daily_tracking');
const presences = () => backendClient.from('course_student_absences');

// --- Templates

/** All templates, also those no longer in use, in the office's order. Rejects when they could not be read. */
export function fetchTemplates(): Promise<TrackingTemplate[]> {
  return dedupeFetch('tracking-templates', async () => {
    const rows = await lignesOuEchec<TemplateRow>(
      backendClient.from('tracking_templates').select('*').order('display_order'),
    );
    return rows.map(mapTemplate);
  });
}

/** The template for the lessons of a subject: the first that names it, else the default one. */
export function findTemplateForSubject(
  templates: readonly TrackingTemplate[],
  subject: string | null | undefined,
): TrackingTemplate | null {
  const matiere = (subject ?? '').toLowerCase();
  const nomme = ({ subjectMatch }: TrackingTemplate) => {
    try {
      return new RegExp(subjectMatch, 'i').test(matiere);
    } catch {
      return matiere.includes(subjectMatch.toLowerCase()); // the office has typed a word, not a pattern
    }
  };
  const actifs = templates.filter((modele) => modele.isActive);
  return (
    actifs.find((modele) => !modele.isDefault && nomme(modele)) ?? actifs.find((modele) => modele.isDefault) ?? null
  );
}

// --- What is stored of one lesson. A save rests on it: it is what the backend says now, or the read fails.

/** The whole class's tracking of a lesson and those of single students. */
export async function fetchCourseTrackings(courseId: string): Promise<DailyTracking[]> {
  return (await rowsNow(suivis().select('*').eq('course_id', courseId))).map(mapTracking);
}

export async function fetchCourseAbsences(courseId: string): Promise<CourseStudentAbsence[]> {
  const rows = await rowsNow(presences().select('id, student_id, status, reason').eq('course_id', courseId));
  return rows.map(({ student_id, ...row }) => ({ ...row, studentId: student_id }));
}

// --- Saving, now or not at all

/** A row of a lesson: its class's, or one student's. */
interface Ecriture {
  ajouter: (id: string, updated_at: string) => Promise<QueryResult>;
  /** Gives what it has changed. */
  changer: (id: string, updated_at: string) => Promise<QueryResult<{ id: string }[] | null>>;
  /** The row that stands in the same place. */
  trouver: () => PromiseLike<{ data: { id: string }[] | null }>;
  /** Somebody hears of the row: sends the write along with the notice. */
  annoncer?: (id: string, updated_at: string, ecrire: () => Promise<SaveResult>) => Promise<SaveResult>;
}

/** Puts a row in the place of the one that is there. One that somebody else has added meanwhile is the same row. */
async function poser(ecriture: Ecriture, stockee?: string): Promise<SaveResult> {
  const { ajouter, changer, trouver, annoncer = (_id, _le, ecrire) => ecrire() } = ecriture;
  const updated_at = new Date(trueNow()).toISOString();
  const id = stockee ?? newUuid();
  const posee = await annoncer(id, updated_at, async () => {
    const ecrite = await (stockee ? changer(id, updated_at) : ajouter(id, updated_at));
    if (!ecrite.success) return ecrite;
    const changee = !stockee || (Array.isArray(ecrite.data) && ecrite.data.length > 0);
    return changee ? { success: true, id } : refusal('');
  });
  if (posee.success || stockee || posee.code !== 'duplicate') return posee;
  const { data } = await trouver();
  return data?.[0] ? poser(ecriture, data[0].id) : posee;
}

/** The family hears of each tracking that was written, whatever happens on the way. */
const annoncerSuivi: Ecriture['annoncer'] = (id, updated_at, ecrire) =>
  writeAndTell(
    { table: 'daily_tracking', id, updated_at },
    { path: '/api/notify/new-tracking', body: { trackingId: id } },
    ecrire,
  );

interface TrackingToSave {
  courseId: string;
  /** None: of the whole class. */
  studentId?: string | null;
  templateId: string | null;
  data: TrackingData;
  actorId: string;
  /** Nobody is told, and it isn't new to anybody. */
  silent?: boolean;
}

/**
 * Stores a tracking in place of `stored`, which the caller has just read, and lets the family know. One that says the
 * same already stays as it is, and nobody hears of it twice.
 */
export async function saveTracking(tracking: TrackingToSave, stored: DailyTracking | null): Promise<SaveResult> {
  const { courseId, studentId, templateId, data, actorId, silent } = tracking;
  if (stored && stored.templateId === templateId && sameValue(stored.data, data)) {
    tellOfRow(stored.id);
    return { success: true, id: stored.id };
  }
  const contenu = { template_id: templateId, data, is_read: silent === true, read_at: null };
  const creation = { course_id: courseId, student_id: studentId || null, created_by: actorId };
  const ecriture: Ecriture = {
    ajouter: (id, updated_at) => writeNow(suivis().insert({ id, ...creation, ...contenu, updated_at })),
    changer: (id, updated_at) =>
      writeNow(
        suivis()
          .update({ ...contenu, updated_at })
          .eq('id', id)
          .select('id'),
      ),
    trouver: () => {
      const duCours = suivis().select('id').eq('course_id', courseId);
      return lectureImmediate(studentId ? duCours.eq('student_id', studentId) : duCours.is('student_id', null));
    },
    annoncer: silent ? undefined : annoncerSuivi,
  };
  return poser(ecriture, stored?.id);
}

interface AttendanceToSave {
  courseId: string;
  studentId: string;
  status: Attendance;
  declaredBy: string;
}

/** Stores whether a student of a group was there. An absence that was known already keeps its reason. */
export async function saveStudentAbsence(
  { courseId, studentId, status, declaredBy }: AttendanceToSave,
  stored: CourseStudentAbsence | null,
): Promise<SaveResult> {
  if (stored?.status === status) return { success: true, id: stored.id };
  const place = { course_id: courseId, student_id: studentId };
  const contenu = { status, reason: null, declared_by: declaredBy };
  const ecriture: Ecriture = {
    ajouter: (id, updated_at) => writeNow(presences().insert({ id, ...place, ...contenu, updated_at })),
    changer: (id, updated_at) =>
      writeNow(
        presences()
          .update({ ...contenu, updated_at })
          .eq('id', id)
          .select('id'),
      ),
    trouver: () => lectureImmediate(presences().select('id').match(place)),
  };
  return poser(ecriture, stored?.id);
}

/** The user's own mark; without network it waits. */
export async function markTrackingRead(trackingId: string, read = true): Promise<Result> {
  const marque = { is_read: read, read_at: read ? new Date(trueNow()).toISOString() : null };
  return safeQuery(suivis().update(marque).eq('id', trackingId));
}
