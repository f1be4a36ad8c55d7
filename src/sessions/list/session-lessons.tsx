/*
 * Turns the lessons of one session into rows, one for each reschedule chain, and shows them as a
 * table on a wide screen or a list on a narrow one. The first lesson of a chain gives the row its
 * key, while the current one decides the status, the report flag and the rating. What the student
 * has reported or rated arrives separately in avis, so the lessons can show before it has loaded
 * or when it fails. Choosing a lesson to rate only calls noter; the dialog is the caller's
 * business.
 */
import { Flag, Inbox, Star } from 'lucide-react';
import type { Course } from '../../core/lessons/course';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { canBeRated } from '../../support/ratings/rating-window';
import { Badge } from '../../ui/badge';
import { boutonTexte, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { LigneErreur } from '../../ui/list-state';
import { useEcranLarge } from '../../ui/screen-width';
import { Tableau } from '../../ui/table';
import type { EtatDonnees } from '../../ui/use-donnees';
import { SESSIONS_TABLE_TEXTS } from './compact-sessions-texts';
import { RescheduleChainView } from './reschedule-chain-view';
import { buildRescheduleChains } from './reschedule-chains';
import type { AvisDeLEleve } from './student-sessions-data';
import { SESSIONS_PAGE_TEXTS, type TextesDesSessions } from './student-sessions-texts';

/**
 * The two named absences share one text and differ in colour alone. The const assertion keeps each
 * texte a literal key, so that t[texte] type-checks below, and satisfies still refuses an unknown
 * status or text key.
 */
const STATUTS = {
  done: { texte: 'courseStatusDone', color: 'success' },
  scheduled: { texte: 'courseStatusScheduled', color: 'blue' },
  cancelled: { texte: 'statusCancelled', color: 'neutral' },
  reported: { texte: 'statusReported', color: 'neutral' },
  absent_unjustified: { texte: 'courseStatusAbsent', color: 'danger' },
  absent_justified: { texte: 'courseStatusAbsent', color: 'warning' },
  other: { texte: 'courseStatusAbsent', color: 'neutral' },
} as const satisfies Partial<Record<Course['status'] | 'other', { texte: keyof TextesDesSessions; color: string }>>;

function statutDe(status: string) {
  // A status without an entry of its own gets the neutral absence badge: 'x' is no own key, so
  // 'other' is looked up. Object.hasOwn also turns down inherited names such as 'toString', which
  // the in operator would accept.
  return STATUTS[Object.hasOwn(STATUTS, status) ? (status as keyof typeof STATUTS) : 'other'];
}

interface Props {
  cours: readonly Course[];
  avis: EtatDonnees<AvisDeLEleve>;
  maintenant: number;
  noter: (cours: Course) => void;
}

/** The lessons of a session, each with the dates that it went through. */
export function CoursDeLaSession({ cours, avis, maintenant, noter }: Props) {
  const langue = useLangueAppli();
  const { aucunCours, statuts } = useTextesAppli();
  const large = useEcranLarge();
  const t = SESSIONS_PAGE_TEXTS[langue];
  const { donnees: dits, erreur, recharger } = avis;
  // This return has to stay below the hooks: React needs the same hooks on every render, and cours
  // may go from empty to filled.
  if (cours.length === 0) return <EmptyState icon={Inbox} title={aucunCours} />;
  const lignes = buildRescheduleChains(cours).map((chain) => {
    const { current } = chain;
    const { texte, color } = statutDe(current.status);
    // A lesson that awaits an answer shows the waiting badge in place of its status. The rate
    // button needs dits, because without the rated ids a lesson that was already rated could be
    // offered again.
    return {
      id: chain.initial.id,
      dates: <RescheduleChainView chain={chain} />,
      statut: (
        <>
          {current.awaitsAnswer ? (
            <Badge color="warning">{statuts.waiting}</Badge>
          ) : (
            <Badge color={color}>{t[texte]}</Badge>
          )}
          {dits?.signales.has(current.id) && (
            <span className="mt-1 flex items-center gap-1 text-xs text-amber-ink">
              <Flag className="size-4" />
              {t.courseStatusReported}
            </span>
          )}
        </>
      ),
      action: (
        <>
          {dits && canBeRated(current, dits.notes, maintenant) && (
            <button
              type="button"
              aria-label={`${t.rate} — ${formatDateHeure(current.date, langue)}`}
              title={t.rateThisCourse}
              className={boutonTexte}
              onClick={() => noter(current)}
            >
              <Star className="size-4" />
              {t.rate}
            </button>
          )}
          {current.status === 'done' && dits?.notes.has(current.id) && (
            <span title={t.alreadyRated} className="flex items-center gap-1 text-xs text-muted">
              <Star className="size-4 fill-gold text-gold-fill" />
              {t.rated}
            </span>
          )}
        </>
      ),
    };
  });
  // Both layouts place the same prepared elements, so a change to a badge or button above reaches
  // the table and the list alike. The error line is added above the lessons and doesn't replace
  // them.
  return (
    <>
      {erreur && <LigneErreur recharger={recharger} />}
      <div className={carte}>
        {large ? (
          <Tableau colonnes={[t.colDate, SESSIONS_TABLE_TEXTS[langue].thStatus, t.colAction]}>
            {lignes.map(({ id, dates, statut, action }) => (
              <tr key={id}>
                <td>{dates}</td>
                <td>{statut}</td>
                <td>{action}</td>
              </tr>
            ))}
          </Tableau>
        ) : (
          <ul className="divide-y divide-line text-sm">
            {lignes.map(({ id, dates, statut, action }) => (
              <li key={id} className="flex flex-wrap justify-between gap-x-3 gap-y-1 px-4 py-2.5">
                <div className="flex-1 basis-32">{dates}</div>
                <div className="flex flex-col items-end">
                  {statut}
                  {action}
                </div>
              </li>
            ))}
          </ul>
        )}
      </div>
    </>
  );
}
