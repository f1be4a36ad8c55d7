/*
 * Loads a student's records and shows each as a card that unfolds. TrackingList pairs every record
 * with its template by id; each CarteSuivi keeps for itself whether it is open and whether it was
 * read here. Opening a new one removes its badge and stores that it was read.
 */
import { useState } from 'react';
import { formatDateLongue } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { GlypheSuivi } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { loadTrackingList, type TrackingListRow } from '../records/tracking-history-service';
import { markTrackingRead } from '../records/tracking-service';
import type { TrackingTemplate } from '../records/tracking-template';
import { TrackingView } from './tracking-view';

/** All that teachers wrote of a student's lessons, the newest first. */
export default function TrackingList({ eleveId }: { eleveId: string }) {
  const t = useTextesAppli();
  const etat = useDonnees(() => loadTrackingList(eleveId), [eleveId], ['daily_tracking']);
  // While there is no data the list is empty and there are no templates, so the code below needs
  // no case of its own for it.
  const { lignes = [], modeles } = etat.donnees ?? {};
  return (
    <section className="flex flex-col gap-3">
      <PageHeader icon={GlypheSuivi} title={t.suiviTitre} />
      <EtatListe etat={etat} vide={lignes.length === 0}>
        {lignes.map((ligne) => (
          <CarteSuivi key={ligne.suivi.id} ligne={ligne} modele={modeles?.get(ligne.suivi.templateId ?? '')} />
        ))}
      </EtatListe>
    </section>
  );
}

function CarteSuivi({ ligne, modele }: { ligne: TrackingListRow; modele: TrackingTemplate | undefined }) {
  // `cours` may be missing: the title then takes a general word and the day the record was
  // created, and the teacher's name a general word too.
  const { suivi, cours } = ligne;
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const [ouvert, setOuvert] = useState(false);
  const [lu, setLu] = useState(false);
  // The loaded row still says unread after the card was opened, so `lu` remembers it on this side.
  const nouveau = !suivi.isRead && !lu;

  // Closing stores nothing, and neither does opening again, since `lu` has made `nouveau` false by
  // then.
  function basculer(ouvre: boolean) {
    setOuvert(ouvre);
    if (!ouvre || !nouveau) return;
    // Set before the request, whose answer isn't awaited, so the badge goes at once.
    setLu(true);
    void markTrackingRead(suivi.id);
  }

  // The details are built only while the card is open, which spares a long list the work for every
  // closed one.
  return (
    <div className={`${carte} overflow-hidden`}>
      <Repliable
        groupe="suivis"
        titre={
          <span role="heading" aria-level={2}>
            <Suite
              parties={[matiere(cours?.subject) || t.cours, formatDateLongue(cours?.date ?? suivi.createdAt, langue)]}
            />
          </span>
        }
        sousTitre={
          <span className="flex flex-wrap items-center gap-x-3">
            <bdi>{cours?.teacherName || t.professeur}</bdi>
            {nouveau && <Badge color="warning">{t.nouveau}</Badge>}
          </span>
        }
        basculer={basculer}
      >
        {ouvert && (
          <div className="-mx-4 border-t border-line px-4 pt-4">
            <TrackingView suivi={suivi} modele={modele} />
          </div>
        )}
      </Repliable>
    </div>
  );
}
