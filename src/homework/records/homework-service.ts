import { backendClient } from '../../core/backend-client';
import type { Changes, NewRow, Row } from '../../core/client/database';
import { refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { distincts, lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { readNow, writeNow } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import { type Metadata, withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { type ToldRow, writeAndTell } from '../../core/notifications/kept-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { s } from '../../l10n/counts';
import { heureDeRemise, memeInstant, receptionDe } from './answers';
import { pageAddresses } from './corrected-exams';
import {
  type AnsweredRow,
  type BookHomework,
  type HomeworkAttachment,
  type HomeworkKind,
  type HomeworkSubmission,
  homeworkKind,
  parseHomeworkAttachments,
  type StudentHomework,
  type SubmissionRow,
  submittedFiles,
  WITH_RETURNS,
} from './homework';

// --- Reading

const homeworks = () => backendClient.from('book_homeworks');
const submissions = () => backendClient.from('book_homework_submissions');

function mapHomework(row: Row<'book_homeworks'>): BookHomework {
  return {
    id: row.id,
    bookId: row.book_id,
    title: row.title,
    instructions: row.instructions,
    deadline: row.deadline,
    createdBy: row.created_by,
    createdAt: row.created_at,
    teacherId: row.teacher_id,
    studentId: row.student_id,
    pageFrom: row.page_from,
    pageTo: row.page_to,
    courseId: row.course_id,
    courseAt: row.course_at,
    subject: row.subject,
    kind: homeworkKind(row.kind),
    attachments: parseHomeworkAttachments(row.attachments),
    examProgram: row.exam_program ?? null,
    examLevel: row.exam_level ?? null,
    examPart: row.exam_part ?? null,
  };
}

export function mapSubmission(row: AnsweredRow): HomeworkSubmission {
  const [returned] = row.corrected_exams.toSorted((a, b) => Date.parse(b.sent_at) - Date.parse(a.sent_at));
  return {
    id: row.id,
    content: row.content,
    attachmentUrl: row.attachment_url,
    attachmentUrls: submittedFiles(row),
    submittedAt: row.submitted_at,
    reviewedAt: row.reviewed_at,
    reviewedBy: row.reviewed_by,
    reviewerNote: row.reviewer_note,
    reviewerAttachmentUrl: row.reviewer_attachment_url,
    returnedAt: returned?.sent_at ?? null,
    returnedUrl: pageAddresses(returned?.photo_urls)[0] ?? null,
    receptionStatus: receptionDe(row),
    receptionAt: row.reception_at,
    score: row.score,
  };
}

/**
 * All homework and exams of a student with what was handed in for them, the newest first. Rejects when either could not
 * be read: work that is done would look open.
 */
export async function fetchStudentHomeworks(studentId: string): Promise<StudentHomework[]> {
  const rows = await lignesOuEchec(
    homeworks().select('*').eq('student_id', studentId).order('created_at', { ascending: false }),
  );
  const [livres, remises] = await Promise.all([
    parTranches(
      rows.map(({ book_id }) => book_id),
      (ids) => lignesAnnexes(backendClient.from('books').select('id, title, download_url').in('id', ids)),
    ),
    parTranches(
      rows.map(({ id }) => id),
      (ids) => lignesOuEchec(submissions().select(WITH_RETURNS).eq('student_id', studentId).in('homework_id', ids)),
    ),
  ]);
  const livreDe = new Map(livres.map((livre) => [livre.id, livre]));
  const remiseDe = new Map(remises.map((remise) => [remise.homework_id, remise]));
  return rows.map((row): StudentHomework => {
    const livre = livreDe.get(row.book_id ?? '');
    const remise = remiseDe.get(row.id);
    return {
      ...mapHomework(row),
      bookTitle: livre?.title ?? '',
      bookDownloadUrl: livre?.download_url ?? null,
      mySubmission: remise ? mapSubmission(remise) : null,
    };
  });
}

/** One of the teacher's own sends. */
export interface TeacherSend {
  id: string;
  kind: HomeworkKind;
  title: string;
  studentId: string;
  createdAt: string;
  deadline: string | null;
  attachments: HomeworkAttachment[];
  /** Whether something was handed in for it. */
  rendu: boolean;
}

/** What a teacher has given to students by hand, the latest first. Rejects when it could not be read. */
export async function fetchEnvoisProfesseur(teacherId: string, limit = 15): Promise<TeacherSend[]> {
  const envois = await lignesOuEchec(
    homeworks()
      .select('id, kind, title, student_id, created_at, deadline, attachments')
      .eq('created_by', teacherId)
      .eq('teacher_id', teacherId)
      .not('student_id', 'is', null)
      .order('created_at', { ascending: false })
      .limit(limit),
  );
  const remises = await parTranches(
    envois.map(({ id }) => id),
    (ids) => lignesOuEchec(submissions().select('homework_id').in('homework_id', ids)),
  );
  const rendus = new Set(remises.map(({ homework_id }) => homework_id));
  return envois.map((row) => ({
    id: row.id,
    kind: homeworkKind(row.kind),
    title: row.title,
    studentId: row.student_id ?? '',
    createdAt: row.created_at,
    deadline: row.deadline,
    attachments: parseHomeworkAttachments(row.attachments),
    rendu: rendus.has(row.id),
  }));
}

// --- Giving

/** A notice about one homework, which its link leads to. */
export function homeworkNotice(homeworkId: string, path: string, title: string, body: string, metadata: Metadata) {
  return {
    category: 'course',
    severity: 'info',
    title,
    body,
    link: withFocus(path, homeworkId),
    metadata: withFocusMeta(metadata, homeworkId, 'homework'),
  };
}

export interface NewBookHomework {
  /** One for all tries of one form. */
  id: string;
  title: string;
  createdBy: string;
  teacherId?: string | null;
  studentId?: string | null;
  bookId?: string | null;
  instructions?: string | null;
  deadline?: string | null;
  pageFrom?: number | null;
  pageTo?: number | null;
  courseId?: string | null;
  subject?: string | null;
  courseAt?: string | null;
  kind?: HomeworkKind;
  attachments?: HomeworkAttachment[];
}

/** "Fiche 12 (pages 3 à 5) — 2 fichiers de votre professeur" */
function annonce({ title, pageFrom, pageTo, attachments = [] }: NewBookHomework): string {
  const pages = pageFrom && pageTo ? ` (pages ${pageFrom} à ${pageTo})` : pageFrom ? ` (page ${pageFrom})` : '';
  const nombre = attachments.length;
  return `${title}${pages}${nombre > 0 ? ` — ${nombre} fichier${s(nombre)} de votre professeur` : ''}`;
}

/** A teacher gives homework or an exam; the student is told. */
export async function createBookHomework(homework: NewBookHomework): Promise<Result> {
  const { id, studentId, kind = 'devoir', bookId = null } = homework;
  const ecrire = () =>
    writeNow(
      homeworks().insert({
        id,
        book_id: bookId || null,
        title: homework.title,
        instructions: homework.instructions || null,
        deadline: homework.deadline || null,
        created_by: homework.createdBy,
        teacher_id: homework.teacherId || null,
        student_id: studentId || null,
        page_from: homework.pageFrom ?? null,
        page_to: homework.pageTo ?? null,
        course_id: homework.courseId || null,
        subject: homework.subject || null,
        course_at: homework.courseAt || null,
        kind,
        attachments: homework.attachments ?? [],
      }),
    );
  const [page, titre] = kind === 'examen' ? ['/my-exams', 'Nouvel examen'] : ['/my-homework', 'Nouveau devoir'];
  const avis = homeworkNotice(id, page, titre, annonce(homework), { homeworkId: id, bookId, kind: 'homework' });
  const cree = await (studentId
    ? writeAndTell({ table: 'book_homeworks', id, student_id: studentId }, userNotice(studentId, avis), ecrire)
    : ecrire());
  if (!cree.success) return cree;
  if (studentId) window.dispatchEvent(new Event('requests-changed'));
  return { success: true };
}

export interface NewStudentHomework {
  /** One for all tries of one form. */
  id: string;
  studentId: string;
  teacherId: string;
  courseId: string;
  subject: string;
  courseAt: string;
  title: string;
  kind?: HomeworkKind;
}

/** A student begins a hand-in of the own accord; `submitHomework` then adds the pages, and tells the teacher. */
export async function createStudentHomework(homework: NewStudentHomework): Promise<Result> {
  const { id, studentId, kind = 'devoir' } = homework;
  const cree = await writeNow(
    homeworks().insert({
      id,
      book_id: null,
      title: homework.title,
      created_by: studentId,
      teacher_id: homework.teacherId,
      student_id: studentId,
      course_id: homework.courseId,
      subject: homework.subject,
      course_at: homework.courseAt,
      kind,
    }),
  );
  if (!cree.success) return cree;
  window.dispatchEvent(new Event('requests-changed'));
  return { success: true };
}

// --- Handing in

export interface HandIn {
  homework: Pick<BookHomework, 'id' | 'title' | 'teacherId' | 'courseId'>;
  studentId: string;
  /** The stored addresses of all pages, in their order. */
  pages: readonly string[];
  /** The pages with which the form began. */
  before?: readonly string[];
  /** When it was first tried: one instant for all tries of one form. */
  at: string;
}

/**
 * Hands in the pages as they stand in the form, and tells the teacher. What came from another phone since the form was
 * opened stays, behind them; also while this one is on its way: it is then sent again, once.
 */
export async function submitHomework(handIn: HandIn): Promise<Result> {
  const remis = await essayerRemise(handIn);
  const depassee = !remis.success && ['duplicate', 'changed'].includes(remis.code);
  return depassee ? essayerRemise(handIn) : remis;
}

async function essayerRemise({ homework, studentId, pages, before = [], at }: HandIn): Promise<Result> {
  const { id, title, teacherId, courseId } = homework;
  const remise = () => submissions().select(WITH_RETURNS).eq('homework_id', id).eq('student_id', studentId);
  const lue = await readNow(remise());
  if (!lue.success) return lue;
  const [avant] = lue.data ?? [];
  const retours = avant?.corrected_exams.map(({ sent_at }) => sent_at) ?? [];
  const submitted_at = heureDeRemise(at, [avant?.reception_at, avant?.reviewed_at, ...retours]);
  const autreFormulaire = avant && !memeInstant(avant.submitted_at, submitted_at);
  const venues = autreFormulaire ? submittedFiles(avant).filter((page) => !before.includes(page)) : [];
  const files = distincts([...pages, ...venues]);

  const ligne = { homework_id: id, student_id: studentId, attachment_url: files[0] ?? null, submitted_at };
  const ecrire = (valeurs: NewRow<'book_homework_submissions'>): Promise<Result> =>
    avant ? changeHandIn(avant, valeurs) : writeNow(submissions().insert(valeurs));
  async function remettre(): Promise<Result> {
    let remis = await ecrire({ ...ligne, attachment_urls: files.length > 0 ? files : null });
    // An older backend keeps one file: with more, the others would be lost.
    if (!remis.success && remis.code === 'missing_column' && files.length <= 1) {
      remis = await ecrire(ligne);
    }
    if (remis.success) return { success: true };
    const arrivee = await rowInSpite(remis, () =>
      remise().eq('submitted_at', submitted_at).eq('attachment_url', files[0]!),
    );
    return arrivee ? { success: true } : remis;
  }

  const metadata = { homeworkId: id, courseId, kind: 'homework_received' };
  const avis = homeworkNotice(id, '/homework', '📚 واجب جديد مُستلم', title, metadata);
  const row: ToldRow = { table: 'book_homework_submissions', homework_id: id, student_id: studentId, submitted_at };
  return teacherId ? writeAndTell(row, userNotice(teacherId, avis), remettre) : remettre();
}

/** Pages, a reception or a review have come since it was read. */
export const HAND_IN_CHANGED = refusal(enFrancais('Ce travail a été modifié entre-temps.', 'gone'), 'changed');

/**
 * Writes over a hand-in as it was just read, and over nothing else: on a slow line, pages may arrive after another phone's,
 * or after an answer that knows nothing of them.
 */
export async function changeHandIn(
  read: SubmissionRow,
  changes: Changes<'book_homework_submissions'>,
): Promise<Result> {
  const { id, submitted_at, reviewed_at, reception_at } = read;
  const written = await writeNow(
    submissions()
      .update(changes)
      .match({ id, submitted_at })
      .filter('reviewed_at', reviewed_at ? 'eq' : 'is', reviewed_at)
      .filter('reception_at', reception_at ? 'eq' : 'is', reception_at)
      .select('id'),
  );
  if (!written.success) return written;
  return written.data?.length ? { success: true } : HAND_IN_CHANGED;
}
