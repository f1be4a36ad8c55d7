/*
 * Gives the placement test a page of its own, with a heading and an empty state around the card.
 * The test is loaded here, not in the card, because the page must know whether there is anything
 * to show.
 */
import { ClipboardPen } from 'lucide-react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { EmptyState } from '../../ui/empty-state';
import { LienBureau } from '../../ui/links';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { PlacementTestCard, usePlacementTest } from './eval-exam-card';
import { PLACEMENT_TEXTS } from './placement-texts';

/** The placement test of whoever is asked for one. */
export default function EvalTestPage() {
  const langue = useLangueAppli();
  const t = PLACEMENT_TEXTS[langue];
  const etat = usePlacementTest();
  // The same condition under which the card draws something. If the two differed, an assessed test
  // would leave a blank page.
  const demande = etat.donnees?.found && etat.donnees.state !== 'done';
  return (
    <div className="flex flex-col gap-4">
      <PageHeader title={t.title} subtitle={t.subtitle} icon={ClipboardPen} />
      <EtatListe
        etat={etat}
        vide={
          !demande && (
            <EmptyState
              icon={ClipboardPen}
              title={t.none}
              description={etat.donnees?.found ? undefined : t.noneWhy}
              action={<LienBureau />}
            />
          )
        }
      >
        <PlacementTestCard etat={etat} />
      </EtatListe>
    </div>
  );
}
