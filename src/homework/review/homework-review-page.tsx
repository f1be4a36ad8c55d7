/*
 * Shows a teacher the handed-in work, one block per student, with a filter bar, paging and a
 * dialog for the chosen work. The loaded list is the single source: the filtered groups, the page
 * slice, the focus target and the open work are derived from it on each render. The bar holds no
 * filters of its own but sends partial changes up, and the page merges them. Opening or reviewing
 * a work hands back a whole list with that one row swapped, so list and dialog change together.
 */
import { Inbox, X } from 'lucide-react';
import { useEffect, useState, type ReactNode } from 'react';
import { trueNow } from '../../core/time/true-time';
import { fuseauAppareil } from '../../core/timezone/display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte, carte, champ, puce } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Champ } from '../../ui/field';
import { GlypheDevoir } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Pagination, PER_PAGE_OPTIONS, usePagination } from '../../ui/pagination';
import { ChampRecherche } from '../../ui/search-field';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { EnvoyerFichierEleve } from '../giving/send-files';
import { fetchTeacherReceivedHomeworks, markHomeworkSubmissionRead } from './homework-review-service';
import { type Filtres, filtrer, parEleve, type ReceivedHomework, SANS_FILTRE } from './received-homework';
import { ReviewDialog } from './review-dialog';
import { REVIEW_TEXTS } from './review-texts';
import { StudentWorks } from './student-works';

/** All that students have handed in to a teacher, student by student. */
export default pourProfs(function HomeworkReviewPage({ user }) {
  const t = textPicker(REVIEW_TEXTS, useLangueAppli());
  const etat = useDonnees(
    () => fetchTeacherReceivedHomeworks(user.id),
    [user.id],
    ['book_homework_submissions', 'book_homeworks', 'corrected_exams'],
  );
  // Empty both while loading and when nothing was handed in; where the difference counts,
  // etat.donnees itself is asked.
  const travaux = etat.donnees ?? [];
  const [filtres, setFiltres] = useState(SANS_FILTRE);
  // Filtering comes before grouping, so paging and the number found count students with matching
  // work, not pieces of work.
  const groupes = parEleve(filtrer(travaux, filtres, fuseauAppareil()));
  // Only the id is kept, so the dialog gets the current row after each change or reload instead of
  // a copy from the time of the click.
  const [ouvert, setOuvert] = useState<string | null>(null);
  // Looked up in the unfiltered list: a filter that hides the work doesn't close its dialog.
  const travail = travaux.find(({ submissionId }) => submissionId === ouvert);

  const { focusId, isFocused, focusProps } = useFocusTarget();
  // The focus target may name a hand-in or its homework, so both ids are tried.
  const vise = travaux.find(({ submissionId, homeworkId }) => isFocused(submissionId) || isFocused(homeworkId));
  // Counted from 0 among the groups of the unfiltered list, and -1 without a target. It fits the
  // pager's groups only while no filter is set, which the effect below sees to.
  const rangVise = vise ? parEleve(travaux).findIndex(({ studentId }) => studentId === vise.studentId) : -1;
  const { slice, setPage, ...pages } = usePagination(groupes, PER_PAGE_OPTIONS[0], rangVise);
  useEffect(() => {
    // A filter left on could hide the student aimed at or shift the rank, so it goes as soon as
    // there is a target.
    if (rangVise >= 0) setFiltres(SANS_FILTRE);
  }, [rangVise]);

  // Swaps one row by its submissionId and passes on the whole list; the other rows keep their
  // identity and order.
  function changer(change: ReceivedHomework) {
    etat.anticiper(travaux.map((autre) => (autre.submissionId === change.submissionId ? change : autre)));
  }
  function ouvrir(choisi: ReceivedHomework) {
    setOuvert(choisi.submissionId);
    // A work already read keeps its time and causes no write.
    if (choisi.readAt) return;
    changer({ ...choisi, readAt: new Date(trueNow()).toISOString() });
    // Not awaited: the dialog opens at once and the outcome isn't looked at here. The time set
    // above is only for the screen, as the service works out the stored one itself.
    void markHomeworkSubmissionRead(choisi, user.id);
  }

  return (
    <div className="flex flex-col gap-4">
      <PageHeader
        kicker={t.kicker}
        title={t.title}
        subtitle={t.subtitle}
        icon={GlypheDevoir}
        actions={<EnvoyerFichierEleve teacherId={user.id} />}
      />
      <BarreDeFiltres
        filtres={filtres}
        trouves={etat.donnees && groupes.length}
        changer={(change) => {
          setFiltres({ ...filtres, ...change });
          // A narrower filter may leave fewer pages than the one being shown.
          setPage(1);
        }}
      />
      <EtatListe
        etat={etat}
        vide={groupes.length === 0 && <EmptyState icon={Inbox} title={travaux.length > 0 ? t.aucunEleve : t.empty} />}
      >
        <div className={`${carte} divide-y divide-line overflow-hidden`}>
          {slice.map((groupe) => (
            <StudentWorks
              key={groupe.studentId}
              groupe={groupe}
              vise={vise}
              marque={focusProps(focusId)}
              ouvrir={ouvrir}
            />
          ))}
        </div>
        {groupes.length > PER_PAGE_OPTIONS[0]! && (
          <Pagination {...pages} onPageChange={setPage} onPerPageChange={pages.setPerPage} />
        )}
      </EtatListe>
      {travail && (
        <ReviewDialog
          key={travail.submissionId}
          travail={travail}
          teacher={user}
          changer={changer}
          recharger={etat.recharger}
          fermer={() => setOuvert(null)}
        />
      )}
    </div>
  );
});

