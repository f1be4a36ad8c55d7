/*
 * Picks the view of a teacher's space from `vue.section`. Home and planning get the teacher's id,
 * while homework, support and linked pages go through `PageDuSite` by path. A section without a
 * case of its own shows the weekly planning.
 */
import type { AuthUser } from '../core/auth/auth-user';
import { AccueilProfesseur } from './home/teacher-home';
import { PageDuSite } from './pages/page-host';
import { WeekPlanning } from './planning/week-planning';
import type { ShellView } from './shell-view';

export function TeacherSections({ professeur, vue }: { professeur: AuthUser; vue: ShellView }) {
  switch (vue.section) {
    case 'accueil':
      return <AccueilProfesseur professeurId={professeur.id} notifications={vue.notifications} />;
    case 'devoirs':
      return <PageDuSite chemin="/homework" />;
    case 'support':
      return <PageDuSite chemin="/my-support" />;
    case 'page':
      return vue.page && <PageDuSite chemin={vue.page} focus={vue.focus} />;
    default:
      return <WeekPlanning mode="professeur" personneId={professeur.id} />;
  }
}
