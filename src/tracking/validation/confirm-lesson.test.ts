/*
 * Confirms a group's lesson through the app on a simulated phone and compares the rows that this
 * leaves in the database. ouvrir reads the lesson and returns a function that confirms it, ecrit
 * reduces the stored rows to plain values, and CONFIRME is what one complete confirmation must
 * leave. Requests are dropped or delayed, or another device or the office steps in, and repeating
 * the confirmation must then end in that state or in a refusal. The tests share one phone,
 * database and lesson, so they rely on the reset before each and must run in turn.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { phoneForTests } from '../../../testing/phone-for-tests';
import type { Page } from '../../../testing/simulated-phone';
import type { Course } from '../../core/lessons/course';
import { type DitDeLEleve, type DitDuCours, noteDuCours, PRESENT, suivisDuCours } from './validation-rules';

const COURS = lessonId('tajwid-groupe', 'rattrapage');
const ACTEUR = { id: person('ahmad'), role: 'teacher' } as const;
const { phone, launch, sql } = await phoneForTests();

/**
 * The seven minutes make the first line of the note in CONFIRME; with an empty note and attendu
 * false, nothing else of this object shows there.
 */
const RETARD: DitDuCours = { statut: 'done', retard: true, minutes: 7, attendu: false, note: '' };
/** One was absent, another has a mark and a remark of his own. */
const ELEVES: Record<string, DitDeLEleve> = {
  [person('youssef')]: { ...PRESENT, presence: 'absent_justified' },
  [person('rayan')]: { ...PRESENT, appreciation: 'good', remarque: ' À revoir ' },
};
/**
 * Every member has to be named: one without an entry counts as present, as happens to two of the
 * four with ELEVES.
 */
const PERSONNE = Object.fromEntries(
  (['sarah', 'youssef', 'rayan', 'omar'] as const).map((nom) => [
    person(nom),
    { ...PRESENT, presence: 'absent_unjustified' as const },
  ]),
);

/** Opens the dialog on the group's lesson: what is pressed then, as often as one likes, is one confirmation. */
async function ouvrir(page: Page, dit = RETARD, eleves: Record<string, DitDeLEleve> = ELEVES) {
  // Looks back 24 hours from the phone's clock. The reset puts the lesson three hours back, so it
  // is in the list and the assertion on find holds.
  const lu = await page.run(async (app) => {
    const fin = new Date(Date.now());
    const debut = new Date(Date.now() - 86_400_000);
    const liste = await app.getCoursesInRange(debut.toISOString(), fin.toISOString(), null, ACTEUR.id);
    const cours = liste.find(({ id }) => id === COURS)!;
    return { cours, lecon: await app.lireLecon(cours) };
  });
  // Made once for each opening and handed to every confirmation from it, so that a repeat can be
  // known as the same one. Created inside the returned function it would start empty at each
  // press.
  const essais = { statut: false, suivis: [] };
  return (suivi: Record<string, unknown> = { ...lu.lecon.suivi, remarks: 'أحسنتم' }) =>
    page.run((app) => {
      // A lesson that was not held sends no records, whatever was said of the students.
      const suivis = dit.statut === 'done' ? suivisDuCours(dit, suivi, lu.lecon.membres, eleves) : [];
      // Counts entries that name a student but carry no data. ELEVES gives 1 and PERSONNE gives 4;
      // the record for the whole class names no student and is not counted.
      const absents = suivis.filter(({ eleve, data }) => eleve && !data).length;
      const confirmation = { statut: dit.statut, note: noteDuCours(dit, absents), templateId: null, suivis };
      return app.confirmerCours(lu.cours, ACTEUR, confirmation, essais);
    });
}

async function ecrit() {
  // This is the phone's simulated minute.
  await phone.time.pass(60_000); // the notices are not waited for
  const [cours] = await sql('select status, note from courses where id = $1', [COURS]);
  // The left join keeps a record that has no student, which then reads as 'tous'.
  const suivis = await sql<{ eleve: string; remarque: string | null }>(
    `select coalesce(first_name, 'tous') as eleve, data ->> 'studentMessage' as remarque
     from daily_tracking left join profiles p on p.id = student_id where course_id = $1 order by 1`,
    [COURS],
  );
  // Sorted by first name though the name is not returned, so the position in the result tells
  // whose presence it is.
  const presences = await sql<{ status: string }>(
    `select a.status from course_student_absences a join profiles p on p.id = student_id where course_id = $1
     order by first_name`,
    [COURS],
  );
  // No filter on the lesson is needed, as the reset empties the table; the link picks out the
  // notices about tracking.
  const avis = await sql<{ first_name: string }>(
    `select first_name from notifications n join profiles p on p.id = user_id where link = '/my-tracking' order by 1`,
  );
  return {
    ...cours,
    suivis: suivis.map(({ eleve, remarque }) => eleve + (remarque ? ` : ${remarque}` : '')),
    presences: presences.map(({ status }) => status),
    avis: avis.map(({ first_name }) => first_name),
  };
}

