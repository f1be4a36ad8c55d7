import { Camera, Images, type LucideIcon } from 'lucide-react';
import { hasArrived, readKeptForms } from '../../core/files/kept-pages';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useDonnees } from '../../ui/use-donnees';
import { REPRENDRE } from './pages-texts';

/** In which forms pages wait on this device, for whoever took them. `relire` once such a form was closed. */
export function usePagesEnAttente() {
  const { donnees: formes, recharger: relire } = useDonnees(readKeptForms, []);
  /** By the form's name, and the times or ids of what has arrived. */
  const attend = (nom: string, remises: readonly string[] = []) => {
    const forme = formes?.get(nom);
    return forme !== undefined && !hasArrived(forme, remises);
  };
  return { formes, attend, relire };
}

interface MotProps {
  attendent: boolean;
  icone?: LucideIcon;
  children: string;
}

/** On a button that opens a form for pages: what it is for, or that some wait there. */
export function MotPages({ attendent, icone = Camera, children }: MotProps) {
  const langue = useLangueAppli();
  const Icone = attendent ? Images : icone;
  return (
    <>
      <Icone />
      {attendent ? REPRENDRE[langue] : children}
    </>
  );
}
