/*
 * These tests pin down the absence rules of a session: how many absences it allows, which ones
 * count, where an added lesson lands, and when a request to move a lesson is refused. Small
 * builders make rows with plain defaults, and each case overrides just the columns it is about.
 * Expected instants are written in UTC while the rules work on the Paris clock, so winter dates
 * are one hour behind Paris and those from 29 March 2026 two. The refusals take the current time
 * as an argument, which keeps the results independent of the day of the run.
 */
import { expect, it } from 'vitest';
import { tropProche } from './absence-deadline';
import {
  type LessonRow,
  type RattrapageRow,
  type SessionRow,
  absenceQuotaFor,
  computeEndOfSessionDate,
  getAbsenceQuotaUsage,
  getPendingRescheduleRequest,
  libelleSemaine,
  limiteDeReport,
  sameParisWeek,
  sessionQuota,
} from './absence-quota';
import { exclusionsDe, refusDeReport } from './make-up-refusals';

/**
 * Without overrides neither weekly times nor a number of days are known, so a case that needs a
 * rhythm has to bring it. The overrides are spread last and therefore win, even with null.
 */
const session = (colonnes: Partial<SessionRow>): SessionRow => ({
  weekly_slots: null,
  days_per_week: null,
  end_date: '2026-03-31',
  teacher_id: 'prof',
  ...colonnes,
});
/**
 * The id is the start itself, so the announced ids, the requests and `original_date` can all point
 * to a lesson with the same short string.
 */
const cours = (course_date: string, colonnes: Partial<LessonRow> = {}): LessonRow => ({
  id: course_date,
  course_date,
  status: 'scheduled',
  note: null,
  ...colonnes,
});
/**
 * Pending by default, so that it counts towards the quota unless a case gives another status.
 */
const demande = (original_course_id: string, colonnes: Partial<RattrapageRow> = {}): RattrapageRow => ({
  original_course_id,
  student_id: 'adam',
  status: 'pending',
  mode: 'reschedule',
  ...colonnes,
});

// Weekly times win over the number of days: two slots beside 3 days give 2. Otherwise the number
// is rounded down, '2.5' to 2, and 0.5, which would become 0, is raised to 1.
it.each<[string, Partial<SessionRow>, number]>([
  ['one for each weekly lesson', { weekly_slots: [{ dow: 1 }, { dow: 4 }], days_per_week: 3 }, 2],
  ['else by the number of days, which may be a text', { weekly_slots: [], days_per_week: '2.5' }, 2],
  ['one at least', { days_per_week: 0.5 }, 1],
  ['nothing is known', {}, 1],
])('allows absences: %s', (_cas, colonnes, attendu) => {
  expect(absenceQuotaFor(session(colonnes))).toBe(attendu);
});

const ELEVE = { status: 'absent_justified', absence_kind: 'student' } as const;
const PROF = { status: 'reported', absence_kind: 'teacher' } as const;

// The lessons, announced ids and pending requests are joined without removing duplicates, so a
// lesson that is both excused and announced counts 2. Starts are shortened to '1' and '2' because
// the link from a replacement to its missed lesson is a plain comparison of strings.
it.each<[string, LessonRow[], string[], RattrapageRow[], number]>([
  ['excused ones alone', [cours('1', ELEVE), cours('2'), cours('3', { status: 'absent_unjustified' })], [], [], 1],
  ['one of which nothing says who was missing', [cours('1', { status: 'absent_justified' })], [], [], 1],
  ['an announced one', [cours('1')], ['1'], [], 1],
  ['a lesson may count twice', [cours('1', ELEVE)], ['1'], [], 2],
  [
    'requests that wait, of any student',
    [cours('1'), cours('2')],
    [],
    [demande('1'), demande('2', { student_id: 'lina' }), demande('1', { status: 'accepted' })],
    2,
  ],
  ['not what the teacher missed', [cours('1', { ...PROF, status: 'absent_justified' })], ['1'], [demande('1')], 0],
  [
    'nor a request to move its replacement',
    [cours('1', PROF), cours('2', { original_date: '1' })],
    [],
    [demande('2')],
    0,
  ],
  ['nor the replacement once moved', [cours('1', PROF), cours('2', { ...ELEVE, original_date: '1' })], [], [], 0],
  ['the replacement of an own absence', [cours('1', ELEVE), cours('2', { ...ELEVE, original_date: '1' })], [], [], 2],
])('counts absences: %s', (_cas, lessons, annoncees, demandes, attendu) => {
  expect(getAbsenceQuotaUsage(lessons, annoncees, demandes)).toBe(attendu);
});

