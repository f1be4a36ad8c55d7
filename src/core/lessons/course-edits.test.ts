/*
 * Runs the edits of lessons against a test backend with a real database behind it, and checks the
 * answer, the rows and what an edit sets going: log entries, notices, lessons added or cancelled.
 * Each test signs in as the person who acts and looks at the tables through sql. An edit may
 * answer before its consequences are written, so these are awaited with vi.waitFor. Some tests
 * replace fetch or plant a fault in the backend to delay, lose or refuse certain requests.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Row } from '../../../backend/server/database';
import { openTestDevice } from '../../../testing/test-device';
import { refusalCodeOf } from '../client/refusals';

const MAINTENANT = '2026-03-20T12:00:00Z'; // a Friday; Paris goes to summer time on the 29th
const AUTRE_SESSION = '00000000-0000-4000-8000-000000000002';
/** New for each test: what the last edit of the one before has set going may still be under way. */
let SESSION: string;

let device: Awaited<ReturnType<typeof openTestDevice>>;
let edits: typeof import('./course-edits');
let prof: string;
let eleve: string;
let adulte: string;

const sql = <T = Row>(texte: string, valeurs?: unknown[]) =>
  device.backend.db.full((tx) => tx.query<T>(texte, valeurs));

/**
 * The column names go into the text as they are and the values as parameters: two columns give
 * "values ($1,$2)". The id comes back so that a test can edit the row.
 */
async function inserer(table: string, valeurs: Row): Promise<string> {
  const colonnes = Object.keys(valeurs);
  const places = colonnes.map((_, i) => `$${i + 1}`);
  const [ligne] = await sql<{ id: string }>(
    `insert into ${table} (${colonnes}) values (${places}) returning *`,
    Object.values(valeurs),
  );
  return ligne!.id;
}
const cours = (course_date: string, plus: Row = {}) =>
  inserer('courses', { session_id: SESSION, course_date, duration_min: 60, ...plus });

beforeAll(async () => {
  // Only Date stands still; timers stay real, so that waiting and polling go on working.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(MAINTENANT) });
  device = await openTestDevice();
  // Loaded here and not at the top, so that the module first runs with the clock set and the
  // device open.
  edits = await import('./course-edits');
  eleve = await device.signIn('eleve@nuvrel.test');
  adulte = await device.signIn('adulte@nuvrel.test');
  prof = await device.signIn('prof@nuvrel.test');
});
afterAll(async () => {
  await device.backend.close();
  vi.useRealTimers();
});

beforeEach(async () => {
  SESSION = crypto.randomUUID();
  await sql(`truncate sessions, courses, audit_log, notifications, forcages cascade`);
  const session = { subject: 'Coran', teacher_id: prof, student_id: adulte, status: 'active' };
  await inserer('sessions', { id: SESSION, ...session });
  // Same teacher and subject as the first session but another student, so a lesson here gets in
  // the way of one there until a test lets the two share a student.
  await inserer('sessions', { id: AUTRE_SESSION, ...session, student_id: eleve });
});

