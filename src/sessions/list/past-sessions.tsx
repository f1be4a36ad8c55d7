/*
 * Draws the finished sessions in a folded section, as a list of buttons on a phone and as a table
 * elsewhere. Both layouts are fed by the same prepared rows, which are built only for the current
 * page, so a cell is changed in one place. Paging runs over the full list in the order in which
 * the caller gives it. When the focus target is one of these sessions, the section opens and turns
 * to the page that holds it. Choosing a session only reports its id through ouvrir; what opens is
 * up to the caller.
 */
import { ChevronRight, Folder, FolderOpen } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { coursEffectifs } from '../../core/lessons/moved-lessons';
import { formatMediumDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonTexte, carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Isole } from '../../ui/isolated';
import { Pagination, PER_PAGE_OPTIONS, usePagination } from '../../ui/pagination';
import { Progression } from '../../ui/progress-bar';
import { useTelephone } from '../../ui/screen-width';
import { Suite } from '../../ui/sequence';
import { Tableau } from '../../ui/table';
import { useFocusTarget } from '../../ui/use-focus-target';
import { SESSIONS_TABLE_TEXTS } from './compact-sessions-texts';
import { Periode } from './period';
import { formatLessonDateTime } from './session-dates';
import { pourCent, prochainPrevu, type SessionEtCours } from './session-overview';
import { sessionPillFor } from './session-pills';
import { SESSIONS_PAGE_TEXTS } from './student-sessions-texts';

/**
 * Also the threshold for showing the pager, and the divisor that finds the focused session's page.
 */
const HISTORY_PAGE_SIZE = 8;

interface Props {
  /** The newest first. */
  sessions: readonly SessionEtCours[];
  /**
   * Handed to prochainPrevu for each row, so that all rows are judged against the same moment.
   */
  maintenant: number;
  ouvrir: (sessionId: string) => void;
}

