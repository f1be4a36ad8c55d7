import { manqueParLeProf } from '../../core/lessons/attendance';
import { type Course, type CourseRow } from '../../core/lessons/course';
import {
  FUSEAU_REFERENCE,
  type HoraireHebdo,
  addDaysParis,
  makeParisDate,
  parisDateParts,
  parisDayOfWeek,
} from '../../core/time/paris';
import { dateFormat } from '../../l10n/dates';
import { type Langue, textPicker } from '../../l10n/langue';
import { minutesOfDay, normalizeWeeklySlots } from '../slots/weekly-slots';

/** What these rules ask of a session. */
export interface SessionRow {
  weekly_slots: unknown;
  days_per_week: number | string | null;
  /** A day. */
  end_date: string | null;
  teacher_id: string | null;
}

export type LessonRow = Pick<
  CourseRow,
  'id' | 'teacher_id' | 'course_date' | 'original_date' | 'status' | 'absence_kind' | 'note'
>;

/** A request to have a lesson at another time. */
export interface RattrapageRow {
  original_course_id: string;
  student_id: string;
  status: string;
  mode: ModeDeReport | 'no_makeup' | null;
}

/** Moved to a start that the student picks, or added after the session's last lesson. */
export type ModeDeReport = 'reschedule' | 'end_of_session';

// --- Lessons that the teacher missed

/** The lesson that the teacher missed, when this one was added for it. */
export function getTeacherAbsenceParent<L extends LessonRow>(lesson: L, lessons: readonly L[]): L | null {
  if (!lesson.original_date || lesson.original_date === lesson.course_date) return null;
  const [parent, autre] = lessons.filter(
    ({ id, course_date }) => id !== lesson.id && course_date === lesson.original_date,
  );
  const manque = parent && !autre && (parent.status === 'reported' || parent.status === 'absent_justified');
  return manque && manqueParLeProf(parent) ? parent : null;
}

/** The same for a lesson as the screens know it: the start of the one that the teacher missed. */
export function teacherAbsenceParentDateOf(
  cours: Pick<Course, 'isCompensatoryFor' | 'rescheduleReason' | 'originalDate'>,
): string | null {
  return cours.isCompensatoryFor && cours.rescheduleReason === 'absence_teacher' ? cours.originalDate : null;
}

// --- The quota

/** The absences of a whole session, whoever of its students was absent. */
export interface SessionQuotaInfo {
  used: number;
  quota: number;
  remaining: number;
  allowed: boolean;
}

/** As many absences as there are lessons in a week. */
export function absenceQuotaFor({ weekly_slots, days_per_week }: SessionRow): number {
  if (Array.isArray(weekly_slots) && weekly_slots.length > 0) return weekly_slots.length;
  return Math.max(1, Math.floor(Number(days_per_week) || 1));
}

/**
 * What counts: excused absences, those that were announced (the lessons' ids), and requests that wait. A lesson that the
 * teacher missed doesn't, nor the one that was added for it.
 */
export function getAbsenceQuotaUsage(
  lessons: readonly LessonRow[],
  annoncees: readonly string[],
  demandes: readonly RattrapageRow[],
): number {
  const deLEleve = (id: string) => {
    const lesson = lessons.find((l) => l.id === id);
    return lesson !== undefined && !manqueParLeProf(lesson) && !getTeacherAbsenceParent(lesson, lessons);
  };
  return [
    ...lessons.filter(({ status }) => status === 'absent_justified').map(({ id }) => id),
    ...annoncees,
    ...demandes.filter(({ status }) => status === 'pending').map(({ original_course_id }) => original_course_id),
  ].filter(deLEleve).length;
}

export function sessionQuota(session: SessionRow, used: number): SessionQuotaInfo {
  const quota = absenceQuotaFor(session);
  return { used, quota, remaining: Math.max(0, quota - used), allowed: used < quota };
}

/** The student's newest request that the office has yet to decide on; the requests come newest first. */
export function getPendingRescheduleRequest(
  demandes: readonly RattrapageRow[],
  studentId: string,
): RattrapageRow | null {
  const enAttente = demandes.find(
    (demande) => demande.student_id === studentId && demande.status === 'pending' && demande.mode !== 'no_makeup',
  );
  return enAttente ?? null;
}

// --- Dates, all on the Paris clock

/** The week from Monday to Sunday: its first instant, and the first one after it. */
export function parisWeekBounds(date: Date): { start: Date; end: Date } {
  const { year, month, day } = parisDateParts(date);
  const lundi = day - ((parisDayOfWeek(date) + 6) % 7);
  return { start: makeParisDate(year, month, lundi, 0, 0), end: makeParisDate(year, month, lundi + 7, 0, 0) };
}