describe('confirming a lesson', () => {
  it('succeeds at once for the first of two who saw the same status, and leaves one entry', async () => {
    await device.signIn('prof@nuvrel.test');
    const envoyer = fetch;
    let laisserNoter = () => {};
    // Its resolve function is taken outside, so that the test itself decides when the log may be
    // written.
    const journal = new Promise<void>((resolve) => (laisserNoter = resolve));
    vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
      // Requests to the log hang here. If the edit waited for its entry, the first expectation
      // below could not be met.
      if (input.includes('/audit_log')) await journal;
      return envoyer(input, init);
    });
    const id = await cours('2026-03-20T09:00:00Z', { note: 'Sourate 1' });
    const context = {
      actorId: prof,
      actorRole: 'teacher',
      previousStatus: 'scheduled',
      entityLabel: 'Coran - Sarah',
    } as const;

    expect(await edits.setCourseStatus(id, 'done', null, context)).toEqual({ success: true });
    // Sent with the same previousStatus although the lesson is "done" by now. The edit must not
    // overwrite what the first one wrote, and must not leave an entry either.
    const second = await edits.setCourseStatus(id, 'absent_unjustified', null, context);
    expect(second).toMatchObject({ success: false, error: expect.stringContaining('a été modifié entre-temps') });

    expect(await sql('select status, note from courses')).toEqual([{ status: 'done', note: 'Sourate 1' }]);
    laisserNoter();
    const entrees = () =>
      sql('select actor_role, entity_id, entity_label, details from audit_log where entity_id = $1', [id]);
    await vi.waitFor(async () => expect(await entrees()).toHaveLength(1));
    expect(await entrees()).toEqual([
      {
        actor_role: 'teacher',
        entity_id: id,
        entity_label: 'Coran - Sarah',
        details: {
          previous_status: 'scheduled',
          changes: { status: 'done' },
          before: { status: 'scheduled' },
          after: { status: 'done' },
        },
      },
    ]);
    device.reconnect();
  });

  it('fails where no row is changed, with or without an expected status', async () => {
    const id = await cours('2026-03-20T09:00:00Z');
    // The student of this session may not confirm the lesson, and the random id further down
    // belongs to no lesson. Both must come back as failures and not as a success that changed
    // nothing.
    await device.signIn('adulte@nuvrel.test');
    expect(await edits.updateCourse(id, { status: 'done' })).toMatchObject({ success: false });
    expect(await edits.updateCourse(crypto.randomUUID(), { status: 'done' })).toMatchObject({ success: false });
    expect(await sql('select status from courses')).toEqual([{ status: 'scheduled' }]);
  });

  it("passes on the backend's refusal of a lesson whose time is over", async () => {
    await device.signIn('prof@nuvrel.test');
    // An hour from 04:59 ends at 05:59, and six hours of grace end at 11:59, one minute before the
    // clock of these tests.
    const id = await cours('2026-03-20T04:59:00Z');
    const refus = await edits.setCourseStatus(id, 'done', null, { actorId: prof, actorRole: 'teacher' });
    expect(refus).toMatchObject({ success: false, code: 'confirmation_locked' });
  });
});

it.each([
  ['its answer is lost twice', { times: 2, drop: 'after' }],
  ['the backend is down for a moment', { times: 1, status: 500 }],
])('an edit is logged once, though %s', async (_cas, trouble) => {
  const id = await cours('2026-03-20T09:00:00Z');
  const actorId = await device.signIn('prof@nuvrel.test');
  // Only writing to the log is disturbed, so the edit itself still succeeds at once.
  const faute = { match: 'POST /rest/v1/audit_log', ...trouble };
  const [method, url] = ['PUT', 'http://127.0.0.1/local/faults'];
  await device.backend.handle(new Request(url, { method, body: JSON.stringify(faute) }));
  expect(await edits.setCourseStatus(id, 'done', null, { actorId, actorRole: 'teacher' })).toEqual({ success: true });
  const { flushOutbox } = await import('../offline/replay');
  // Selecting no columns still gives one empty row for each match, which is enough to count them.
  const entrees = () => sql('select from audit_log where entity_id = $1', [id]);
  await vi.waitFor(async () => {
    // Flushed on each try, since the entry may not be waiting in the outbox yet when the edit
    // answers.
    await flushOutbox('test');
    expect(await entrees()).toHaveLength(1);
  }, 10_000);
  // One more flush would bring a second entry to light if the first were still waiting to be sent.
  await flushOutbox('test');
  expect(await entrees()).toHaveLength(1);
});