/**
 * The excused student has a presence but neither record nor notice, and comes last by first name.
 * The remark was given with spaces around it and is expected without them.
 */
const CONFIRME = {
  status: 'done',
  note: 'Professeur en retard de 7 min.\n1 eleve(s) absent(s) - cours paye normalement.',
  suivis: ['Omar', 'Rayan : À revoir', 'Sarah'],
  presences: ['present', 'present', 'present', 'absent_justified'],
  avis: ['Omar', 'Rayan', 'Sarah'],
};

beforeEach(async () => {
  await sql('delete from daily_tracking where course_id = $1', [COURS]);
  await sql('delete from course_student_absences where course_id = $1', [COURS]);
  await sql('delete from notifications');
  // Three hours ago, 3 × 3,600,000 ms, is late enough for the lesson to be over and early enough
  // to confirm it. The old note goes too, or it would show up in the comparison.
  await sql(`update courses set status = 'scheduled', note = null, course_date = $2 where id = $1`, [
    COURS,
    new Date(phone.time.now - 3 * 3_600_000),
  ]);
});

describe('a lesson is confirmed once, with its records and notices, whatever happens on the way', () => {
  // Fourteen seconds is a delay within the matrix; the separate test below uses 25 seconds for an
  // answer on which the app gives up.
  const TROUBLES = [{ drop: 'before' }, { drop: 'after' }, { drop: 'silent' }, { lateMs: 14_000 }] as const;
  // The status is saved after the rest: when that step fails, the records, presences and notices
  // are already there, as the test of the passed deadline shows.
  const ETAPES = [
    'GET /rest/v1/daily_tracking',
    'POST /rest/v1/daily_tracking',
    'POST /api/notify/new-tracking',
    'POST /rest/v1/course_student_absences',
    'PATCH /rest/v1/courses',
  ];
  // Five requests with four troubles each make 20 cases.
  it.each(ETAPES.flatMap((match) => TROUBLES.map((trouble) => ({ match, ...trouble }))))('%o', async (trouble) => {
    const valider = await ouvrir(await launch('prof@nuvrel.test'));
    // So many times that the app's own repeats within one confirmation meet the fault as well.
    await phone.fault({ times: 99, ...trouble });
    const premiere = await valider();
    const [cours] = await sql('select status from courses where id = $1', [COURS]);
    // What the teacher is told must agree with the database: success goes with 'done' and failure
    // with 'scheduled', even when the fault strikes the status request itself.
    expect(cours).toEqual({ status: premiere.success ? 'done' : 'scheduled' });
    await phone.fault(null);
    // The same function is called again, and the exact comparison after it would show a record or
    // a notice that was written twice.
    expect(await valider()).toEqual({ success: true });
    expect(await ecrit()).toEqual(CONFIRME);
  });

  it('records that arrive after the app has given up are told all the same', async () => {
    const valider = await ouvrir(await launch('prof@nuvrel.test'));
    await phone.fault({ match: 'POST /rest/v1/daily_tracking', times: 1, lateMs: 25_000 });
    expect(await valider()).toMatchObject({ success: false, quoi: 'suivi' });
    // Gives the delayed request time to reach the table, so the second try finds records that it
    // was never told of and must still send their notices.
    await phone.time.pass(20_000);
    expect(await valider()).toEqual({ success: true });
    expect(await ecrit()).toEqual(CONFIRME);
  });

  it('two taps', async () => {
    const valider = await ouvrir(await launch('prof@nuvrel.test'));
    // Both start before either has ended; each must report success while the rows are those of a
    // single confirmation.
    expect(await Promise.all([valider(), valider()])).toEqual([{ success: true }, { success: true }]);
    expect(await ecrit()).toEqual(CONFIRME);
  });

  it('no network: nothing is said, nothing waits to be sent later', async () => {
    const page = await launch('prof@nuvrel.test');
    const valider = await ouvrir(page);
    phone.setNetwork('none');
    const refus = await valider();
    expect(refus).toMatchObject({ success: false, code: 'no_answer' });
    phone.setNetwork('good');
    // With the network back, a minute passes in which a queued request would show itself.
    await phone.time.pass(60_000);
    expect(await ecrit()).toMatchObject({ status: 'scheduled', suivis: [] });
  });
});

