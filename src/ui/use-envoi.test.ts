/*
 * Runs suivreEnvoi without React and gathers messages, states and the step after a success in one
 * list, so that each expected array also checks their order. Reading time passes on a fake clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { refusal } from '../core/client/failure';
import type { Result } from '../core/client/query';
import { suivreEnvoi } from './use-envoi';

let vus: unknown[];
let envoi: ReturnType<typeof suivreEnvoi>;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', new EventTarget());
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vus = [];
  envoi = suivreEnvoi({
    // The call that clears the old message has no tone and is left out, so the lists begin with
    // 'envoi'.
    dire: (ton, texte) => ton && vus.push(texte),
    echecGeneral: 'échec',
    faitGeneral: 'fait',
    changer: (etat) => vus.push(etat),
    sujet: () => {},
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const reussi = () => void vus.push('suite');
const cela = async (): Promise<Result> => ({ success: true });
const attendre = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

// The third value is echec: a string only fills in for empty words, while a function replaces
// them, except for a missing answer.
it.each<[string, () => Promise<Result>, string | (() => string) | undefined, string]>([
  ['the words of the backend', async () => refusal('Trop tard'), 'texte', 'Trop tard'],
  ["the screen's, without any", async () => refusal(''), 'texte', 'texte'],
  ["the screen's in their place", async () => refusal('Trop tard'), () => 'le sien', 'le sien'],
  [
    'the code of a missing answer, for the words of the app',
    async () => refusal('no_answer', 'no_answer'),
    () => 'le sien',
    'no_answer',
  ],
  ['the general ones', async () => refusal(''), undefined, 'échec'],
  ['the general ones for a fault of the app', async () => Promise.reject(new RangeError('x')), undefined, 'échec'],
])('tells %s, and is free again', async (_cas, appel, echec, mots) => {
  // Even a call that throws resolves to a failure instead of rejecting.
  expect((await envoi.envoyer(appel, { reussi, echec })).success).toBe(false);
  expect(vus).toEqual(['envoi', mots, null]);
});

it('is busy until what follows a success is there', async () => {
  let montrer = () => {};
  void envoi.envoyer(cela, { reussi: () => new Promise<void>((resolve) => (montrer = resolve)) });
  // reussi has to run first, as it puts the real resolve into montrer.
  await attendre();
  expect(vus).toEqual(['envoi']);
  montrer();
  await attendre();
  expect(vus).toEqual(['envoi', null]);
});

it.each([
  ['once it is read', () => attendre(1_500)],
  ['at once when the dialog is closed by hand', () => (envoi.finir(), attendre())],
])('goes on %s, and only once', async (_cas, lire) => {
  void envoi.envoyer(cela, { dit: 'Envoyé', lecture: 1_500, reussi });
  // At 999 ms the reading time of 1,500 is still running, so 'suite' must not be there yet.
  await attendre(1_000 - 1);
  expect(vus).toEqual(['envoi', 'Envoyé', 'fait']);
  await lire();
  // A second finir, or the timer that runs out later, resolves a promise already settled: 'suite'
  // stays single.
  envoi.finir();
  await attendre(5_000);
  expect(vus).toEqual(['envoi', 'Envoyé', 'fait', 'suite', null]);
});

it('leaves alone what the user has opened since', async () => {
  const fermer = envoi.ouvrir();
  void envoi.envoyer(cela, { reussi });
  // The screen ends before the answer is handled; reussi is skipped, though the sending itself
  // goes on.
  fermer();
  await attendre();
  expect(vus).not.toContain('suite');
});