describe('a finished session', () => {
  it('says of a last lesson that was confirmed too late what the database would say', async () => {
    // Two rules apply to this lesson, the closed time for confirming and the ended session. The
    // answer must name the first.
    const id = await cours('2026-03-20T04:59:00Z');
    await sql(`update sessions set status = 'ended'`);
    await device.signIn('prof@nuvrel.test');
    const refus = await edits.setCourseStatus(id, 'done', null, { actorId: prof, actorRole: 'teacher' });
    expect(refus).toMatchObject({ success: false, code: 'confirmation_locked' });
  });

  // What freezes is a lesson already held: a planned one can still be settled after the end. A
  // refused teacher or agent is told that the rule can be forced, and an administrator isn't
  // stopped.
  it.each([
    ['its last lesson can still be confirmed', 'scheduled', '2026-03-20T09:00:00Z', 'prof', true],
    ['a lesson that was held stays', 'done', '2026-03-20T09:00:00Z', 'prof', false],
    ['for an agent too', 'done', '2026-03-20T09:00:00Z', 'agent', false],
    ['but not for an administrator', 'done', '2026-03-20T09:00:00Z', 'admin', true],
  ] as const)('%s', async (_cas, status, date, qui, permis) => {
    const id = await cours(date, { status });
    await sql(`update sessions set status = 'ended'`);
    const actorId = await device.signIn(`${qui}@nuvrel.test`);
    const actorRole = ({ prof: 'teacher', agent: 'agent_female', admin: 'admin' } as const)[qui];
    const resultat = await edits.setCourseStatus(id, 'absent_unjustified', null, { actorId, actorRole });
    expect(resultat).toMatchObject(
      permis ? { success: true } : { success: false, blocage: { regle: 'session_terminee_figee', forcable: true } },
    );
    if (!resultat.success) expect(refusalCodeOf(resultat.error)).toBe('impossible'); // a teacher reads no French
  });
});

it('a session begins and ends on the Paris days of its lessons', async () => {
  await device.signIn('prof@nuvrel.test');
  // Half past midnight in Paris, an evening in America.
  for (const debut of ['2026-03-19T23:30:00Z', '2026-06-24T22:30:00Z']) await cours(debut);
  // Paris is one hour ahead of UTC in March and two in June, so taking the UTC dates would give
  // the 19th and the 24th, a day too early at both ends.
  expect(await edits.recomputeSessionDates(SESSION)).toMatchObject({ success: true });
  expect(
    await sql('select start_date::text as debut, end_date::text as fin from sessions where id = $1', [SESSION]),
  ).toEqual([{ debut: '2026-03-20', fin: '2026-06-25' }]);
});

