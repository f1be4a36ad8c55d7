/*
 * Runs the tracking service and previousTrackingPlan against a test backend, whose database the
 * tests also fill and inspect directly through `sql`. The first part covers choosing a template,
 * the middle part how saves behave when repeated, troubled or overtaken by another device, and the
 * last part which earlier lesson a new plan is taken from. The page is opened once and shared, so
 * the teacher is signed in again before each test, and the groups on trackings and plans empty
 * daily_tracking first.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person, type Name } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { TrackingTemplate } from './tracking-template';

const COURS = lessonId('tajwid-groupe', '0/0');
const CORAN = { v: 2, kind: 'coran', remarks: 'أحسنت' };

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Typed through `typeof import` because the modules themselves are loaded in beforeAll, after the
 * test page has been opened.
 */
let service: typeof import('./tracking-service');
let previousTrackingPlan: typeof import('./previous-plan').previousTrackingPlan;

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./tracking-service');
  ({ previousTrackingPlan } = await import('./previous-plan'));
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  await page.signIn('prof@nuvrel.test');
});

const sql = <T = Record<string, unknown>>(texte: string, ...valeurs: unknown[]) =>
  page.backend.db.full((tx) => tx.query<T>(texte, valeurs));

// For 'Adhkâr (soir' the two active Quran patterns don't match, and '(soir' fails to compile as a
// pattern, so it is looked up as plain text and found. 'Langue arabe' matches no named template
// and falls to the default.
it.each([
  ['the first that names the subject', 'Coran (Hafs)', 'coran'],
  ['an unreadable pattern is a word', 'Adhkâr (soir', 'mot'],
  ['else the default one', 'Langue arabe', 'defaut'],
])('the template of a subject: %s', (_cas, matiere, attendu) => {
  const modele = (id: string, subjectMatch: string, plus = {}) =>
    ({ id, subjectMatch, isActive: true, isDefault: false, ...plus }) as TrackingTemplate;
  const modeles = [
    modele('defaut', '', { isDefault: true }),
    modele('ancien', 'coran', { isActive: false }),
    modele('coran', 'coran|quran'),
    modele('autre', 'coran'),
    modele('mot', '(soir'),
  ];
  expect(service.findTemplateForSubject(modeles, matiere)?.id).toBe(attendu);
  // The slice leaves just 'ancien', which names the subject but is inactive, and there is no
  // default to fall back on.
  expect(service.findTemplateForSubject(modeles.slice(1, 2), matiere)).toBeNull();
});

