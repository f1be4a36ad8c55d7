/*
 * Lists sessions with their next planned lesson, as stacked cards on a phone and as a table
 * elsewhere. Each session is first turned into one object of ready-made cells, and both layouts
 * draw from those, so a value reads the same in either. The component neither fetches nor filters:
 * the sessions, the current time and the action of the detail button come from the caller.
 */
import { ChevronRight } from 'lucide-react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonSecondPetit, carte } from '../../ui/classes';
import { useTelephone } from '../../ui/screen-width';
import { Suite } from '../../ui/sequence';
import { Tableau } from '../../ui/table';
import { SESSIONS_TABLE_TEXTS } from './compact-sessions-texts';
import { Periode } from './period';
import { formatTableDate, formatTableDateTime } from './session-dates';
import { prochainPrevu, type SessionEtCours } from './session-overview';
import { sessionPillFor } from './session-pills';

interface Props {
  /**
   * Shown in the order given. Leaving out the sessions that are over is up to the caller.
   */
  sessions: readonly SessionEtCours[];
  /**
   * Passed in and not read from a clock here, so all rows look for their next lesson from the same
   * moment.
   */
  maintenant: number;
  onOpenDetail: (sessionId: string) => void;
}

/** The sessions that aren't over, one line each. */
export function CompactSessionsTable({ sessions, maintenant, onOpenDetail }: Props) {
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const telephone = useTelephone();
  const t = SESSIONS_TABLE_TEXTS[langue];

  // Missing values become a dash here, once for both layouts. The || also catches zero: a session
  // with an empty list of weekly slots shows "—", not 0. References and teachers' names sit in
  // <bdi> so that their writing direction doesn't disturb the text around them.
  const lignes = sessions.map(({ session, cours }) => {
    const { id, ref, subject, teacherName, weekly_slots, start_date, end_date } = session;
    const pastille = sessionPillFor(session, langue);
    // The order of the keys matters. The table takes out id as the row key and prints the other
    // nine in the order written, under nine headings listed separately below. A cell added,
    // removed or moved here needs the same change in colonnes, or the values would stand under the
    // wrong heading. The cards pick their cells by name and don't depend on the order. The
    // button's label adds subject and reference, because its visible text is the same on every
    // row.
    return {
      id,
      ref: <bdi>{ref}</bdi>,
      matiere: matiere(subject ?? ''),
      professeur: teacherName ? <bdi>{teacherName}</bdi> : '—',
      parSemaine: (Array.isArray(weekly_slots) && weekly_slots.length) || '—',
      debut: formatTableDate(start_date, langue) || '—',
      fin: formatTableDate(end_date, langue) || '—',
      statut: <Badge color={pastille.tone}>{pastille.label}</Badge>,
      prochain: formatTableDateTime(prochainPrevu(cours, maintenant)?.date, langue) || '—',
      detail: (
        <button
          type="button"
          aria-label={`${t.detail} — ${matiere(subject ?? '')}, ${ref}`}
          className={boutonSecondPetit}
          onClick={() => onOpenDetail(id)}
        >
          {t.detail}
          <ChevronRight className="size-4 rtl:-scale-x-100" />
        </button>
      ),
    };
  });

  // Only one of the two layouts is rendered, so a screen reader doesn't meet each session twice.
  return (
    <section className={carte}>
      {/* The page has the same title. */}
      <h2 className="sr-only">{t.title}</h2>
      {telephone ? (
        <ul className="divide-y divide-line">
          {lignes.map((ligne) => (
            <li key={ligne.id} className="p-4">
              <p className="flex flex-wrap items-start justify-between gap-x-3">
                <span>
                  <b className="text-md">{ligne.matiere}</b>{' '}
                  <span className="text-sm whitespace-nowrap text-muted">{ligne.ref}</span>
                </span>
                {ligne.statut}
              </p>
              <Suite
                className="text-sm text-muted"
                parties={[
                  ligne.professeur,
                  t.perWeekShort(ligne.parSemaine),
                  <Periode key="periode" debut={ligne.debut} fin={ligne.fin} />,
                ]}
              />
              <div className="mt-2 flex flex-wrap items-end justify-between gap-3">
                <p>
                  <span className="block text-sm text-muted">{t.nextLesson}</span>
                  <b>{ligne.prochain}</b>
                </p>
                {ligne.detail}
              </div>
            </li>
          ))}
        </ul>
      ) : (
        <Tableau
          colonnes={[
            t.thSession,
            t.thSubject,
            t.thTeacher,
            t.thPerWeek,
            t.thStart,
            t.thEnd,
            t.thStatus,
            t.thNext,
            t.detail,
          ]}
        >
          {lignes.map(({ id, ...cellules }) => (
            <tr key={id}>
              {Object.entries(cellules).map(([nom, cellule]) => (
                <td key={nom}>{cellule}</td>
              ))}
            </tr>
          ))}
        </Tableau>
      )}
      <p className="border-t border-line px-4 py-3 text-sm text-muted">{t.subtitle}</p>
    </section>
  );
}
