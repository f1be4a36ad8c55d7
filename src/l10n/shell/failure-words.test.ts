/*
 * Checks which words a person reads for a refusal by a service, the site or the database. Each
 * sample goes through failureWords twice, with the Arabic table, which has words of its own for
 * refusals, and with the French one, which has none.
 */
import { expect, it } from 'vitest';
import { backendFailure, refusal, siteFailure } from '../../core/client/failure';
import { enFrancais } from '../../core/client/refusals';
import { failureWords } from './failure-words';
import { ar } from './textes-ar';
import { fr } from './textes-fr';

const duSite = (path: string, status: number, error?: string) => siteFailure({ path, status, answer: { error } });
const deLaBase = (message: string) => backendFailure({ error: { message }, status: 400 });

// Three paths answer 409 here with three different outcomes, taken, gone and in_debt, so the
// status alone can't settle the words.
it.each([
  ['a service, with a code', refusal(enFrancais('Fichier trop lourd (max 20 Mo)', 'heavy')), ar.refus!.heavy],
  ['the site, by the path', duSite('/api/rattrapage/create', 409, 'Créneau pris.'), ar.refus!.taken],
  [
    'the site, of a session that has ended meanwhile',
    duSite('/api/sessions/slot-change/create', 409, "Cette session n'est pas en cours."),
    ar.refus!.gone,
  ],
  [
    'the site, after the other parent has asked',
    duSite('/api/session-pause/student-action', 409, "Cette session n'a pas de pause en cours."),
    ar.refus!.gone,
  ],
  [
    'the site, for a debt',
    duSite('/api/sessions/payer/subscribe-checkout', 409, 'Une dette reste à régler.'),
    ar.refus!.in_debt,
  ],
  ['the site, by its status', duSite('/api/session-pause/create', 403, 'Action non autorisée'), ar.refus!.forbidden],
  ['the site, without a word', duSite('/api/session-pause/create', 418), ar.refus!.impossible],
  ['the database', deLaBase("Cette demande n'est plus annulable."), ar.refus!.too_late],
  ['the database, of anything else', deLaBase('Cette session ne se renouvelle plus.'), ar.refus!.impossible],
])('a refusal by %s is read in Arabic, and in French as it was said', (_who, { error }, arabic) => {
  // In French refus is null, so failureWords falls back on the error itself, which must come out
  // unchanged.
  expect([failureWords(error, ar), failureWords(error, fr)]).toEqual([arabic, error]);
});

// Such a text must match no refusal code, or the Arabic table would replace it.
it('leaves the words of a screen as they are', () => {
  expect(failureWords(refusal('لا يمكن').error, ar)).toBe('لا يمكن');
});