it('a lesson that another device has confirmed meanwhile keeps what was written there', async () => {
  const [ici, ailleurs] = [await launch('prof@nuvrel.test'), await launch('prof@nuvrel.test')];
  // Both devices read the lesson before either confirms it, so the first holds an outdated reading
  // once the other has saved.
  const [valider, autre] = [await ouvrir(ici), await ouvrir(ailleurs)];
  await autre();
  const refus = { success: false, quoi: 'statut', error: expect.stringContaining('modifié entre-temps') };
  expect(await valider({ remarks: 'autre chose' })).toMatchObject(refus);
  expect(await ecrit()).toEqual(CONFIRME);
  // The other device wrote ouvrir's default remark, and the three students who were present must
  // still have it.
  expect(
    await sql(`select from daily_tracking where course_id = $1 and data ->> 'remarks' = 'أحسنتم'`, [COURS]),
  ).toHaveLength(3);
});

it('what another device has written after a try that got no further stays, though the status is the same', async () => {
  const [ici, ailleurs] = [await launch('prof@nuvrel.test'), await launch('prof@nuvrel.test')];
  const valider = await ouvrir(ici);
  // Leaves this device's records stored with the status still 'scheduled', so the other device can
  // confirm over them.
  await phone.fault({ match: 'PATCH /rest/v1/courses', times: 9, drop: 'before' });
  expect(await valider()).toMatchObject({ code: 'no_answer' });
  await phone.fault(null);
  expect(await (await ouvrir(ailleurs))({ remarks: 'plus tard' })).toEqual({ success: true });
  // Both devices want 'done', so comparing the status alone would let this retry overwrite the
  // newer remarks.
  expect(await valider()).toMatchObject({ success: false, error: expect.stringContaining('modifié entre-temps') });
  const suivis = await sql(`select data ->> 'remarks' as dit from daily_tracking where course_id = $1`, [COURS]);
  expect(suivis).toEqual(Array(3).fill({ dit: 'plus tard' }));
});

it('of a lesson that the office has put on another day meanwhile, nothing is written and nobody is told', async () => {
  const valider = await ouvrir(await launch('prof@nuvrel.test'));
  const demain = new Date(phone.time.now + 86_400_000);
  await sql('update courses set course_date = $2 where id = $1', [COURS, demain]);
  // The refusal comes before the first write, which is why the state below is empty and not half
  // filled.
  expect(await valider()).toMatchObject({ success: false, code: 'changed' });
  expect(await ecrit()).toEqual({ status: 'scheduled', note: null, suivis: [], presences: [], avis: [] });
});

it('a deadline that passes while the teacher writes is told on saving, and the text is kept for a reopening', async () => {
  const page = await launch('prof@nuvrel.test');
  const valider = await ouvrir(page);
  // Three hours and five make eight since the start, which is six and a half after the end.
  await phone.time.pass(5 * 3_600_000); // a lesson of an hour and a half that began three hours ago
  expect(await valider()).toMatchObject({ success: false, code: 'confirmation_locked' });
  // The refusal concerns status and note; records, presences and notices are already in place.
  expect(await ecrit()).toEqual({ ...CONFIRME, status: 'scheduled', note: null });
  await sql('update courses set validation_unlocked_until = $2 where id = $1', [
    COURS,
    new Date(phone.time.now + 86_400_000),
  ]);
  // After the reopening the same function finishes the work, and the notices must not be sent a
  // second time.
  expect(await valider()).toEqual({ success: true });
  expect(await ecrit()).toEqual(CONFIRME);
});

// Columns: the case, what is said of the lesson and of the students, then whose records keep a
// text and which presences remain. In the second row the presences exist because the first try had
// stored them; a lesson that was never called held has none.
it.each([
  ['all absent after all', RETARD, PERSONNE, ['tous'], Array(4).fill('absent_unjustified')],
  [
    'not held after all',
    { ...RETARD, statut: 'absent_unjustified' as const },
    {},
    [],
    Array(4).fill('absent_unjustified'),
  ],
])(
  'what an earlier try has stored is taken back, without a notice: %s',
  async (_cas, dit, eleves, suivis, presences) => {
    const page = await launch('prof@nuvrel.test');
    await phone.fault({ match: 'PATCH /rest/v1/courses', times: 9, drop: 'before' });
    // The first try names no student, so all count as present and are written and told before the
    // status request fails.
    await (
      await ouvrir(page, RETARD, {})
    )();
    await phone.fault(null);
    // Kept from the first try: the same list at the end proves that the correction told nobody.
    const { avis } = await ecrit();
    expect(await (await ouvrir(page, dit, eleves))()).toEqual({ success: true });
    expect(await ecrit()).toMatchObject({ status: dit.statut, presences, avis });
    // The ? operator asks whether the key exists. Counting records that still have remarks lets a
    // withdrawn one remain as an emptied row.
    const pleins = await sql<{ eleve: string }>(
      `select coalesce(first_name, 'tous') as eleve from daily_tracking left join profiles p on p.id = student_id
     where course_id = $1 and data ? 'remarks'`,
      [COURS],
    );
    expect(pleins.map(({ eleve }) => eleve)).toEqual(suivis);
  },
);

