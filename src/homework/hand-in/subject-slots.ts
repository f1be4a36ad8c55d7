import type { Course } from '../../core/lessons/course';
import { trueNow } from '../../core/time/true-time';

/** A subject in which a student can hand in work: it goes to the teacher of its latest lesson. */
export interface HomeworkSubjectSlot {
  /** As stored, in French. */
  subject: string;
  courseId: string;
  courseAt: string;
  teacherId: string;
  teacherName: string;
}

type Lesson = Pick<Course, 'id' | 'date' | 'status' | 'subject' | 'teacherId' | 'teacherName'>;

/** The latest lesson of each subject that was held, or has begun. */
export function subjectSlots(courses: readonly Lesson[], maintenant = trueNow()): HomeworkSubjectSlot[] {
  const slots = new Map<string, HomeworkSubjectSlot>();
  for (const { id, date, status, subject: stored, teacherId, teacherName } of courses) {
    const subject = stored.trim();
    const begun = ['scheduled', 'reported'].includes(status) && Date.parse(date) < maintenant;
    if (!subject || !teacherId || !(status === 'done' || begun)) continue;
    const known = slots.get(subject);
    if (known && Date.parse(known.courseAt) >= Date.parse(date)) continue;
    slots.set(subject, { subject, courseId: id, courseAt: date, teacherId, teacherName });
  }
  return [...slots.values()].sort((a, b) => a.subject.localeCompare(b.subject));
}
