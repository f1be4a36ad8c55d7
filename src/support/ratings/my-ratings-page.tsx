/*
 * Shows a student the lessons that can still be rated, with the time left for each, and the
 * ratings already given. One fetch supplies both; the pending list is worked out from its lessons
 * and ratings and from the current time. Choosing a lesson puts it in state, which opens the
 * rating dialog, and closing the dialog clears that state and fetches again.
 */
import { Star } from 'lucide-react';
import { useState } from 'react';
import { dateFormat, formatMediumDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { SectionCard } from '../../ui/cards';
import { badge, boutonSecondPetit } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { useMaintenant } from '../../ui/use-maintenant';
import { CourseRatingDialog } from './course-rating-dialog';
import { DuCours, RefDeSession } from './lesson-line';
import { type CoursAvecRef, fetchMyRatings } from './my-ratings-service';
import { MY_RATINGS_TEXTS } from './my-ratings-texts';
import { MoyenneGenerale, RatingHistory } from './rating-history';
import { type CoursANoter, coursANoter, ratingDeadline } from './rating-window';

const formatEcheance = dateFormat({ day: '2-digit', month: 'long' });
/**
 * Adds the hour and minute to the day, for a deadline so near that the date alone isn't enough;
 * LigneANoter chooses between the two.
 */
const formatDernierJour = dateFormat({ day: '2-digit', month: 'long', hour: '2-digit', minute: '2-digit' });

/** The lessons that a student can still rate, and the ratings already given. */
export default pourEleves(function MyRatingsPage({ user }) {
  const t = MY_RATINGS_TEXTS[useLangueAppli()];
  const matiere = useSubjectLabel();
  // The current time goes into coursANoter, so the pending list depends on the clock as well as on
  // the fetched data.
  const maintenant = useMaintenant(60_000);
  const etat = useDonnees(() => fetchMyRatings(user.id), [user.id], ['course_ratings', 'courses']);
  const { focusId } = useFocusTarget(); // shown whatever was searched for
  // Holds the lesson itself and not its place in the list, so the dialog stays on it even when a
  // refresh takes that lesson off the pending list.
  const [choisi, choisir] = useState<CoursAvecRef | null>(null);
  // Until data has arrived the empty object leaves all three undefined, which the conditions below
  // read as "not loaded".
  const { cours, notes, donnes } = etat.donnees ?? {};
  // Undefined means not loaded yet, while an empty list means that nothing is left to rate; the
  // card shows the two differently. notes! relies on lessons and ratings coming from the same
  // answer.
  const aNoter = cours && coursANoter(cours, notes!, maintenant);

  // Runs after a cancelled dialog and after a successful rating alike, since the dialog calls
  // onClose in both cases. No onRated is needed for the list to refresh.
  function fermer() {
    choisir(null);
    void etat.recharger(); // another phone may have rated it, which the dialog then has said
  }

  // If an error comes while data is there, the error line stands above the lists. With an error
  // and no data, the pending card is left out and the history card shows just an average of null.
  // With neither, only the pending card appears, as loading. Its badge reads allRated at a count
  // of 0, because 0 is falsy. RatingHistory is keyed by focusId, so a new target builds it afresh
  // and its inner state starts over.
  return (
    <div className="flex flex-col gap-5">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={Star} />
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {(aNoter || !etat.erreur) && (
        <SectionCard
          title={t.pendingTitle}
          headerAccent={aNoter?.length ? 'amber' : 'neutral'}
          action={aNoter && <span className={`${badge} bg-surface`}>{aNoter.length || t.allRated}</span>}
          padded={!aNoter?.length}
        >
          {!aNoter && <Chargement />}
          {aNoter?.length === 0 && (
            <>
              <p>{t.none}</p>
              <p className="text-sm text-muted">{t.rateWithin7}</p>
            </>
          )}
          {aNoter && aNoter.length > 0 && (
            <ul className="divide-y divide-line">
              {aNoter.map((un) => (
                <LigneANoter key={un.cours.id} {...un} noter={() => choisir(un.cours)} />
              ))}
            </ul>
          )}
        </SectionCard>
      )}
      {(donnes || etat.erreur) && (
        <SectionCard
          title={t.historyTitle}
          action={!!donnes?.length && <span className={`${badge} bg-surface`}>{donnes.length}</span>}
          padded={false}
        >
          {donnes ? <RatingHistory key={focusId} avis={donnes} /> : <MoyenneGenerale moyenne={null} />}
        </SectionCard>
      )}
      {choisi && (
        <CourseRatingDialog
          courseId={choisi.id}
          studentId={user.id}
          teacherId={choisi.teacherId}
          teacherName={choisi.teacherName}
          courseDate={choisi.date}
          subject={matiere(choisi.subject)}
          onClose={fermer}
        />
      )}
    </div>
  );
});

/**
 * The days left and the urgency arrive already worked out with the lesson; the row only turns them
 * into wording and colour.
 */
function LigneANoter({ cours, joursRestants, urgent, noter }: CoursANoter<CoursAvecRef> & { noter: () => void }) {
  const langue = useLangueAppli();
  const t = MY_RATINGS_TEXTS[langue];
  // className is taken out to be merged with the row's own classes; left in the spread, it would
  // be overwritten by the className that follows.
  const { className, ...cible } = useFocusTarget().rowFocusProps(cours.id);
  const format = joursRestants === 1 ? formatDernierJour : formatEcheance; // "today" alone may be over in a minute
  // The formatters are given an ISO string, so the deadline passes through a Date first.
  const echeance = format(new Date(ratingDeadline(cours.date)).toISOString(), langue);
  // The visible word on the button is the same in each row, so its aria-label adds the teacher and
  // the date for screen readers to tell them apart.
  return (
    <li {...cible} className={`flex flex-wrap gap-3 px-4 py-3 ${className}`}>
      <div className="max-w-full flex-1 basis-28">
        <h3 className="font-semibold">
          <bdi>{cours.teacherName}</bdi>
        </h3>
        <DuCours cours={cours} />
        <p className={`mt-1 text-sm ${urgent ? 'font-semibold text-rose-ink' : 'text-amber-ink'}`}>
          {t.daysLeft(joursRestants)}{' '}
          <span className="inline-block">
            ({t.rateBefore} {echeance})
          </span>
        </p>
        <RefDeSession cours={cours} />
      </div>
      <button
        type="button"
        onClick={noter}
        aria-label={`${t.rate} — ${cours.teacherName}, ${formatMediumDate(cours.date, langue)}`}
        className={`${boutonSecondPetit} self-start`}
      >
        <Star className="size-4" />
        {t.rate}
      </button>
    </li>
  );
}