export function sameParisWeek(a: Date, b: Date): boolean {
  return parisWeekBounds(a).start.getTime() === parisWeekBounds(b).start.getTime();
}

const SEMAINES: Record<Langue, { locale: string; ecrire: (lundi: string, dimanche: string) => string }> = {
  fr: { locale: 'fr-FR', ecrire: (lundi, dimanche) => `du lundi ${lundi} au dimanche ${dimanche}` },
  en: { locale: 'en-GB', ecrire: (lundi, dimanche) => `from Monday ${lundi} to Sunday ${dimanche}` },
  ar: { locale: 'ar-EG', ecrire: (lundi, dimanche) => `من الاثنين ${lundi} إلى الأحد ${dimanche}` },
  ru: { locale: 'ru-RU', ecrire: (lundi, dimanche) => `с понедельника ${lundi} по воскресенье ${dimanche}` },
  es: { locale: 'es-ES', ecrire: (lundi, dimanche) => `del lunes ${lundi} al domingo ${dimanche}` },
};

const jourDeParis = (day: 'numeric' | '2-digit') =>
  dateFormat({ timeZone: FUSEAU_REFERENCE, day, month: 'long' }, (lang) => textPicker(SEMAINES, lang).locale);
const JOURS = { numeric: jourDeParis('numeric'), '2-digit': jourDeParis('2-digit') };

/** "du lundi 16 mars au dimanche 22 mars": the Paris week of an instant. */
export function libelleSemaine(date: Date, lang: string, day: 'numeric' | '2-digit' = 'numeric'): string {
  const { start } = parisWeekBounds(date);
  const jour = (instant: Date) => JOURS[day](instant.toISOString(), lang);
  return textPicker(SEMAINES, lang).ecrire(jour(start), jour(addDaysParis(start, 6)));
}

/** The time of the lessons on each weekday on which there are some. */
function rythme(session: SessionRow, tenus: readonly LessonRow[], defaut: Date): Map<number, HoraireHebdo> {
  const creneaux = normalizeWeeklySlots(session.weekly_slots);
  if (creneaux.length > 0) return new Map(creneaux.map((creneau) => [creneau.dow, creneau]));

  const aLHeure = tenus.filter(({ course_date, original_date }) => !original_date || original_date === course_date);
  const minutes: number[][] = Array.from({ length: 7 }, () => []);
  for (const date of aLHeure.length > 0 ? aLHeure.map(({ course_date }) => new Date(course_date)) : [defaut]) {
    const { hour, minute } = parisDateParts(date);
    minutes[parisDayOfWeek(date)]!.push(minutesOfDay(hour, minute));
  }
  const regulier = minutes.some((jour) => jour.length > 1) ? 2 : 1;
  return new Map(
    minutes.flatMap((jour, dow) => {
      if (jour.length < regulier) return [];
      const fois = (heure: number) => jour.filter((autre) => autre === heure).length;
      const habituelle = [...jour].sort((a, b) => fois(b) - fois(a) || a - b)[0]!;
      return [[dow, { dow, hour: Math.floor(habituelle / 60), minute: habituelle % 60 }]];
    }),
  );
}

/**
 * The start of a lesson added at the end of the session: the first usual time after the day of its last lesson. Null for
 * a session without an end. `fromDate` is the start of the lesson to be made up for.
 */
export function computeEndOfSessionDate(
  session: SessionRow,
  lessons: readonly LessonRow[],
  fromDate: Date,
): Date | null {
  if (!session.end_date) return null;
  const tenus = lessons.filter(({ status }) => status === 'scheduled' || status === 'done');
  const dernier = Math.max(...tenus.map(({ course_date }) => Date.parse(course_date)));
  const { year, month, day } = parisDateParts(new Date(tenus.length > 0 ? dernier : session.end_date));
  const heures = rythme(session, tenus, fromDate);
  for (let ecart = 1; ecart <= 7; ecart++) {
    const heure = heures.get(parisDayOfWeek(makeParisDate(year, month, day + ecart, 12, 0)));
    if (heure) return makeParisDate(year, month, day + ecart, heure.hour, heure.minute);
  }
  return null;
}

/** The latest start of a moved lesson: the end of the day on which one would be added to the session. */
export function limiteDeReport(finDeSession: Date | null): Date | null {
  if (!finDeSession) return null;
  const { year, month, day } = parisDateParts(finDeSession);
  return makeParisDate(year, month, day, 23, 59);
}
