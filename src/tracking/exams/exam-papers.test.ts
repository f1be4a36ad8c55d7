/*
 * Tests which papers each part of a level offers, in what order, and when one is proposed.
 */
import { expect, it } from 'vitest';
import type { LibraryBook } from '../../programme/library/library-catalogue';
import type { TestsDuNiveau } from '../../programme/panel/fiche-preparation';
import { sujetPropose, sujetsDeLaPartie } from './exam-papers';

const sujet = (id: string, bookPart: LibraryBook['bookPart'] = null) => ({ id, bookPart }) as LibraryBook;
const entier = (id: string, testType: LibraryBook['testType']) => ({ ...sujet(id), testType });
const tests: TestsDuNiveau = {
  niveaux: [],
  premiere: [sujet('a')],
  deuxieme: [sujet('b'), sujet('c')],
  rattrapage: [sujet('r1', 'first_half'), sujet('r2', 'second_half'), sujet('r3')],
  autres: [],
};

// `r3` names no half, so it serves for both. Resits don't count for the proposal: the first half
// offers three papers, but `a` is its only first attempt. The whole level has three first attempts
// and proposes none.
it.each([
  ['first_half', 'a r1 r3', 'a'],
  ['second_half', 'b c r2 r3', undefined],
  ['level_exam', 'a b c r1 r2 r3', undefined],
] as const)('offers the papers of %s, and the only one for a first attempt at once', (partie, ids, propose) => {
  const { premiers, rattrapages } = sujetsDeLaPartie(tests, partie);
  expect([...premiers, ...rattrapages].map(({ id }) => id).join(' ')).toBe(ids);
  expect(sujetPropose(tests, partie)?.id).toBe(propose);
});

// `sans` has no kind and counts as a final paper. `début` fits neither half, yet belongs to the
// whole level.
it.each([
  ['first_half', 'milieu'],
  ['second_half', 'fin sans'],
  ['level_exam', 'milieu fin sans début'],
] as const)('papers that name no half count for %s by their kind', (partie, ids) => {
  const autres = [
    entier('milieu', 'mid_level'),
    entier('fin', 'final_level'),
    sujet('sans'),
    entier('début', 'start_level'),
  ];
  // Both lists of halves are emptied so that `autres` alone decides.
  const { premiers } = sujetsDeLaPartie({ ...tests, premiere: [], deuxieme: [], autres }, partie);
  expect(premiers.map(({ id }) => id).join(' ')).toBe(ids);
});
