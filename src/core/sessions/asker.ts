import { isShared } from './shared-sessions';

interface Session {
  student_id: string | null;
  payer_student_id?: string | null;
  mode?: string | null;
}

/** Who pays for a session. */
export const payerOf = ({ payer_student_id, student_id }: Session) => payer_student_id ?? student_id;

/**
 * In whose name one of these people may ask something for a session: whoever learns alone, or else whoever pays. Null: in
 * a pair or a group only the payer decides. The database has the same rule.
 */
export function askerOf(session: Session, personnes: readonly string[]): string | null {
  const decident = [isShared(session) ? null : session.student_id, payerOf(session)];
  return decident.find((id) => id && personnes.includes(id)) ?? null;
}
