import { fetchNames } from '../../core/people/fetch-names';
import { normalizeSearchText } from '../../core/text/search-match';
import { estMatiereCoran } from '../../l10n/quran';
import { type TrackedLesson, trackingsWithLessons } from '../records/tracking-history-service';
import type { DailyTracking } from '../records/tracking-service';

/** What was written of one lesson, whoever gave it. */
export interface TrackingHistoryEntry extends DailyTracking {
  /** As stored. */
  courseDate: string;
  subject: string | null;
  /** "—" when nobody is known to have given it. */
  teacherName: string;
}

const profDe = ({ teacher_id, sessions }: TrackedLesson) => teacher_id ?? sessions?.teacher_id;

/**
 * For a teacher: the records of a student's lessons with all teachers, the latest lesson first. Rejects when they could not
 * be read.
 */
export async function loadStudentTrackingHistory(studentId: string): Promise<TrackingHistoryEntry[]> {
  const lus = await trackingsWithLessons(studentId, { voitPresences: true });
  const noms = await fetchNames(lus.map(({ lecon }) => profDe(lecon)));
  return lus
    .map(({ suivi, lecon }) => ({
      ...suivi,
      courseDate: lecon.course_date,
      subject: lecon.sessions?.subject || null,
      teacherName: noms.get(profDe(lecon) ?? '') || '—',
    }))
    .sort((a, b) => Date.parse(b.courseDate) - Date.parse(a.courseDate));
}

export type FiltreMatiere = 'tous' | 'arabe' | 'coran';

/** A day, a period or a month out of all; without a value it leaves everything. */
export interface FiltreDates {
  mode: 'tout' | 'jour' | 'periode' | 'mois';
  jour: string;
  debut: string;
  fin: string;
  mois: string;
}

export function filtrerHistorique<E extends Pick<TrackingHistoryEntry, 'subject' | 'courseDate'>>(
  entrees: readonly E[],
  matiere: FiltreMatiere,
  { mode, jour, debut, fin, mois }: FiltreDates,
): E[] {
  return entrees.filter(({ subject, courseDate }) => {
    if (matiere !== 'tous' && estMatiereCoran(subject) !== (matiere === 'coran')) return false;
    const date = courseDate.slice(0, 10);
    if (mode === 'jour') return !jour || date === jour;
    if (mode === 'periode') return (!debut || date >= debut) && (!fin || date <= fin);
    return mode !== 'mois' || !mois || date.startsWith(mois);
  });
}

/** Green for the Quran, violet for tajwid, blue for everything else. */
export function subjectPillTone(subject: string): 'success' | 'purple' | 'blue' {
  const nomme = (...mots: string[]) =>
    mots.some((mot) => normalizeSearchText(subject).includes(normalizeSearchText(mot)));
  if (nomme('coran', 'quran', 'قرآن')) return 'success';
  return nomme('tajwid', 'tajweed', 'تجويد') ? 'purple' : 'blue';
}

export type Ponctualite = { etat: 'retard'; minutes: number } | { etat: 'heure' | 'inconnu' };

/** Whether the teacher came in time. */
export function teacherPunctuality({ __teacher_was_late, __teacher_late_minutes }: DailyTracking['data']): Ponctualite {
  if (__teacher_was_late === true) return { etat: 'retard', minutes: Math.max(0, Number(__teacher_late_minutes) || 0) };
  return { etat: __teacher_was_late === false ? 'heure' : 'inconnu' };
}
