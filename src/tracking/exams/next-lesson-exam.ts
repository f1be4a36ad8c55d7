import { backendClient } from '../../core/backend-client';
import { Failed, type Failure, failureOf } from '../../core/client/failure';
import { distincts } from '../../core/client/read-rows';
import { rowsNow, writeNow } from '../../core/client/write-now';
import { officeTaskNotice, userNotice } from '../../core/notifications/create-notifications';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { tell, writeAndTell } from '../../core/notifications/kept-notices';
import { trueNow } from '../../core/time/true-time';
import { libelleExamen, messageExamenPrevu, type PartieExamen } from '../../l10n/exams';
import { assignBookToStudent, fetchAllBooks, invalidateBooksCache } from '../../programme/books/books-service';
import { programLevelLabel } from '../../programme/levels/program-levels';

/** The paper of an exam: a test among the student's books. */
export interface ExamDocument {
  id: string;
  title: string;
  /** Not made for this level. */
  generic: boolean;
}

/** Gives the student the exam paper of a level. Null when the catalogue has none; rejects when it could not be asked. */
export async function assignExamForLevel(studentId: string, level: number | string): Promise<ExamDocument | null> {
  const niveau = level === '' ? NaN : Number(level);
  if (!studentId || !Number.isFinite(niveau)) return null;
  const donne = await writeNow(
    backendClient.rpc('rpc_assign_exam_for_level', { p_student: studentId, p_level: niveau }),
  );
  if (!donne.success) throw new Failed(donne);
  const [sujet] = [donne.data].flat() as ({ book_id?: string; book_title?: string; is_generic?: boolean } | null)[];
  if (!sujet?.book_id) return null;
  return { id: sujet.book_id, title: sujet.book_title ?? '', generic: sujet.is_generic === true };
}

export interface NextCourseExam {
  /** One for all tries to plan this exam. */
  id: string;
  studentId: string;
  teacherId: string;
  /** The lesson at which it is sat. */
  courseId: string;
  courseAt: string;
  /** Whom its copy is for, where that isn't the teacher who plans it. */
  receiverId?: string | null;
  /** The start of the lesson that is being confirmed. */
  since: string;
  subject: string;
  /** On the centre's scale. */
  level: number | string;
  examPart?: PartieExamen | null;
  examProgram?: string | null;
  /** The paper that the teacher has chosen; else the catalogue's for the level. */
  bookId?: string | null;
  bookTitle?: string | null;
  title?: string | null;
}

async function donnerLeSujet(examen: NextCourseExam): Promise<ExamDocument | null> {
  const { studentId, teacherId, level, bookId, bookTitle } = examen;
  if (!bookId) return assignExamForLevel(studentId, level);
  const donne = await assignBookToStudent(bookId, studentId, teacherId, { openTestLoop: false });
  if (!donne.success) throw new Failed(donne);
  return { id: bookId, title: bookTitle ?? '', generic: false };
}

/**
 * Whether it was planned in another way since the lesson that is being confirmed began: from another phone, or part by
 * part before the lesson's record asks for an exam of the level.
 */
async function estDejaPrevu(examen: NextCourseExam): Promise<boolean> {
  const { id, studentId, courseId, level, examPart, bookId, since } = examen;
  const autres = backendClient
    .from('book_homeworks')
    .select('exam_part, book_id')
    .match({ student_id: studentId, course_id: courseId, kind: 'examen', exam_level: String(level) })
    .gte('created_at', since)
    .neq('id', id);
  const prevus = await rowsNow(autres);
  return prevus.some(({ exam_part, book_id }) => !examPart || (exam_part === examPart && book_id === bookId));
}

type ExamResult = { success: true; assignedBookTitle: string | null } | Failure;

/**
 * Plans a level's exam for a lesson: gives its paper and tells the student. Where there is no paper the exam is planned
 * without, and the office is told; without network nothing is planned.
 */
