import type { Metadata } from '../../../core/notifications/focus-links';
import type { HoraireHebdo } from '../../../core/time/paris';

type Facultatif<T> = { [Cle in keyof T]?: T[Cle] | null };

/** One lesson of a change. Dates are ISO instants, durations minutes. */
export type PlanningNoticeItem = Facultatif<{
  op: 'moved' | 'added' | 'removed' | 'replacement';
  old_date: string;
  new_date: string;
  old_duration: number;
  new_duration: number;
  duration: number;
  reason: string;
}>;

/** A weekly lesson time on the Paris clock; 0 and 7 are Sunday. */
export type CreneauStocke = HoraireHebdo & { duration_min?: number | null };

/** A change of a teacher's planning as the site stores it. */
export type PlanningNoticeMetadata = Facultatif<{
  tn: number | string;
  kind: string;
  actor: Facultatif<{ role: string; name: string }>;
  students: Facultatif<{ name: string }>[];
  student_name: string;
  subject: string;
  level: string | number;
  items: PlanningNoticeItem[];
  /** How many lessons are concerned, when `items` doesn't hold them all. */
  count: number;
  duration: number;
  old_duration: number;
  /** A code of `reasons`, or free text. */
  reason: string;
  updated_at: string;
  old_date: string;
  new_date: string;
  old_slots: CreneauStocke[];
  slots: CreneauStocke[];
  first_date: string;
  last_date: string;
  date: string;
  status_after: string;
  declared_at: string;
  comment: string;
  student_age: number;
  student_gender: string;
  mode: string;
  old_teacher_name: string;
  new_teacher_name: string;
  courses_count: number;
  /** Answers of the registration form. */
  quran_profile: Record<string, unknown>;
  quran_reading_level: string;
}>;

/** Whether a notification carries its change as data, to be put into words here. */
export function estNotificationStructuree(
  metadata: Metadata | null | undefined,
): metadata is Metadata & PlanningNoticeMetadata {
  return Number(metadata?.tn) === 1 && Boolean(metadata?.kind);
}

/** Text from the site; what can't be shown as text makes the whole notice unreadable. */
export function texte(valeur: unknown): string {
  if (valeur === null || valeur === undefined) return '';
  if (typeof valeur !== 'string' && typeof valeur !== 'number') throw new TypeError('texte attendu');
  return String(valeur).trim();
}

export function liste<T = unknown>(valeur: unknown): readonly T[] {
  return Array.isArray(valeur) ? valeur : [];
}

export function minutes(valeur: unknown): number | null {
  return typeof valeur === 'number' && valeur > 0 ? valeur : null;
}

export function dureeElementNotice(item: PlanningNoticeItem | undefined, m: PlanningNoticeMetadata): number | null {
  return minutes(item?.new_duration ?? item?.duration ?? m.duration);
}
