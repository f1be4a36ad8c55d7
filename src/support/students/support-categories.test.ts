/*
 * Checks for how many running sessions a family, here samira and anas, may make a request on the
 * home. The table goes through sessions of their own, of others, ended, suspended and unpaid, with
 * an absence as the category unless a row names another.
 */
import { expect, it } from 'vitest';
import type { SessionStatus } from '../../core/sessions/session-states';
import { askedOnHome } from './support-categories';

const session = (student_id: string, mode = 'groupe', status: SessionStatus = 'active') => ({
  student_id,
  mode,
  status,
});

/**
 * The parent session is what marks a renewal. The same status without it gives 'none' for an
 * absence, with it 'all'.
 */
const UNPAID = { ...session('anas', 'individuel', 'pending_payment'), parent_session_id: 'first' };
const LATE = { ...session('anas', 'individuel'), payment_status: 'late' as const };

// 'some' needs a mixture: ibrahim's group runs but isn't theirs, anas's own session is, so one of
// two.
it.each([
  ['who has none yet', [], 'none'],
  ['who pays for the group', [session('anas')], 'all'],
  ['who is in a group that others pay', [session('ibrahim')], 'none'],
  ['who also learns alone', [session('ibrahim'), session('anas', 'individuel')], 'some'],
  ['whose shared session is over', [session('ibrahim', 'binome', 'ended'), session('anas', 'individuel')], 'all'],
  ['who can’t pay: the session is suspended', [session('anas', 'individuel', 'suspended')], 'none'],
  ['who can’t pay the first one', [session('anas', 'individuel', 'pending_payment')], 'none'],
  ['who can’t pay a renewal', [UNPAID], 'all'],
  ['who can’t pay a renewal, and wants to stop', [UNPAID], 'none', 'stop_request'],
  ['who can’t pay a late bill, and wants to stop', [LATE], 'none', 'stop_request'],
  ['who wants to stop a session that is paid', [session('anas')], 'all', 'stop_request'],
])('asks for sessions on the home: %s', (_who, sessions, attendu, category = 'declare_absence') => {
  expect(askedOnHome(category, sessions, ['samira', 'anas'])).toBe(attendu);
});
