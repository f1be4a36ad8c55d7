/*
 * Shows one record to a family: a structured one goes to StructuredTracking, any other becomes
 * familyLines' pairs, below a sentence if the teacher was late.
 */
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { teacherPunctuality } from '../history/tracking-history';
import { isTrackingV2 } from '../records/tracking-record';
import type { DailyTracking } from '../records/tracking-service';
import type { TrackingTemplate } from '../records/tracking-template';
import { familyLines } from './family-lines';
import { StructuredTracking } from './structured-tracking';
import { TrackingValues } from './tracking-values';

/** What the teacher wrote of a lesson, in the family's language; `modele` is the template that it was written with. */
export function TrackingView({ suivi, modele }: { suivi: DailyTracking; modele: TrackingTemplate | undefined }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const { data } = suivi;
  // The check also narrows the type of `data` to what StructuredTracking takes.
  if (isTrackingV2(data)) {
    return <StructuredTracking suivi={data} rien={t.rienNote} mention={({ libelle }) => <b>{libelle}</b>} />;
  }

  // Lateness is stored under keys that begin with "_", which familyLines never lists, so it can't
  // show twice.
  const ponctualite = teacherPunctuality(data);
  // Being on time isn't mentioned: such a record without values still reads as having nothing
  // noted.
  const retard = ponctualite.etat === 'retard';
  const valeurs = familyLines(data, modele, langue);
  return (
    <div className="flex flex-col gap-2">
      {retard && <p className="text-muted">{t.profEnRetard(ponctualite.minutes)}</p>}
      {valeurs.length > 0 && <TrackingValues valeurs={valeurs} />}
      {valeurs.length === 0 && !retard && <p className="text-muted">{t.rienNote}</p>}
    </div>
  );
}
