/*
 * Pins down how sessions are split, counted and described, with plain objects and a fixed clock
 * instead of a backend. Small builders fill in a default session and lesson, and each case
 * overrides just the fields that matter to it. The first test follows one set of sessions and
 * lessons through grouping, splitting and counting; the others check the renewal notices, for the
 * payer and for other users, and the expected renewal day.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import {
  avecLeursCours,
  avisDeRenouvellement,
  chiffresDes,
  partagerSessions,
  renouvellementPrevu,
} from './session-overview';

const MAINTENANT = Date.parse('2026-03-10T12:00:00Z');
const session = (reste: Partial<StudentSessionWithRenewal>) =>
  ({ id: 's', status: 'active', end_date: '2026-03-20', ...reste }) as StudentSessionWithRenewal;
/**
 * The default date is the evening before MAINTENANT, so a lesson without a date of its own is
 * already over. The id joins session, status and date, which keeps two lessons of one session
 * apart.
 */
const cours = (sessionId: string, status: string, date = '2026-03-09T18:00:00+00:00') =>
  ({ id: `${sessionId} ${status} ${date}`, sessionId, status, date, absenceKind: 'student' }) as Course;

it('parts running sessions from those that are over, and counts their lessons', () => {
  const sessions = [
    session({ id: 'en cours' }),
    session({ id: 'renouvelée, avec un cours prévu', renewed_child_id: 'x' }),
    session({ id: 'renouvelée', renewed_child_id: 'x' }),
    session({ id: 'en pause', status: 'paused' }),
    session({ id: 'suspendue', status: 'suspended' }),
    session({ id: 'finie', status: 'completed' }),
  ];
  const lessons = [
    cours('en cours', 'done'),
    cours('en cours', 'absent_justified'),
    cours('en cours', 'scheduled', '2026-03-11T18:00:00+00:00'),
    cours('en cours', 'absent_justified', '2026-03-12T18:00:00+00:00'), // moved already
    cours('renouvelée, avec un cours prévu', 'scheduled', '2026-03-10T11:30:00+00:00'), // it runs
    cours('renouvelée', 'scheduled'), // never confirmed
    cours('renouvelée', 'done'),
    cours('finie', 'done'),
  ];
  const lignes = avecLeursCours(sessions, lessons);
  // The past ones keep the order of the input. 'renouvelée' is among them because its scheduled
  // lesson ended the day before, whereas the one that began at 11:30 still runs at noon and keeps
  // its session out.
  expect(partagerSessions(lignes, MAINTENANT).passees.map((ligne) => ligne.session.id)).toEqual([
    'renouvelée',
    'finie',
  ]);
  // Three lessons are done and one absence lies in the past, so 3 of 4 gives 75%; counting the
  // absence of 12 March too would give 60%. The lesson of 11:30 has begun, which leaves one to
  // come.
  expect(chiffresDes(lignes, lessons, MAINTENANT)).toEqual({ actives: 2, faits: 3, aVenir: 1, assiduite: '75%' });
  expect(chiffresDes([], [], MAINTENANT)).toEqual({ actives: 0, faits: 0, aVenir: 0, assiduite: '—' });
});

it.each<[string, Partial<StudentSessionWithRenewal>, string[]]>([
  ['renews', {}, ['nextRenewal']],
  ['without an end', { end_date: null }, []],
  ['is over', { status: 'ended' }, []],
  ['is stopped', { auto_renew: false }, ['noRenewStop']],
  ['pauses', { status: 'paused', auto_renew: false }, ['noRenewPause']],
  ['waits for its payment', { payment_status: 'late' }, ['unpaid', 'nextRenewal']],
  ['is suspended', { status: 'suspended', payment_status: 'late' }, ['suspended']],
  ['is still suspended, though paid', { status: 'suspended', payment_status: 'paid' }, ['suspendedPaid']],
  ['stops after one more renewal', { stop_after_renewal: true }, ['stopAfterRenewal']],
  ['is renewed by hand', { renouvellement_manuel: true }, ['renewManualInfo']],
  [
    'is renewed by hand once more before it stops',
    { renouvellement_manuel: true, stop_after_renewal: true },
    ['stopAfterRenewal', 'renewManualInfo'],
  ],
  ['is stopped, and was renewed by hand', { renouvellement_manuel: true, auto_renew: false }, ['noRenewStop']],
  ['is renewed', { auto_renew: false, renewed_child_id: 'b', renewed_child_ref: 'NVR-2' }, ['renewedTo']],
])('says of a session that it %s', (_cas, reste, attendu) => {
  // The order counts in this comparison: notices come out in the order of the keys in
  // avisDeRenouvellement, hence 'unpaid' before 'nextRenewal'.
  expect(avisDeRenouvellement(session(reste), true)).toEqual(attendu);
});

it.each<[Partial<StudentSessionWithRenewal>, string[]]>([
  [{ payment_status: 'late' }, []],
  [{ status: 'suspended', payment_status: 'late' }, ['suspendedForAll']],
  [{ renouvellement_manuel: true }, []],
])('asks nobody else to pay: %o', (reste, attendu) => {
  // Without an end date nextRenewal can't appear, so an empty list shows that the notices for the
  // payer alone are held back.
  expect(avisDeRenouvellement(session({ end_date: null, ...reste }), false)).toEqual(attendu);
});

it('expects the renewal three days before the end, whatever the zone', () => {
  // A date without a time is parsed as midnight UTC and written back in UTC, so the local zone
  // can't shift the day.
  expect(renouvellementPrevu('2026-05-20')).toBe('2026-05-17');
});
