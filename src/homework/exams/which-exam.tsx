import { formatFullDate } from '../../l10n/dates';
import { fiveLangs } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { ChoixDecrits } from '../../ui/choice';
import { TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import type { StudentHomework } from '../records/homework';
import { titreDevoir } from '../records/titles';

export const QUEL_EXAMEN = fiveLangs(
  'Pour quel examen ?',
  'For which exam?',
  'لأيّ امتحان؟',
  'Для какого экзамена?',
  '¿Para qué examen?',
);
const UN_AUTRE = fiveLangs('Un autre examen', 'Another exam', 'امتحان آخر', 'Другой экзамен', 'Otro examen');
const AUTRE = 'autre';

/** The exam itself, for it no longer waits once a try has arrived; null until one is chosen. */
export type ExamenNomme = StudentHomework | typeof AUTRE | null;

/** The exam that was chosen, as it stands now: a form waits for days, and the exam may have another teacher since. */
export function examenNomme(choisi: ExamenNomme, examens: readonly StudentHomework[]): StudentHomework | null {
  if (!choisi || choisi === AUTRE) return null;
  return examens.find(({ id }) => id === choisi.id) ?? choisi;
}

interface Props {
  /** Those that wait. */
  examens: readonly StudentHomework[];
  choisi: ExamenNomme;
  choisir: (examen: ExamenNomme) => void;
}

/** Which exam the pages are for. Nothing is chosen in advance: a wrong guess would close the wrong one. */
export function QuelExamen({ examens, choisi, choisir }: Props) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const nomme = examenNomme(choisi, examens);
  const nommables = nomme && !examens.includes(nomme) ? [nomme, ...examens] : examens;
  const options = nommables.map((examen) => ({
    valeur: examen.id,
    texte: (
      <>
        <b className="block">
          <TexteLibre>{titreDevoir(examen, langue)}</TexteLibre>
        </b>
        <Suite className="text-sm" parties={[matiere(examen.subject), formatFullDate(examen.courseAt, langue)]} />
      </>
    ),
  }));
  return (
    <ChoixDecrits
      name="examen"
      libelle={QUEL_EXAMEN[langue]}
      options={[...options, { valeur: AUTRE, texte: UN_AUTRE[langue] }]}
      valeur={nomme?.id ?? (choisi && AUTRE)}
      changer={(valeur) => choisir(nommables.find(({ id }) => id === valeur) ?? AUTRE)}
    />
  );
}