// The first two requests are newer but must be passed over: one is another student's, the other
// asks for no make-up. `toBe` then checks that the very row from the list comes back.
it('waits for the decision on the student’s own newest request', () => {
  const demandes = [
    demande('3', { student_id: 'lina' }),
    demande('2', { mode: 'no_makeup' }),
    demande('1', { mode: 'end_of_session' }),
  ];
  expect(getPendingRescheduleRequest(demandes, 'adam')).toBe(demandes[2]);
  expect(getPendingRescheduleRequest([demande('1', { status: 'refused' })], 'adam')).toBeNull();
});

/**
 * The two slots name their columns differently and the first has no minutes, so this also covers
 * the normalising of slots. Days count from Sunday as 0: 2 is Tuesday at 18:00, 4 is Thursday at
 * 17:30.
 */
const MARDI_JEUDI = {
  weekly_slots: [
    { dow: 2, hour: 18 },
    { day_of_week: 4, start_hour: 17, start_min: 30 },
  ],
};
/**
 * Three Mondays at 10:00 in Paris, still on winter time.
 */
const LUNDIS = ['2026-03-02T09:00Z', '2026-03-09T09:00Z', '2026-03-16T09:00Z'];

// The search starts on the day after the last scheduled or done lesson. With several lessons on
// one weekday, a weekday seen just once is ignored: three Mondays and Wednesday the 18th lead to
// Monday the 23rd. Lessons that were moved don't shape the rhythm, yet they can still be the last
// one.
it.each<[string, Partial<SessionRow>, LessonRow[], string | null]>([
  ['the next weekly time after the last lesson', MARDI_JEUDI, [cours('2026-03-17T17:00Z')], '2026-03-19T16:30Z'],
  ['on another day than it', MARDI_JEUDI, [cours('2026-03-19T08:00Z')], '2026-03-24T17:00Z'],
  ['over the change to summer time', MARDI_JEUDI, [cours('2026-03-26T16:30Z')], '2026-03-31T16:00Z'],
  ['late in the evening it is the next day in Paris', MARDI_JEUDI, [cours('2026-03-16T23:30Z')], '2026-03-19T16:30Z'],
  ['the end of a session without lessons', MARDI_JEUDI, [cours('2026-04-20T16:00Z', PROF)], '2026-04-02T15:30Z'],
  [
    'without weekly times the usual one',
    {},
    [...LUNDIS.map((date) => cours(date)), cours('2026-03-18T17:00Z')],
    '2026-03-23T09:00Z',
  ],
  [
    'whatever lessons were moved',
    {},
    [cours(LUNDIS[0]!), cours('2026-03-13T17:00Z', { original_date: LUNDIS[1]! })],
    '2026-03-16T09:00Z',
  ],
  ['else that of the missed lesson', {}, [], '2026-04-01T17:00Z'],
  ['no end', { ...MARDI_JEUDI, end_date: null }, [cours('2026-03-17T17:00Z')], null],
])('adds a lesson at the end of the session: %s', (_cas, colonnes, lessons, attendu) => {
  // The third argument, a Wednesday at 19:00 in Paris, matters only where neither weekly times nor
  // lessons give a rhythm. It then yields Wednesday 1 April at 19:00, which is 17:00 UTC in summer
  // time.
  const date = computeEndOfSessionDate(session(colonnes), lessons, new Date('2026-03-11T18:00Z'));
  expect(date).toEqual(attendu === null ? null : new Date(attendu));
});

it('lets a lesson move until the end of that day in Paris', () => {
  expect(limiteDeReport(new Date('2026-03-19T16:30Z'))).toEqual(new Date('2026-03-19T22:59Z'));
  expect(limiteDeReport(null)).toBeNull();
});

// The week compared with is that of Wednesday 18 March, which in UTC begins on the 15th at 23:00
// and ends just before 23:00 on the 22nd.
it.each([
  ['Sunday night', '2026-03-22T22:59Z', true],
  ['Monday 0:00', '2026-03-22T23:00Z', false],
  ['Sunday before', '2026-03-15T22:59Z', false],
  ['Monday 0:00 before', '2026-03-15T23:00Z', true],
])('has weeks from Monday to Sunday in Paris: %s', (_cas, instant, attendu) => {
  expect(sameParisWeek(new Date(instant), new Date('2026-03-18T17:00Z'))).toBe(attendu);
});

