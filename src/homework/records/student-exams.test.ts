/*
 * Checks how a student's homeworks and corrected papers become the list of exams to follow, the
 * shorter lists of what is still asked for or may be named, and the lesson at which an exam is
 * sat. Small builders fill in one plain exam, hand-in, copy or lesson, and a case overrides just
 * the fields it turns on. Ids tie them together: a copy answers a hand-in by `submissionId`, or an
 * exam sat in class by `homeworkId` alone. Where the present matters, it is passed in as a fixed
 * noon, so results don't depend on the day of the run.
 */
import { expect, it } from 'vitest';
import type { CorrectedExam } from './corrected-exams';
import type { HomeworkSubmission, StudentHomework } from './homework';
import { askedFor, examLesson, studentExams, waitingExams } from './student-exams';

/**
 * 17:00Z is still the same day in Paris, while 23:00Z is midnight there and so already the 17th;
 * that parts `a_passer` from `programme` below.
 */
const MIDI = new Date('2026-12-16T11:00:00Z'); // noon in Paris

/**
 * The cast lets fields be left out, and they are then undefined: without `courseAt` no lesson has
 * begun, and without `examLevel` an exam is not matched with another as set again. Author and
 * student differ because `isPlanned` needs that.
 */
const examen = (plus: Partial<StudentHomework>) =>
  ({
    id: 'e',
    kind: 'examen',
    createdBy: 'mariam',
    studentId: 'adam',
    createdAt: '2026-12-01T10:00:00Z',
    mySubmission: null,
    ...plus,
  }) as StudentHomework;
/**
 * Handed in at 00:30 on the 11th in Paris, so a day cut from the UTC text would be one too early.
 * `copie` names this id.
 */
const remise = (plus: Partial<HomeworkSubmission> = {}) =>
  ({ id: 's', submittedAt: '2026-12-10T23:30:00Z', score: null, ...plus }) as HomeworkSubmission;
/**
 * Answers the hand-in of `remise` unless told. With `submissionId: null` it becomes a paper from
 * class, which is matched by `homeworkId` instead.
 */
const copie = (plus: Partial<CorrectedExam> = {}) =>
  ({
    id: 'c',
    homeworkId: 'e',
    submissionId: 's',
    sentAt: '2026-12-12T10:00:00Z',
    examDate: '2026-12-08',
    photoUrls: ['p'],
    ...plus,
  }) as CorrectedExam;
const suivis = (homeworks: StudentHomework[], papers: CorrectedExam[] = []) =>
  studentExams({ homeworks, papers }, () => false, MIDI);

// The last two rows turn on time. A copy and a review of the 10th at 10:00Z come before the
// hand-in of 23:30Z, so the exam waits again, though its old pages still show. Of two copies, the
// one of the 13th is taken although it stands last in the input, and its `examDate` wins over the
// day of the hand-in.
it.each<[string, Partial<StudentHomework>, CorrectedExam[], object]>([
  [
    'tomorrow’s lesson',
    { courseAt: '2026-12-16T23:00:00Z' },
    [],
    { etat: 'programme', day: '2026-12-17', begun: false },
  ],
  ['later today', { courseAt: '2026-12-16T17:00:00Z' }, [], { etat: 'a_passer', begun: false }],
  ['the lesson has begun', { courseAt: '2026-12-16T11:00:00Z' }, [], { etat: 'a_passer', begun: true }],
  ['no lesson', { courseAt: null }, [], { etat: 'a_passer', day: null, begun: false }],
  ['handed in', { mySubmission: remise() }, [], { etat: 'copie_envoyee', day: '2026-12-11' }],
  [
    'reviewed, with a file',
    { mySubmission: remise({ reviewedAt: '2026-12-12T10:00:00Z', score: 14.5, reviewerAttachmentUrl: 'pdf' }) },
    [],
    { etat: 'corrige', score: 14.5, corrected: ['pdf'] },
  ],
  [
    'with pages that came after the correction and the copy',
    { mySubmission: remise({ reviewedAt: '2026-12-10T10:00:00Z', returnedAt: '2026-12-10T10:00:00Z' }) },
    [copie({ sentAt: '2026-12-10T10:00:00Z' })],
    { etat: 'copie_envoyee', corrected: ['p'] },
  ],
  [
    'sent back twice: the newer copy',
    { mySubmission: remise({ returnedAt: '2026-12-13T10:00:00Z' }) },
    [copie(), copie({ id: 'neuve', sentAt: '2026-12-13T10:00:00Z', photoUrls: ['a', 'b'], teacherNote: 'Bien' })],
    { etat: 'corrige', day: '2026-12-08', corrected: ['a', 'b'], remark: 'Bien' },
  ],
])('an exam, %s', (_cas, plus, copies, attendu) => {
  // Fields that a row doesn't name are not compared, but the list must hold exactly one exam.
  expect(suivis([examen(plus)], copies)).toMatchObject([attendu]);
});

