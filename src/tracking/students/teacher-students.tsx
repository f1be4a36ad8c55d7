/*
 * Loads a teacher's students with their weekly hours, keeps the active ones, filters them by the
 * search and shows a page of them as rows. The ouvert state lays the sheet over the list; a row's
 * button sets it, or a link that names an evaluation. The id in the link is used in two ways:
 * compared with the students to find a row, and read as an evaluation to open its marks.
 */
import { Users } from 'lucide-react';
import { Suspense, useEffect, useState } from 'react';
import { Failed } from '../../core/client/failure';
import { fetchNames } from '../../core/people/fetch-names';
import { nomDe } from '../../core/people/full-name';
import { REALTIME_TABLES_STUDENTS } from '../../core/realtime/realtime-tables';
import { fetchStudentsAndHours } from '../../core/sessions/sessions-service';
import { matchesSearch } from '../../core/text/search-match';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { fetchEvaluation } from '../../programme/grades/evaluations-service';
import { KpiCard, SectionCard } from '../../ui/cards';
import { Dialogue } from '../../ui/dialog';
import { EmptyState } from '../../ui/empty-state';
import { GlyphePersonnes } from '../../ui/glyphs';
import { Chargement, LigneErreur, PartieAttendue } from '../../ui/list-state';
import { surDemande } from '../../ui/on-demand';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Pagination, PER_PAGE_OPTIONS, usePagination } from '../../ui/pagination';
import { ChampRecherche } from '../../ui/search-field';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget, useOuvrirUneFois } from '../../ui/use-focus-target';
import { StudentRow, type VoletEleve } from './student-row';
import { TEACHER_STUDENTS_TEXTS } from './teacher-students-texts';

/**
 * Spread as it is into StudentSheet, so the field names must match that component's props.
 */
interface Ouvert {
  eleve: { id: string; nom: string };
  quoi: VoletEleve;
  /**
   * Set when a link led to the mark; a row's button leaves it out.
   */
  noteVisee?: string;
}

/** The marks with the one that a link names; null where it names none. */
async function chargerNoteVisee(id: string | null): Promise<Ouvert | null> {
  // Without an id no request is made. A failed answer is thrown, so that useDonnees reports it and
  // the page offers a retry, while an answer without data counts as nothing to open.
  const lue = id ? await fetchEvaluation(id) : null;
  if (lue && !lue.success) throw new Failed(lue);
  if (!lue?.data) return null;
  // The student is taken from the evaluation and not from the loaded list, so the sheet can open
  // before the list has arrived. A name that is not found leaves the title empty.
  const { studentId } = lue.data;
  const nom = (await fetchNames([studentId])).get(studentId) ?? '';
  return { eleve: { id: studentId, nom }, quoi: 'notes', noteVisee: lue.data.id };
}

/**
 * The dynamic import keeps the dialogs out of this page's first load; the Suspense below shows a
 * frame with the same title until they arrive.
 */
const StudentSheet = surDemande(() => import('./student-sheet'));

