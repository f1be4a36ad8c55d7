/*
 * Checks how long the teacher's word on missing files holds: first against the time of the
 * hand-in, then against what the teacher has said since. Both tables place their cases around one
 * shared instant.
 */
import { expect, it } from 'vitest';
import { fichiersAttendus, receptionDe } from './answers';
import type { HomeworkSubmission } from './homework';

/**
 * Written with +00:00 where the cases use Z, so comparing them as text wouldn't do.
 */
const RECU = '2026-12-13T20:00:00+00:00';

it.each([
  ['nothing said yet', null, null, '2026-12-13T10:00:00Z', null],
  ['files missing', 'incomplete', RECU, '2026-12-13T10:00:00Z', 'incomplete'],
  ['the missing ones sent since', 'incomplete', RECU, '2026-12-13T20:00:01Z', null],
  ['all there, and sent again', 'complete', RECU, '2026-12-14T10:00:00Z', 'complete'],
] as const)('%s', (_cas, reception_status, reception_at, submitted_at, attendue) => {
  expect(receptionDe({ reception_status, reception_at, submitted_at })).toBe(attendue);
});

it.each<[string, Partial<HomeworkSubmission>, boolean]>([
  ['nothing said since', {}, true],
  ['a remark from before', { reviewerNote: 'Bien', reviewedAt: '2026-12-13T19:00:00Z' }, true],
  ['a remark since', { reviewerNote: 'Bien', reviewedAt: '2026-12-13T21:00:00Z' }, false],
  ['the paper that went back since', { returnedAt: '2026-12-13T21:00:00Z' }, false],
])('missing files are waited for, or not, after %s', (_cas, dit, attendus) => {
  // Fields that a case leaves out are undefined, not null, hence the cast.
  const remise = { receptionStatus: 'incomplete', receptionAt: RECU, ...dit } as HomeworkSubmission;
  expect(fichiersAttendus(remise)).toBe(attendus);
});
