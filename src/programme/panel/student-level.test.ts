/*
 * Checks how a student is placed in the programme, which tests and books count as belonging to
 * another level, and what the loader returns or rejects. The first tests call the pure functions
 * with small hand-made levels and sessions. The later ones run chargerNiveauEleve against a test
 * page with demo people, cutting off answers, breaking single tables or changing a profile. All of
 * them share one page, so data changed by one test stays changed for those after it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { LibraryBook, ProgramLevel } from '../library/library-catalogue';
import type { Parcours, SessionProgramme } from './student-level';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * The type import is erased at run time; the module itself is loaded in beforeAll, once the test
 * page is open.
 */
let eleve: typeof import('./student-level');
beforeAll(async () => {
  page = await openTestPage();
  eleve = await import('./student-level');
});
afterAll(() => page.backend.close());

/**
 * Every level made here has the scale value 2, so only programme and series tell them apart.
 */
const niveau = (code: string, programType: ProgramLevel['programType'], cursus: ProgramLevel['cursus']) =>
  ({ code, programType, cursus, scaleValue: 2 }) as ProgramLevel;
/**
 * m2 stands before n2 on purpose of the lookup: with scale 2, a search that forgot to filter by
 * series would find m2 first.
 */
const NIVEAUX = [
  niveau('m2', 'general', 'medine'),
  niveau('n2', 'general', 'nuvrel'),
  niveau('s1', 'enfant', 'lughati'),
];

/**
 * plus is spread last, so a row can override any of the null defaults.
 */
const session = (
  program_type: string | null,
  program_name: string | null = null,
  plus: Partial<SessionProgramme> = {},
) => ({
  program_type,
  program_name,
  program_custom: null,
  program_book_level: null,
  ...plus,
});

it.each<[string, SessionProgramme[], number | null, Partial<Omit<Parcours, 'niveau'>> & { niveau?: string }]>([
  ['no session', [], 2, { programType: 'general', cursus: 'nuvrel', niveau: 'n2' }],
  ['no level yet', [session('general', 'nuvrel')], null, { cursus: 'nuvrel' }],
  ['a programme without a scale', [session('general', ' medine ')], 2, { cursus: 'medine', programme: 'medine' }],
  ['a programme of the teacher', [session('general', '', { program_custom: 'Durus' })], 2, { cursus: 'other' }],
  ['the advanced programme', [session('avance', null, { program_custom: 'Nahw' })], 2, { programme: 'Nahw' }],
  [
    'an older session that names the programme',
    [session(null), session('enfant', 'lughati', { program_book_level: 's1' }), session('general')],
    null,
    { programType: 'enfant', cursus: 'lughati', niveau: 's1' },
  ],
])('places a student: %s', (_cas, sessions, echelle, { niveau: code, ...attendu }) => {
  const parcours = eleve.parcoursDe(sessions, echelle, NIVEAUX);
  expect(parcours).toMatchObject(attendu);
  // toMatchObject ignores what a row leaves out, but this line does not: a row without niveau
  // expects that no level was found.
  expect(parcours.niveau?.code).toBe(code);
});

it('knows a completed programme by the student’s own level', () => {
  // 13 is the scale of a completed programme. No name counts as nuvrel and is complete, while
  // medine has no scale and is not; 12 falls short.
  const complet = (name: string | null) => eleve.parcoursDe([session('general', name)], 13, NIVEAUX).complet;
  expect([complet(null), complet('medine')]).toEqual([true, false]);
  expect(eleve.parcoursDe([], 12, NIVEAUX).complet).toBe(false);
});

const tajwid: Partial<LibraryBook> = { levelCodes: ['t1'], programType: null, collection: 'other' };

it.each<[string, Partial<LibraryBook>, boolean, string | undefined]>([
  ['of the student’s level', { levelCodes: ['n2', 'n3'] }, false, 'n2'],
  ['of no level', { levelCodes: [] }, false, 'n2'],
  ['of the level before', { levelCodes: ['n1'] }, true, 'n1'],
  ['of the level before, in no series', { levelCodes: ['n1'], programType: null, collection: null }, true, 'n1'],
  ['of another series', tajwid, false, 't1'],
  ['of another series, filed in none', { ...tajwid, collection: null }, false, 't1'],
  ['of another series with the same codes', { levelCodes: ['n1'], collection: 'riyad' }, false, 'n1'],
  ['of the children’s programme', { levelCodes: ['s1'], programType: 'enfant', collection: 'lughati' }, false, 's1'],
])('a test %s', (_cas, place, ailleurs, code) => {
  // n1 has to be listed, because a test counts as being of another level only if one of its codes
  // exists in the student's own series.
  const levels = [...NIVEAUX, niveau('n1', 'general', 'nuvrel'), niveau('t1', 'general', 'other')];
  const test = { programType: 'general', collection: 'nuvrel', levelCodes: ['n2'], ...place } as LibraryBook;
  const parcours = eleve.parcoursDe([], 2, levels);
  expect(eleve.estDunAutreNiveau(test, parcours, levels)).toBe(ailleurs);
  expect(eleve.niveauDuTest(test, parcours.niveau)?.code).toBe(code);
});

it('knows the steps, books and tests of a student’s level, or says that it could not read them', async () => {
  await page.signIn('eleve@nuvrel.test');
  const lu = await eleve.chargerNiveauEleve(person('adam'));
  expect(lu).toMatchObject({
    niveau: { code: 'niveau_2' },
    etapes: { midDone: true, midPassed: false, finalDone: false, levelValidated: false },
  });
  // The first title was given to the student; the second is listed only because it belongs to the
  // level.
  const titres = lu.examens.map(({ id, title }) => [title, lu.envoyes.has(id)]);
  expect(titres).toEqual([
    ['Niveau 2 — Première moitié', true],
    ['Niveau 2 — Examen de fin de niveau', false],
  ]);
  expect(lu.manuels.every(({ book }) => book?.kind === 'manual')).toBe(true);

  await page.loseAnswers('GET /rest/v1/');
  // With the answers lost, the second load must still equal the first.
  expect(await eleve.chargerNiveauEleve(person('adam')), 'without network').toEqual(lu);

  // Breaking one table at a time shows that each of these reads can make the whole load reject.
  for (const table of ['profiles', 'sessions', 'program_levels', 'book_assignments', 'level_test_attempts']) {
    await page.signIn('eleve@nuvrel.test');
    await page.breakDown(`GET /rest/v1/${table}`);
    await expect(eleve.chargerNiveauEleve(person('adam')), table).rejects.toThrow();
  }
});

it.each([
  ['eleve', 'adam', []],
  ['adulte', 'sarah', ['Al-Ajroumiyya']], // filed under no level
] as const)('leaves out books and tests of other levels: %s', async (compte, qui, titres) => {
  // Moves the student to level 3 before signing in, so what was given for level 2 must drop out. A
  // book with no level codes matches no other level and stays, as in the second row.
  await page.backend.db.full((tx) => tx.query('update profiles set program_level = 3 where id = $1', [person(qui)]));
  await page.signIn(`${compte}@nuvrel.test`);
  const { manuels, examens } = await eleve.chargerNiveauEleve(person(qui));
  expect([...manuels.map(({ book }) => book?.title), ...examens.map(({ title }) => title)]).toEqual(titres);
});