const DIXIEME = '2026-12-10T10:00:00Z';
// The copy went back on the 12th, so a review of the 14th speaks last and one of the 10th doesn't.
// The later voice wins only if it has words; a null falls through to the earlier one. In the last
// row the hand-in's file equals the copy's first page, `p`, so the hand-in's null stands and `A`
// must not come back.
it.each<[string, Partial<HomeworkSubmission>, Partial<CorrectedExam>, string | null]>([
  ['changed in the review since', { reviewedAt: '2026-12-14T10:00:00Z', reviewerNote: 'B' }, {}, 'B'],
  ['of a paper that went back later', { reviewedAt: DIXIEME, reviewerNote: 'B' }, {}, 'A'],
  [
    'of the review, where the later paper has none',
    { reviewedAt: DIXIEME, reviewerNote: 'B' },
    { teacherNote: null },
    'B',
  ],
  [
    'of the paper, where the review gives a mark alone',
    { reviewedAt: '2026-12-14T10:00:00Z', reviewerNote: null },
    {},
    'A',
  ],
  ['taken back from pages marked in the app', { reviewerNote: null, reviewerAttachmentUrl: 'p' }, {}, null],
])('says the remark %s', (_cas, revue, rendue, remark) => {
  const copies = [copie({ teacherNote: 'A', ...rendue })];
  expect(suivis([examen({ mySubmission: remise(revue) })], copies)).toMatchObject([{ remark }]);
});

it('leaves homework aside, and shows each paper from class by itself', () => {
  const classe = { submissionId: null };
  const photos = examen({ id: 'photos', mySubmission: remise() });
  const papiers = [
    copie({ ...classe, id: 'dictée', homeworkId: null }),
    copie({ ...classe, id: 'de Yahya', homeworkId: 'fini', teacherNote: '16' }),
    copie({ ...classe, id: 'aussi sur papier', homeworkId: 'photos' }),
  ];
  // `fini` is answered from class and appears through its paper only; `photos` has a hand-in as
  // well, and so appears beside its paper.
  const liste = suivis([examen({ id: 'devoir', kind: 'devoir' }), examen({}), examen({ id: 'fini' }), photos], papiers);
  // Papers lead because they were sent on the 12th and the exams set on the 1st; equal times keep
  // their input order, since the sort is stable.
  expect(liste.map(({ id, etat, homework, remark }) => [id, etat, homework?.id, remark])).toEqual([
    ['dictée', 'corrige', undefined, undefined],
    ['de Yahya', 'corrige', 'fini', '16'],
    ['aussi sur papier', 'corrige', 'photos', undefined],
    ['e', 'a_passer', 'e', null],
    ['photos', 'copie_envoyee', 'photos', null],
  ]);
});

/**
 * Program, level, part and book together decide whether two exams are one that was set again, so a
 * case changes one of these to get a different exam.
 */
const niveau = (id: string, plus: Partial<StudentHomework> = {}) =>
  examen({ id, examLevel: '2', examPart: 'first_half', bookId: 'sujet', ...plus });

it('asks once for an exam that was set again after an absence, and keeps what was handed in or photographed', () => {
  // Homeworks must be given newest first, for `setAgain` takes the one it meets earlier as the
  // newer. The paper answers `en classe` in each call.
  const ids = (...homeworks: StudentHomework[]) =>
    askedFor({ homeworks, papers: [copie({ submissionId: null, homeworkId: 'en classe' })] }, ({ id }) =>
      id.startsWith('photographié'),
    ).map(({ id }) => id);
  expect(ids(niveau('juin'), niveau('mai'))).toEqual(['juin']);
  const sansSujet = { bookId: null };
  expect(ids(niveau('juin', sansSujet), niveau('mai', sansSujet))).toEqual(['juin']);
  const medine = { ...sansSujet, examProgram: 'medine' };
  expect(ids(niveau('juin', sansSujet), niveau('de Médine', medine))).toEqual(['juin', 'de Médine']);
  // A hand-in for the newer exam doesn't bring the older one back, while a hand-in for the older
  // keeps both.
  expect(ids(niveau('juin', { mySubmission: remise() }), niveau('mai'))).toEqual(['juin']);
  expect(ids(niveau('juin'), niveau('mai', { mySubmission: remise() }))).toEqual(['juin', 'mai']);
  // `photographié` is replaced by `juin` but kept for its photos; `avril` is replaced by
  // `photographié` and has nothing to keep it.
  expect(ids(niveau('juin'), niveau('photographié'), niveau('avril'))).toEqual(['juin', 'photographié']);
  expect(ids(niveau('en classe'), niveau('avril'))).toEqual([]);
  expect(
    ids(niveau('fin', { examPart: 'second_half' }), niveau('mai'), niveau('rattrapage', { bookId: 'autre' })),
  ).toEqual(['fin', 'mai', 'rattrapage']);
});