export async function scheduleNextCourseExam(examen: NextCourseExam): Promise<ExamResult> {
  const { id, studentId, teacherId, level, examPart = null } = examen;
  const niveau = programLevelLabel(level, 'fr');
  let sujet: ExamDocument | null = null;
  try {
    if (await estDejaPrevu(examen)) return { success: true, assignedBookTitle: null };
  } catch (erreur) {
    return failureOf(erreur);
  }
  try {
    sujet = await donnerLeSujet(examen);
  } catch (erreur) {
    const echec = failureOf(erreur);
    if (echec.code === 'no_answer') return echec;
  }

  const { titre, corps } = messageExamenPrevu(libelleExamen(Number(level), examPart) || niveau);
  const message = userNotice(studentId, {
    category: 'course',
    title: titre,
    body: corps,
    link: withFocus('/fr/my-exams', sujet?.id),
    metadata: withFocusMeta(null, sujet?.id, 'book'),
  });
  // After the last lesson it is set for that one, until the next is known: the student hears of it all the same.
  const avis = { ...message, about: new Date(Math.max(Date.parse(examen.courseAt), trueNow())).toISOString() };
  const cree = await writeAndTell({ table: 'book_homeworks', id }, avis, () =>
    writeNow(
      backendClient.from('book_homeworks').insert({
        id,
        book_id: sujet?.id ?? null,
        title: examen.title || `Examen — ${niveau}`,
        // Translated for display only when it stands there word for word.
        instructions: sujet
          ? `Préparez « ${sujet.title} » pour votre prochain cours. Le document est dans vos manuels.`
          : 'Préparez cet examen pour votre prochain cours.',
        created_by: teacherId,
        teacher_id: examen.receiverId || teacherId,
        student_id: studentId,
        course_id: examen.courseId,
        subject: examen.subject,
        course_at: examen.courseAt,
        kind: 'examen',
        exam_program: examen.examProgram || null,
        exam_level: String(level),
        exam_part: examPart,
      }),
    ),
  );
  if (!cree.success) return cree;
  invalidateBooksCache();
  if (!sujet) {
    await tell(
      officeTaskNotice(null, {
        category: 'system',
        severity: 'warning',
        title: "Sujet d'examen manquant",
        body: `Un examen de ${niveau} a été programmé, mais aucun document de ce niveau n'existe dans « Manuels et tests ». L'élève n'a rien reçu.`,
        link: '/fr/books',
      }),
    );
  }
  return { success: true, assignedBookTitle: sujet?.title ?? null };
}

/** Gives a student the books of the next stage, and tells of those that were given. `failed`: may be given again. */
export async function assignNextCourseBooks({
  studentId,
  teacherId,
  bookIds,
}: {
  studentId: string;
  teacherId: string;
  bookIds: readonly (string | null | undefined)[];
}): Promise<{ assigned: number; failed: { id: string; error: string }[] }> {
  const donnes: string[] = [];
  const failed: { id: string; error: string }[] = [];
  for (const id of studentId ? distincts(bookIds) : []) {
    const donne = await assignBookToStudent(id, studentId, teacherId);
    if (donne.success) donnes.push(id);
    else failed.push({ id, error: donne.error });
  }
  const [premier] = donnes;
  if (!premier) return { assigned: 0, failed };
  const catalogue = await fetchAllBooks().catch(() => []);
  const titres = donnes.flatMap((id) => catalogue.find((livre) => livre.id === id)?.title ?? []);
  await tell(
    userNotice(studentId, {
      category: 'course',
      title: 'Nouveaux manuels',
      body:
        titres.length > 0
          ? `Votre professeur vous a attribué : ${titres.join(' · ')}.`
          : 'Votre professeur vous a attribué de nouveaux manuels.',
      link: withFocus('/fr/my-books', premier),
      metadata: withFocusMeta(null, premier, 'book'),
    }),
  );
  return { assigned: donnes.length, failed };
}
