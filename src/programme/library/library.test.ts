/*
 * Checks the pure functions that build a level's library, its labels and the teacher's choice on
 * hand-made rows, then the library service against a demo backend. The three builders below cast
 * partial objects to the full types, so a row carries just the fields that matter and the compiler
 * won't report one left out. The pure tests need no set-up. The last block opens one page and
 * backend, shares them between its tests and closes the backend at the end; each of its tests
 * signs in first, because what the backend answers depends on the user.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { attemptStatus, buildLevelLibrary, findLevelByScale, levelTestStatus } from './level-library';
import type { LevelTestAttempt } from './level-library';
import { bookLessonPageLabels, libraryLevelLabel, localizedBookText } from './library-catalogue';
import type { LibraryBook, ProgramLevel } from './library-catalogue';
import { choose, FIRST_CHOICE, type ProgrammeChoice } from './programme-choice';

/**
 * Shares its series and level code with `livre`, so a level and a book made without arguments
 * belong together and a case states just what departs from that. `modules` is missing unless
 * given: a test in which `choose` finds the level by its code must pass it, since `choose` calls
 * `includes` on it.
 */
const niveau = (plus: Partial<ProgramLevel> = {}) =>
  ({
    programType: 'general',
    cursus: 'nuvrel',
    code: 'n2',
    labelFr: 'Niveau 2',
    scaleValue: 2,
    ...plus,
  }) as ProgramLevel;

/**
 * The id doubles as the title, so a sort by title can be read off the ids. The null programme
 * keeps the book open to the general level of `niveau`.
 */
const livre = (id: string, plus: Partial<LibraryBook> = {}) =>
  ({
    id,
    title: id,
    kind: 'manual',
    programType: null,
    collection: 'nuvrel',
    levelCodes: ['n2'],
    docRole: 'rules',
    lessonNo: null,
    translations: {},
    ...plus,
  }) as LibraryBook;

/**
 * `passed` has three states: true, false, and null for an attempt that has no mark yet.
 */
const tentative = (bookId: string, attemptNo: number, passed: boolean | null) =>
  ({ bookId, attemptNo, passed }) as LevelTestAttempt;

describe('the library of a level', () => {
  // The rows change one side at a time. The second and third use the same book without a series:
  // it is refused for a level of "nuvrel" but accepted for one whose series is "other". The
  // subject asked for is "Lecture" in each row, so the first row also shows that a book without a
  // subject stays in.
  it.each<[string, Partial<ProgramLevel>, Partial<LibraryBook>, boolean]>([
    ['a book of its series', {}, {}, true],
    ['a book of no series', {}, { collection: null }, false],
    ['a book of no series, outside the known ones', { cursus: 'other' }, { collection: null }, true],
    ['a book of another programme', {}, { programType: 'enfant' }, false],
    ['a book of another level', {}, { levelCodes: ['n3'] }, false],
    ['a book of the module', {}, { moduleLabel: 'Lecture' }, true],
    ['a book of another module', {}, { moduleLabel: 'Dictée' }, false],
  ])('has %s: %s', (_cas, level, book, attendu) => {
    expect(buildLevelLibrary(niveau(level), [livre('a', book)], 'Lecture').total).toBe(attendu ? 1 : 0);
  });

  it('sorts documents by their role, word tables by their lesson', () => {
    const mots = (id: string, lessonNo: number | null) => livre(id, { docRole: 'word_table', lessonNo });
    // The input is deliberately out of order. Lesson 2 must come before 10, which a comparison as
    // text would reverse, and the books without a lesson number come last, "a" before "b". The
    // complementary book is expected among the word tables, and the primary one without a role
    // under "main".
    const { docs } = buildLevelLibrary(niveau(), [
      mots('dix', 10),
      mots('b', null),
      mots('deux', 2),
      livre('a', { docRole: 'complementary' }),
      livre('principal', { docRole: null, isPrimary: true }),
    ]);
    // Groups without books are dropped, so the expectation doesn't depend on which empty roles
    // come back.
    const remplis = docs.filter(({ books }) => books.length > 0);
    expect(remplis.map(({ role, books }) => [role, ...books.map(({ id }) => id)])).toEqual([
      ['main', 'principal'],
      ['word_table', 'deux', 'dix', 'a', 'b'],
    ]);
  });

  // Validation needs both a paper of the type "final_level" and an attempt marked as passed. The
  // first row also shows that an earlier failure doesn't cancel a later pass.
  it.each<[string, LibraryBook['testType'], LevelTestAttempt[], boolean]>([
    ['a passed paper of its end', 'final_level', [tentative('t', 1, false), tentative('t', 2, true)], true],
    ['a passed paper of no type', null, [tentative('t', 1, true)], false],
    ['a passed paper of its middle', 'mid_level', [tentative('t', 1, true)], false],
    ['an unmarked attempt', 'final_level', [tentative('t', 1, null)], false],
  ])('is validated by %s: %s', (_cas, testType, attempts, attendu) => {
    const library = buildLevelLibrary(niveau(), [livre('t', { kind: 'test', testType })]);
    expect(levelTestStatus(library, attempts).levelValidated).toBe(attendu);
    // A paper without a type is listed with the final ones, although passing it doesn't validate
    // the level: the second row checks both halves of that rule.
    expect(library.tests.find(({ type }) => type === (testType ?? 'final_level'))!.books).toHaveLength(1);
  });
});

