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

/**
 * Of those who learn in a lesson, who may be the one that will miss it: the child whose space is open, or those for whom the
 * user acts. Who only pays may speak of anybody. Where there are several, only the user knows. `personnes`: the user first.
 */
export function maybeAway<E extends { id: string }>(
  eleves: readonly E[],
  personnes: readonly string[],
  espace: string,
): E[] {
  const enfant = espace === personnes[0] ? [] : [espace];
  const parmi = (ids: readonly string[]) => eleves.filter(({ id }) => ids.includes(id));
  return [parmi(enfant), parmi(personnes)].find((siens) => siens.length > 0) ?? [...eleves];
}
