/*
 * Pins down the rules by which a confirmation is checked and turned into records: what the teacher
 * still has to say, which note is stored, whose lesson it was, what each record holds and which
 * steps lead there. The functions are called directly, with plain objects and no page or database.
 * Complaints are compared by their text key, not by their wording. Several cases concern records
 * in older forms or pupils who have changed since, where a simpler rule would rewrite the past.
 */
import { expect, it } from 'vitest';
import type { TrackingV2 } from '../records/tracking-record';
import { buildTrackingSections } from '../records/tracking-sections';
import type { TrackingTemplate } from '../records/tracking-template';
import {
  type DitDuCours,
  elevesDuCours,
  type Etape,
  etapes,
  formeDuSuivi,
  noteDuCours,
  PRESENT,
  problemeDuGroupe,
  problemeDuStatut,
  problemeDuSuivi,
  suivisDuCours,
  suiviRempli,
} from './validation-rules';

/**
 * A complete answer that raises no complaint; each case overrides only what it is about.
 */
const DIT: DitDuCours = { statut: 'done', retard: false, minutes: 0, attendu: false, note: '' };

// The columns are the case, what differs from `DIT`, the complaint and the note. A note is built
// even from an incomplete answer, as "0 min" shows, so the complaint has to be asked for first, as
// the form does. For an absence, the lateness of 5 minutes answered earlier must not reach the
// note.
it.each<[string, Partial<DitDuCours>, string | undefined, string | null]>([
  ['on time, nothing noted', {}, undefined, null],
  ['no answer about being late', { retard: null }, 'errLateAnswer', null],
  ['late without minutes', { retard: true }, 'errLateMinutes', '⏱ Professeur en retard de 0 min.'],
  [
    'late',
    { retard: true, minutes: 12, note: ' Son coupé ' },
    undefined,
    'Son coupé\n⏱ Professeur en retard de 12 min.',
  ],
  ['absent, without having waited', { statut: 'absent_unjustified' }, 'errWaited', null],
  [
    'absent, and no word of an earlier answer',
    { statut: 'absent_unjustified', attendu: true, retard: true, minutes: 5, note: 'Appelé' },
    undefined,
    'Appelé\n✓ Patience 15 minutes confirmée par le professeur.',
  ],
])('%s', (_cas, dit, manque, note) => {
  expect(problemeDuStatut({ ...DIT, ...dit })?.texte).toBe(manque);
  expect(noteDuCours({ ...DIT, ...dit })).toBe(note);
});

const DEPUIS = '2026-12-29T18:00:00Z';
// The columns are the confirmation time, who is enrolled now, whose records are stored, and whose
// lesson it was. Before the confirmation, both the enrolled and those with a record count. After
// it the records decide, so a third who joins later stays out. A record without a student belongs
// to the lesson's own, 'adam'; with no record at all, the enrolled count.
it.each<[string, string | null, string[], (string | null)[], string[]]>([
  ['confirmed as one student’s, another leads by now', DEPUIS, ['idris'], ['adam'], ['adam']],
  ['a pair’s, not confirmed yet', null, ['adam', 'lina'], [], ['adam', 'lina']],
  ['one of whom a record waits has left', null, ['adam'], ['lina', 'adam'], ['adam', 'lina']],
  ['confirmed as a pair’s, one has left', DEPUIS, ['adam'], ['lina', 'adam'], ['adam', 'lina']],
  ['confirmed as a pair’s, a third has joined', DEPUIS, ['adam', 'lina', 'idris'], ['adam', 'lina'], ['adam', 'lina']],
  ['confirmed as one student’s, another has joined', DEPUIS, ['adam', 'idris'], [null], ['adam']],
  ['confirmed without a word of anybody', DEPUIS, ['adam', 'lina'], [], ['adam', 'lina']],
])('whose lesson it was: %s', (_cas, validatedAt, inscrits, stockes, attendus) => {
  const lignes = stockes.map((studentId) => ({ studentId }));
  expect(elevesDuCours({ validatedAt, studentId: 'adam' }, inscrits, lignes)).toEqual(attendus);
});