describe('what the office changes', () => {
  it('a lesson cancelled by hand is made up for at the end, at its Paris time', async () => {
    // With a quota of three, cancelling the lesson of the 21st leaves the 14th and the 28th, one
    // too few. The missing one goes a week after the last, to 4 April, and the session's end moves
    // with it.
    await sql('update sessions set quota_courses = 3, end_date = $1 where id = $2', ['2026-03-28', SESSION]);
    await cours('2026-03-14T17:00:00Z', { status: 'done' });
    const annule = await cours('2026-03-21T17:00:00Z');
    await cours('2026-03-28T17:00:00Z');
    const actorId = await device.signIn('admin@nuvrel.test');
    await edits.setCourseStatus(annule, 'cancelled', null, { actorId, actorRole: 'admin' });

    const fin = () => sql('select end_date::text as fin from sessions where id = $1', [SESSION]);
    await vi.waitFor(async () => expect(await fin()).toEqual([{ fin: '2026-04-04' }]));
    // The lessons at 17:00 UTC were at 18:00 in Paris. After the change to summer time the same
    // 18:00 is 16:00 UTC, so adding seven times 24 hours would put the new lesson an hour late.
    expect(await sql(`select course_date from courses where note like 'Auto-ajouté%'`)).toEqual([
      { course_date: new Date('2026-04-04T16:00:00Z') },
    ]);
    expect(
      await sql(`select details ->> 'reason' as motif from audit_log where action_type = 'quota_auto_add'`),
    ).toEqual([{ motif: "Compensation suite à annulation manuelle d'un cours" }]);
    // A planned lesson was cancelled, not one already held, so no notice goes out.
    expect(await sql('select from notifications')).toHaveLength(0);
  });

  it('too many lessons: the latest planned ones are cancelled', async () => {
    const { preserveSessionQuota } = await import('./quota-upkeep');
    // Three lessons stand against a quota of two. The one held stays, and of the two still planned
    // the later one goes.
    await sql('update sessions set quota_courses = 2 where id = $1', [SESSION]);
    await cours('2026-03-14T17:00:00Z', { status: 'done' });
    for (const jour of ['21', '28']) await cours(`2026-03-${jour}T17:00:00Z`);
    await device.signIn('admin@nuvrel.test');
    // The fault hits a single reading of the sessions. The first call must report it and change
    // nothing, and the second then does the work; an added of -1 means one lesson cancelled.
    const body = JSON.stringify({ match: 'GET /rest/v1/sessions', times: 1, status: 503 });
    await device.backend.handle(new Request('http://127.0.0.1/local/faults', { method: 'PUT', body }));
    expect(await preserveSessionQuota(SESSION)).toMatchObject({ added: 0, error: expect.any(String) });
    expect(await preserveSessionQuota(SESSION)).toMatchObject({ added: -1, quotaUsed: 2 });
    expect(await sql(`select course_date::date::text as jour from courses where status = 'cancelled'`)).toEqual([
      { jour: '2026-03-28' },
    ]);
  });

  it('the teacher hears of a lesson that will not be paid after all, not of an absence', async () => {
    const actorId = await device.signIn('admin@nuvrel.test');
    const context = { actorId, actorRole: 'admin', entityLabel: 'Coran - Sarah' } as const;
    // Both lessons start as held. The absence is written first, so a notice for it would show up
    // in the count or in the text checked below.
    for (const statut of ['absent_unjustified', 'platform_issue'] as const) {
      await edits.setCourseStatus(await cours('2026-03-19T09:00:00Z', { status: 'done' }), statut, null, context);
    }
    const avis = () => sql('select user_id, title, body from notifications');
    await vi.waitFor(async () => expect(await avis()).toHaveLength(1));
    expect(await avis()).toEqual([
      {
        user_id: prof,
        title: '⚠ قام المكتب بإلغاء درس محتسب',
        body: expect.stringContaining('(Coran - Sarah) إلى "platform_issue".'),
      },
    ]);
  });

  it('the teacher hears of it, though the network goes once the lesson is written', async () => {
    const actorId = await device.signIn('admin@nuvrel.test');
    const id = await cours('2026-03-19T09:00:00Z', { status: 'done' });
    const network = fetch;
    const refused: string[] = [];
    let written = false;
    vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
      if (written) {
        refused.push(input);
        throw new TypeError('Failed to fetch');
      }
      const answer = await network(input, init);
      // The switch is thrown only once the answer to the PATCH is in: the lesson is written, and
      // whatever is sent afterwards fails.
      written = init?.method === 'PATCH';
      return answer;
    });
    const edit = edits.setCourseStatus(id, 'platform_issue', null, { actorId, actorRole: 'admin' });
    expect(await edit).toEqual({ success: true });
    // The notice has to fail before the network returns. Reconnecting earlier could let it through
    // directly, and the outbox would not be put to the test.
    await vi.waitFor(() => expect(refused).toContain('/api/notify/create'));
    device.reconnect();
    const { flushOutbox } = await import('../offline/replay');
    await vi.waitFor(async () => {
      await flushOutbox('test');
      expect(await sql('select user_id from notifications')).toEqual([{ user_id: prof }]);
    });
  });
});

