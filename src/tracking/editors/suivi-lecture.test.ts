/*
 * Tests the plain functions behind the reading-programme record: which gap is reported first, what
 * a change of programme keeps, how programme names fall back and how books are grouped by level.
 * They run on literal objects, without rendering or fetching anything.
 */
import { expect, it } from 'vitest';
import type { LibraryBook, ProgramLevel } from '../../programme/library/library-catalogue';
import type { TrackingData } from '../records/tracking-record';
import { changerProgramme, livresParNiveau, programmeLabel, validerSuiviLecture } from './suivi-lecture';

/**
 * Spread into the cases that must get past the programme and level checks.
 */
const nuvrel = { program: 'nuvrel', level: '2' };

// The checks stop at the first gap: the second row lacks an exam result too, yet only the level is
// asked for. A blank book number is trimmed to nothing, and an `exam_next` part that is switched
// off is not examined, though its object is there.
it.each<[TrackingData, string | null]>([
  [{}, 'اختر البرنامج المدروس.'],
  [{ program: 'nuvrel', sections: { exam_done: true } }, 'اختر المستوى.'],
  [{ program: 'medine', book_number: '  ' }, 'أدخل رقم الكتاب.'],
  [{ program: 'medine', book_number: 2 }, null],
  [{ ...nuvrel, sections: { exam_done: true }, exam_done: { level: '2' } }, 'أدخل نتيجة الامتحان.'],
  [{ ...nuvrel, sections: { exam_next: true } }, 'اختر مستوى الامتحان المبرمج.'],
  [{ ...nuvrel, sections: { exam_next: false }, exam_next: {} }, null],
])('says what %j lacks', (data, message) => expect(validerSuiviLecture(data)).toBe(message));

it('begins anew with another programme, but keeps a record that had none', () => {
  expect(changerProgramme({ ...nuvrel, sections: { study: true }, study: {} }, 'medine')).toEqual({
    program: 'medine',
    sections: {},
  });
  // Without a former programme the old notes have nothing to clash with, so they stay.
  expect(changerProgramme({ notes: 'ancien' }, 'medine')).toEqual({ notes: 'ancien', program: 'medine' });
});

it.each([
  ['saoudien_enfants', 'en', 'Saudi children program'],
  ['avance', 'ru', 'Programme avancé (ouvrage)'],
  ['inconnu', 'ar', 'inconnu'],
  ['', 'ar', ''],
])('names the programme %j in %s', (id, lang, label) => expect(programmeLabel(id, lang)).toBe(label));

it('offers the books of one use under each of their levels', () => {
  const niveau = (cursus: string, position: number, code: string) =>
    ({ cursus, position, code, labelFr: `Niveau ${position}`, labelAr: null }) as ProgramLevel;
  const livre = (id: string, levelCodes: string[], role: Partial<LibraryBook>) =>
    ({ id, levelCodes, docRole: null, isPrimary: false, ...role }) as LibraryBook;
  // Given out of order to exercise the sort by `cursus`, then `position`.
  const niveaux = [niveau('nuvrel', 2, 'n2'), niveau('nuvrel', 1, 'n1'), niveau('lughati', 1, 'l1')];
  // `a` stands under two levels, and `b` counts as main through `isPrimary`. In `d` the `docRole`
  // outweighs `isPrimary`, and `e` has neither, so both drop out.
  const livres = [
    livre('a', ['n1', 'n2'], { docRole: 'main' }),
    livre('b', [], { isPrimary: true }),
    livre('c', ['l1'], { docRole: 'main' }),
    livre('d', ['n1'], { docRole: 'rules', isPrimary: true }),
    livre('e', ['n1'], {}),
  ];
  const groupes = livresParNiveau(livres, niveaux, 'main', 'fr');
  expect(groupes.map((groupe) => [groupe.niveau, groupe.livres.map(({ id }) => id).join()])).toEqual([
    ['Niveau 1', 'c'],
    ['Nuvrel Niveau 1', 'a'],
    ['Nuvrel Niveau 2', 'a'],
    [null, 'b'],
  ]);
});
