/*
 * Shows a student the reports they made about teachers, under four filter tabs with counts, each
 * row giving its status and any note from the office. The page loads the whole list once for the
 * tabs and filters it in memory, so changing tab needs no new request. The filtered list goes to
 * `Signalements`, which pages it and brings in the report a link may point to, and each entry is
 * drawn by `Signalement`. Both components read the focus target themselves rather than receive it
 * from the page.
 */
import { CircleCheck, Flag, Inbox, Timer, UserX } from 'lucide-react';
import { useState } from 'react';
import { useAutoRefresh } from '../../core/realtime/use-auto-refresh';
import { dateFormat } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { boutonTexte, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { LienAppli } from '../../ui/links';
import { EtatListe } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Pagination, usePagination } from '../../ui/pagination';
import { Suite } from '../../ui/sequence';
import { Onglets } from '../../ui/tabs';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { fetchStudentTeacherReports, type TeacherReport } from './course-report-service';
import { textesSignalementCours } from './course-report-texts';
import { MY_REPORTS_TEXTS } from './my-reports-texts';

/**
 * The order here is the order of the tabs. Each entry is also a key of `MY_REPORTS_TEXTS`, used
 * for the tab's label, so a new filter needs a text of the same name.
 */
const FILTRES = ['total', 'pending', 'handled', 'dismissed'] as const;
type Filtre = (typeof FILTRES)[number];

/**
 * Used both for the counts on the tabs and for the list under them, so the two can't disagree.
 * With 5 reports of which 2 are pending, the tabs say 5 and 2, and the pending tab receives those
 * same 2.
 */
const garder = (signalements: readonly TeacherReport[], filtre: Filtre) =>
  signalements.filter(({ status }) => filtre === 'total' || status === filtre);

/** What a student has reported of teachers, and what the office made of it. */
export default pourEleves(function MyReportsPage({ user }) {
  const langue = useLangueAppli();
  const t = MY_REPORTS_TEXTS[langue];
  const etat = useDonnees(() => fetchStudentTeacherReports(user.id), [user.id], ['course_reports']);
  const { recharger } = etat;
  useAutoRefresh(recharger);
  // The value is also the `key` of `Signalements`, so changing tab mounts it afresh and a page
  // chosen under one filter isn't carried over to a shorter list.
  const [filtre, filtrer] = useState<Filtre>('total');
  // Also empty while there are no data, so a length of 0 doesn't by itself mean that nothing was
  // reported. The banner at the bottom tests `etat.donnees` and `etat.erreur` for that reason, and
  // stays hidden until one of them is set.
  const signalements = etat.donnees ?? [];
  return (
    <div className="flex flex-col gap-5">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={Flag} onRefresh={recharger} />
      <EtatListe etat={etat} vide={signalements.length === 0 && <EmptyState icon={Inbox} title={t.none} />}>
        <div data-tutorial="reports-stats-strip" className={`${carte} overflow-hidden`}>
          <Onglets
            libelle={t.title}
            onglets={FILTRES.map((cle) => ({ cle, texte: `${t[cle]} (${garder(signalements, cle).length})` }))}
            ouvert={filtre}
            ouvrir={filtrer}
          >
            <Signalements key={filtre} filtre={filtre} signalements={garder(signalements, filtre)} />
          </Onglets>
        </div>
      </EtatListe>
      {(etat.donnees || etat.erreur) && (
        <section data-tutorial="reports-info-banner" className="flex gap-3">
          <Flag className="mt-0.5 text-muted" />
          <div>
            <h2 className="font-semibold">{t.bannerTitle}</h2>
            <p className="text-sm text-muted">{t.bannerBody}</p>
            <LienAppli href={`/${langue}/dashboard`} className={`${boutonTexte} -ms-2`}>
              {t.bannerCta}
            </LienAppli>
          </div>
        </section>
      )}
    </div>
  );
});

/**
 * Expects a list that is already filtered; `filtre` serves only to choose the words when it is
 * empty.
 */
