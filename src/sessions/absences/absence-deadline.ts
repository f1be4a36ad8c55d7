/** Hours before a lesson until which it can be moved. Later, until it begins, the student can only say to be absent. */
export const PREAVIS_H = 24;

/** Whether a lesson starts too soon to be moved. */
export function tropProche(start: string | Date, maintenant: Date): boolean {
  return new Date(start).getTime() - maintenant.getTime() < PREAVIS_H * 3_600_000;
}
