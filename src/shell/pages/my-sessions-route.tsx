/*
 * Chooses by role what the sessions path shows; anyone but a teacher, also when no user is known,
 * gets the student page.
 */
import { useAuth } from '../../core/auth/auth-context';
import { StudentSessionsPage } from '../../sessions/list/student-sessions-page';
import { surDemande } from '../../ui/on-demand';

/**
 * Passed as a function, so the import doesn't start when this module loads.
 */
const TeacherStudents = surDemande(() => import('../../tracking/students/teacher-students'));

/** A student's own sessions, or a teacher's students. */
export default function MySessionsRoute() {
  const { user } = useAuth();
  return user?.role === 'teacher' ? <TeacherStudents /> : <StudentSessionsPage />;
}