/** The sessions that are over, folded away, some to a page. */
export function HistoriqueDesSessions({ sessions, maintenant, ouvrir }: Props) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const telephone = useTelephone();
  const t = SESSIONS_PAGE_TEXTS[langue];
  const table = SESSIONS_TABLE_TEXTS[langue];
  // What is left in pages goes to the Pagination control unchanged; slice and the two setters are
  // used by name below.
  const { slice, setPage, setPerPage, ...pages } = usePagination(sessions, HISTORY_PAGE_SIZE);
  const { focusId, focusProps, rowFocusProps } = useFocusTarget();
  // Looked up in the whole list, not in slice, because the target may lie on another page. It is
  // -1 when the target isn't here, and the section then isn't opened for it.
  const vise = sessions.findIndex(({ session }) => session.id === focusId);
  // Pages count from 1 and indexes from 0: index 7 gives floor(7 / 8) + 1 = 1, index 8 gives 2. As
  // an effect event it reads the latest vise and setPage without making them dependencies, so a
  // new sessions array alone doesn't pull the reader back from a page chosen since.
  const montrerVisee = useEffectEvent(() => vise >= 0 && setPage(Math.floor(vise / HISTORY_PAGE_SIZE) + 1));
  // The void drops the value of the call, since an effect may return nothing but a cleanup
  // function.
  useEffect(() => void montrerVisee(), [focusId]);

  // The order of the keys after id is the order of the table's columns, as the cells are drawn
  // with Object.entries. A field that is added or moved here needs the same change in colonnes.
  const lignes = slice.map(({ session, cours }) => {
    const { id, ref, subject, teacherName, start_date, end_date } = session;
    const pastille = sessionPillFor(session, langue);
    // A renewed session whose pill has another tone keeps that pill.
    const renouvelee = pastille.tone === 'success' && session.renewed_child_id; // running, but for its lessons
    // The done count and the total are both taken from this list, so the first can't exceed the
    // second; prochainPrevu below gets the full cours instead.
    const comptes = coursEffectifs(cours);
    const faits = comptes.filter(({ status }) => status === 'done').length;
    const part = pourCent(faits, comptes.length);
    return {
      id,
      ref: <bdi>{ref}</bdi>,
      matiere: matiere(subject ?? ''),
      professeur: teacherName ? <bdi>{teacherName}</bdi> : '—',
      progression: (
        <span className="block">
          <span className="flex justify-between gap-2 text-sm text-muted">
            <Isole>
              {faits}/{comptes.length}
            </Isole>
            <Isole>{part}%</Isole>
          </span>
          <Progression pourCent={part} />
        </span>
      ),
      debut: formatMediumDate(start_date, langue) || '—',
      fin: formatMediumDate(end_date, langue) || '—',
      statut: renouvelee ? <Badge>{t.pillRenewed}</Badge> : <Badge color={pastille.tone}>{pastille.label}</Badge>,
      prochain: formatLessonDateTime(prochainPrevu(cours, maintenant)?.date, langue),
    };
  });

  // In the table, the detail button has no handler of its own: its click bubbles up to the row,
  // and a second handler would call ouvrir twice. An empty prochain drops its line on a phone but
  // becomes a dash in the table. The pager depends on the number of sessions, not on the chosen
  // page size, so it stays in reach after a larger size is picked.
  return (
    <section className={carte}>
      <Repliable
        titre={t.historyArchive}
        signe={
          <>
            <Folder className="text-muted group-open/repliable:hidden" />
            <FolderOpen className="hidden text-muted group-open/repliable:block" />
          </>
        }
        detail={<Badge>{sessions.length}</Badge>}
        ouvert={vise >= 0}
        padded={false}
      >
        {telephone ? (
          <ul className="divide-y divide-line border-t border-line">
            {lignes.map(({ id, ...ligne }) => (
              <li key={id} {...focusProps(id)}>
                <button
                  type="button"
                  className="flex w-full flex-col gap-1 p-4 text-start -outline-offset-3"
                  onClick={() => ouvrir(id)}
                >
                  <span className="flex flex-wrap items-start justify-between gap-x-3">
                    <span>
                      <b>{ligne.matiere}</b> <span className="text-sm whitespace-nowrap text-muted">{ligne.ref}</span>
                    </span>
                    {ligne.statut}
                  </span>
                  <Suite
                    className="text-sm text-muted"
                    parties={[ligne.professeur, <Periode key="periode" debut={ligne.debut} fin={ligne.fin} />]}
                  />
                  {ligne.prochain && (
                    <span className="text-sm text-muted">
                      {table.nextLesson} {ligne.prochain}
                    </span>
                  )}
                  {ligne.progression}
                </button>
              </li>
            ))}
          </ul>
        ) : (
          <Tableau
            colonnes={[
              table.thSession,
              table.thSubject,
              table.thTeacher,
              t.progress,
              table.thStart,
              table.thEnd,
              table.thStatus,
              table.thNext,
              '',
            ]}
          >
            {lignes.map(({ id, ...cellules }) => (
              <tr key={id} {...rowFocusProps(id)} onClick={() => ouvrir(id)}>
                {Object.entries(cellules).map(([nom, cellule]) => (
                  <td key={nom}>{cellule || '—'}</td>
                ))}
                <td>
                  <button type="button" className={boutonTexte}>
                    {table.detail}
                    <ChevronRight className="size-4 rtl:-scale-x-100" />
                  </button>
                </td>
              </tr>
            ))}
          </Tableau>
        )}
        {sessions.length > HISTORY_PAGE_SIZE && (
          <div className="border-t border-line p-4">
            <Pagination
              {...pages}
              perPageOptions={[HISTORY_PAGE_SIZE, ...PER_PAGE_OPTIONS]}
              onPageChange={setPage}
              onPerPageChange={setPerPage}
            />
          </div>
        )}
      </Repliable>
    </section>
  );
}