function Signalements({ filtre, signalements }: { filtre: Filtre; signalements: TeacherReport[] }) {
  const t = MY_REPORTS_TEXTS[useLangueAppli()];
  const { focusId } = useFocusTarget();
  // The position is counted in the filtered list, as the paging is: a report may be at index 12
  // among all and at 3 among the pending ones. It is -1 when no report here has the focused id.
  const vise = signalements.findIndex(({ id }) => id === focusId);
  const { slice, setPage, setPerPage, ...pages } = usePagination(signalements, undefined, vise);

  // This return has to stay below the hooks, which React needs to run in the same order on each
  // render.
  if (signalements.length === 0) {
    // Nothing pending is good news and gets a check mark with a description. An empty `handled`
    // list shares the `noHistory` wording with `total`.
    return filtre === 'pending' ? (
      <EmptyState icon={CircleCheck} title={t.noPendingTitle} description={t.noPendingDesc} dansUneCarte />
    ) : (
      <EmptyState icon={Inbox} title={filtre === 'dismissed' ? t.noDismissed : t.noHistory} dansUneCarte />
    );
  }
  return (
    <>
      <ul className="divide-y divide-line">
        {slice.map((signalement) => (
          <Signalement key={signalement.id} {...signalement} />
        ))}
      </ul>
      <div className="border-t border-line px-4 py-2">
        <Pagination {...pages} onPageChange={setPage} onPerPageChange={setPerPage} />
      </div>
    </>
  );
}

/**
 * Built once for the module; the language is given at each call, so the same formatter serves them
 * all.
 */
const formatInstant = dateFormat({
  day: '2-digit',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
});

/**
 * Each status gives a badge colour and the key of its label. `as const` keeps the keys literal,
 * which lets `t[etat]` be checked against the texts.
 */
const ETATS = {
  pending: ['warning', 'statusPending'],
  handled: ['success', 'statusHandled'],
  dismissed: ['neutral', 'statusDismissed'],
} as const;

/**
 * Draws one report, leaving out the parts it has no value for. Text typed by people is put in
 * `bdi` or under `dir="auto"`, because its direction may differ from the page's, as with an Arabic
 * subject on a French page.
 */
function Signalement(signalement: TeacherReport) {
  const { id, type, status, subject, courseDate, lateMinutes, comment, createdAt, handledAt, handledNote } =
    signalement;
  const langue = useLangueAppli();
  const t = MY_REPORTS_TEXTS[langue];
  // `className` is taken apart from the other props because the row adds its own classes; left in
  // the spread, it would be replaced by the attribute that follows.
  const { className, ...cible } = useFocusTarget().rowFocusProps(id);
  const { absent, late } = textesSignalementCours[langue];
  // A status without an entry is shown as pending, although `garder` then counts it under `total`
  // alone.
  const [couleur, etat] = ETATS[status] ?? ETATS.pending;
  // Whatever isn't an absence gets the timer and the heading for lateness. The line with the
  // minutes is stricter: it needs `teacher_late` and a value other than null, so 0 is still shown.
  const Signe = type === 'teacher_absent' ? UserX : Timer;
  return (
    <li {...cible} className={`flex gap-3 px-4 py-3 ${className}`}>
      <Signe className="mt-0.5 text-muted" />
      <div className="flex min-w-0 flex-1 flex-col gap-1 text-sm">
        <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
          <h2 className="text-base font-semibold">{type === 'teacher_absent' ? absent : late}</h2>
          <Badge color={couleur}>{t[etat]}</Badge>
        </div>
        {(subject || courseDate) && (
          <Suite
            parties={[
              subject && (
                <span key="matiere">
                  {t.course} : <bdi>{subject}</bdi>
                </span>
              ),
              formatInstant(courseDate, langue),
            ]}
          />
        )}
        {type === 'teacher_late' && lateMinutes !== null && (
          <p>
            {t.lateOf} <bdi>{`${lateMinutes} ${t.minutes}`}</bdi>
          </p>
        )}
        {comment && <p dir="auto">« {comment} »</p>}
        {handledNote && (
          <p className="font-semibold">
            {t.officeNote} <bdi className="font-normal">{handledNote}</bdi>
          </p>
        )}
        <Suite
          className="text-muted"
          parties={[
            `${t.reportedOn} ${formatInstant(createdAt, langue)}`,
            handledAt && `${t.handledOn} ${formatInstant(handledAt, langue)}`,
          ]}
        />
      </div>
    </li>
  );
}