it('names a week, also the one in which the clocks change', () => {
  const semaine = new Date('2026-03-28T12:00Z');
  expect(['fr', 'en', 'ru', 'es'].map((langue) => libelleSemaine(semaine, langue))).toEqual([
    'du lundi 23 mars au dimanche 29 mars',
    'from Monday 23 March to Sunday 29 March',
    'с понедельника 23 марта по воскресенье 29 марта',
    'del lunes 23 de marzo al domingo 29 de marzo',
  ]);
});

const MAINTENANT = new Date('2026-03-10T12:00Z');
/**
 * Two weekly times allow two absences, so with two used nothing remains.
 */
const QUOTA_ATTEINT = sessionQuota(session(MARDI_JEUDI), 2);

// Each text is a fragment of the expected refusal, and null means that the move is allowed. Where
// two reasons apply, the case shows which is told: a waiting request comes before the quota.
it.each<[string, Partial<Parameters<typeof refusDeReport>[0]>, string | null]>([
  ['nothing against it', {}, null],
  ['24 hours to the minute', { debut: new Date('2026-03-11T12:00Z') }, null],
  ['a minute less', { debut: new Date('2026-03-11T11:59Z') }, 'la règle des 24 heures'],
  ['the quota', { quota: QUOTA_ATTEINT }, 'est atteint (2/2 pour cette session)'],
  ['an unreadable quota', { quota: null }, null],
  ['another request first', { enAttente: true, quota: QUOTA_ATTEINT }, 'en attente de traitement'],
  [
    'neither notice nor quota where the teacher was absent',
    { manque: new Date('2026-03-12T17:00Z'), debut: MAINTENANT, quota: QUOTA_ATTEINT },
    null,
  ],
  ['to the end of a renewed session', { mode: 'end_of_session', renouvelee: true }, 'déjà renouvelée'],
  ['but not to another time', { renouvelee: true }, null],
  ['but one request', { manque: new Date('2026-03-12T17:00Z'), enAttente: true }, 'en attente de traitement'],
  [
    'and the same week',
    { manque: new Date('2026-01-07T17:00Z') },
    'cours manqué (du lundi 05 janvier au dimanche 11 janvier).',
  ],
  ['not the end of the session', { manque: MAINTENANT, mode: 'end_of_session', enAttente: true }, 'ajouté suite à'],
])('refuses to move a lesson: %s', (_cas, situation, attendu) => {
  // On its own this situation is allowed: more than two days' notice, one absence of two used, and
  // nothing waiting. A refusal thus comes from what the case changes.
  const refus = refusDeReport({
    mode: 'reschedule',
    voulu: new Date('2026-03-14T12:00Z'),
    debut: new Date('2026-03-12T17:00Z'),
    manque: null,
    enAttente: false,
    renouvelee: false,
    quota: sessionQuota(session(MARDI_JEUDI), 1),
    maintenant: MAINTENANT,
    ...situation,
  });
  // Null passes through `&&` unchanged, so an allowed move must give exactly null and not merely
  // lack the text.
  expect(refus).toEqual(attendu && expect.stringContaining(attendu));
});

// The order of the reasons is part of the result: 'tard' comes before 'quota'. A lesson already
// asked about, or added for one that the teacher missed, has none even when both would apply.
it.each([
  ['quota left, in time', {}, []],
  ['too late', { debut: MAINTENANT }, ['tard']],
  ['no quota left', { quota: QUOTA_ATTEINT }, ['quota']],
  ['both', { debut: MAINTENANT, quota: QUOTA_ATTEINT }, ['tard', 'quota']],
  ['asked about already', { demandee: true, debut: MAINTENANT, quota: QUOTA_ATTEINT }, []],
  ['added for one that the teacher missed', { manque: MAINTENANT, debut: MAINTENANT, quota: QUOTA_ATTEINT }, []],
])('leaves only the absence: %s', (_cas, lecon, attendu) => {
  const debut = new Date('2026-03-12T17:00Z');
  expect(exclusionsDe({ debut, manque: null, quota: null, maintenant: MAINTENANT, ...lecon })).toEqual(attendu);
});

// Exactly 24 hours is still in time; one second less is not.
it('takes a lesson for too close from 24 hours before it', () => {
  expect(tropProche('2026-03-11T12:00Z', MAINTENANT)).toBe(false);
  expect(tropProche('2026-03-11T11:59:59Z', MAINTENANT)).toBe(true);
});