describe('a tracking', () => {
  beforeEach(() => sql('truncate daily_tracking, notifications cascade'));

  // With `connu` false the save is given no stored row, as when the caller's reading is out of
  // date, so it begins with an insert even if a row exists.
  const ecrire = async (data: Record<string, unknown>, eleve: Name | null = null, connu = true) => {
    const studentId = eleve && person(eleve);
    const stored = connu ? await service.fetchCourseTrackings(COURS) : [];
    const tracking = { courseId: COURS, studentId, templateId: null, data, actorId: person('ahmad') };
    return service.saveTracking(tracking, stored.find((suivi) => suivi.studentId === studentId) ?? null);
  };
  // PostgreSQL sorts nulls last in ascending order, so the row of the class comes after that of a
  // student.
  const ecrits = () => sql(`select student_id, data ->> 'remarks' as remarque, is_read from daily_tracking order by 1`);
  // Retries until the count is right, so a notice may land after the save has returned. The select
  // names no column because the number of rows is all that matters.
  const avis = async (nombre: number) => {
    await vi.waitFor(async () => expect(await sql('select from notifications')).toHaveLength(nombre));
  };

  it('is one row for the class and one for each student, unread again after each change', async () => {
    expect(await ecrire(CORAN)).toMatchObject({ success: true });
    await avis(1);
    expect(await ecrire({ ...CORAN, remarks: 'à Omar' }, 'omar')).toMatchObject({ success: true });
    await avis(2);
    await sql('update daily_tracking set is_read = true, read_at = now()');
    // Same values with the keys in another order: saveTracking returns the stored id before any
    // write, so the row stays marked as read.
    expect(await ecrire({ kind: 'coran', remarks: 'أحسنت', v: 2 })).toMatchObject({ success: true }); // the same
    expect(await ecrits()).toMatchObject([{ remarque: 'à Omar', is_read: true }, { is_read: true }]);
    // Changed remarks do write the class's row, which resets its is_read to false. Omar's row
    // keeps its own mark.
    await ecrire({ ...CORAN, remarks: 'encore' });
    expect(await ecrits()).toEqual([
      { student_id: person('omar'), remarque: 'à Omar', is_read: true },
      { student_id: null, remarque: 'encore', is_read: false },
    ]);
  });

  // The last value says whether the saves should succeed. A lost answer or a failing notice must
  // not turn a stored tracking into a failure, while without network nothing is stored or kept for
  // later.
  it.each([
    ['the answer is lost', () => page.loseAnswers('(POST|PATCH) /rest/v1/daily_tracking'), true],
    ['the site does not answer', () => page.breakDown('notify/new-tracking'), true],
    ['there is no network', () => vi.stubGlobal('navigator', { onLine: false }), false],
  ])('when %s', async (_cas, troubler, reussi) => {
    await troubler();
    // Two saves in a row under the same trouble: the second must change the row left by the first,
    // so one row is expected, not two.
    for (const remarks of ['un', 'deux']) {
      expect((await ecrire({ ...CORAN, remarks }, 'omar')).success).toBe(reussi);
    }
    expect(await ecrits()).toHaveLength(reussi ? 1 : 0);
    vi.stubGlobal('navigator', { onLine: true });
    await page.signIn('prof@nuvrel.test');
    // After the first two troubles this text is stored already; after the lack of network it is
    // the first write. Both ways must end with one row and one notice.
    expect(await ecrire({ ...CORAN, remarks: 'deux' }, 'omar')).toMatchObject({ success: true });
    expect(await ecrits()).toMatchObject([{ remarque: 'deux' }]);
    await avis(1);
  });

  it('takes the place of one that another device has added meanwhile', async () => {
    await ecrire(CORAN, 'omar');
    // The insert is refused as a duplicate, so `poser` looks up the row in that place and calls
    // itself again with its id, this time as an update.
    expect(await ecrire({ ...CORAN, remarks: 'la suite' }, 'omar', false)).toMatchObject({ success: true });
    expect(await ecrits()).toMatchObject([{ remarque: 'la suite' }]);
  });
});

it('an attendance is one row for each student, and keeps the reason of a known absence', async () => {
  const connues = () => service.fetchCourseAbsences(COURS);
  const dire = async (status: 'present' | 'absent_justified', connu = true) => {
    const attendance = { courseId: COURS, studentId: person('omar'), status, declaredBy: person('ahmad') };
    return service.saveStudentAbsence(attendance, connu ? ((await connues())[0] ?? null) : null);
  };
  await dire('absent_justified');
  await sql(`update course_student_absences set reason = 'Malade' where course_id = $1`, COURS);
  // The status is unchanged, so the save returns early. An update would have set the reason to
  // null and lost 'Malade'.
  await dire('absent_justified');
  expect(await connues()).toMatchObject([{ status: 'absent_justified', reason: 'Malade' }]);
  // Without the stored row this goes through the insert, the duplicate and the update; the new
  // status clears the reason.
  expect(await dire('present', false)).toMatchObject({ success: true });
  expect(await connues()).toMatchObject([{ status: 'present', reason: null }]);
});

