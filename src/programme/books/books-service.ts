import { backendClient, isMissingColumnError } from '../../core/backend-client';
import { dedupeFetch, invalidateDedupe } from '../../core/cache/query-cache';
import { Failed, failureOf } from '../../core/client/failure';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { rowsNow, writeNow } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { estOuverte } from '../../core/sessions/session-states';
import { fetchStudentSessions } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';
import { urlTelechargement } from '../../l10n/exams';

export type BookKind = 'manual' | 'test';

/** A document of the centre's catalogue: the office keeps it, the app only reads it. */
export interface Book {
  id: string;
  title: string;
  description: string | null;
  category: string | null;
  level: string | null;
  kind: BookKind;
  coverUrl: string | null;
  downloadUrl: string | null;
  uploadedBy: string | null;
  createdAt: string;
  updatedAt: string;
  pageCount: number | null;
  folderId: string | null;
  instituteId: string | null;
}

export interface CatalogueBook extends Book {
  assignedStudentIds: string[];
  assignedCount: number;
}

export interface StudentBook extends Book {
  assignmentId: string;
  /** The student's own mark. */
  isRead: boolean;
  readAt: string | null;
}

interface KindRow {
  kind?: string | null;
  category?: string | null;
}

export interface BookRow extends KindRow {
  id: string;
  title: string;
  description: string | null;
  level?: string | null;
  cover_url: string | null;
  download_url: string | null;
  uploaded_by: string | null;
  created_at: string;
  updated_at: string;
  page_count?: number | null;
  folder_id?: string | null;
  institute_id?: string | null;
}

/** Rows that don't say it are told by their category. */
export function bookKind({ kind, category }: KindRow): BookKind {
  if (kind === 'test' || kind === 'manual') return kind;
  return /exam|امتحان|اختبار/i.test(category ?? '') ? 'test' : 'manual';
}

export function mapBook(row: BookRow): Book {
  return {
    id: row.id,
    title: row.title,
    description: row.description,
    category: row.category ?? null,
    level: row.level ?? null,
    kind: bookKind(row),
    coverUrl: row.cover_url,
    downloadUrl: row.download_url,
    uploadedBy: row.uploaded_by,
    createdAt: row.created_at,
    updatedAt: row.updated_at,
    pageCount: row.page_count ?? null,
    folderId: row.folder_id ?? null,
    instituteId: row.institute_id ?? null,
  };
}

/** To be called after each write of books and of who has them. */
export function invalidateBooksCache(): void {
  invalidateDedupe('books:*');
}

/** The address that saves the file in place of showing it. */
export function examDownloadUrl(url: string | null | undefined): string | null {
  return urlTelechargement(url, '') || null;
}

// --- Reading

const COLONNES = 'id, title, description, category, cover_url, download_url, uploaded_by, created_at, updated_at';
/** Older backends lack these. */
const COLONNES_RECENTES = 'level, kind, page_count, folder_id, institute_id';

async function lireCatalogue(): Promise<CatalogueBook[]> {
  const livresTries = () => backendClient.from('books');
  const recents = { ascending: false };
  const reponse = await livresTries().select(`${COLONNES}, ${COLONNES_RECENTES}`).order('created_at', recents);
  const livres = await lignesOuEchec<BookRow>(
    isMissingColumnError(reponse.error)
      ? livresTries().select(COLONNES).order('created_at', recents)
      : Promise.resolve(reponse),
  );
  const attributions = await parTranches(
    livres.map(({ id }) => id),
    (ids) => lignesAnnexes(backendClient.from('book_assignments').select('book_id, student_id').in('book_id', ids)),
  );
  const eleves = new Map<string, string[]>(livres.map(({ id }) => [id, []]));
  for (const { book_id, student_id } of attributions) eleves.get(book_id)?.push(student_id);
  return livres.map((livre) => {
    const assignedStudentIds = eleves.get(livre.id)!;
    return { ...mapBook(livre), assignedStudentIds, assignedCount: assignedStudentIds.length };
  });
}

