/*
 * Checks the rules for a teacher's mark in two stages. First come the pure functions of the draft:
 * which problem is reported first, and which programmes and levels are offered. Then `saved` runs
 * the real saving code against a test backend with a database, where the page can lose its
 * connection, lose answers or have single requests fail. Those tests share one page and start from
 * an emptied table and a student at level 3. Many of them save twice with the same id, to show
 * what a retry or a second device does to the stored mark.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { newUuid } from '../../core/client/query';
import type { Evaluation } from '../../programme/grades/evaluations-service';
import {
  brouillonDe,
  type BrouillonNote,
  brouillonNeuf,
  niveauxProposes,
  probleme,
  programmesProposes,
} from './evaluation-draft';
import type { NoteOuverte } from './save-evaluation';

/**
 * Stands for today in the drafts and in `probleme`, so the results don't depend on the day of the
 * run; 2026-12-14 below is thus one day too late.
 */
const JOUR = '2026-12-13';
/**
 * A draft that passes every check: the second half of level 3, with 14 in the written exam. `plus`
 * is spread last, so each case names just what differs.
 */
const note = (plus: Partial<BrouillonNote>): BrouillonNote => ({
  ...brouillonNeuf(JOUR),
  programId: 'nuvrel',
  level: 'niveau_3',
  examPart: 'second_half',
  written: '14',
  ...plus,
});

// Columns: the name of the case, what differs from the valid draft, and the expected text key,
// undefined where nothing is wrong. A mark of ' ' counts as not given, while '0' is a mark; '.'
// becomes NaN, which fails the range check just as 20.25 does.
it.each<[string, Partial<BrouillonNote>, string | undefined]>([
  ['a whole mark', {}, undefined],
  ['no programme', { programId: '' }, 'errProgram'],
  ['another programme without its name', { programId: 'other', programLabel: ' ' }, 'errOther'],
  ['another programme without a part', { programId: 'other', programLabel: 'X', examPart: null }, undefined],
  ['the Medina books without a part', { programId: 'medina', examPart: null }, 'errPart'],
  ['no date', { examDate: '' }, 'errDate'],
  ['a day to come', { examDate: '2026-12-14' }, 'errDate'],
  ['no mark at all', { written: ' ' }, 'errScore'],
  ['an oral mark of 0 alone', { written: '', oral: '0' }, undefined],
  ['a mark above 20', { written: '20.25' }, 'errRange'],
  ['what is no number', { oral: '.' }, 'errRange'],
])('%s', (_cas, plus, attendu) => {
  // `probleme` returns null for a good draft, and `?.` turns that into the undefined of the table.
  expect(probleme(note(plus), JOUR)?.texte).toBe(attendu);
});

it('keeps the programme and the level of the mark that is changed among the choices', () => {
  expect(programmesProposes()).toEqual(['medina', 'nuvrel', 'other']);
  // tajweed is not proposed for new marks, yet a mark that already has it must keep it, or the
  // select would have no option for its value.
  expect(programmesProposes('tajweed')).toContain('tajweed');
  // With nothing stored the list ends at niveau_12, its own last level.
  expect(niveauxProposes('nuvrel', null)?.at(-1)).toBe('niveau_12');
  // niveau_14 is not in the list, so it is added at the end.
  expect(niveauxProposes('nuvrel', 'niveau_14')?.at(-1)).toBe('niveau_14');
  // tajweed has no list of levels, so null comes back even with a level stored, and the form shows
  // a free text.
  expect(niveauxProposes('tajweed', 'II')).toBeNull();
});

