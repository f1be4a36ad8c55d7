/*
 * Shows the reviews twice over: as a mean for each criterion across all of them, then one by one
 * in pages of ten. `Criteres` draws both, and is handed a function that gives the value for a
 * criterion. As the reviews carry no name or date, each is called by a number instead.
 */
import { Star } from 'lucide-react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { CRITERES_NOTATION } from '../../support/ratings/course-rating-service';
import { moyenneAvis, noteAvis } from '../../support/ratings/rating-marks';
import { Dialogue } from '../../ui/dialog';
import { EmptyState } from '../../ui/empty-state';
import { EtatListe } from '../../ui/list-state';
import { Pagination, usePagination } from '../../ui/pagination';
import { EtoilesNote } from '../../ui/stars';
import { useDonnees } from '../../ui/use-donnees';
import { TEXTES_DETAIL_NOTES } from './rating-texts';
import { fetchReviews } from './teacher-rating-service';

/** Each has five rows of stars. */
const PAR_PAGE = 10;

interface Props {
  teacherId: string;
  onClose: () => void;
}

/** A teacher's ratings by criterion, and one by one without a name. */
export default function DetailNotesProfesseur({ teacherId, onClose }: Props) {
  const t = textPicker(TEXTES_DETAIL_NOTES, useLangueAppli());
  // `fetchReviews` takes no argument and answers for whoever is signed in. `teacherId` is only a
  // dependency of the read, so another id would not bring another teacher's reviews.
  const etat = useDonnees(fetchReviews, [teacherId], ['course_ratings']);
  const reviews = etat.donnees ?? [];
  const pages = usePagination(reviews, PAR_PAGE);
  // How many reviews the earlier pages hold. With 23 reviews, page 2 has 10 before it and starts
  // with number 23 - 10 - 0 = 13; the oldest is number 1. A review thus keeps its number when
  // newer ones arrive.
  const before = (pages.page - 1) * pages.perPage;
  // The means are reckoned only when `Criteres` renders. The `!` after `moyenneAvis` relies on
  // this: with no reviews, `vide` is there to stand in its place.
  return (
    <Dialogue titre={t.titre} sousTitre={t.sousTitre} fermer={onClose}>
      <EtatListe etat={etat} vide={reviews.length === 0 && <EmptyState dansUneCarte icon={Star} title={t.aucun} />}>
        <h3 className="font-semibold">{t.moyennes}</h3>
        <Criteres taille="size-5" valeur={(critere) => moyenneAvis(reviews.map((avis) => avis[critere]))!.toFixed(1)} />
        <h3 className="mt-5 font-semibold">{t.liste(reviews.length)}</h3>
        <ul className="divide-y divide-line">
          {pages.slice.map((avis, rank) => (
            <li key={avis.id} className="py-3">
              <h4 className="flex items-center gap-2 font-semibold">
                <span className="flex-1">{t.avis(reviews.length - before - rank)}</span>
                <EtoilesNote note={noteAvis(avis)} muettes />
                <bdi>{noteAvis(avis).toFixed(1)}</bdi>
              </h4>
              <Criteres taille="size-4" valeur={(critere) => avis[critere]} />
            </li>
          ))}
        </ul>
        {pages.totalPages > 1 && <Pagination {...pages} compact onPageChange={pages.setPage} />}
      </EtatListe>
    </Dialogue>
  );
}

interface CriteresProps {
  taille: string;
  /**
   * Text is allowed so that a mean keeps its decimal: "4.0" would print as "4" if it were a
   * number. `Number` turns it back for the stars.
   */
  valeur: (critere: (typeof CRITERES_NOTATION)[number]) => number | string;
}

function Criteres({ taille, valeur }: CriteresProps) {
  const t = textPicker(TEXTES_DETAIL_NOTES, useLangueAppli());
  return (
    <dl className="text-sm">
      {CRITERES_NOTATION.map((critere) => (
        <div key={critere} className="flex items-center gap-2 py-1">
          <dt className="flex-1 text-muted">{t[critere]}</dt>
          <dd className="flex items-center gap-2">
            <EtoilesNote note={Number(valeur(critere))} taille={taille} muettes />
            <bdi>{valeur(critere)}</bdi>
          </dd>
        </div>
      ))}
    </dl>
  );
}
