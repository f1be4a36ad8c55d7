import { dateFormat } from '../../l10n/dates';

/** A word of a board. */
export interface BoardEntry {
  ar: string;
  /** The translation. */
  fr: string;
  /** A remark. */
  note: string;
}

/** Without the lines that were left empty. */
export const filledEntries = (entries: readonly BoardEntry[]) =>
  entries.filter(({ ar, fr, note }) => `${ar}${fr}${note}`.trim() !== '');

/** What the teacher writes of a board, as its form holds it. */
export interface BoardText {
  studentId: string;
  courseDate: string;
  title: string;
  entries: BoardEntry[];
  notes: string;
}

export function boardText({ studentId, courseDate, title, entries, notes }: BoardText | CourseBoard): BoardText {
  return {
    studentId,
    courseDate: courseDate ?? '',
    title: title?.trim() ?? '',
    entries: filledEntries(entries),
    notes: notes?.trim() ?? '',
  };
}

/** The words that a teacher has written on the board for a student: a draft until it is sent. */
export interface CourseBoard {
  id: string;
  studentId: string;
  /** Null when the student's profile can't be read. */
  studentName: string | null;
  /** The day of the lesson. */
  courseDate: string | null;
  title: string | null;
  entries: BoardEntry[];
  notes: string | null;
  sentAt: string | null;
}

const formatJour = dateFormat({ weekday: 'long', day: '2-digit', month: 'long' });

/** French in every language, as the student gets it. */
export function courseBoardTitle({ title, courseDate }: Pick<CourseBoard, 'title' | 'courseDate'>): string {
  return title?.trim() || (courseDate ? `Tableau du ${formatJour(courseDate, 'fr')}` : 'Tableau du cours');
}