// Two attempts are allowed per paper, and an unmarked one uses up its place: one failed and one
// unmarked leave 0. After a pass `exhausted` stays false, even with both used. The attempts are
// listed with the second first, so the result can't rest on their order.
it.each<[string, LevelTestAttempt[], object]>([
  ['none', [], { used: 0, remaining: 2, passed: false, exhausted: false }],
  ['one failed', [tentative('t', 1, false)], { remaining: 1, exhausted: false }],
  ['one of another paper', [tentative('u', 1, false)], { used: 0 }],
  ['one failed, one unmarked', [tentative('t', 2, null), tentative('t', 1, false)], { remaining: 0, exhausted: true }],
  ['the second passed', [tentative('t', 2, true), tentative('t', 1, false)], { passed: true, exhausted: false }],
])('attempts: %s', (_cas, attempts, attendu) => {
  expect(attemptStatus(livre('t'), attempts)).toMatchObject(attendu);
});

it('finds a level by its place on the scale, that of the general programme first', () => {
  // The children's level stands first and has the same scale value 2 as the general one, so taking
  // the first match would give "e" instead of "n2".
  const levels = [niveau({ programType: 'enfant', code: 'e' }), niveau(), niveau({ code: 'n3', scaleValue: 3 })];
  // The place may be text or a number: "3" finds the level with scale value 3. Null and a place
  // that no level has both give undefined.
  const codes = ['3', 2, null, 9].map((place) => findLevelByScale(levels, place)?.code);
  expect(codes).toEqual(['n3', 'n2', undefined, undefined]);
});

// Each tap is laid over the same starting choice. In the "riyad" row the code n2 isn't offered, so
// r1 opens as the fallback; the subject is cleared although r1 has "Lecture", because `choose`
// keeps a subject only for a level found by its code.
it.each<[string, Partial<ProgrammeChoice>, Partial<ProgrammeChoice>]>([
  ['the children’s programme has its own series', { programType: 'enfant' }, { cursus: 'lughati', code: 'e1' }],
  ['a level with the same subject', { code: 'n3' }, { code: 'n3', module: 'Lecture' }],
  ['a level without it', { code: 'n4' }, { code: 'n4', module: '' }],
  ['a series with the same level', { cursus: 'medine' }, { code: 'n2', module: 'Lecture' }],
  ['a series without it', { cursus: 'riyad' }, { code: 'r1', module: '' }],
  ['a series without levels', { cursus: 'other' }, { code: '', module: '' }],
])('in the programme, a teacher chooses %s', (_cas, tapped, attendu) => {
  const levels = [
    ...['n2', 'n3', 'n4'].map((code) => niveau({ code, modules: code === 'n4' ? [] : ['Lecture'] })),
    niveau({ cursus: 'medine', modules: ['Lecture'] }),
    niveau({ cursus: 'riyad', code: 'r1', modules: ['Lecture'] }),
    niveau({ programType: 'enfant', cursus: 'lughati', code: 'e1', modules: [] }),
  ];
  const before = { programType: 'general', cursus: 'nuvrel', code: 'n2', module: 'Lecture' } as const;
  const after = choose(levels, [], before, tapped);
  expect(after).toMatchObject(attendu);
  // Going back from the children's programme must not keep its series, which the general one
  // doesn't have.
  expect(choose(levels, [], after, { programType: 'general' }).cursus).not.toBe('lughati');
});

it('opens the first level with documents', () => {
  const levels = ['n1', 'n2', 'n3'].map((code) => niveau({ code }));
  // n1 comes first but has no book, so n2 opens. Without books no level has documents, and the
  // first one offered is taken.
  expect(choose(levels, [livre('a', { levelCodes: ['n2', 'n3'] })], FIRST_CHOICE).code).toBe('n2');
  expect(choose(levels, [], FIRST_CHOICE).code).toBe('n1');
});

