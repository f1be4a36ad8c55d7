/*
 * Runs the app on a simulated phone with a demo backend and checks that the office receives one
 * notice for a report that was written, and none for one that wasn't. The cases disturb the
 * network, the site, the clock or the life of the app; then time passes and rows and notices are
 * counted. They share one phone and one database, so both are put back before a case starts.
 */
import { beforeEach, expect, it } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { phoneForTests } from '../../../testing/phone-for-tests';
import type { Page } from '../../../testing/simulated-phone';

const { phone, launch, sql } = await phoneForTests();
const ELEVE = 'eleve@nuvrel.test';
const ECRITURE = 'POST /rest/v1/course_reports';
const AVIS = 'POST /api/notify/bureau-new-request';

/**
 * The id is fixed, so a second try sends the same report again and not a new one.
 */
const signalement = {
  id: '5b0c2f0e-6a52-4a53-9d0c-0c5f4f1f7a11',
  courseId: lessonId('arabe-binome', '2/0'),
  studentId: person('adam'),
  type: 'teacher_absent',
} as const;
const signaler = (page: Page) => page.run((app) => app.createCourseReport(signalement));
const minutes = (combien: number) => phone.time.pass(combien * 60_000);

beforeEach(async () => {
  await sql('delete from course_reports');
  // The phone's time moves on from case to case, so the lesson is set anew to one hour before its
  // present.
  await sql('update courses set course_date = $2 where id = $1', [
    signalement.courseId,
    new Date(phone.time.now - 3_600_000),
  ]);
  phone.backend.sent.length = 0;
});

it.each<[string, number, (page: Page) => Promise<unknown>]>([
  [
    'the request arrives after the app has given up, and the user goes away',
    1,
    async (page) => {
      await phone.fault({ match: ECRITURE, times: 1, lateMs: 25_000 });
      // The app reports a failure although the row still arrives, so the office must hear of it
      // all the same.
      expect(await signaler(page)).toMatchObject({ success: false });
    },
  ],
  [
    'the same, and the user tries again when the office knows already',
    1,
    async (page) => {
      await phone.fault({ match: ECRITURE, times: 1, lateMs: 25_000 });
      await signaler(page);
      await minutes(3);
      // The row and its notice are there already: the second try must succeed without adding to
      // either.
      expect(await signaler(page)).toMatchObject({ success: true });
    },
  ],
  [
    'the phone ends the app before the answer is there',
    1,
    async (page) => {
      phone.setNetwork('slow');
      // Started without waiting for the outcome, so that the page can be closed while the request
      // is under way.
      page.start((app) => app.createCourseReport(signalement));
      await phone.time.pass(6_000); // the looks before it have taken 4 s
      page.close();
      phone.setNetwork('good');
      await minutes(5);
      await launch(ELEVE);
    },
  ],
  [
    'the site is down for a while',
    1,
    async (page) => {
      // The row is written before the notice fails, so the user sees a success. Three attempts get
      // a 503 and a later one goes through.
      await phone.fault({ match: AVIS, times: 3, status: 503 });
      expect(await signaler(page)).toMatchObject({ success: true });
    },
  ],
  [
    'a filter or a bare web server answers in the place of the site',
    1,
    async (page) => {
      // A 404 must not end the attempts: it doesn't prove that the site itself has refused the
      // notice.
      await phone.fault({ match: AVIS, times: 3, status: 404 });
      expect(await signaler(page)).toMatchObject({ success: true });
    },
  ],
  [
    'the network goes once the row is written',
    1,
    async (page) => {
      await phone.fault({ match: AVIS, times: 9, drop: 'silent' });
      expect(await signaler(page)).toMatchObject({ success: true });
      phone.setNetwork('none');
      await minutes(10);
      // The fault is lifted while the phone is still offline, so the return of the network is what
      // lets the notice out.
      await phone.fault(null);
      phone.setNetwork('good');
    },
  ],
  [
    'an empty battery sets the clock to the year 2000, until there is network',
    1,
    async (page) => {
      await phone.fault({ match: AVIS, times: 3, status: 503 });
      expect(await signaler(page)).toMatchObject({ success: true });
      page.close();
      // An offset to the phone's own clock: it shows the year 2000 while the simulated time runs
      // on. The kept notice has to outlast both the wrong date and the correction.
      phone.time.clockError = Date.parse('2000-01-01T00:00Z') - phone.time.now;
      phone.setNetwork('dead');
      await launch();
      await minutes(10);
      await phone.fault(null);
      phone.setNetwork('good');
      phone.time.clockError = 0;
    },
  ],
  [
    'the request never arrives',
    0,
    async (page) => {
      await phone.fault({ match: ECRITURE, times: 9, drop: 'before' });
      expect(await signaler(page)).toMatchObject({ success: false });
    },
  ],
])('the office hears of what is written, once: %s', async (_cas, combien, arriver) => {
  await arriver(await launch(ELEVE));
  // Leaves time for further attempts, and for a second notice to show up if one were sent.
  await minutes(5);
  // PostgreSQL accepts a select without columns; it gives one empty row per report, enough to
  // count them.
  expect(await sql('select from course_reports')).toHaveLength(combien);
  expect(phone.backend.sent.filter(({ kind }) => kind === 'notice')).toHaveLength(combien);
});

// `about` names the day that a notice concerns. Once that day is over the notice is dropped, while
// one without a day is still sent after 120 days.
it.each([
  ['what was asked of a day that is long over', 0, { about: '2027-01-01' }],
  ['what still holds', 1, {}],
])('a phone that lay in a drawer for months tells %s: %i times', async (_what, times, about) => {
  const body = { kind: 'rattrapage', studentId: person('adam') };
  const page = await launch(ELEVE);
  // Enough failures to keep the notice unsent until the page is closed.
  await phone.fault({ match: AVIS, times: 99, status: 503 });
  await page.run((app) => app.tell({ path: '/api/notify/bureau-new-request', body, ...about }));
  page.close();
  phone.time.now += 120 * 24 * 3_600_000;
  await phone.fault(null);
  await launch(ELEVE);
  await minutes(5);
  expect(phone.backend.sent.filter(({ kind }) => kind === 'notice')).toHaveLength(times);
});
