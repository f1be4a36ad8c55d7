import { Search } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Champ } from './field';

/** Looks things up in the list below it. */
export function ChampRecherche(props: ComponentProps<typeof Champ>) {
  return <Champ {...props} type="search" libelleCache placeholder={props.libelle} avant={<Search />} />;
}