describe('saved', () => {
  let page: Awaited<ReturnType<typeof openTestPage>>;
  // Just the type is named here; the module itself is imported in `beforeAll`, once the test page
  // is open.
  let enregistrer: typeof import('./save-evaluation').enregistrerNote;
  let service: typeof import('../../programme/grades/evaluations-service');
  const [studentId, teacherId] = [person('omar'), person('ahmad')];

  beforeAll(async () => {
    page = await openTestPage();
    enregistrer = (await import('./save-evaluation')).enregistrerNote;
    service = await import('../../programme/grades/evaluations-service');
  });
  afterAll(() => page.backend.close());
  beforeEach(async () => {
    await page.signIn('prof@nuvrel.test');
    // Empties the marks and puts the level back to 3. The level needs it as much as the table,
    // because a good mark such as 18 moves the student on and would change what the next test
    // sees.
    await page.backend.db.full(async (tx) => {
      await tx.query('truncate student_evaluations cascade');
      await tx.query('update profiles set program_level = 3 where id = $1', [studentId]);
    });
  });
  // What the dialog holds for a new mark before its first try. Each call makes a new id, so a test
  // about retries must keep the result and pass it again.
  const nouvelle = () => ({ id: newUuid(), modifiee: null, essais: [] });
  const enregistrerNote = (ecrite: BrouillonNote, ouverte: Omit<NoteOuverte, 'note'>) =>
    enregistrer({ ...ouverte, note: ecrite }, { studentId, teacherId });
  const notes = () => service.fetchEvaluationsForStudentByTeacher(studentId, teacherId);

  // The last two columns are the expected `isLevelExam` and `sansPassage`. Only an exam that
  // closes a level asks for the student's level: niveau_3 matches the 3 set above, niveau_4 and ''
  // don't, and a first half closes nothing, so both stay false.
  it.each<[string, Partial<BrouillonNote>, boolean, boolean]>([
    ['the end of the present level counts for it', {}, true, false],
    ['that of another level is told apart', { level: 'niveau_4' }, false, true],
    ['that of no level too', { level: '' }, false, true],
    ['a first half never counts', { examPart: 'first_half' }, false, false],
  ])('%s', async (_cas, plus, isLevelExam, sansPassage) => {
    expect(await enregistrerNote(note(plus), nouvelle())).toEqual({ success: true, sansPassage });
    expect(await notes()).toMatchObject([{ isLevelExam, writtenScore: 14 }]);
  });

  it('nothing, when the level could not be read', async () => {
    // The draft closes a level, so the student's level is read before anything is written. When
    // that read fails the save stops there, and the table must still be empty.
    await page.breakDown('GET /rest/v1/profiles');
    expect(await enregistrerNote(note({}), nouvelle())).toMatchObject({ success: false, code: 'unavailable' });
    expect(await notes()).toEqual([]);
  });

  it('now or not at all', async () => {
    page.cut();
    // A first half asks for nothing else before.
    const ecrite = note({ examPart: 'first_half' });
    // A new mark without earlier tries is not looked up first, and a first half needs no level, so
    // the creation itself is what meets the cut line.
    expect(await enregistrerNote(ecrite, nouvelle())).toMatchObject({ success: false, code: 'no_answer' });
    page.reconnect();
  });

  it('once, as it was typed last, when an earlier try had arrived unnoticed', async () => {
    // Both tries share this id; with a new one the second would create a second mark.
    const formulaire = nouvelle();
    // The mark of 18 is stored, but the sender doesn't learn of it and reports a failure.
    await page.loseAnswers('POST /rest/v1/student_evaluations');
    await page.breakDown('GET /rest/v1/student_evaluations');
    expect((await enregistrerNote(note({ written: '18' }), formulaire)).success).toBe(false);
    await page.signIn('prof@nuvrel.test');
    // It has moved the student on: the level is no longer the one of the exam.
    expect(
      await enregistrerNote(note({ written: '17' }), { ...formulaire, essais: [note({ written: '18' })] }),
    ).toEqual({
      success: true,
      sansPassage: false,
    });
    // The 18 of the first try is recognised as an own one through `essais`, so 17 replaces it
    // without a clash. The row still says `isLevelExam`, because a mark that has validated a level
    // keeps the stored value.
    expect(await notes()).toMatchObject([{ writtenScore: 17, isLevelExam: true }]);
  });

  it('on the hand-in that it marks, too, though the answer to the first try was lost', async () => {
    await enregistrerNote(note({}), nouvelle());
    const [modifiee] = (await notes()) as [Evaluation];
    // Reads the score on the hand-in, which is a copy of the written mark and has to follow it.
    const copie = () =>
      page.backend.db.full((tx) =>
        tx.query('select score::float from book_homework_submissions where evaluation_id = $1', [modifiee.id]),
      );
    await page.backend.db.full((tx) =>
      tx.query(
        `with devoir as (
           insert into book_homeworks (title, created_by, teacher_id, student_id) values ('Examen', $1, $1, $2) returning id
         )
         insert into book_homework_submissions (homework_id, student_id, evaluation_id, score) select id, $2, $3, 14 from devoir`,
        [teacherId, studentId, modifiee.id],
      ),
    );
    const corrigee = { ...brouillonDe(modifiee), written: '16' };
    // The change of the mark gets through, then the line is gone, before the copy on the hand-in
    // has been brought up to date.
    page.cutAfter('PATCH');
    const ouverte = { id: modifiee.id, modifiee, essais: [] };
    expect((await enregistrerNote(corrigee, ouverte)).success).toBe(false);
    page.reconnect();
    // The stored mark already equals the draft, so no change is left to write. The copy still
    // becomes 16, because `enregistrerNote` sends `writtenScore` along each time.
    expect((await enregistrerNote(corrigee, { ...ouverte, essais: [corrigee] })).success).toBe(true);
    expect(await copie()).toEqual([{ score: 16 }]);
  });

  it('and deleted while the line breaks: without a hand-in, nothing is left that could not be saved', async () => {
    const { flushOutbox } = await import('../../core/offline/replay');
    const { readOutbox } = await import('../../core/offline/outbox');
    await enregistrerNote(note({}), nouvelle());
    await page.breakDown('PATCH /rest/v1/book_homework_submissions');
    expect(await service.deleteEvaluation((await notes())[0]!.id)).toMatchObject({ success: true });
    // The deletion counts as done although the hand-ins could not be reached; that step waits in
    // the outbox.
    expect(await readOutbox()).toHaveLength(1);
    await page.signIn('prof@nuvrel.test');
    await flushOutbox();
    // There is no hand-in to change, and the waiting step must still leave the outbox rather than
    // stay there as a failure.
    expect(await readOutbox()).toEqual([]);
  });

  it('a mark that has moved the student on stays a level exam; one deleted meanwhile is no success', async () => {
    await enregistrerNote(note({ written: '18' }), nouvelle());
    const [modifiee] = await notes();
    // Precondition for the rest: with 18 at the present level the student has moved on, so
    // comparing levels again would no longer match.
    expect(modifiee).toMatchObject({ levelValidated: true });
    const changement = { id: modifiee!.id, modifiee: modifiee!, essais: [] };
    const corrigee = { ...brouillonDe(modifiee!), comment: 'Bravo' };
    expect(await enregistrerNote(corrigee, changement)).toEqual({ success: true, sansPassage: false });
    expect(await notes()).toMatchObject([{ isLevelExam: true, comment: 'Bravo' }]);
    await service.deleteEvaluation(modifiee!.id);
    // The form still holds the mark, but the lookup finds nothing. A change must then fail rather
    // than create the mark anew.
    expect((await enregistrerNote(corrigee, changement)).success).toBe(false);
  });

  it('writes only what was changed of an earlier one, and nothing over what another device has changed', async () => {
    await enregistrerNote(note({ oral: '12' }), nouvelle());
    const [modifiee] = await notes();
    const ouverte = { id: modifiee!.id, modifiee: modifiee!, essais: [] };
    // Two drafts from the same starting point (written 14, oral 12): the tablet changes the oral
    // mark to 18, the phone adds a comment.
    const [tablette, telephone] = [{ oral: '18' }, { comment: 'Bravo' }].map((change) => ({
      ...brouillonDe(modifiee!),
      ...change,
    }));
    expect((await enregistrerNote(tablette!, ouverte)).success).toBe(true);
    // The phone's draft still says oral 12, the value it started from, so that field is no change
    // of its own and the tablet's 18 stays.
    expect((await enregistrerNote(telephone!, ouverte)).success).toBe(true);
    expect(await notes()).toMatchObject([{ writtenScore: 14, oralScore: 18, comment: 'Bravo' }]);
    const autre = { ...telephone!, oral: '17' };
    // Now both have changed the oral mark since 12, one to 18 and one to 17. Nothing is written,
    // and the stored mark comes back in `now`.
    expect(await enregistrerNote(autre, ouverte)).toMatchObject({ code: 'changed', now: { oralScore: 18 } });
    // What an own try without an answer has left there is nobody else's.
    const essais = [{ ...autre, oral: '18' }];
    // With the stored values found among the own tries, 18 becomes the starting point and 17 a
    // plain change.
    expect((await enregistrerNote(autre, { ...ouverte, essais })).success).toBe(true);
    expect(await notes()).toMatchObject([{ oralScore: 17, comment: 'Bravo' }]);
    // Both at the same moment.
    const [derniere] = await notes();
    const ensemble = ['15', '16'].map((written) =>
      enregistrerNote({ ...brouillonDe(derniere!), written }, { ...ouverte, modifiee: derniere! }),
    );
    // One of the two must lose, whether it finds the other's mark on reading or is turned away on
    // writing because `updatedAt` has moved.
    expect((await Promise.all(ensemble)).filter(({ success }) => success)).toHaveLength(1);
  });
});
