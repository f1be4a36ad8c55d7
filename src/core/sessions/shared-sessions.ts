/**
 * Whether a session is a pair's or a group's: only its payer decides there, and what is asked for holds for all. The office
 * says so, also while one student is left. Without a mode it is one student's. The database has the same rule.
 */
export function isShared({ mode }: { mode?: string | null }): boolean {
  return (mode || 'individuel').toLowerCase() !== 'individuel';
}

/** Whether others are in a lesson, whatever its session is called: when it is lost or moved, it is for them, too. */
export function isWithOthers({ allStudentNames }: { allStudentNames: readonly string[] }): boolean {
  return allStudentNames.length > 1;
}
