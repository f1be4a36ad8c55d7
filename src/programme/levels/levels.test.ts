/*
 * Checks how levels and programmes are named, how marks are worded and coloured, and which exams
 * pass a level. The passing cases all start from one exam that passes by itself, and each changes
 * only what its rule is about.
 */
import { describe, expect, it } from 'vitest';
import { dateParis, niveauxAcquisDepuisEvaluations, type ParcoursEvaluation } from './attestation-parcours';
import { gradeMention, scoreColor, TONE_CLASSES } from './grade-scale';
import { localizeExamPart, localizeLevel, localizeProgram, niveauNuvrelNumerique } from './study-programs';

// The calls run while the table is being built, so the title shows the text that came out, and a
// call that throws stops the whole file from loading. "constructor" guards against taking a
// property that every object inherits for a known level.
it.each([
  [localizeLevel('medina_livre_5', 'ar'), 'الكتاب 5'],
  [localizeLevel('medina_livre_2', 'ar'), 'الكتاب الثاني'],
  [localizeLevel('medina_livre_2', 'es'), 'Livre 2'],
  [localizeLevel('niveau_3', 'ru'), 'Niveau 3'],
  [localizeLevel('tamhidi_b', 'ru'), 'Tamhidi B'],
  [localizeLevel('constructor'), 'constructor'],
  [localizeProgram('other', ''), 'Autre'],
  [localizeProgram('other', 'Ma méthode'), 'Ma méthode'],
  [localizeProgram('nuvrel', 'x', 'es'), 'Programme Nuvrel'],
  [localizeProgram('inconnu', null), 'inconnu'],
  [localizeExamPart('full', 'es'), 'Examen complet'],
  [localizeExamPart('level_exam'), ''],
])('%s', (lu, attendu) => {
  expect(lu).toBe(attendu);
});

// The preparatory levels lie below zero; a level of another programme has no place on the scale
// and gives null.
it.each([
  ['tamhidi_a', -2],
  ['niveau_14', 14],
  ['medina_livre_2', null],
  ['autre', null],
])('%s is %s on the scale of the centre', (niveau, attendu) => {
  expect(niveauNuvrelNumerique(niveau)).toBe(attendu);
});

// 15.99 is where the two scales part: the appreciation is emerald from 15 on, the colour of a
// single mark only from 16.
it.each([
  [18, 'Excellent — Félicitations', 'emerald', 'emerald'],
  [17.99, 'Très bien — Bon travail', 'emerald', 'emerald'],
  [15.99, 'Très bien — Bon travail', 'emerald', 'blue'],
  [9.99, 'Insuffisant — À améliorer', 'rose', 'rose'],
  [0, 'Insuffisant — À améliorer', 'rose', 'rose'],
] as const)('a mark of %s', (note, label, tone, couleur) => {
  expect(gradeMention(note)).toEqual({ label, tone });
  expect(scoreColor(note)).toBe(TONE_CLASSES[couleur]);
});

it('has no words for what is no mark', () => {
  // If null were read as 0, it would get the words for an insufficient mark. The arrow function
  // keeps the index that `map` passes from arriving as `lang`.
  expect(['absent', null, undefined].map((note) => gradeMention(note))).toEqual(
    Array(3).fill({ label: '—', tone: 'blue' }),
  );
});

describe('a level is passed', () => {
  // Passes as it stands: a full exam with 17 and no oral, so its mean is 17.
  const examen = (plus: Partial<ParcoursEvaluation>): ParcoursEvaluation => ({
    program_id: 'nuvrel',
    program_label: null,
    level: 'niveau_2',
    exam_date: '2026-03-01',
    written: 17,
    oral: null,
    is_level_exam: false,
    level_validated: false,
    exam_part: 'full',
    created_at: '2026-03-01T10:00:00Z',
    ...plus,
  });
  // A first half doesn't close a level, so here only the backend's validation can make it count.
  const moitie = { exam_part: 'first_half', level_validated: true };

  // Some rows hide a sum or a rule. 18 and 13 make 15.5, just under 16. The validation is dated by
  // the first ten characters of `created_at`: 23:00 UTC on the eve is already the next day in
  // Paris, yet it doesn't count. " A " is trimmed and joins "A", where 17 beats 16, so three exams
  // give two levels.
  it.each<[string, Partial<ParcoursEvaluation>[], [number, string][]]>([
    ['by its second half alone', [{ exam_part: 'second_half', written: 16 }], [[16, '2026-03-01']]],
    ['not by a mean below 16', [{ written: 18, oral: 13 }], []],
    ['not by its first half', [{ exam_part: 'first_half', written: 19 }], []],
    ['not without a level', [{ level: ' ' }], []],
    [
      'not by what was validated before the passage was automatic',
      [{ ...moitie, created_at: '2026-07-11T23:00Z' }],
      [],
    ],
    ['by what was validated since', [{ ...moitie, created_at: '2026-07-12T00:00Z' }], [[17, '2026-03-01']]],
    ['since the later of two equal marks', [{ exam_date: '2026-05-02' }, {}], [[17, '2026-05-02']]],
    ['since the better one', [{ written: 18 }, { exam_date: '2026-05-02' }], [[18, '2026-03-01']]],
    [
      'once for each free programme',
      [
        { program_id: 'other', program_label: 'A', level: '1' },
        { program_id: 'other', program_label: ' A ', level: '1', written: 16 },
        { program_id: 'other', program_label: 'B', level: '1' },
      ],
      [
        [17, '2026-03-01'],
        [17, '2026-03-01'],
      ],
    ],
  ])('%s', (_cas, evaluations, attendu) => {
    const acquis = niveauxAcquisDepuisEvaluations(evaluations.map(examen));
    expect(acquis.map(({ note, date }) => [note, date])).toEqual(attendu);
  });

  it('in the order of the programme', () => {
    // Medina comes first because its earliest exam is in January, before any of the other
    // programme. Within a programme the rank decides and not the day: tamhidi_b, taken in July,
    // precedes niveau_2, taken in March.
    const acquis = niveauxAcquisDepuisEvaluations([
      examen({ level: 'niveau_1', exam_date: '2026-06-01' }),
      examen({}),
      examen({ level: 'tamhidi_b', exam_date: '2026-07-01' }),
      examen({ program_id: 'medina', level: 'medina_livre_1', exam_date: '2026-01-05' }),
    ]);
    expect(acquis.map(({ niveau }) => niveau)).toEqual(['medina_livre_1', 'tamhidi_b', 'niveau_1', 'niveau_2']);
  });

  it('on the Paris day', () => {
    // In winter Paris is an hour ahead of UTC, so 23:30 falls on the next day, here in the next
    // year. A bare day is returned as it is, and text that is no date falls back to its first ten
    // characters.
    expect(['2026-12-31T23:30:00Z', '2026-12-31', '', 'hier'].map(dateParis)).toEqual([
      '2027-01-01',
      '2026-12-31',
      null,
      'hier',
    ]);
  });
});