/** The whole catalogue, the newest first, with the students who have each book. Rejects when it could not be read. */
export function fetchAllBooks(): Promise<CatalogueBook[]> {
  return dedupeFetch('books:all', lireCatalogue);
}

/** The books that a student was given, the latest first. Rejects when they could not be read. */
export async function fetchStudentBooks(studentId: string): Promise<StudentBook[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('book_assignments')
      .select('id, book_id, is_read, read_at, books(*)')
      .eq('student_id', studentId)
      .order('assigned_at', { ascending: false }),
  );
  return rows.flatMap(({ id, is_read, read_at, books }) =>
    books ? [{ ...mapBook(books), assignmentId: id, isRead: is_read === true, readAt: read_at }] : [],
  );
}

// --- Giving

/**
 * Gives a book to a student; one that the student has already stays as it is. With a test the student also gets an exam
 * to hand in, unless `openTestLoop` is off; when that fails, giving it again makes what is missing.
 */
export async function assignBookToStudent(
  bookId: string,
  studentId: string,
  assignedBy: string,
  { openTestLoop = true } = {},
): Promise<Result> {
  const don = backendClient
    .from('book_assignments')
    .upsert(
      { book_id: bookId, student_id: studentId, assigned_by: assignedBy },
      { onConflict: 'book_id,student_id', ignoreDuplicates: true },
    );
  const resultat = await writeNow(don);
  if (!resultat.success) {
    const donne = await rowInSpite(resultat, () =>
      backendClient.from('book_assignments').select('id').eq('book_id', bookId).eq('student_id', studentId),
    );
    if (!donne) return resultat;
  }
  invalidateBooksCache();
  if (!openTestLoop) return { success: true };
  return openBookTestLoop(bookId, studentId, assignedBy).then(() => ({ success: true }), failureOf);
}

/** Rejects, and makes no exam, when it can't read whether there has to be one. */
async function openBookTestLoop(bookId: string, studentId: string, assignedBy: string): Promise<void> {
  const [attribution] = await rowsNow(
    backendClient.from('book_assignments').select('id, books(*)').eq('book_id', bookId).eq('student_id', studentId),
  );
  const livre = attribution?.books;
  if (!livre || bookKind(livre) !== 'test') return;
  const examens = await rowsNow(
    backendClient.from('book_homeworks').select('id').eq('book_id', bookId).eq('student_id', studentId).limit(1),
  );
  if (examens.length > 0) return;

  const sessions = await fetchStudentSessions(studentId);
  const enCours = sessions.find(estOuverte);
  const { id } = attribution; // two people who give the test at once make one exam
  const examen = backendClient.from('book_homeworks').insert({
    id,
    book_id: bookId,
    student_id: studentId,
    teacher_id: enCours?.teacher_id ?? null,
    created_by: assignedBy,
    title: livre.title,
    subject: livre.category || null,
    kind: 'examen',
  });
  const avis = userNotice(studentId, {
    category: 'course',
    severity: 'info',
    title: '📝 Nouveau test à faire',
    body: `${livre.title} — télécharge le sujet, puis rends ta copie.`,
    link: withFocus('/my-exams', bookId),
    metadata: withFocusMeta({ kind: 'test_assigned', book_id: bookId }, bookId, 'book'),
  });
  const cree = await writeAndTell({ table: 'book_homeworks', id }, avis, () => writeNow(examen));
  if (!cree.success) throw new Failed(cree);
}

/** The student's own mark; without network it waits. */
export async function markBookAsRead(assignmentId: string, isRead: boolean): Promise<Result> {
  const marque = { is_read: isRead, read_at: isRead ? new Date(trueNow()).toISOString() : null };
  const resultat = await safeQuery(backendClient.from('book_assignments').update(marque).eq('id', assignmentId));
  if (resultat.success) invalidateBooksCache();
  return resultat;
}
