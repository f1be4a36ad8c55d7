/*
 * Checks the pure rules behind the list of received work: which hand-ins a filter keeps, when one
 * counts as corrected, how they group by student and how titles read in another language.
 * Filtering and grouping share the sample list RECUS, whose latest-first order shows in the
 * expected results; the other tables build their own input.
 */
import { expect, it } from 'vitest';
import { isCorrected } from '../records/answers';
import { titreLisible } from '../records/titles';
import { type Filtres, filtrer, parEleve, type ReceivedHomework, SANS_FILTRE } from './received-homework';

/**
 * The student's name doubles as the id, so works under one name form one group. `change` is spread
 * last and can replace the default kind and subject.
 */
const travail = (submissionId: string, studentName: string, change: Partial<ReceivedHomework>) =>
  ({ submissionId, studentName, studentId: studentName, kind: 'devoir', subject: null, ...change }) as ReceivedHomework;

/**
 * Instants are in UTC, and Cairo is two hours ahead in December: 'a' at 23:30 on the 15th falls at
 * 01:30 on the 16th there, while 'b' at 21:00 stays on the 15th.
 */
const RECUS = [
  travail('a', 'Zoé Haddad', { submittedAt: '2026-12-15T23:30:00+00:00', subject: 'Coran', score: 12 }),
  travail('b', 'Adam Benali', { submittedAt: '2026-12-15T21:00:00+00:00', subject: 'Coran', reviewerNote: 'Bien' }),
  travail('c', 'Zoé Haddad', { submittedAt: '2026-12-14T10:00:00+00:00', kind: 'examen', reviewerAttachmentUrl: 'f' }),
  travail('d', 'Zoé Haddad', { submittedAt: '2026-12-13T10:00:00+00:00', subject: 'Tajwîd' }),
];

it.each<[string, Partial<Filtres>, string]>([
  ['nothing chosen', {}, 'abcd'],
  ['to be corrected: a mark alone is no correction', { etat: 'pending' }, 'ad'],
  ['corrected', { etat: 'done' }, 'bc'],
  ['exams', { genre: 'examen' }, 'c'],
  ['a name without its accent', { recherche: 'ZOE' }, 'acd'],
  ['one day, as the teacher in Cairo reads it', { du: '2026-12-16', au: '2026-12-16' }, 'a'],
  ['up to a day', { au: '2026-12-14' }, 'cd'],
])('%s', (_cas, filtres, trouves) => {
  // Starting from SANS_FILTRE, each case tests just the fields it names. Joining the ids also
  // checks that the order is kept.
  const liste = filtrer(RECUS, { ...SANS_FILTRE, ...filtres }, 'Africa/Cairo');
  expect(liste.map(({ submissionId }) => submissionId).join('')).toBe(trouves);
});

it.each([
  ['a remark', { reviewerNote: 'Bien' }, true],
  ['corrected pages', { reviewerAttachmentUrl: 'f' }, true],
  ['a mark alone', { score: 12 }, false],
  ['the mark of an exam', { score: 12, kind: 'examen' }, true],
  ['pages that have come since', { reviewerAttachmentUrl: 'f', reviewedAt: '2026-12-14T10:00:00Z' }, false],
  ['its paper that went back', { returnedAt: '2026-12-15T10:00:00Z' }, true],
  ['a paper that went back before the latest pages came', { returnedAt: '2026-12-15T09:59:59Z' }, false],
] as const)('corrected or not, with %s', (_cas, dit, corrige) => {
  const rien = { reviewerNote: null, reviewerAttachmentUrl: null, returnedAt: null, score: null };
  // Hand-in and answer fall on the same instant, and that still counts as answered; one second
  // earlier, as in the last case, does not.
  const remis = { submittedAt: '2026-12-15T10:00:00+00:00', reviewedAt: '2026-12-15T10:00:00Z' };
  expect(isCorrected({ ...rien, ...remis, ...dit }, 'kind' in dit ? dit.kind : 'devoir')).toBe(corrige);
});

// The null subject of 'c' is dropped from the subjects. Zoé has two pending, 'a' with just a mark
// and 'd' with nothing, since 'c' has corrected pages.
it('puts the works of each student together, who handed in last first', () => {
  expect(parEleve(RECUS)).toMatchObject([
    { studentName: 'Zoé Haddad', subjects: ['Coran', 'Tajwîd'], lastDate: RECUS[0]!.submittedAt, pendingCount: 2 },
    { studentName: 'Adam Benali', pendingCount: 0, items: [{ submissionId: 'b' }] },
  ]);
});

// Known parts are translated on each side of the dash, but a known word inside a longer title
// leaves that title whole.
it.each([
  ['Devoir — Langue arabe', 'ar', 'واجب — اللغة العربية'],
  ['Dictée de la semaine', 'ar', 'Dictée de la semaine'],
  ['Dictée de la semaine', 'ru', 'Dictée de la semaine'],
  ['Dictée', 'en', 'Dictation'],
])('writes “%s” in %s', (titre, lang, ecrit) => expect(titreLisible(titre, lang)).toBe(ecrit));