/** A teacher's students, with what was written of their lessons, their books and their marks. */
export default pourProfs(function TeacherStudents({ user }) {
  const { t } = useLang();
  const textes = textPicker(TEACHER_STUDENTS_TEXTS, useLangueAppli());
  const matiere = useSubjectLabel();
  const { donnees, erreur, recharger } = useDonnees(
    () => fetchStudentsAndHours(user.id),
    [user.id],
    REALTIME_TABLES_STUDENTS,
  );
  const [recherche, setRecherche] = useState('');
  const [ouvert, setOuvert] = useState<Ouvert | null>(null);

  // Before the data arrives this is an empty list, which keeps the search and the paging below
  // free of null checks.
  const actifs = (donnees?.students ?? []).filter(({ status }) => status === 'active');
  const trouves = actifs.filter(({ firstName, lastName, email, subjects }) =>
    // A subject is found by its stored name and by the one that is shown.
    matchesSearch(recherche, [firstName, lastName, email, ...subjects, ...subjects.map(matiere)]),
  );

  useEffect(() => {
    // The second counts from mounting; leaving the page sooner clears the timer and nothing is
    // loaded ahead.
    const minuteur = setTimeout(StudentSheet.precharger, 1000); // once the list stands
    return () => clearTimeout(minuteur);
  }, []);

  const { focusId, focusProps } = useFocusTarget();
  const visee = useDonnees(() => chargerNoteVisee(focusId), [focusId], ['student_evaluations']);
  // noteVisee stays undefined until an evaluation has been read, so a link to a student opens no
  // sheet by this way.
  useOuvrirUneFois(visee.donnees?.noteVisee, () => setOuvert(visee.donnees));
  // The rank is counted among the active students but used for paging the found ones. The two
  // lists agree when the search is empty, which the effect below sees to; -1 means that the link
  // names nobody here.
  const rangVise = actifs.findIndex(({ id }) => id === focusId);
  const { slice, setPage, ...pages } = usePagination(trouves, undefined, rangVise);
  // Runs when the rank changes, for instance from -1 to 12 once the list arrives, so that a search
  // cannot hide the row that the link names.
  useEffect(() => {
    if (rangVise >= 0) setRecherche('');
  }, [rangVise]);
  // Back to the first page with each new text, since a shorter result may not reach the page that
  // was open.
  const chercher = (texte: string) => {
    setRecherche(texte);
    setPage(1);
  };

  // Data comes before the error, so known figures stay in view when both are set. The hours' text
  // is built even before loading, with "undefined" in it, but is then dropped for the dash or the
  // dots.
  const chiffre = (valeur: number | string) => (donnees ? valeur : erreur ? '—' : '…');
  const fermer = () => setOuvert(null);
  // The retry reloads both sources, whichever failed. Paging appears above the first per-page
  // option rather than the current size, so the choice of size remains after a larger one has put
  // everything on one page.
  return (
    <div className="flex flex-col gap-4">
      <PageHeader
        kicker={t('tch.dash.kicker')}
        title={t('tch.stu.title')}
        subtitle={t('tch.stu.subtitle')}
        icon={GlyphePersonnes}
      />
      <div data-tutorial="students-kpi" className="flex flex-wrap gap-3 *:min-w-min *:flex-1 *:basis-18">
        <KpiCard label={t('tch.stu.totalStudents')} value={chiffre(actifs.length)} />
        <KpiCard label={t('tch.stu.activeStudents')} value={chiffre(actifs.length)} />
        <KpiCard label={t('tch.stu.hoursWeek')} value={chiffre(`${donnees?.hoursPerWeek}${textes.hoursShort}`)} />
      </div>
      {(erreur || visee.erreur) && <LigneErreur recharger={() => Promise.all([recharger(), visee.recharger()])} />}
      <SectionCard padded={false}>
        <div className="border-b border-line p-3">
          <ChampRecherche
            trouves={donnees && trouves.length}
            libelle={t('tch.stu.search')}
            value={recherche}
            onChange={(e) => chercher(e.target.value)}
          />
        </div>
        {!donnees && !erreur && (
          <div className="px-4">
            <Chargement texte={textes.loading} />
          </div>
        )}
        {donnees && trouves.length === 0 && (
          <div className="p-3">
            <EmptyState
              icon={Users}
              title={t('tch.stu.empty')}
              description={donnees.students.length === 0 ? textes.none : textes.noneFound}
            />
          </div>
        )}
        <div className="divide-y divide-line">
          {slice.map((eleve) => (
            <div key={eleve.id} {...focusProps(eleve.id)}>
              <StudentRow
                eleve={eleve}
                ouvrir={(quoi) => setOuvert({ eleve: { id: eleve.id, nom: nomDe(eleve) || '?' }, quoi })}
              />
            </div>
          ))}
        </div>
        {trouves.length > PER_PAGE_OPTIONS[0]! && (
          <div className="border-t border-line p-3">
            <Pagination {...pages} onPageChange={setPage} onPerPageChange={pages.setPerPage} />
          </div>
        )}
      </SectionCard>
      {ouvert && (
        <Suspense
          fallback={
            <Dialogue titre={ouvert.eleve.nom} fermer={fermer}>
              <PartieAttendue />
            </Dialogue>
          }
        >
          <StudentSheet {...ouvert} teacherId={user.id} fermer={fermer} />
        </Suspense>
      )}
    </div>
  );
});
