/*
 * Checks the history's filter on plain entries, and its loading through a test page with demo
 * people and lessons. One page and its backend serve all the tests and are closed after the last.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { FiltreDates, FiltreMatiere } from './tracking-history';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * `typeof import` is a type only, so the module itself first runs in beforeAll, once the test page
 * is open.
 */
let historique: typeof import('./tracking-history');

beforeAll(async () => {
  page = await openTestPage();
  historique = await import('./tracking-history');
});
afterAll(() => page.backend.close());

// Each row gives the filter's changes and the subjects expected, in the order of the entries; ""
// stands for an entry without a subject.
it.each<[string, FiltreMatiere, Partial<FiltreDates>, string[]]>([
  ['everything', 'tous', {}, ['Tajwîd', 'القرآن الكريم', 'Arabe', '']],
  ['the Quran, in any spelling', 'coran', {}, ['Tajwîd', 'القرآن الكريم']],
  ['all that isn’t the Quran', 'arabe', {}, ['Arabe', '']],
  ['one day', 'tous', { mode: 'jour', jour: '2026-12-13' }, ['القرآن الكريم']],
  ['a day that isn’t chosen yet', 'tous', { mode: 'jour' }, ['Tajwîd', 'القرآن الكريم', 'Arabe', '']],
  ['from a day on', 'tous', { mode: 'periode', debut: '2026-12-13' }, ['Tajwîd', 'القرآن الكريم']],
  ['up to a day', 'tous', { mode: 'periode', debut: '2026-11-30', fin: '2026-12-13' }, ['القرآن الكريم', 'Arabe']],
  ['a month', 'tous', { mode: 'mois', mois: '2026-11' }, ['Arabe', '']],
])('shows %s', (_cas, matiere, dates, attendus) => {
  // The entry of 23:30 UTC shows that the day is cut from the stored text: it stays 2026-12-13,
  // where a clock one hour ahead would make it the 14th.
  const entrees = [
    { subject: 'Tajwîd', courseDate: '2027-01-01T17:00:00+00:00' },
    { subject: 'القرآن الكريم', courseDate: '2026-12-13T23:30:00+00:00' },
    { subject: 'Arabe', courseDate: '2026-11-30T17:00:00+00:00' },
    { subject: null, courseDate: '2026-11-02T17:00:00+00:00' },
  ];
  const filtre = { mode: 'tout', jour: '', debut: '', fin: '', mois: '', ...dates } as const;
  expect(historique.filtrerHistorique(entrees, matiere, filtre).map(({ subject }) => subject ?? '')).toEqual(attendus);
});

it('holds what every teacher wrote of a student, and nothing of classmates', async () => {
  await page.signIn('prof@nuvrel.test');
  const entrees = await historique.loadStudentTrackingHistory(person('adam'));
  expect(new Set(entrees.map(({ teacherName }) => teacherName))).toEqual(new Set(['Ahmad Mansour', 'Mariam Hassan']));
  // A record may carry no student id, but one that carries an id must be this student's.
  expect(entrees.every(({ studentId }) => studentId === null || studentId === person('adam'))).toBe(true);
  const dates = entrees.map(({ courseDate }) => courseDate);
  // Comparing the dates as texts works only while they share one format and offset.
  expect(dates).toEqual(dates.toSorted().reverse());
  // Broken only after the first load has succeeded. The loader has to reject, since an empty list
  // would look like a student of whom nothing was written.
  await page.breakDown('GET /rest/v1/daily_tracking');
  await expect(historique.loadStudentTrackingHistory(person('omar'))).rejects.toThrow();
});

it('shows nothing of the student whose lessons a new one has joined', async () => {
  await page.signIn('prof@nuvrel.test');
  // The row goes straight into the database, so the student is in the lesson without any record of
  // their own.
  await page.backend.db.full((tx) =>
    tx.query('insert into session_students values ($1, $2)', [sessionId('arabe-omar'), person('idris')]),
  );
  expect(await historique.loadStudentTrackingHistory(person('idris'))).toEqual([]);
});
