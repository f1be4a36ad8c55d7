import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { TexteLibre } from '../../ui/isolated';
import { tournerFleches } from './passage';

/** What was written with a template, or of a reading programme: each value under its caption. */
export function TrackingValues({ valeurs }: { valeurs: readonly (readonly [string, string])[] }) {
  const langue = useLangueAppli();
  return (
    <dl className="flex flex-col gap-2">
      {valeurs.map(([libelle, valeur]) => (
        <div key={libelle}>
          <dt className="text-sm text-muted">{libelle}</dt>
          <dd className="whitespace-pre-line">
            <TexteLibre>{tournerFleches(valeur, langue)}</TexteLibre>
          </dd>
        </div>
      ))}
    </dl>
  );
}
