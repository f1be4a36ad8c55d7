/*
 * Draws the teacher's home from the fixed teacher menu, followed by the trial lesson and rating
 * parts. Three badge counts are loaded here, each on its own, and the notification count comes
 * from the caller. A count that has not arrived is shown as 0, so the grid never waits for one.
 */
import { countUnseenHomeworks } from '../../homework/review/unseen-homeworks';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { countUnreadThreads, fetchTeacherThreads } from '../../support/conversations/support-service';
import { MaNoteEtPlace } from '../../teacher/rating/my-rating-card';
import { nombreAConfirmer } from '../../tracking/validation/validation-lists';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { coursProches } from '../classroom/near-lessons';
import { EssaiLibre } from '../classroom/trial-lessons';
import { chargerCours } from '../planning/lessons-loader';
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
  // Loads lessons, not a number: how many need confirming also depends on the time, so
  // nombreAConfirmer works it out at each drawing.
  const lecons = useDonnees(
    () => coursProches(chargerCours, { personneId: professeurId, professeur: true }),
    [professeurId],
    ['courses', 'sessions'],
  );
  // A new time draws the home again, so the number of lessons to confirm can change without the
  // lessons being loaded again.
  const maintenant = useMaintenant(60_000);
  return (
    <>
      <h1 className="sr-only">{t.sections.accueil}</h1>
      <GrilleAccueil
        groupes={TEACHER_MENU}
        pastilles={{
          '/my-notifications': notifications,
          '/homework': devoirs.donnees ?? 0,
          '/my-support': messages.donnees ?? 0,
          '/my-validations': nombreAConfirmer(lecons.donnees ?? [], maintenant),
        }}
        professeur
      />
      <EssaiLibre />
      <MaNoteEtPlace teacherId={professeurId} />
    </>
  );
}
