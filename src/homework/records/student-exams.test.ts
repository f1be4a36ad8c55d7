import { expect, it } from 'vitest';
import type { CorrectedExam } from './corrected-exams';
import { type HomeworkSubmission, type StudentHomework, withoutExamsSetAgain } from './homework';
import { studentExams } from './student-exams';

const MIDI = new Date('2026-12-16T11:00:00Z'); // noon in Paris

const examen = (plus: Partial<StudentHomework>) =>
  ({ id: 'e', kind: 'examen', createdAt: '2026-12-01T10:00:00Z', mySubmission: null, ...plus }) as StudentHomework;
const remise = (plus: Partial<HomeworkSubmission> = {}) =>
  ({ submittedAt: '2026-12-10T23:30:00Z', score: null, ...plus }) as HomeworkSubmission;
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
    { mySubmission: remise({ reviewedAt: '2026-12-10T10:00:00Z' }) },
    [copie({ sentAt: '2026-12-10T10:00:00Z' })],
    { etat: 'copie_envoyee', corrected: ['p'] },
  ],
  [
    'sent back twice: the newer copy',
    { mySubmission: remise() },
    [copie(), copie({ id: 'neuve', sentAt: '2026-12-13T10:00:00Z', photoUrls: ['a', 'b'], teacherNote: 'Bien' })],
    { etat: 'corrige', day: '2026-12-08', corrected: ['a', 'b'], remark: 'Bien' },
  ],
])('an exam, %s', (_cas, plus, copies, attendu) => {
  expect(studentExams([examen(plus)], copies, MIDI)).toMatchObject([attendu]);
});

const DIXIEME = '2026-12-10T10:00:00Z';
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
  expect(studentExams([examen({ mySubmission: remise(revue) })], copies, MIDI)).toMatchObject([{ remark }]);
});

it('leaves homework aside, and shows a paper from class that has only its corrected copy', () => {
  const liste = studentExams(
    [examen({ kind: 'devoir' }), examen({})],
    [copie({ id: 'classe', homeworkId: null })],
    MIDI,
  );
  expect(liste.map(({ id, etat }) => [id, etat])).toEqual([
    ['classe', 'corrige'],
    ['e', 'a_passer'],
  ]);
});

it('shows each paper from class, also where two teachers have answered one exam', () => {
  const classe = { submissionId: null };
  const copies = [copie(classe), copie({ ...classe, id: 'remplaçant', sentAt: '2026-12-12T11:00:00Z' })];
  const liste = studentExams([examen({})], copies, MIDI);
  expect(liste.map(({ id, copy }) => [id, copy?.id])).toEqual([
    ['c', 'c'],
    ['e', 'remplaçant'],
  ]);
});

it('keeps apart what a colleague said on the paper from class, and the review of the same exam', () => {
  const copies = [copie({ submissionId: null, teacherId: 'mariam', teacherName: 'Mariam', teacherNote: '16' })];
  const revue = { reviewedAt: '2026-12-14T10:00:00Z', reviewedBy: 'ahmad', score: 13, reviewerNote: 'Règles' };
  const dites = (plus: Partial<HomeworkSubmission>) =>
    studentExams([examen({ mySubmission: remise(plus) })], copies, MIDI).map(({ copy, score, remark }) => [
      copy?.teacherName,
      score,
      remark,
    ]);
  expect(dites({})).toEqual([['Mariam', null, '16']]);
  expect(dites(revue)).toEqual([
    ['Mariam', null, '16'],
    [undefined, 13, 'Règles'],
  ]);
  expect(dites({ ...revue, reviewedBy: 'mariam' })).toEqual([['Mariam', 13, 'Règles']]);
});

it('asks once for an exam that was set again after an absence, and keeps what was handed in or photographed', () => {
  const niveau = (id: string, plus: Partial<StudentHomework> = {}) =>
    examen({ id, examLevel: '2', examPart: 'first_half', bookId: 'sujet', ...plus });
  const begun = new Set(['photographié']);
  const ids = (...exams: StudentHomework[]) => withoutExamsSetAgain(exams, begun).map(({ id }) => id);
  expect(ids(niveau('juin'), niveau('mai'))).toEqual(['juin']);
  expect(ids(niveau('juin', { mySubmission: remise() }), niveau('mai'))).toEqual(['juin']);
  expect(ids(niveau('juin'), niveau('mai', { mySubmission: remise() }))).toEqual(['juin', 'mai']);
  expect(ids(niveau('juin'), niveau('photographié'), niveau('avril'))).toEqual(['juin', 'photographié']);
  expect(
    ids(niveau('fin', { examPart: 'second_half' }), niveau('mai'), niveau('rattrapage', { bookId: 'autre' })),
  ).toEqual(['fin', 'mai', 'rattrapage']);
});
