import { EssaiLibre } from '../classroom/trial-lessons';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { GrilleAccueil } from './home-grid';
import { TEACHER_MENU } from './menus';

export function AccueilProfesseur({ notifications }: { notifications: number }) {
  const t = useTextesAppli();
  return (
    <>
      <h1 className="sr-only">{t.sections.accueil}</h1>
      <GrilleAccueil groupes={TEACHER_MENU} pastilles={{ '/my-notifications': notifications }} professeur />
      <EssaiLibre />
    </>
  );
}
