/*
 * Checks which state etatAbonnement picks when several could apply, and when abonnementEnCours
 * still takes a session for current.
 */
import { expect, it } from 'vitest';
import { abonnementEnCours, etatAbonnement, type EtatDeSession } from './session-states';

// A completed session with the pause flag and a waiting stop request must still be 'ended': rows
// like this one fix the order of the tests in etatAbonnement. Only the booleans count, so
// is_paused 'true' and auto_renew null leave a session active.
it.each<[string, EtatDeSession, boolean, string]>([
  ['over', { status: 'completed', is_paused: true }, true, 'ended'],
  ['suspended before all that is asked', { status: 'suspended', is_paused: true }, true, 'suspended'],
  ['unpaid before paused', { status: 'pending_payment', is_paused: true }, false, 'awaiting_payment'],
  ['paused before stopped', { status: 'paused', auto_renew: false }, true, 'paused'],
  ['paused by its flag', { status: 'active', is_paused: true }, false, 'paused'],
  ['a flag that is no boolean', { status: 'active', is_paused: 'true', auto_renew: null }, false, 'active'],
  ['a stop asked for before one decided', { status: 'active', auto_renew: false }, true, 'stop_pending'],
  ['not renewing', { status: 'active', auto_renew: false }, false, 'stopping'],
  ['nothing known', {}, false, 'active'],
])('the state of a session: %s', (_cas, session, stopPending, attendu) => {
  expect(etatAbonnement(session, { stopPending })).toBe(attendu);
});

// The first boolean says whether lessons are still planned. It decides only for a running or
// paused session that has been renewed.
it.each<[string, EtatDeSession, boolean, boolean]>([
  ['running', { status: 'active' }, false, true],
  ['paused, whatever its status', { is_paused: true }, false, true],
  ['renewed, with a lesson to come', { status: 'active', renewed_child_id: 'b' }, true, true],
  ['renewed and done', { status: 'active', renewed_child_id: 'b' }, false, false],
  ['suspended', { status: 'suspended' }, true, false],
])('a session that is still current: %s', (_cas, session, prevus, attendu) => {
  expect(abonnementEnCours(session, prevus)).toBe(attendu);
});
