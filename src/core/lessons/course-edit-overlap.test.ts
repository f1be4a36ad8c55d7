/*
 * Sets one busy time against one wanted time and checks whether it is kept as a conflict; each row
 * changes only the fields it is about.
 */
import { expect, it } from 'vitest';
import { creneauxGenants, type CreneauOccupe, type DemandeCreneau } from './course-edit-overlap';

const DEMANDE: DemandeCreneau = { dateISO: '2026-12-13T10:00:00Z', durationMin: 60 };

// Starting at 09:01, an hour ends at 10:01 and shares one minute with the wanted lesson, while
// times that merely touch don't overlap.
it.each<[string, Partial<CreneauOccupe>, Partial<DemandeCreneau>, boolean]>([
  ['one minute shared at the start', { busy_start: '2026-12-13T09:01:00Z' }, {}, true],
  ['one minute shared at the end', { busy_start: '2026-12-13T10:59:00+00:00' }, {}, true],
  ['ends as the other begins', { busy_start: '2026-12-13T11:00:00Z' }, {}, false],
  ['begins as the other ends', { busy_start: '2026-12-13T09:30:00Z', duration_min: 30 }, {}, false],
  ['no duration counts as an hour', { busy_start: '2026-12-13T09:30:00Z', duration_min: null }, {}, true],
  ['the lesson itself', {}, { excludeCourseId: 'x' }, false],
  ["the session's own weekly time", { kind: 'weekly_slot' }, { excludeSessionId: 'x' }, false],
  ['the request itself', { kind: 'pending_request' }, { excludeRequestId: 'x' }, false],
  ['a lesson is not left out by the id of a session', {}, { excludeSessionId: 'x' }, true],
])('%s', (_cas, creneau, demande, gene) => {
  // By default the busy time covers the wanted one exactly, so in the exclusion rows only the ids
  // can rule it out.
  const occupe = { busy_start: '2026-12-13T10:00:00Z', duration_min: 60, kind: 'course', source_id: 'x', ...creneau };
  expect(creneauxGenants([occupe], { ...DEMANDE, ...demande })).toEqual(gene ? [occupe] : []);
});