describe('a lesson is not moved onto another of its teacher', () => {
  // This is 11:00 in Paris. The lesson to be moved starts out a day earlier, well away from the
  // times set up in these tests.
  const DEPLACE = { courseDate: '2026-03-23T10:00:00Z' };
  const deplacer = async (plus: Row = {}) => {
    const actorId = await device.signIn('admin@nuvrel.test');
    const id = await cours('2026-03-22T10:00:00Z', plus);
    return edits.updateCourse(id, DEPLACE, { actorId, actorRole: 'admin' });
  };

  it('says when the teacher is taken, in Paris time', async () => {
    // An hour from 09:01 ends at 10:01 UTC, one minute into the wanted time. The message names the
    // start, 10:01 in Paris.
    await cours('2026-03-23T09:01:00Z', { session_id: AUTRE_SESSION });
    expect(await deplacer()).toMatchObject({
      success: false,
      error:
        'Conflit de créneau : le professeur a déjà un cours lundi 23 mars à 10:01 (heure de Paris). Choisissez une autre date/heure.',
      blocage: { regle: 'creneau_prof_occupe' },
    });
  });

  it('unless the two lessons share a student and the subject', async () => {
    // The student of the first session joins the other one, and both teach the same subject, so
    // the teacher may hold the two lessons together.
    await inserer('session_students', { session_id: AUTRE_SESSION, student_id: adulte });
    await cours('2026-03-23T10:00:00Z', { session_id: AUTRE_SESSION });
    expect(await deplacer()).toEqual({ success: true });
    await sql(`update sessions set subject = 'Tajwîd' where id = $1`, [AUTRE_SESSION]);
    expect(await deplacer()).toMatchObject({ success: false });
  });

  it('nor onto a time that somebody has asked for, found through the missed lesson', async () => {
    // The request holds no session of its own. The missed lesson leads to the other session, and
    // that is how the shared student added below can lift the conflict.
    const manque = await cours('2026-03-10T10:00:00Z', { session_id: AUTRE_SESSION });
    const demande = { original_course_id: manque, student_id: eleve, requested_date: '2026-03-23T10:30:00Z' };
    await inserer('rattrapage_requests', demande);
    expect(await deplacer()).toMatchObject({
      success: false,
      error: expect.stringContaining('une demande de report en attente vise déjà lundi 23 mars à 11:30'),
    });
    await inserer('session_students', { session_id: AUTRE_SESSION, student_id: adulte });
    expect(await deplacer()).toEqual({ success: true });
  });

  it('unless the office forces it, for this one operation', async () => {
    await cours('2026-03-23T10:00:00Z', { session_id: AUTRE_SESSION });
    // A set keeps each value once, in order of first appearance, so the requests of one operation
    // come down to the few headers they carried.
    const entetes = new Set<string | null>();
    const envoyer = fetch;
    vi.stubGlobal('fetch', (input: string, init?: RequestInit) => {
      entetes.add(new Headers(init?.headers).get('x-forcage'));
      return envoyer(input, init);
    });
    // Plays the browser window: the flag says that somebody is there to answer, and the listener
    // below replies to the question with a reason.
    const page = Object.assign(new EventTarget(), { __forcageHote: true, fetch });
    const rapports: unknown[] = [];
    page.addEventListener('nuvrel:forcage-demande', (demande) =>
      (demande as CustomEvent).detail.repondre({ motif: 'Accord du professeur', motTape: '' }),
    );
    page.addEventListener('nuvrel:forcage-rapport', (rapport) => rapports.push((rapport as CustomEvent).detail));
    vi.stubGlobal('window', page);

    const actorId = await device.signIn('agent@nuvrel.test');
    const id = await cours('2026-03-22T10:00:00Z');
    const forcer = () => edits.updateCourseWithForcing(id, DEPLACE, { actorId, actorRole: 'agent_female' });
    expect(await forcer()).toEqual({ success: true });
    // All that follows ran under the authorisation, too.
    expect(await sql('select from audit_log where entity_id = $1', [id])).toHaveLength(1);
    // With nobody there to answer, the same call ends in the plain refusal, and the authorisation
    // given before is not used again.
    page.__forcageHote = false;
    expect(await forcer()).toMatchObject({ success: false, blocage: { regle: 'creneau_prof_occupe' } });
    vi.stubGlobal('window', undefined);
    device.reconnect();

    const [autorisation] = await sql<{ id: string }>('select * from forcages');
    expect(autorisation).toMatchObject({ motif: 'Accord du professeur', entite_id: id, ok: true });
    // Null comes from requests outside the authorisation, and the single id shows that those
    // inside it shared one.
    expect([...entetes]).toEqual([null, autorisation!.id]);
    // One report for two attempts: the second never became a forced operation.
    expect(rapports).toMatchObject([{ ok: true, erreur: null, regles: ['creneau_prof_occupe'] }]);
    expect(await sql('select forced_overlap from courses where id = $1', [id])).toEqual([{ forced_overlap: true }]);
  });
});
