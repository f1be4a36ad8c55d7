/*
 * Draws one stored record: the lines of a reading programme, the values of a template's record, or
 * a badge for the teacher's punctuality. The first two turn the data into pairs of caption and
 * value and hand them to TrackingValues, with a muted sentence when nothing is left to show. None
 * of it holds state; what it draws follows from `data` and, outside template records, the app's
 * language.
 */
import { textPicker } from '../../l10n/langue';
import { EnLangue } from '../../l10n/shell/en-langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { TrackingValues } from '../list/tracking-values';
import { formatTrackingValue, legacyTrackingEntries, trackingFieldLabel } from '../records/legacy-tracking';
import type { TrackingData } from '../records/tracking-record';
import type { TrackingTemplate } from '../records/tracking-template';
import { isUnticked, readingLines } from './reading-lines';
import { teacherPunctuality } from './tracking-history';
import { TRACKING_HISTORY_TEXTS } from './tracking-history-texts';

/** A record of pages read in a programme's books. */
export function ReadingProgrammeDetails({ data }: { data: TrackingData }) {
  const langue = useLangueAppli();
  const t = textPicker(TRACKING_HISTORY_TEXTS, langue);
  const lignes = readingLines(data, langue);
  // Either the trimmed text or a falsy value: an instruction goes with the homework, so unticking
  // that part hides it too. A text of spaces trims to "" and counts as absent, both here and for
  // the amber box.
  const consigne = !isUnticked(data, 'homework') && typeof data.consigne_ar === 'string' && data.consigne_ar.trim();
  if (lignes.length === 0 && !consigne) return <p className="text-muted">{t.aucunDetail}</p>;
  return (
    <>
      <TrackingValues valeurs={lignes.map(({ libelle, valeur }) => [libelle, valeur])} />
      {consigne && (
        <div className="rounded-control bg-amber-soft p-3">
          <p className="text-sm text-amber-ink">{t.consigne}</p>
          <p lang="ar" dir="rtl" className="whitespace-pre-line">
            {consigne}
          </p>
        </div>
      )}
    </>
  );
}

/** A record written with one of the office's templates: in French, whoever reads it. */
export function LegacyTrackingDetails({ data, template }: { data: TrackingData; template?: TrackingTemplate }) {
  // Without a template the captions come from the keys themselves. The literal "fr" has to agree
  // with the `lang` and `dir` of the wrapper below.
  const valeurs = legacyTrackingEntries(data).map(
    ([cle, valeur]) =>
      [trackingFieldLabel(cle, template, 'fr'), formatTrackingValue(cle, valeur, template, 'fr')] as const,
  );
  return (
    <div lang="fr" dir="ltr">
      {valeurs.length > 0 ? (
        <EnLangue langue="fr">
          <TrackingValues valeurs={valeurs} />
        </EnLangue>
      ) : (
        <p className="text-muted">{TRACKING_HISTORY_TEXTS.fr.aucunDetail}</p>
      )}
    </div>
  );
}

export function PunctualityPill({ data }: { data: TrackingData }) {
  const t = textPicker(TRACKING_HISTORY_TEXTS, useLangueAppli());
  const ponctualite = teacherPunctuality(data);
  // Lateness is tested first because only that variant of Ponctualite carries `minutes`. A record
  // with neither true nor false stored ends at the badge without a colour.
  if (ponctualite.etat === 'retard') return <Badge color="danger">{t.enRetard(ponctualite.minutes)}</Badge>;
  return ponctualite.etat === 'heure' ? <Badge color="success">{t.aLHeure}</Badge> : <Badge>{t.inconnu}</Badge>;
}
