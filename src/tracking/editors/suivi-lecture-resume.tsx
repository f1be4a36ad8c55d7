/*
 * Renders a structured record through `StructuredTracking` in the app's language, with a fallback
 * text and a badge for the mentions.
 */
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { StructuredTracking } from '../list/structured-tracking';
import { trackingLabel } from '../records/tracking-labels';
import type { TrackingV2 } from '../records/tracking-record';

/**
 * Looked up by a mention's `cle`. A key without an entry passes undefined as the colour, and its
 * label still shows.
 */
const COULEURS: Partial<Record<string, Parameters<typeof Badge>[0]['color']>> = {
  excellent: 'success',
  very_good: 'success',
  good: 'blue',
  average: 'warning',
  insufficient: 'danger',
};

/** What a structured record says, as teachers read it. */
export function SuiviLectureResume({ suivi }: { suivi: TrackingV2 }) {
  const langue = useLangueAppli();
  return (
    <div lang={langue} dir={langue === 'ar' ? 'rtl' : 'ltr'}>
      <StructuredTracking
        suivi={suivi}
        rien={trackingLabel('nothing', langue)}
        mention={({ cle, libelle }) => <Badge color={COULEURS[cle]}>{libelle}</Badge>}
      />
    </div>
  );
}
