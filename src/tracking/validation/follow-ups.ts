import { backendClient } from '../../core/backend-client';
import { failureOf } from '../../core/client/failure';
import { draftKey, draftKeys, forgetDraft, keepDraft, readDraft } from '../../core/client/kept-drafts';
import { newUuid } from '../../core/client/query';
import { distincts } from '../../core/client/read-rows';
import { rowsNow } from '../../core/client/write-now';
import type { Course } from '../../core/lessons/course';
import { lireSuivi } from '../../programme/panel/fiche-preparation';
import type { SuiviLecture } from '../editors/suivi-lecture';
import { assignNextCourseBooks, scheduleNextCourseExam } from '../exams/next-lesson-exam';
import { fetchNextSessionLesson } from '../exams/next-session-lesson';
import type { TrackingData } from '../records/tracking-record';
import type { Membre } from './validation-rules';

interface ExamenDemande {
  /** One for all tries. */
  id: string;
  level: string;
  examProgram?: string | null;
  bookId: string | null;
  bookTitle: string | null;
}

/** What a reading programme's record asks for once its lesson is confirmed: an exam, or the books of the next stage. */
export interface Suite {
  eleve: Membre;
  examen?: ExamenDemande;
  livres?: readonly string[];
}
export type SuiteManquee = Suite & { error: string };

/** For each student who was there. */
export function suitesDuSuivi(data: TrackingData, eleves: readonly Membre[]): Suite[] {
  const { sections, exam_done, exam_next } = data as SuiviLecture;
  const level = sections?.exam_next ? exam_next?.level : null;
  const suivants =
    sections?.exam_done && exam_done?.result === 'reussi'
      ? [exam_done.next_text_book_id, exam_done.next_rules_book_id]
      : [];
  const autres = Array.isArray(data.extra_doc_ids) ? (data.extra_doc_ids as string[]) : [];
  const livres = distincts([...suivants, ...autres]);
  const examen = (): ExamenDemande => ({
    id: newUuid(),
    level: String(level),
    examProgram: lireSuivi(data).cursus,
    bookId: exam_next?.book_id ?? null,
    bookTitle: exam_next?.book_title ?? null,
  });
  return eleves.flatMap((eleve) => [
    ...(level ? [{ eleve, examen: examen() }] : []),
    ...(livres.length > 0 ? [{ eleve, livres }] : []),
  ]);
}

/** Sees to each in turn, and gives those that failed: they can be handed in again. */
export async function donnerLesSuites(
  cours: Course,
  teacherId: string,
  suites: readonly Suite[],
): Promise<SuiteManquee[]> {
  const manquees: SuiteManquee[] = [];
  for (const [rang, { eleve, examen, livres }] of suites.entries()) {
    // Nobody hears twice of what is seen to, should the phone end the app now.
    garderLesSuites(cours, [...manquees, ...suites.slice(rang)]);
    const error = examen && (await prevoirExamen(cours, teacherId, eleve.id, examen));
    if (error) manquees.push({ eleve, examen, error });
    if (!livres) continue;
    const { failed } = await assignNextCourseBooks({ studentId: eleve.id, teacherId, bookIds: livres });
    if (failed[0]) manquees.push({ eleve, livres: failed.map(({ id }) => id), error: failed[0].error });
  }
  return manquees;
}

async function prevoirExamen(
  { id, date, subject }: Course,
  teacherId: string,
  studentId: string,
  examen: ExamenDemande,
): Promise<string | null> {
  try {
    const prochain = await fetchNextSessionLesson(id);
    const lecon = { courseId: prochain?.id ?? id, courseAt: prochain?.date ?? date, receiverId: prochain?.teacherId };
    const res = await scheduleNextCourseExam({ studentId, teacherId, subject, since: date, ...lecon, ...examen });
    return res.success ? null : res.error || '?';
  } catch (echec) {
    return failureOf(echec).error || '?';
  }
}

// --- When the phone ends the app between the confirmation and what follows it

const PREFIXE = 'follow-ups:';

interface Gardees {
  cours: Course;
  suites: readonly Suite[];
}

/** Before the lesson is confirmed, in place of what an earlier try has asked for. */
export function garderLesSuites(cours: Course, suites: readonly Suite[]): void {
  if (suites.length === 0) return oublierLesSuites(cours);
  keepDraft(draftKey(PREFIXE + cours.id), { cours, suites } satisfies Gardees);
}

/** They are seen to, or the teacher knows that they are not. */
export function oublierLesSuites({ id }: Pick<Course, 'id'>): void {
  forgetDraft(draftKey(PREFIXE + id));
}

/** Sees to what earlier runs of the app have left, of lessons that were confirmed. Rejects when that can't be read. */
export async function reprendreLesSuites(teacherId: string): Promise<void> {
  for (const cle of draftKeys(PREFIXE)) {
    const { cours, suites = [] } = readDraft<Gardees>(cle) ?? {};
    if (!cours) continue;
    const lecture = backendClient.from('courses').select('status').eq('id', cours.id);
    const [lu] = await rowsNow(lecture);
    const manquees = lu?.status === 'done' ? await donnerLesSuites(cours, teacherId, suites) : [];
    garderLesSuites(cours, manquees);
  }
}
