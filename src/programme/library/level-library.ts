import type { AdvancedSubject, BookMethod } from '../catalogues/study-catalogues';
import type { LevelScale } from '../levels/study-programs';
import {
  DOC_ROLES,
  type DocRole,
  type LibraryBook,
  MAX_TENTATIVES,
  type ProgramLevel,
  type ProgramType,
  TEST_TYPES,
  type TestType,
} from './library-catalogue';

/** The books of one level, by what they are for. */
export interface LevelLibrary {
  level: ProgramLevel;
  docs: { role: DocRole; books: LibraryBook[] }[];
  tests: { type: TestType; books: LibraryBook[] }[];
  midTests: LibraryBook[];
  finalTests: LibraryBook[];
  total: number;
}

/** The books of one science of the advanced programme. */
export interface SubjectLibrary {
  subject: AdvancedSubject;
  byMethod: { method: BookMethod; books: LibraryBook[] }[];
  tests: LibraryBook[];
  total: number;
}

export interface LevelTestAttempt {
  id: string;
  studentId: string;
  bookId: string;
  programType: ProgramType;
  levelCode: string;
  testType: TestType;
  attemptNo: number;
  /** A day */
  takenAt: string;
  score: number | null;
  /** Null: not marked yet. */
  passed: boolean | null;
  teacherNote: string | null;
  createdAt: string;
}

export interface AttemptStatus {
  book: LibraryBook;
  attempts: LevelTestAttempt[];
  used: number;
  remaining: number;
  passed: boolean;
  /** Both attempts are used, and none has passed. */
  exhausted: boolean;
}

export interface LevelTestStatus {
  midDone: boolean;
  midPassed: boolean;
  finalDone: boolean;
  finalPassed: boolean;
  levelValidated: boolean;
}

const cles = <K extends string>(catalogue: Readonly<Record<K, unknown>>) => Object.keys(catalogue) as K[];
const estTest = ({ kind }: LibraryBook) => kind === 'test';
const estManuel = (book: LibraryBook) => !estTest(book);

/** A level outside the known series takes the books that belong to none. */
function booksOfLevel(level: ProgramLevel, books: readonly LibraryBook[], module?: string | null): LibraryBook[] {
  return books.filter(
    ({ levelCodes, programType, collection, moduleLabel }) =>
      levelCodes.includes(level.code) &&
      (programType ?? 'general') === level.programType &&
      (collection ?? (level.cursus === 'other' ? 'other' : null)) === level.cursus &&
      (!module || !moduleLabel || moduleLabel === module),
  );
}

function effectiveDocRole({ docRole, isPrimary }: LibraryBook): DocRole {
  if (!docRole) return isPrimary ? 'main' : 'word_table';
  return docRole === 'complementary' ? 'word_table' : docRole;
}

function compareByLessonNo(a: LibraryBook, b: LibraryBook): number {
  const [rangA, rangB] = [a.lessonNo ?? Infinity, b.lessonNo ?? Infinity];
  return rangA === rangB ? a.title.localeCompare(b.title) : rangA - rangB;
}

/** With one of the level's modules: its books, and those of no module. */
export function buildLevelLibrary(
  level: ProgramLevel,
  books: readonly LibraryBook[],
  module?: string | null,
): LevelLibrary {
  const duNiveau = booksOfLevel(level, books, module);
  const manuels = duNiveau.filter(estManuel);
  const tests = duNiveau.filter(estTest);
  return {
    level,
    docs: cles(DOC_ROLES).map((role) => {
      const duRole = manuels.filter((book) => effectiveDocRole(book) === role);
      return { role, books: role === 'word_table' ? duRole.sort(compareByLessonNo) : duRole };
    }),
    tests: cles(TEST_TYPES).map((type) => ({
      type,
      books: tests.filter(({ testType }) => (testType ?? 'final_level') === type),
    })),
    midTests: tests.filter(({ testType }) => testType === 'mid_level'),
    // A paper without a type stands among those of the level's end, but passes nobody.
    finalTests: tests.filter(({ testType }) => testType === 'final_level'),
    total: duNiveau.length,
  };
}

export function buildSubjectLibrary(subject: AdvancedSubject, books: readonly LibraryBook[]): SubjectLibrary {
  const siens = books.filter((book) => book.programType === 'avance' && book.subject === subject.key);
  return {
    subject,
    byMethod: subject.methods.map((method) => ({
      method,
      books: siens.filter((book) => estManuel(book) && book.method === method),
    })),
    tests: siens.filter(estTest),
    total: siens.length,
  };
}

/** An attempt that isn't marked yet counts as used. */
export function attemptStatus(book: LibraryBook, attempts: readonly LevelTestAttempt[]): AttemptStatus {
  const siennes = attempts.filter(({ bookId }) => bookId === book.id).sort((a, b) => a.attemptNo - b.attemptNo);
  const passed = siennes.some((attempt) => attempt.passed === true);
  const remaining = Math.max(0, MAX_TENTATIVES - siennes.length);
  return { book, attempts: siennes, used: siennes.length, remaining, passed, exhausted: !passed && remaining === 0 };
}

/** A level is validated by a passed paper of its end, and by nothing else. */
export function levelTestStatus(library: LevelLibrary, attempts: readonly LevelTestAttempt[]): LevelTestStatus {
  const bilan = (papers: LibraryBook[]) => {
    const etats = papers.map((paper) => attemptStatus(paper, attempts));
    return { done: etats.some(({ used }) => used > 0), passed: etats.some(({ passed }) => passed) };
  };
  const [mid, final] = [bilan(library.midTests), bilan(library.finalTests)];
  return {
    midDone: mid.done,
    midPassed: mid.passed,
    finalDone: final.done,
    finalPassed: final.passed,
    levelValidated: final.passed,
  };
}

/** The level at a place of the scale: that of the general programme, if there is one. */
export function findLevelByScale(
  levels: readonly ProgramLevel[],
  scale: LevelScale | string | null | undefined,
): ProgramLevel | null {
  if (scale === null || scale === undefined) return null;
  const aCePlace = levels.filter(({ scaleValue }) => scaleValue === Number(scale));
  return aCePlace.find(({ programType }) => programType === 'general') ?? aCePlace[0] ?? null;
}
