import { Badge } from '../../ui/badge';
import { StructuredTracking } from '../list/structured-tracking';
import { trackingLabel } from '../records/tracking-labels';
import type { TrackingV2 } from '../records/tracking-record';

const COULEURS: Partial<Record<string, Parameters<typeof Badge>[0]['color']>> = {
  excellent: 'success',
  very_good: 'success',
  good: 'blue',
  average: 'warning',
  insufficient: 'danger',
};

/** What a structured record says, as teachers read it. */
export function SuiviLectureResume({ suivi, lang = 'fr' }: { suivi: TrackingV2; lang?: string }) {
  return (
    <div lang={lang} dir={lang === 'ar' ? 'rtl' : 'ltr'}>
      <StructuredTracking
        suivi={suivi}
        lang={lang}
        rien={trackingLabel('nothing', lang)}
        mention={({ cle, libelle }) => <Badge color={COULEURS[cle]}>{libelle}</Badge>}
      />
    </div>
  );
}
