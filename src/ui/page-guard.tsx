import { Lock } from 'lucide-react';
import type { ComponentType } from 'react';
import { useAuth } from '../core/auth/auth-context';
import type { AuthUser } from '../core/auth/auth-user';
import { estEspaceEleve } from '../core/parents/student-space';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { EmptyState } from './empty-state';

type Ecran = ComponentType<{ user: AuthUser }>;

function garder(admet: (user: AuthUser) => boolean, sinon: 'reserveEleves' | 'reserveProfs') {
  return (Page: Ecran) =>
    function PageGardee() {
      const { user } = useAuth();
      const t = useTextesAppli();
      if (!user) return null; // just signed out
      // Another person's page begins anew: nothing typed or opened for one child stands under the next.
      return admet(user) ? <Page key={user.id} user={user} /> : <EmptyState icon={Lock} title={t[sinon]} />;
    };
}

/**
 * A page of the student space. It is given the student: inside a parent's space, the chosen child.
 *
 *   export default pourEleves(function MyGradesPage({ user }) { … });
 */
export const pourEleves = garder(estEspaceEleve, 'reserveEleves');

/** A page for teachers, given the teacher. */
export const pourProfs = garder(({ role }) => role === 'teacher', 'reserveProfs');
