import { useAuth } from '../../core/auth/auth-context';
import { estEspaceEleve } from '../../core/parents/student-space';
import { StudentSessionsPage } from '../../sessions/list/student-sessions-page';
import { PageAVenir } from './coming-page';

/** A student's own sessions, or a teacher's students. */
export default function MySessionsRoute() {
  const { user } = useAuth();
  if (estEspaceEleve(user)) return <StudentSessionsPage />;
  return user?.role === 'teacher' ? <PageAVenir chemin="/my-sessions" /> : null;
}
