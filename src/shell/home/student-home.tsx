import { GrilleAccueil } from './home-grid';
import type { MenuGroup } from './menus';

export function AccueilEleve(props: { notifications: number; groupes: readonly MenuGroup[] }) {
  return <GrilleAccueil groupes={props.groupes} pastilles={{ '/my-notifications': props.notifications }} />;
}