it('one who had excused himself doesn’t make a group’s lesson his alone', () => {
  // One excused absence alone doesn't settle who took part: the enrolled still count, as if
  // nothing were stored.
  const excuse = { studentId: 'lina', status: 'absent_justified' } as const;
  expect(elevesDuCours({ validatedAt: DEPUIS, studentId: 'adam' }, ['adam', 'lina'], [excuse])).toEqual([
    'adam',
    'lina',
  ]);
});

it('of one who learned alone and doesn’t lead any more, the record stays the own', () => {
  const [membre] = [{ id: 'adam', firstName: 'Adam', lastName: '' }];
  const suivi = { v: 2, kind: 'coran', remarks: 'Bien' };
  // With `nommer`, the single student's record carries the name and the presence; without it, both
  // are null, the form of a lesson learned alone.
  expect(suivisDuCours(DIT, suivi, [membre], {}, { nommer: true })).toMatchObject([
    { eleve: membre, presence: 'present', data: { remarks: 'Bien' } },
  ]);
  expect(suivisDuCours(DIT, suivi, [membre], {})).toMatchObject([{ eleve: null, presence: null }]);
});

it('says of each record whether the teacher was late, and keeps the older forms', () => {
  const [seul] = suivisDuCours({ ...DIT, retard: true, minutes: 3 }, { surah: 'An-Naba' }, [], {});
  // The lateness is added beside the teacher's fields. It must not count when the form is
  // recognised: a record that holds nothing else is read like a new one, 'structure', while the
  // same old `surah` field gives 'modele' or 'lecture' depending on the subject.
  expect(seul!.data).toEqual({ surah: 'An-Naba', __teacher_was_late: true, __teacher_late_minutes: 3 });
  expect(formeDuSuivi(seul!.data!, 'Coran')).toBe('modele');
  expect(formeDuSuivi(seul!.data!, 'Langue arabe')).toBe('lecture');
  expect(formeDuSuivi({ __teacher_was_late: false }, 'Coran')).toBe('structure');
});

it('asks for what the template requires, never for homework', () => {
  const champ = (id: string, fr: string, ar = '') => ({ id, required: true, label: { fr, ar, en: '' } });
  const modele = {
    fields: [champ('a', 'Sourate', 'السورة'), champ('b', 'Pages'), champ('c', 'Devoir')],
  } as TrackingTemplate;
  const manque = (data: object, avec: TrackingTemplate | null = modele) =>
    problemeDuSuivi({ forme: 'modele', modele: avec }, data as Record<string, unknown>);
  // All three fields are required and unanswered, but the homework isn't asked for. The first is
  // named by its Arabic label, the second by its French one.
  expect(manque({})).toEqual({ texte: 'errMissing', detail: 'السورة, Pages' });
  // False and 0 are answers: a plain truthiness test would refuse an unticked box or a zero.
  expect(manque({ a: false, b: 0 })).toBeNull();
  expect(manque({}, null)).toEqual({ texte: 'errNoTpl' });
});

it('stores nothing that the form hides since the programme was changed', () => {
  const pages = (from: string) => ({ pages: [{ from, to: from }] });
  const suivi = {
    v: 2,
    kind: 'arabe',
    today: { text: {}, rules: pages('12') },
    homework: { text: {}, rules: pages('13') },
    review: pages('14'),
    exam: { title: 'Unité 1' },
  };
  // Goes the way of a stored record, through `suivisDuCours` and then the sections that are
  // displayed, so a hidden part that was kept would show up among the values.
  const lu = (change: object) => {
    const { data } = suivisDuCours(DIT, { ...suivi, ...change }, [], {})[0]!;
    return buildTrackingSections(data as unknown as TrackingV2, 'fr').flatMap(({ lignes }) =>
      lignes.map(({ valeur }) => valeur),
    );
  };
  // Without a level, the pages of today and of the homework stay, and review and exam go; with a
  // level it is the other way round.
  expect(lu({})).toEqual(['Pages 12', 'Pages 13']);
  expect(lu({ level: 'saff1_f1' })).toEqual(['1re année · 1er semestre', 'Pages 14', 'Unité 1']);
  // The level alone doesn't fill a record, nor do the pages of today and of the homework, which
  // the form hides once there is a level.
  expect(suiviRempli({ ...suivi, level: 'saff1_f1', review: {}, exam: {} })).toBe(false);
});

