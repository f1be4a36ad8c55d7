interface Session {
  student_id: string | null;
  payer_student_id?: string | null;
  mode?: string | null;
}

/**
 * In whose name one of these people may ask something for a session: whoever learns alone, or else whoever pays. Null: in
 * a pair or a group only the payer decides. The database has the same rule.
 */
export function askerOf(
  { student_id: eleve, payer_student_id, mode }: Session,
  personnes: readonly string[],
): string | null {
  const seul = (mode || 'individuel').toLowerCase() === 'individuel';
  const decident = [seul ? eleve : null, payer_student_id ?? eleve];
  return decident.find((id) => id && personnes.includes(id)) ?? null;
}
