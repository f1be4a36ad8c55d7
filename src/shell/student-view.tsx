import { Suspense } from 'react';
import type { AuthUser } from '../core/auth/auth-user';
import { ActingForContext } from '../core/parents/acting-for';
import { STUDENT_ROUTES } from '../core/parents/student-space';
import { SessionStepsBanner } from '../sessions/steps/session-steps-bar';
import { PartieAttendue } from '../ui/list-state';
import { surDemande } from '../ui/on-demand';
import { AbsencesEleve } from './absences/absences';
import { PARENT_MENU, STUDENT_MENU } from './home/menus';
import { AccueilEleve } from './home/student-home';
import { PageDuSite } from './pages/page-host';
import { useLectureAvance } from './pages/read-ahead';
import { WeekPlanning } from './planning/week-planning';
import type { ShellView } from './shell-view';

const TrackingList = surDemande(() => import('../tracking/list/tracking-list'));

interface Props {
  vue: ShellView;
  eleve: AuthUser;
  /** A parent views this child. */
  enfant?: boolean;
  /** The signed-in user is a parent: the own id, then those of the children. */
  famille?: readonly string[];
}

const MENU_PARENT = [...PARENT_MENU, ...STUDENT_MENU];

/** The student space of one person, by section, below the way to all requests. */
export function StudentView(props: Props) {
  const { vue, eleve, enfant = false, famille = [eleve.id] } = props;
  useLectureAvance(enfant ? famille.slice(1) : famille); // this parent may be no student
  return (
    <ActingForContext value={famille}>
      {vue.section !== 'page' && (
        <SessionStepsBanner eleve={eleve} pourEnfant={enfant} compacte={vue.section !== 'accueil'} />
      )}
      <StudentSections {...props} />
    </ActingForContext>
  );
}

function StudentSections({ vue, eleve, enfant = false, famille }: Props) {
  // For a child, the pages of the student space act as the child; all others as the parent.
  const identite = enfant ? eleve : undefined;
  switch (vue.section) {
    case 'accueil':
      return (
        <AccueilEleve
          eleveId={eleve.id}
          notifications={vue.notifications}
          groupes={famille ? MENU_PARENT : STUDENT_MENU}
        />
      );
    case 'devoirs':
      return <PageDuSite chemin="/my-homework" identite={identite} />;
    case 'suivi':
      return (
        <Suspense fallback={<PartieAttendue />}>
          <TrackingList eleveId={eleve.id} />
        </Suspense>
      );
    case 'absences':
      return <AbsencesEleve eleveId={eleve.id} />;
    case 'support':
      return <PageDuSite chemin="/support" identite={identite} />;
    case 'page': {
      if (!vue.page) return null;
      const commeEleve = (STUDENT_ROUTES as readonly string[]).includes(vue.page);
      return <PageDuSite chemin={vue.page} focus={vue.focus} identite={commeEleve ? identite : undefined} />;
    }
    default:
      return <WeekPlanning mode={enfant ? 'parent' : 'eleve'} personneId={eleve.id} />;
  }
}
