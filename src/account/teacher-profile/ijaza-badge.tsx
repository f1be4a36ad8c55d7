/*
 * Shows a teacher's licence as one badge per recitation with an optional note, and renders nothing
 * when no recitation is listed.
 */
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { hasIjaza, riwayaLabel, type Ijaza } from './ijaza';
import { TEACHER_PROFILE_TEXTS } from './teacher-profile-texts';

/** The recitations that a teacher is licensed to teach. */
export function IjazaBadge({ ijaza }: { ijaza: Ijaza | null }) {
  // Called before the early return, since React needs the same hooks in the same order on every
  // render.
  const langue = useLangueAppli();
  // A licence that holds only a note is hidden too. Past this line the type is narrowed to a
  // licence that is not null.
  if (!hasIjaza(ijaza)) return null;
  const t = textPicker(TEACHER_PROFILE_TEXTS, langue);
  return (
    <div className="flex flex-col gap-2 border-t border-line pt-3">
      <h3 className="font-semibold">{t.ijaza}</h3>
      <p className="text-sm text-muted">{t.riwayat}</p>
      <p className="flex flex-wrap gap-2">
        {ijaza.riwayat.map((key) => (
          <Badge key={key} color="gold">
            <bdi>{riwayaLabel(key, langue)}</bdi>
          </Badge>
        ))}
      </p>
      {ijaza.note && (
        <p className="text-sm text-muted">
          <bdi>{ijaza.note}</bdi>
        </p>
      )}
    </div>
  );
}