it('what was stored of a group comes back, each mark and remark to its student', async () => {
  const page = await launch('prof@nuvrel.test');
  const valider = await ouvrir(page);
  await phone.fault({ match: 'PATCH /rest/v1/courses', times: 9, drop: 'before' });
  // Its answer does not matter here: the status request fails, but the records to be read back are
  // stored by then.
  await valider();
  // Has just the fields that this reading is given, hence the cast to Course.
  const cours = { id: COURS, sessionId: sessionId('tajwid-groupe'), subject: 'Tajwîd', teacherId: ACTEUR.id } as Course;
  const { suivi, eleves, membres, pourCollegue } = await page.run((app) => app.lireLecon(cours));
  expect(pourCollegue).toBe(false);
  // The same lesson under another teacher's id must be recognised as a colleague's.
  const remplacant = { ...cours, teacherId: person('mariam') };
  expect(await page.run((app) => app.lireLecon(remplacant))).toMatchObject({ pourCollegue: true });
  expect(membres.map(({ firstName }) => firstName)).toEqual(['Sarah', 'Youssef', 'Rayan', 'Omar']);
  expect(eleves[person('rayan')]).toEqual({ presence: 'present', appreciation: 'good', remarque: 'À revoir' });
  // No record exists for an absent student, so this entry must come back from the stored presence.
  expect(eleves[person('youssef')]).toEqual({ ...PRESENT, presence: 'absent_justified' });
  expect(suivi).toMatchObject({ v: 2, remarks: 'أحسنتم' });
  // The remark belongs to one student and must not slip into the part that the whole group shares.
  expect(suivi).not.toHaveProperty('studentMessage');
});

// In the first row retard is false, so the seven minutes still in the object stay out of the note.
// In the second it is true, yet the note has the patience line alone, as lateness is told of a
// lesson that was held.
it.each([
  [
    'a group to which nobody came has one record for all, and nobody is told',
    { ...RETARD, retard: false, note: 'Lien en panne' },
    {
      status: 'done',
      note: 'Lien en panne\n4 eleve(s) absent(s) - cours paye normalement.',
      suivis: ['tous'],
      presences: Array(4).fill('absent_unjustified'),
      avis: [],
    },
  ],
  [
    'a lesson that did not take place has a status alone',
    { ...RETARD, statut: 'absent_unjustified' as const, attendu: true },
    {
      status: 'absent_unjustified',
      note: '✓ Patience 15 minutes confirmée par le professeur.',
      suivis: [],
      presences: [],
      avis: [],
    },
  ],
])('%s', async (_cas, dit, attendu) => {
  // Both rows pass four absent students; the second must store none of it, since its status is not
  // 'done'.
  const valider = await ouvrir(await launch('prof@nuvrel.test'), dit, PERSONNE);
  expect(await valider()).toEqual({ success: true });
  expect(await ecrit()).toEqual(attendu);
});

it('a group’s lesson that is opened again keeps the record of a student who has left since', async () => {
  const page = await launch('prof@nuvrel.test');
  // The changes to the group that follow are not undone by the reset, so this test has to stay
  // behind those that need four members.
  expect(await (await ouvrir(page))()).toEqual({ success: true });
  // Omar has no lesson with this teacher any more.
  await sql('delete from session_students where student_id = $1', [person('omar')]);
  await sql('update sessions set student_id = $2 where student_id = $1', [person('omar'), person('idris')]);
  await sql(`update courses set status = 'scheduled', validation_unlocked_until = $2 where id = $1`, [
    COURS,
    new Date(phone.time.now + 86_400_000),
  ]);
  // A fresh start of the app, so nothing remembered from the first confirmation can help.
  const ailleurs = await launch('prof@nuvrel.test');
  const validatedAt = new Date(phone.time.now).toISOString();
  const cours = { id: COURS, sessionId: sessionId('tajwid-groupe'), subject: 'Tajwîd', validatedAt } as Course;
  const { membres } = await ailleurs.run((app) => app.lireLecon(cours));
  // Added after the current members, with the full name in firstName and lastName empty.
  expect(membres.at(-1)).toEqual({ id: person('omar'), firstName: 'Omar Diallo', lastName: '' });
  expect(await (await ouvrir(ailleurs))()).toEqual({ success: true });
  // Confirming again must neither drop the departed student's record nor repeat a notice.
  expect(await ecrit()).toEqual(CONFIRME);
  const pleins = await sql(`select from daily_tracking where course_id = $1 and data ->> 'remarks' = 'أحسنتم'`, [
    COURS,
  ]);
  expect(pleins).toHaveLength(3);
});