it('lets each exam be named whose day has come, until pages or a paper from class answer it', () => {
  // `first` had its lesson in September, before `set again` was set on 1 December, so it counts as
  // sat and both wait. From `tomorrow` on, each entry fails one condition.
  const homeworks = [
    niveau('set again', { courseAt: '2026-12-16T17:00:00Z' }), // later today
    niveau('first', { courseAt: '2026-09-12T10:00:00Z' }),
    examen({ id: 'without a lesson', courseAt: null }),
    examen({ id: 'tomorrow', courseAt: '2026-12-17T10:00:00Z' }),
    examen({ id: 'handed in', mySubmission: remise() }),
    examen({ id: 'in class' }),
    examen({ id: 'the student’s own', createdBy: 'adam' }),
    examen({ id: 'homework', kind: 'devoir' }),
  ];
  const papers = [copie({ homeworkId: 'in class', submissionId: null }), copie({ homeworkId: null })];
  expect(waitingExams({ homeworks, papers }, MIDI).map(({ id }) => id)).toEqual([
    'set again',
    'first',
    'without a lesson',
  ]);
});

// Set on the 1st, and again on the 10th for the 15th.
it.each<[string, Partial<StudentHomework>, CorrectedExam[], string[]]>([
  ['was sat before', { courseAt: '2026-12-09T10:00:00Z' }, [], ['again', 'first']],
  ['fell out until then', { courseAt: '2026-12-15T10:00:00Z' }, [], ['again']],
  [
    'fell out, once its paper is back',
    { courseAt: '2026-12-15T10:00:00Z' },
    [copie({ homeworkId: 'again', submissionId: null })],
    [],
  ],
  ['is another half', { courseAt: '2026-12-15T10:00:00Z', examPart: 'second_half' }, [], ['again', 'first']],
])('lets an exam that was set again be named, where the first %s', (_cas, plus, papers, ids) => {
  // `first` gives way if its lesson is not before the 10th, when this one was set: the 9th stays,
  // the 15th goes. For another half no newer exam is found, the comparison with NaN is false, and
  // `first` stays.
  const again = niveau('again', { createdAt: '2026-12-10T10:00:00Z', courseAt: '2026-12-15T10:00:00Z' });
  const waiting = waitingExams({ homeworks: [again, niveau('first', plus)], papers }, MIDI);
  expect(waiting.map(({ id }) => id)).toEqual(ids);
});

type Lesson = Parameters<typeof examLesson>[1][number];
const at = (day: number) => `2026-12-${String(day).padStart(2, '0')}T10:00:00Z`;
/**
 * The id is the day, so the `courseId` of `9` below names `lesson(9)`.
 */
const lesson = (day: number, plus: Partial<Lesson> = {}): Lesson => ({
  id: `${day}`,
  sessionId: 'own',
  teacherId: 'mariam',
  date: at(day),
  status: 'scheduled',
  subject: 'Coran',
  rescheduledToDate: null,
  ...plus,
});
const moved = (day: number) => ({ status: 'reported', rescheduledToDate: at(day) }) as const;

// Set on the 5th for the lesson of the 9th, unless told.
it.each<[string, Lesson[], number, string?]>([
  ['its lesson', [lesson(8), lesson(9), lesson(12)], 9],
  ['its lesson, once it was held', [lesson(9, { status: 'done' }), lesson(12)], 9],
  ['the next one, where the student was away', [lesson(9, { status: 'absent_unjustified' }), lesson(12)], 12],
  ['the next one in the subject', [lesson(9, { status: 'paused' }), lesson(10, { subject: 'Arabe' }), lesson(12)], 12],
  [
    'the next one of its session',
    [lesson(9, { status: 'paused' }), lesson(10, { sessionId: 'with another teacher' }), lesson(12)],
    12,
  ],
  ['the first one of a renewal', [lesson(9, { status: 'paused' }), lesson(16, { sessionId: 'renewal' })], 16],
  ['the new time of one that was moved', [lesson(9, moved(14)), lesson(12), lesson(14)], 14],
  ['the new time, also an earlier one', [lesson(7), lesson(8), lesson(9, moved(8)), lesson(12)], 8],
  ['the one after it, where that fell out, too', [lesson(9, moved(14)), lesson(14, moved(16)), lesson(16)], 16],
  ['the next one, where it was set during the last', [lesson(9, { status: 'done' }), lesson(23)], 23, at(9)],
  ['one to come, where it was set long after', [lesson(9, { status: 'done' }), lesson(12), lesson(16)], 16, at(13)],
  ['its last lesson, until a renewal has others', [lesson(9, { status: 'done' })], 9, at(9)],
  ['its day, where the lesson is unknown', [lesson(12)], 9],
])('an exam is sat at %s', (_which, lessons, day, createdAt = at(5)) => {
  // The search starts a minute before the lesson's time, or at `createdAt` if that is later. Moved
  // to the 14th, it passes over the 12th and finds the 14th; set on the 9th at 10:00Z, it passes
  // over the lesson just begun and finds the 23rd.
  expect(examLesson({ courseId: '9', courseAt: at(9), createdAt }, lessons).courseAt).toBe(at(day));
});
