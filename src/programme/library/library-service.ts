/*
 * Reads levels, books, folders, assignments and test attempts from the backend and turns their
 * rows into the shapes that the screens use. The reads go through lignesOuEchec and then a mapping
 * that settles missing values, so callers needn't know the column names. Recording an attempt is
 * the one write: it first looks for attempts saved elsewhere, then inserts, and reports failure in
 * its result.
 */
import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { readNow, writeNow } from '../../core/client/write-now';
import { type Overtaken, overtaken } from '../../core/offline/since-filled-in';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { buildFolderTree, type FolderTree } from './folder-tree';
import type { LevelTestAttempt } from './level-library';
import {
  type AssignmentRole,
  type LibraryBook,
  MAX_TENTATIVES,
  type ProgramLevel,
  type ProgramType,
  type TestType,
  testTypeOf,
} from './library-catalogue';

// The office fills these tables; what they may hold is checked there.

const textes = (valeur: unknown): string[] => (Array.isArray(valeur) ? valeur.map(String) : []);
/**
 * Accepts numbers that arrive as text: "14.5" becomes 14.5. The test is for null and undefined,
 * not for falsy values, so a score of 0 stays 0 and isn't taken for a missing one.
 */
const nombreOuNull = (valeur: number | string | null | undefined) =>
  valeur === null || valeur === undefined ? null : Number(valeur);

/**
 * A missing or empty cursus falls back to a default series, so that the level can still be found
 * under one. Modules that aren't an array become an empty list.
 */
function mapLevel(row: Row<'program_levels'>): ProgramLevel {
  return {
    id: row.id,
    programType: row.program_type,
    cursus: row.cursus || 'nuvrel',
    code: row.code,
    labelFr: row.label_fr,
    labelAr: row.label_ar,
    position: row.position ?? 0,
    scaleValue: nombreOuNull(row.scale_value),
    modules: textes(row.modules),
  };
}

/**
 * Any kind other than 'test' counts as a manual, and a missing is_primary as false. The null check
 * on translations is needed because typeof null is 'object'; without it, null would get through
 * where an object is expected.
 */
function mapLibraryBook(row: Row<'books'>): LibraryBook {
  const { translations } = row;
  return {
    id: row.id,
    title: row.title,
    description: row.description,
    kind: row.kind === 'test' ? 'test' : 'manual',
    programType: row.program_type,
    collection: row.collection,
    levelCodes: textes(row.level_codes),
    subject: row.subject,
    method: row.method,
    testType: row.test_type && testTypeOf(row.test_type),
    bookPart: row.book_part,
    attemptNo: nombreOuNull(row.attempt_no),
    docRole: row.doc_role,
    moduleLabel: row.module_label,
    lessonNo: nombreOuNull(row.lesson_no),
    pageLabel: row.page_label,
    isPrimary: row.is_primary === true,
    coverUrl: row.cover_url,
    downloadUrl: row.download_url,
    pageCount: row.page_count,
    category: row.category,
    createdAt: row.created_at,
    translations: typeof translations === 'object' && translations !== null ? translations : {},
  };
}

/** The levels in the order of their programmes. */
export async function fetchLevels(programType?: ProgramType): Promise<ProgramLevel[]> {
  // With a programType, the first ordering is a tie for all rows and position alone decides;
  // without one, the levels come grouped by programme.
  const tous = backendClient.from('program_levels').select('*');
  const lus = programType ? tous.eq('program_type', programType) : tous;
  const rows = await lignesOuEchec(lus.order('program_type').order('position'));
  return rows.map(mapLevel);
}

/** The library, or only its manuals or its test papers; the newest first. */
export async function fetchLibraryBooks(kind?: LibraryBook['kind']): Promise<LibraryBook[]> {
  // The filter compares the kind as stored, before mapLibraryBook settles it.
  const tous = backendClient.from('books').select('*');
  const lus = kind ? tous.eq('kind', kind) : tous;
  const rows = await lignesOuEchec(lus.order('created_at', { ascending: false }));
  return rows.map(mapLibraryBook);
}

/** The folders of the library with their books; rejects when either could not be read. */
export async function loadFolderTree(): Promise<FolderTree> {
  // The reads run side by side, and no tree is built from one of them alone. Columns are listed by
  // name here, so a new field of a folder or book must be added to the select as well as to the
  // mapping below.
  const [folders, books] = await Promise.all([
    lignesOuEchec(backendClient.from('library_folders').select('id, parent_id, name, position')),
    lignesOuEchec(backendClient.from('books').select('id, title, kind, folder_id, institute_id, download_url')),
  ]);
  // Neither read asks for an order, so the order on screen is the one that buildFolderTree gives.
  // A folder without a position counts as 0.
  return buildFolderTree(
    folders.map(({ id, parent_id, name, position }) => ({ id, parentId: parent_id, name, position: position ?? 0 })),
    books.map((row) => ({
      id: row.id,
      title: row.title,
      kind: row.kind === 'test' ? 'test' : 'manual',
      folderId: row.folder_id,
      instituteId: row.institute_id,
      downloadUrl: row.download_url,
    })),
  );
}