interface BarreProps {
  filtres: Filtres;
  /**
   * Students found; null until the list has loaded, so that loading doesn't read as 0.
   */
  trouves: number | null;
  /**
   * Takes only the fields that change; those left out keep their value.
   */
  changer: (change: Partial<Filtres>) => void;
}

function BarreDeFiltres({ filtres, trouves, changer }: BarreProps) {
  const t = textPicker(REVIEW_TEXTS, useLangueAppli());
  // Whether the date fields were asked for. They also show while either date is set, so an active
  // date filter stays in sight.
  const [dates, setDates] = useState(false);

  /** One of two that exclude each other; a second tap takes it back. */
  const choix = <C extends 'etat' | 'genre'>(cle: C, valeur: Filtres[C], texte: ReactNode) => (
    <button
      type="button"
      aria-pressed={filtres[cle] === valeur}
      onClick={() => changer({ [cle]: filtres[cle] === valeur ? null : valeur })}
      className={puce}
    >
      {texte}
    </button>
  );
  return (
    <div className="flex flex-col gap-2">
      <div className="flex flex-wrap gap-2">
        <ChampRecherche
          trouves={trouves}
          libelle={t.chercher}
          value={filtres.recherche}
          onChange={(e) => changer({ recherche: e.target.value })}
          className="flex-1 basis-40"
        />
        <div className="shrink-0">
          <button type="button" aria-expanded={dates} onClick={() => setDates(!dates)} className={champ}>
            {t.du} – {t.au}
          </button>
        </div>
      </div>
      {(dates || filtres.du || filtres.au) && (
        <div className="flex flex-wrap items-end gap-2">
          {(['du', 'au'] as const).map((borne) => (
            <Champ
              key={borne}
              type="date"
              libelle={t[borne]}
              value={filtres[borne]}
              onChange={(e) => changer({ [borne]: e.target.value })}
              className="flex-1 basis-36"
            />
          ))}
          <button
            type="button"
            onClick={() => {
              // Both steps are needed to hide the row, since it stays as long as it was asked for
              // or a date is set.
              setDates(false);
              changer({ du: '', au: '' });
            }}
            className={boutonTexte}
          >
            <X />
            {t.effacer}
          </button>
        </div>
      )}
      <div className="flex flex-wrap gap-2">
        {choix('etat', 'pending', t.aCorriger)}
        {choix('etat', 'done', t.corrected)}
        {choix('genre', 'devoir', t.kindHomework)}
        {choix('genre', 'examen', t.kindExam)}
      </div>
    </div>
  );
}
