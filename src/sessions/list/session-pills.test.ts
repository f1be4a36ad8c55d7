/*
 * Checks which label a session gets when its fields compete, its status is unknown or its language
 * has no text.
 */
import { expect, it } from 'vitest';
import type { EtatDeSession } from '../../core/sessions/session-states';
import { sessionPillFor } from './session-pills';

// The pause flag beats 'ended'; German falls back to French.
it.each<[EtatDeSession, string, string]>([
  [{ status: 'ended', is_paused: true }, 'fr', 'En pause'],
  [{ status: 'completed' }, 'es', 'Terminada'],
  [{ status: 'pending_payment' }, 'de', 'En attente de paiement'],
  [{ status: 'active', payment_status: 'late' }, 'en', 'Awaiting payment'],
  [{ status: 'x' as never }, 'de', 'Active'],
])('names %o in %s', (session, lang, attendu) => {
  expect(sessionPillFor(session, lang).label).toBe(attendu);
});
