/*
 * Plays through how a teacher confirms lessons, with signed-in clients against a backend whose
 * clock stands still. One lesson is of the same day and one is a week old; the first can be
 * confirmed at once, the second only after the office has reopened it. The steps share the rows of
 * one backend and build on each other, so they have to run in the order in which they are listed.
 */
import type { SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createBackend, type Backend } from '../server/backend';
import { addPerson, insert, person, signedIn } from '../server/testing';

const [PROF, ONE, TWO] = [person(1), person(2), person(3)];
/**
 * The same helper makes the ids of sessions and lessons; numbers from 10 up keep them apart from
 * the people, who have 1 to 4.
 */
const [SESSION, TODAY, LAST_WEEK] = [person(10), person(11), person(12)];
/**
 * Half an hour after the start of the lesson TODAY, and seven days and half an hour after that of
 * LAST_WEEK.
 */
const NOW = '2026-03-10T12:00:00Z';

let backend: Backend;
let prof: SupabaseClient;
let office: SupabaseClient;

beforeAll(async () => {
  backend = await createBackend({ clock: () => Date.parse(NOW) });
  await addPerson(backend, 1, 'prof@x.test', 'teacher');
  await addPerson(backend, 2, 'un@x.test', 'student');
  await addPerson(backend, 3, 'deux@x.test', 'student');
  await addPerson(backend, 4, 'bureau@x.test', 'agent_male');
  // Rows go in after those they refer to: people, session, second student, lessons. The group is
  // ONE on the session itself plus TWO in session_students.
  await insert(backend, 'sessions', { id: SESSION, student_id: ONE, teacher_id: PROF });
  await insert(backend, 'session_students', { session_id: SESSION, student_id: TWO });
  await insert(backend, 'courses', { id: TODAY, session_id: SESSION, course_date: '2026-03-10T11:30:00Z' });
  await insert(backend, 'courses', { id: LAST_WEEK, session_id: SESSION, course_date: '2026-03-03T11:30:00Z' });
  [prof, office] = [await signedIn(backend, 'prof@x.test'), await signedIn(backend, 'bureau@x.test')];
});
afterAll(() => backend.close());

it('lets a teacher confirm a group’s lesson, also in a second try, and one that the office reopens', async () => {
  const tracking = { course_id: TODAY, student_id: ONE };
  const absence = { course_id: TODAY, student_id: TWO };
  // Touches the lesson only while it is still scheduled. A second confirmation therefore finds no
  // row and gives 0 instead of an error, and a request to reopen leaves the status alone, so later
  // steps still match.
  const status = (client: SupabaseClient, id: string, changes: object) =>
    client.from('courses').update(changes).eq('id', id).eq('status', 'scheduled').select('id');
  const done = { status: 'done', note: 'Professeur en retard de 7 min.' };
  // Each step is a function, so that its request starts only when its turn comes. The last value
  // is the number of rows it returns, or a matcher for the error message.
  const steps: [string, () => PromiseLike<{ data: unknown[] | null; error: { message: string } | null }>, unknown][] = [
    [
      'the tracking',
      () =>
        prof
          .from('daily_tracking')
          .insert({ ...tracking, created_by: PROF })
          .select('id'),
      1,
    ],
    [
      'who was absent',
      () =>
        prof
          .from('course_student_absences')
          .insert({ ...absence, status: 'absent_unjustified', declared_by: PROF })
          .select('id'),
      1,
    ],
    [
      'the tracking again',
      () =>
        prof
          .from('daily_tracking')
          .update({ data: { v: 2 }, is_read: false })
          .match(tracking)
          .select('id'),
      1,
    ],
    [
      'the absence again',
      () =>
        prof
          .from('course_student_absences')
          .update({ status: 'absent_justified', declared_by: PROF })
          .match(absence)
          .select('id'),
      1,
    ],
    ['the lesson', () => status(prof, TODAY, done), 1],
    ['the lesson again, from another phone', () => status(prof, TODAY, done), 0],
    ['its note', () => prof.from('courses').update({ note: 'x' }).eq('id', TODAY).select('id'), 1],
    ['one of last week', () => status(prof, LAST_WEEK, done), expect.stringContaining('CONFIRMATION_LOCKED')],
    [
      'a request to reopen it',
      () => status(prof, LAST_WEEK, { unlock_requested_at: NOW, unlock_requested_by: PROF }),
      1,
    ],
    ['the office', () => status(office, LAST_WEEK, { validation_unlocked_until: '2026-03-12T12:00:00Z' }), 1],
    ['the reopened one', () => status(prof, LAST_WEEK, { status: 'absent_unjustified' }), 1],
  ];
  // One after the other, since LAST_WEEK is refused first and accepted only once the office has
  // set validation_unlocked_until.
  for (const [step, act, expected] of steps) {
    const { data, error } = await act();
    // The name of the step is part of both sides, so a failure tells which step it was.
    expect([step, error ? error.message : data!.length]).toEqual([step, expected]);
  }
});