it('names levels and word tables in the reader’s language', () => {
  const noms = ([labelFr, lang]: string[]) => libraryLevelLabel({ labelFr: labelFr!, labelAr: null }, lang);
  // Only a known word followed by a number is translated, whatever its capitals; "Niveau 3 bis"
  // stays as it is. Arabic without a label of its own falls back to the French one.
  const cas = [
    ['Niveau 3', 'ru'],
    ['tome 2', 'en'],
    ['Tome 2', 'es'],
    ['Niveau 3 bis', 'en'],
    ['Niveau 3', 'ar'],
  ];
  expect(cas.map(noms)).toEqual(['Уровень 3', 'Volume 2', 'Tomo 2', 'Niveau 3 bis', 'Niveau 3']);
  // The blank Arabic title must count as missing, so the book's own title is used, and the spaces
  // around the page label must go.
  const mots = livre('Mots', {
    lessonNo: 4,
    pageLabel: ' 12 ',
    translations: { ar: { title: ' ', lessonLabel: 'الرابعة' } },
  });
  expect(['ar', 'es'].map((lang) => bookLessonPageLabels(mots, lang))).toEqual([
    { lesson: 'الرابعة', page: 'الصفحة 12' },
    { lesson: 'Cours 4', page: 'Page 12' },
  ]);
  expect(localizedBookText(mots, 'ar').title).toBe('Mots');
});

describe('with the backend', () => {
  let page: Awaited<ReturnType<typeof openTestPage>>;
  let service: typeof import('./library-service');
  beforeAll(async () => {
    page = await openTestPage();
    // Imported here and not at the top, so that the service's module is first evaluated once the
    // test page is open. The `typeof import` above is only a type and loads nothing.
    service = await import('./library-service');
  });
  afterAll(() => page.backend.close());

  it('an attempt whose answer gets lost counts once, and the third is refused', async () => {
    const actorId = await page.signIn('prof2@nuvrel.test');
    const [paper] = await service.fetchLibraryBooks('test');
    const studentId = person('lina');
    // The row's id comes from the first argument, so calling it twice with the same number repeats
    // the same attempt, while `noter(4, 12, 1)` is a different row that claims attempt 1. A score
    // of 16 or more passes.
    const noter = (id: number, score: number, attemptNo = id) =>
      service.recordTestAttempt({
        id: `00000000-0000-4000-8000-00000000010${id}`,
        studentId,
        bookId: paper!.id,
        programType: 'general',
        levelCode: 'niveau_1',
        testType: 'final_level',
        attemptNo,
        score,
        passed: score >= 16,
        teacherNote: ' ',
        actorId,
      });
    await page.loseAnswers('POST /rest/v1/level_test_attempts');
    expect(await noter(1, 12.25)).toEqual({ success: true });
    await page.signIn('prof2@nuvrel.test');
    expect(await noter(1, 12.25)).toEqual({ success: true });
    // A tablet on which the first attempt was still to be marked.
    expect(await noter(4, 12, 1)).toMatchObject({ code: 'changed', now: { attemptNo: 1, score: 12.25 } });
    // The second attempt goes through the same loss and repeat, so a repeated write must not be
    // taken for a third attempt either.
    await page.loseAnswers('POST /rest/v1/level_test_attempts');
    expect(await noter(2, 16)).toEqual({ success: true });
    await page.signIn('prof2@nuvrel.test');
    expect(await noter(2, 16)).toEqual({ success: true });
    // 18 would pass, so the refusal can only come from the number of attempts.
    expect(await noter(3, 18)).toMatchObject({ error: expect.stringContaining("aucune troisième n'est possible") });
    const attempts = await service.fetchAttempts(studentId);
    // An array given to `toMatchObject` must also match in length, so this proves that there are
    // exactly two attempts. The first keeps 12.25, not the 12 of the refused row, and its blank
    // note is read back as null.
    expect(attemptStatus(paper!, attempts).attempts).toMatchObject([
      { attemptNo: 1, score: 12.25, passed: false, teacherNote: null },
      { attemptNo: 2, score: 16, passed: true },
    ]);
  });

  it('what could not be read is not empty', async () => {
    await page.signIn('eleve@nuvrel.test');
    await page.breakDown('GET /rest/v1/(program_levels|books|book_assignments|level_test_attempts)');
    // Each read must reject when its table can't be reached. Resolving to an empty list would look
    // like a student without books or attempts.
    const lectures = [
      service.fetchLevels(),
      service.fetchLibraryBooks(),
      service.fetchStudentAssignments(person('adam')),
      service.fetchAttempts(person('adam')),
    ];
    expect((await Promise.allSettled(lectures)).map(({ status }) => status)).toEqual(Array(4).fill('rejected'));
  });
});
