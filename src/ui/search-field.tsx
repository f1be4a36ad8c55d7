import { Search } from 'lucide-react';
import { useEffect, type ComponentProps } from 'react';
import { compterAr, compterRu, s } from '../l10n/counts';
import type { Langue } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';
import { annoncer } from './announce';
import { Champ } from './field';

const TROUVES: Record<Langue, (nombre: number) => string> = {
  fr: (n) => (n ? `${n} résultat${s(n)}` : 'Aucun résultat'),
  en: (n) => (n ? `${n} result${s(n)}` : 'No results'),
  ar: (n) => (n ? compterAr(n, 'نتيجة واحدة', 'نتيجتان', 'نتائج', 'نتيجة') : 'لا توجد نتائج'),
  ru: (n) => (n ? compterRu(n, 'результат', 'результата', 'результатов') : 'Ничего не найдено'),
  es: (n) => (n ? `${n} resultado${s(n)}` : 'Sin resultados'),
};
/** Who types has stopped by then. */
const PAUSE_MS = 1_000;

interface Props extends ComponentProps<typeof Champ> {
  /** How many the list has now, null while it isn't read: it is read out, for who can't see the list. */
  trouves: number | null;
}

/** Looks things up in the list below it. */
export function ChampRecherche({ trouves, ...props }: Props) {
  const { value } = props;
  const langue = useLangueAppli();
  const dit = trouves === null ? null : TROUVES[langue](trouves);
  useEffect(() => {
    if (!value || !dit) return;
    const minuteur = setTimeout(() => annoncer(dit), PAUSE_MS);
    return () => clearTimeout(minuteur);
  }, [value, dit]);
  return <Champ {...props} type="search" libelleCache placeholder={props.libelle} avant={<Search />} />;
}
