import { EssaiLibre } from '../classroom/trial-lessons';
import { GrilleAccueil } from './home-grid';
import { TEACHER_MENU } from './menus';

export function AccueilProfesseur({ notifications }: { notifications: number }) {
  return (
    <>
      <EssaiLibre />
      <GrilleAccueil groupes={TEACHER_MENU} pastilles={{ '/my-notifications': notifications }} professeur />
    </>
  );
}
