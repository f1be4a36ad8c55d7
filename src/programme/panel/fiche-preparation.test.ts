/*
 * Checks how a tracking is read, how test papers are grouped and how lessons are ticked. The first
 * two run on plain objects; the last goes through the demo backend, whose state carries over from
 * one step to the next. The module under test is imported after the page is opened, and so is
 * reached through `fiche`.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { person } from '../../../backend/demo/people';
import { demoId } from '../../../backend/demo/rows';
import { openTestPage } from '../../../testing/test-page';
import type { LibraryBook, ProgramLevel } from '../library/library-catalogue';

let page: Awaited<ReturnType<typeof openTestPage>>;
let fiche: typeof import('./fiche-preparation');
beforeAll(async () => {
  page = await openTestPage();
  fiche = await import('./fiche-preparation');
});
afterAll(() => page.backend.close());

// The level may be text or a number, and 0 is a level, whereas empty text, a missing record and a
// code such as "saff1_f1" give null. A programme that isn't text is ignored. The first row also
// checks that surrounding spaces are removed before the name is looked up.
it.each<[unknown, object]>([
  [
    { program: ' برنامج المدينة ', level: '3' },
    { cursus: 'medine', programType: 'general', niveau: 3, programme: 'برنامج المدينة' },
  ],
  [
    { program: 'Programme avancé', level: '-2' },
    { cursus: null, programType: 'avance', niveau: -2 },
  ],
  [
    { program: 'برنامج الأطفال (لغتي)', level: 'saff1_f1' },
    { programType: 'general', niveau: null },
  ],
  [
    { program: 'nuvrel', level: '' },
    { cursus: 'nuvrel', niveau: null },
  ],
  [
    { program: 4, level: 0 },
    { programme: null, niveau: 0 },
  ],
  [null, { cursus: null, programType: 'general', niveau: null, programme: null }],
])('reads %j', (suivi, attendu) => {
  expect(fiche.lireSuivi(suivi)).toMatchObject(attendu);
});

it('sorts the test papers of a tracking’s level by what they examine', () => {
  const niveau = (code: string, plus: Partial<ProgramLevel> = {}) =>
    ({ code, scaleValue: 2, programType: 'general', cursus: 'nuvrel', ...plus }) as ProgramLevel;
  const papier = (id: string, plus: Partial<LibraryBook> = {}) =>
    ({ id, kind: 'test', levelCodes: ['n2'], bookPart: null, attemptNo: null, ...plus }) as LibraryBook;
  const niveaux = [
    niveau('n2'),
    niveau('m2', { cursus: 'medine' }),
    niveau('n3', { scaleValue: 3 }),
    niveau('e2', { programType: 'enfant' }),
  ];
  const papiers = [
    papier('second essai, fin', { bookPart: 'second_half', attemptNo: 2 }),
    papier('second essai, début', { bookPart: 'first_half', attemptNo: 2 }),
    papier('fin', { bookPart: 'second_half' }),
    papier('début', { bookPart: 'first_half', attemptNo: 1 }),
    papier('entier'),
    papier('de Médine', { levelCodes: ['m2'] }),
    papier('du niveau 3', { levelCodes: ['n3'] }),
    papier('manuel', { kind: 'manual' }),
  ];
  // `Object.values` follows the order in which `grouperTestsDuNiveau` writes its keys: levels,
  // first half, second half, second attempts, others. Reordering them there changes what is
  // compared here.
  const grouper = (suivi: object) =>
    Object.values(fiche.grouperTestsDuNiveau(fiche.lireSuivi(suivi), niveaux, papiers)).map((groupe) =>
      groupe.map((un: { id?: string; code?: string }) => un.id ?? un.code),
    );
  const communs = [['début'], ['fin'], ['second essai, début', 'second essai, fin']];
  expect(grouper({ program: 'nuvrel', level: '2' })).toEqual([['n2'], ...communs, ['entier']]);
  // Without a programme no series is required, so both levels at 2 match and the paper of "m2"
  // joins in.
  expect(grouper({ level: '2' })).toEqual([['n2', 'm2'], ...communs, ['entier', 'de Médine']]);
  expect(grouper({ program: 'nuvrel' })).toEqual([[], [], [], [], []]);
});

it('ticks and unticks a lesson, also one that a colleague has ticked', async () => {
  const lire = async () => {
    const lue = await fiche.chargerFiche(person('adam'), 'general', 'niveau_2');
    const { faites, pourcentage, prochaine } = fiche.resumerAvancement(lue.lecons, lue.avancement);
    return [faites, pourcentage, prochaine?.titleFr];
  };
  const marquer = (rang: number, done: boolean) =>
    fiche.marquerLecon({ studentId: person('adam'), lessonId: demoId(`leçon ${rang}`), done, doneBy: person('ahmad') });

  await page.signIn('prof@nuvrel.test');
  // The level has six lessons: 2 of 6 is 33 %, 3 of 6 is 50 %. Ticking the fourth leaves the next
  // lesson unchanged, as an earlier one is still open, and ticking it twice counts once. Unticking
  // the first makes that one the next.
  expect(await lire()).toEqual([2, 33, 'Au marché']);
  expect([await marquer(4, true), await marquer(4, true)]).toEqual([{ success: true }, { success: true }]);
  expect(await lire()).toEqual([3, 50, 'Au marché']);
  await marquer(1, false);
  expect(await lire()).toEqual([2, 33, 'À la maison']);

  await page.signIn('eleve@nuvrel.test');
  // A student may read the sheet but not tick it. Once the progress can't be read, loading must
  // fail and not show 0 %.
  expect(await marquer(1, true)).toMatchObject({ success: false });
  await page.breakDown('GET /rest/v1/lesson_progress');
  await expect(lire()).rejects.toThrow('unavailable');
});