/** A book that a student was given. */
export interface BookAssignment {
  id: string;
  /**
   * A row stored without a role is given as 'main'.
   */
  role: AssignmentRole;
  /**
   * Null when the assignment came back without its book, so check it before use.
   */
  book: LibraryBook | null;
}

/**
 * The book is embedded in the same query through books(*), which saves a second read per
 * assignment.
 */
export async function fetchStudentAssignments(studentId: string): Promise<BookAssignment[]> {
  const rows = await lignesOuEchec<{ id: string; role: AssignmentRole | null; books: Row<'books'> | null }>(
    backendClient.from('book_assignments').select('id, role, books(*)').eq('student_id', studentId),
  );
  return rows.map(({ id, role, books }) => ({ id, role: role || 'main', book: books && mapLibraryBook(books) }));
}

/**
 * Sorted by the day taken, so two attempts of the same day come in no set order; use attemptNo to
 * tell them apart.
 */
export async function fetchAttempts(studentId: string): Promise<LevelTestAttempt[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('level_test_attempts')
      .select('*')
      .eq('student_id', studentId)
      .order('taken_at', { ascending: false }),
  );
  return rows.map((row) => ({
    id: row.id,
    studentId: row.student_id,
    bookId: row.book_id,
    programType: row.program_type,
    levelCode: row.level_code,
    testType: testTypeOf(row.test_type),
    attemptNo: row.attempt_no,
    takenAt: row.taken_at,
    score: nombreOuNull(row.score),
    passed: row.passed,
    teacherNote: row.teacher_note,
    createdAt: row.created_at,
  }));
}

export interface NewTestAttempt {
  /** One for all tries of one form, so that a lost answer can't use up the second attempt. */
  id: string;
  studentId: string;
  bookId: string;
  programType: ProgramType;
  levelCode: string;
  testType: TestType;
  /** Which one the form was opened for. */
  attemptNo: number;
  /** A day; without one, today in Paris. */
  takenAt?: string;
  /**
   * Null stands for no score and is stored as such; 0 is a real score.
   */
  score: number | null;
  /**
   * When left out, null is stored; false is kept as a failed test.
   */
  passed?: boolean | null;
  teacherNote?: string;
  actorId?: string | null;
}

/**
 * Given in place of the backend's own message when it refuses an attempt beyond the limit.
 */
const TROISIEME_REFUSEE = "Deux tentatives ont déjà été enregistrées pour ce test : aucune troisième n'est possible.";

/** An attempt that was marked on another device meanwhile. */
type AutreTentative = Pick<LevelTestAttempt, 'attemptNo' | 'score'>;

/**
 * Saved now or not at all: there are two attempts only, which the backend counts. One that another device has marked
 * meanwhile isn't marked again as the next.
 */
export async function recordTestAttempt(attempt: NewTestAttempt): Promise<Result | Overtaken<AutreTentative>> {
  // The attempt's own id is left out: if an earlier try was saved but its answer got lost, the
  // retry must not take that row for one from another device.
  const autres = await readNow(
    backendClient
      .from('level_test_attempts')
      .select('attempt_no, score')
      .match({ student_id: attempt.studentId, book_id: attempt.bookId })
      .neq('id', attempt.id)
      .order('attempt_no', { ascending: false }),
  );
  if (!autres.success) return autres;
  // The highest number comes first, so one row is enough. Without other attempts the number is 0,
  // which is below any attempt and lets the insert go ahead.
  const { attempt_no: attemptNo = 0, score = null } = autres.data?.[0] ?? {};
  // Take a maximum of two. If the form was opened for attempt 1 and 1 is already saved, 1 >= 1 and
  // 1 < 2, so the saved one is reported. Opened for 2 with 1 saved, the insert follows. With 2
  // saved, 2 < 2 fails and the insert is left for the backend to refuse.
  if (attemptNo >= attempt.attemptNo && attemptNo < MAX_TENTATIVES) {
    return overtaken({ attemptNo, score: nombreOuNull(score) });
  }
  // passed uses ?? because || would turn a failed test, false, into null. For the note and the
  // actor, || is meant to catch empty strings too, so a note of blanks is stored as null.
  const ligne = {
    id: attempt.id,
    student_id: attempt.studentId,
    book_id: attempt.bookId,
    program_type: attempt.programType,
    level_code: attempt.levelCode,
    test_type: attempt.testType, // without a number: the backend gives it
    taken_at: attempt.takenAt || jourParis(new Date(trueNow())),
    score: attempt.score,
    passed: attempt.passed ?? null,
    teacher_note: attempt.teacherNote?.trim() || null,
    recorded_by: attempt.actorId || null,
  };
  const res = await writeNow(backendClient.from('level_test_attempts').insert(ligne));
  if (res.success) return { success: true };
  // Matches the French wording of the backend's error. If that wording changes, the refusal is no
  // longer recognised and the result of the write is returned as it came.
  return /tentatives ont déjà/.test(res.error) ? refusal(TROISIEME_REFUSEE) : res;
}
