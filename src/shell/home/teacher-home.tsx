import { countUnseenHomeworks } from '../../homework/review/unseen-homeworks';
import { EssaiLibre } from '../classroom/trial-lessons';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { countUnreadThreads, fetchTeacherThreads } from '../../support/conversations/support-service';
import { MaNoteEtPlace } from '../../teacher/rating/my-rating-card';
import { useDonnees } from '../../ui/use-donnees';
import { GrilleAccueil } from './home-grid';
import { TEACHER_MENU } from './menus';

export function AccueilProfesseur({ professeurId, notifications }: { professeurId: string; notifications: number }) {
  const t = useTextesAppli();
  const devoirs = useDonnees(
    () => countUnseenHomeworks(professeurId),
    [professeurId],
    ['book_homework_submissions', 'book_homeworks', 'corrected_exams'],
  );
  const messages = useDonnees(
    () => countUnreadThreads(fetchTeacherThreads(professeurId)),
    [professeurId],
    ['support_threads'],
  );
  return (
    <>
      <h1 className="sr-only">{t.sections.accueil}</h1>
      <GrilleAccueil
        groupes={TEACHER_MENU}
        pastilles={{
          '/my-notifications': notifications,
          '/homework': devoirs.donnees ?? 0,
          '/my-support': messages.donnees ?? 0,
        }}
        professeur
      />
      <EssaiLibre />
      <MaNoteEtPlace teacherId={professeurId} />
    </>
  );
}
