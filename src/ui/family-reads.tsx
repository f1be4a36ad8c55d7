import { useActsForChild } from '../core/parents/acting-for';
import { fiveLangs } from '../l10n/langue';
import { useLangueAppli } from '../l10n/shell/langue-appli';

const LU_EN_FAMILLE = fiveLangs(
  'Votre enfant et ses autres parents peuvent lire ce que vous écrivez ici.',
  'Your child and your child’s other parents can read what you write here.',
  'يستطيع طفلك وأولياء أمره الآخرون قراءة ما تكتبه هنا.',
  'Ваш ребёнок и другие его родители могут прочитать то, что вы здесь пишете.',
  'Tu hijo o hija y sus otros padres pueden leer lo que escribes aquí.',
);

/**
 * Above what is written to the office in a student's name: what a parent writes for a child, the family reads. Whoever
 * writes for themselves sees nothing.
 */
export function LuEnFamille({ eleve, id }: { eleve: string; id?: string }) {
  const langue = useLangueAppli();
  return (
    useActsForChild(eleve) && (
      <p id={id} className="w-full text-sm text-amber-ink">
        {LU_EN_FAMILLE[langue]}
      </p>
    )
  );
}
