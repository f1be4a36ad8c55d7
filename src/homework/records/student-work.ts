import { getCoursesInRange } from '../../core/lessons/courses-service';
import { addDaysParis } from '../../core/time/paris';
import { fetchStudentCorrectedExams } from './corrected-exams';
import type { StudentHomework } from './homework';
import { fetchStudentHomeworks } from './homework-service';
import { examLesson, isPlanned, type StudentWork } from './student-exams';

/** How far a lesson may have been moved: a pause lasts up to 90 days, and its lessons follow one by one. */
const ECART_JOURS = 120;

/** All work of a student: each exam that is to be taken with the time of its lesson. Rejects when it could not be read. */
export async function fetchStudentWork(studentId: string): Promise<StudentWork> {
  const [homeworks, papers] = await Promise.all([
    fetchStudentHomeworks(studentId),
    fetchStudentCorrectedExams(studentId),
  ]);
  const hasDay = (one: StudentHomework) => isPlanned(one) && one.courseAt !== null;
  const times = homeworks.filter(hasDay).map(({ courseAt }) => Date.parse(courseAt!));
  if (times.length === 0) return { homeworks, papers };
  const from = addDaysParis(new Date(Math.min(...times)), -ECART_JOURS);
  const to = addDaysParis(new Date(Math.max(...times)), ECART_JOURS);
  const lessons = await getCoursesInRange(from.toISOString(), to.toISOString(), studentId);
  return { homeworks: homeworks.map((one) => (hasDay(one) ? { ...one, ...examLesson(one, lessons) } : one)), papers };
}
