import type { AuthError } from '@supabase/supabase-js';
import { type Failure, refusal } from '../../core/client/failure';
import { isDecision } from '../../core/client/network-failure';

/** Of an answer of the sign-in service: its own code, such as "same_password", since its words are English. */
export function authFailure({ status, code, message }: AuthError): Failure<string> {
  if (!status) return refusal('no_answer', 'no_answer');
  if (!isDecision(status)) return refusal('unavailable', 'unavailable');
  return refusal(message, code || 'refused');
}
