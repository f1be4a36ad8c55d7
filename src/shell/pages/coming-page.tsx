/*
 * Draws a header with the page's own picture and menu label, and a line saying that it is not in
 * the app yet.
 */
import { fiveLangs } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { PageHeader } from '../../ui/page-header';
import { APPARENCE_TUILES, menuLabelFor, type CheminDeMenu } from '../home/menus';

const PAS_ENCORE = fiveLangs(
  "Cette page n'est pas encore dans l'application.",
  'This page is not in the app yet.',
  'هذه الصفحة غير متاحة في التطبيق بعد.',
  'Этой страницы пока нет в приложении.',
  'Esta página todavía no está en la aplicación.',
);

/** Stands where a page will be. */
export function PageAVenir({ chemin }: { chemin: CheminDeMenu }) {
  const langue = useLangueAppli();
  // The picture needs no check, because the path type is the key type of the table. The label
  // lookup accepts any string and may give null, hence the empty title.
  return (
    <PageHeader
      icon={APPARENCE_TUILES[chemin].image}
      title={menuLabelFor(chemin, langue) ?? ''}
      subtitle={PAS_ENCORE[langue]}
    />
  );
}
