import { useMemo } from 'react';
import { type EtatDonnees, useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { type TeacherWeek, fetchTeacherWeek } from '../slots/teacher-week-service';
import { freeStarts } from './free-starts';

const JOUR = 24 * 3_600_000;
const SANS_PROF: TeacherWeek = { availability: [], prayers: [], busy: [] };

export interface Periode {
  start: Date;
  end: Date;
}

/** When a teacher can give one more lesson of a session in a week; null until that is known. */
export function useFreeStarts(
  { teacherId, sessionId }: { teacherId: string; sessionId: string },
  { start, end }: Periode,
  durationMin: number,
  maxDate: Date | null,
): { lue: EtatDonnees<TeacherWeek>; starts: Date[] | null } {
  const [de, a, limite] = [start.getTime(), end.getTime(), maxDate?.getTime()];
  const lue = useDonnees(
    // A lesson may begin before the week and run into it.
    async () =>
      teacherId ? fetchTeacherWeek(teacherId, sessionId, new Date(de - JOUR), new Date(a + JOUR)) : SANS_PROF,
    [teacherId, sessionId, de, a],
    ['courses', 'sessions', 'rattrapage_requests'],
  );
  const { donnees } = lue;
  const minute = useMaintenant(60_000);
  const starts = useMemo(
    () =>
      donnees &&
      freeStarts({
        ...donnees,
        start: new Date(de),
        end: new Date(a),
        durationMin,
        maxDate: limite === undefined ? null : new Date(limite),
        maintenant: new Date(minute),
      }),
    [donnees, de, a, durationMin, limite, minute],
  );
  return { lue, starts };
}
