/*
 * Draws the student's home: the menu groups given by the caller, with badges for notifications and
 * support. The notification count is passed in, while unread support threads are counted here.
 */
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { countUnreadThreads, fetchStudentThreads } from '../../support/conversations/support-service';
import { useDonnees } from '../../ui/use-donnees';
import { GrilleAccueil } from './home-grid';
import type { MenuGroup } from './menus';

interface Props {
  eleveId: string;
  notifications: number;
  groupes: readonly MenuGroup[];
}

export function AccueilEleve({ eleveId, notifications, groupes }: Props) {
  const t = useTextesAppli();
  // Has no data until the first answer, so the badge starts at 0.
  const messages = useDonnees(() => countUnreadThreads(fetchStudentThreads(eleveId)), [eleveId], ['support_threads']);
  return (
    <>
      <h1 className="sr-only">{t.sections.accueil}</h1>
      <GrilleAccueil
        groupes={groupes}
        pastilles={{ '/my-notifications': notifications, '/support': messages.donnees ?? 0 }}
      />
    </>
  );
}