describe('a new tracking starts from', () => {
  const JOUR = 86_400_000;
  // Taken once, so the ages in days of the lessons below and the date of the new lesson count from
  // the same instant.
  const MAINTENANT = Date.now();
  const passage = (surah: number) => ({ surah, juz: '30', verseFrom: '1', verseTo: '7' });
  // Homework is one surah ahead of today's passage, so a result shows which of the two lists it
  // came from: suivi(91) must give 91, not 92.
  const suivi = (surah: number) => ({
    v: 2,
    kind: 'coran',
    today: { memo: [{ ...passage(surah), appreciation: 'good' }], review: [] },
    homework: { memo: [passage(surah + 1)], review: [] },
    remarks: 'Bien',
  });
  const lecon = async (session: string, jours: number, data: object | null, eleve: Name | null = null) => {
    const [cours] = await sql<{ id: string }>(
      'insert into courses (session_id, course_date) values ($1, $2) returning id',
      session,
      new Date(MAINTENANT - jours * JOUR),
    );
    // Without data the lesson exists but has no tracking, a case the search has to pass over.
    if (!data) return;
    await sql(
      'insert into daily_tracking (course_id, student_id, data, created_by) values ($1, $2, $3, $4)',
      cours!.id,
      eleve && person(eleve),
      JSON.stringify(data),
      person('ahmad'),
    );
  };
  const plan = async (subject = 'Coran') => {
    const courseDate = new Date(MAINTENANT).toISOString();
    const sessionDAdam = sessionId('coran-adam');
    const lu = await previousTrackingPlan({
      sessionId: sessionDAdam,
      courseDate,
      studentId: person('adam'),
      subject,
    });
    return lu && (lu.kind === 'coran' ? lu.today.memo : lu.program);
  };
  beforeEach(() => sql('truncate daily_tracking cascade'));

  it('the last lesson of the session that has one, without its marks', async () => {
    await lecon(sessionId('coran-adam'), 9, suivi(90));
    await lecon(sessionId('coran-adam'), 3, suivi(91));
    await lecon(sessionId('coran-adam'), 2, { v: 2, kind: 'coran', __teacher_was_late: false }); // nobody came
    await lecon(sessionId('coran-adam'), 1, null);
    await lecon(sessionId('coran-adam-1'), 2, suivi(99));
    // The lesson of yesterday has no tracking and that of two days ago no content, so the one of
    // three days ago wins over the older 90. The 99 belongs to another session.
    expect(await plan()).toEqual([passage(91)]);
  });

  it('the last one that the student had elsewhere in the subject, when this session has none of its kind', async () => {
    await lecon(sessionId('coran-adam'), 9, suivi(90));
    // This record has no `v: 2`, so it can't be copied as a plan. The expected 99 shows that the
    // search then leaves the session and doesn't go back to the 90 of nine days ago.
    await lecon(sessionId('coran-adam'), 3, { surah: 'An-Naba' });
    await lecon(sessionId('coran-adam-1'), 20, suivi(99));
    await lecon(sessionId('arabe-binome'), 2, { v: 2, kind: 'arabe', program: 'x', remarks: 'Bien' }, 'lina');
    expect(await plan()).toEqual([passage(99)]);
    expect(await plan('Langue arabe')).toBe('x');
    // When the sessions can't be read, the plan is expected to be null, not a rejected promise.
    await page.breakDown('GET /rest/v1/sessions');
    expect(await plan()).toBeNull();
  });

  it('the last one of the session that this one renews, before any other of its kind', async () => {
    // Makes coran-adam-1 the parent of coran-adam. Its record of twenty days ago must then win
    // over one of two days ago in a group that Adam also attends.
    await sql(
      'update sessions set parent_session_id = $1 where id = $2',
      ...['coran-adam-1', 'coran-adam'].map(sessionId),
    );
    await lecon(sessionId('coran-adam-1'), 20, suivi(78));
    await lecon(sessionId('tajwid-groupe'), 2, suivi(2));
    await sql('insert into session_students values ($1, $2)', sessionId('tajwid-groupe'), person('adam'));
    expect(await plan()).toEqual([passage(78)]);
  });

  it('never a level that the student has passed since then in the centre’s programme', async () => {
    const niveau = async (level: string, program = 'برنامج نوفريل') => {
      // Leaves a single record to start from, so the four calls below, awaited one after another,
      // don't see each other's levels.
      await sql('truncate daily_tracking cascade');
      await lecon(sessionId('arabe-binome'), 2, { v: 2, kind: 'arabe', program, level, remarks: 'Bien' }, 'adam');
      const place = { sessionId: sessionId('arabe-binome'), courseDate: new Date(MAINTENANT).toISOString() };
      return previousTrackingPlan({ ...place, studentId: person('adam'), subject: 'Langue arabe' });
    };
    await sql('update profiles set program_level = 3 where id = $1', person('adam'));
    const niveaux = [await niveau('2'), await niveau('2', ''), await niveau('3'), await niveau('2', 'برنامج المدينة')];
    // Adam is at level 3, so level 2 is dropped in the first two cases, level 3 stays, and level 2
    // of another programme stays too. Null, where a missing plan would give false, shows that the
    // plan itself is still returned.
    expect(niveaux.map((plan) => plan?.kind === 'arabe' && plan.level)).toEqual([null, null, '3', '2']);
  });
});