it('of a group to which nobody came, nothing is said that the teacher has not written', () => {
  const membres = ['a', 'b'].map((id) => ({ id, firstName: id, lastName: '' }));
  const absents = Object.fromEntries(
    membres.map(({ id }) => [id, { ...PRESENT, presence: 'absent_justified' as const }]),
  );
  const plan = { v: 2, kind: 'coran', today: { memo: [{ surah: '87' }] } };
  const pourTous = (repris: boolean) => suivisDuCours(DIT, plan, membres, absents, { repris }).at(-1)!.data!;
  // With everybody absent, a plan that the teacher wrote is kept, but one merely taken over from
  // the last lesson is emptied: it would claim work that nobody did.
  expect(pourTous(false)).toMatchObject(plan);
  expect(suiviRempli(pourTous(true))).toBe(false);
  // With no absence said, the plan taken over is stored as it stands.
  expect(suivisDuCours(DIT, plan, membres, {}, { repris: true })[0]!.data).toMatchObject(plan);
});

// Surah 75 has 40 verses: the first case runs backwards, from 39 to 3, and the second ends at 99.
// The second also shows that homework is checked for its verses, although it is never required.
it.each([
  ['structure', { today: { memo: [{ surah: '75', verseFrom: '39', verseTo: '3' }] } }],
  ['structure', { remarks: 'Bien', homework: { review: [{ surah: '75', verseTo: '99' }] } }],
] as const)('stores no verse that there is not', (forme, parties) =>
  expect(problemeDuSuivi({ forme, modele: null }, { v: 2, kind: 'coran', ...parties })).toEqual({
    texte: 'versetsErr',
  }),
);

it('a group needs its tracking as soon as one was there', () => {
  const vide = { v: 2, kind: 'coran' };
  const formulaire = { forme: 'structure', modele: null } as const;
  // The version and the kind don't count as content, so this tracking is empty, and one student
  // present is enough to require it. With nobody there it may stay empty, and a remark alone fills
  // it.
  expect(problemeDuGroupe(formulaire, vide, 1)).toEqual({ texte: 'commonMissing' });
  expect(problemeDuGroupe(formulaire, vide, 0)).toBeNull();
  expect(problemeDuGroupe(formulaire, { ...vide, remarks: 'Bien' }, 1)).toBeNull();
});

it.each([
  ['an absence', { tenu: false, groupe: true }, ['validate']],
  ['the lesson of one student', { tenu: true, groupe: false }, ['next', 'saveFinal']],
  ['that of a group', { tenu: true, groupe: true }, ['next', 'validateAll']],
])('%s is confirmed step by step, and each step leads back', (_cas, cours, boutons) => {
  const pas = etapes(cours);
  // Follows `suite` from step to step until there is none; steps that led round in a circle would
  // never end here.
  const chemin = (etape: Etape): Etape[] => [etape, ...(pas[etape].suite ? chemin(pas[etape].suite) : [])];
  const faits = chemin('statut');
  expect(faits.map((etape) => pas[etape].bouton)).toEqual(boutons);
  // Each step must lead back to the one before it and the first to none: for two steps A and B,
  // the expected list is null, A.
  expect(faits.map((etape) => pas[etape].retour)).toEqual([null, ...faits].slice(0, faits.length));
});
