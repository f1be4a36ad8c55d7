import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { GrilleAccueil } from './home-grid';
import type { MenuGroup } from './menus';

export function AccueilEleve(props: { notifications: number; groupes: readonly MenuGroup[] }) {
  const t = useTextesAppli();
  return (
    <>
      <h1 className="sr-only">{t.sections.accueil}</h1>
      <GrilleAccueil groupes={props.groupes} pastilles={{ '/my-notifications': props.notifications }} />
    </>
  );
}
