import { formatFullDate } from '../../l10n/dates';
import { fiveLangs } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { ChoixDecrits } from '../../ui/choice';
import { TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import type { EtatDonnees } from '../../ui/use-donnees';
import type { StudentHomework } from '../records/homework';
import { titreDevoir, titreLisible } from '../records/titles';

const QUEL = fiveLangs(
  'Pour quel examen ?',
  'For which exam?',
  'لأيّ امتحان؟',
  'Для какого экзамена?',
  '¿Para qué examen?',
);
const UN_AUTRE = fiveLangs('Un autre examen', 'Another exam', 'امتحان آخر', 'Другой экзамен', 'Otro examen');
const AUTRE = 'autre';

/** The exam itself, for it no longer waits once a try has arrived; null until one is chosen. */
export type ExamenChoisi = StudentHomework | typeof AUTRE | null;

/** As it stands now: a form waits for days, and the exam may have another teacher since. */
export function examenNomme(choisi: ExamenChoisi, examens: readonly StudentHomework[]): StudentHomework | null {
  if (!choisi || choisi === AUTRE) return null;
  return examens.find(({ id }) => id === choisi.id) ?? choisi;
}

/** For which of the exams that wait the pages of a sheet are. Where none does, nothing is asked. */
export function useExamenNomme({ donnees, erreur }: ExamensAttendus, choisi: ExamenChoisi) {
  const langue = useLangueAppli();
  const { chargement, pasDeReseau } = useTextesAppli();
  const texte = donnees ? QUEL[langue] : erreur ? pasDeReseau : chargement;
  return {
    nomme: examenNomme(choisi, donnees ?? []),
    /** See `FeuilleDePages`. */
    manque: choisi || donnees?.length === 0 ? null : { texte, champ: 'examen' },
  };
}

export type ExamensAttendus = Pick<EtatDonnees<readonly StudentHomework[]>, 'donnees' | 'erreur'>;

interface Props {
  examens: ExamensAttendus;
  choisi: ExamenChoisi;
  choisir: (examen: ExamenChoisi) => void;
}

/** Nothing is chosen in advance: a wrong guess would close the wrong exam. */
export function QuelExamen({ examens: { donnees }, choisi, choisir }: Props) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const nomme = examenNomme(choisi, donnees ?? []);
  const attendus = donnees ?? [];
  const examens = nomme && !attendus.includes(nomme) ? [nomme, ...attendus] : attendus;
  if (examens.length === 0) return null;
  const options = examens.map((examen) => {
    const titre = titreDevoir(examen, langue);
    const sujet = titreLisible(examen.bookTitle, langue); // the same half may be set with another paper, too
    return {
      valeur: examen.id,
      texte: (
        <>
          <b className="block">
            <TexteLibre>{titre}</TexteLibre>
          </b>
          <Suite
            className="text-sm"
            parties={[
              matiere(examen.subject),
              formatFullDate(examen.courseAt, langue),
              sujet && sujet !== titre && <bdi>{sujet}</bdi>,
            ]}
          />
        </>
      ),
    };
  });
  return (
    <ChoixDecrits
      name="examen"
      libelle={QUEL[langue]}
      options={[...options, { valeur: AUTRE, texte: <b>{UN_AUTRE[langue]}</b> }]}
      valeur={nomme?.id ?? (choisi && AUTRE)}
      changer={(valeur) => choisir(examens.find(({ id }) => id === valeur) ?? AUTRE)}
    />
  );
}
