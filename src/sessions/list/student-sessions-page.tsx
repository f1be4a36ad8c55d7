/*
 * Loads the sessions of the signed-in student with their lessons and lays out the figures, the
 * running sessions, the past ones and the sheet of the one that is open. A single load feeds all
 * of these, and what they show is derived again on each render from that data and the current
 * time. Opening a session stores just its id, which both session lists set through ouvrir and the
 * sheet clears when it closes.
 */
import { BookOpen, CalendarCheck, CalendarClock, CircleCheck, Inbox, Plus } from 'lucide-react';
import { useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { KpiCard } from '../../ui/cards';
import { boutonTexte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlypheLivre } from '../../ui/glyphs';
import { LienAppli, useParametresRecherche } from '../../ui/links';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { useMaintenant } from '../../ui/use-maintenant';
import { CompactSessionsTable } from './compact-sessions-table';
import { SESSIONS_TABLE_TEXTS } from './compact-sessions-texts';
import { HistoriqueDesSessions } from './past-sessions';
import { HistoriqueDemande } from './requested-history';
import { chiffresDes, partagerSessions } from './session-overview';
import { FicheDeSession } from './session-sheet';
import { loadStudentSessions } from './student-sessions-data';
import { SESSIONS_PAGE_TEXTS } from './student-sessions-texts';

const TABLES = ['sessions', 'session_students', 'courses', 'rattrapage_requests'] as const;

/** All sessions of the student, running and past; requests about them are made on the home page. */
export const StudentSessionsPage = pourEleves(function StudentSessionsPage({ user }) {
  const langue = useLangueAppli();
  const t = SESSIONS_PAGE_TEXTS[langue];
  // Renewed every minute, so that figures and lists follow the clock without a new load: a renewed
  // session moves to the past ones once its last scheduled lesson has ended.
  const maintenant = useMaintenant(60_000);
  const { donnees, erreur, recharger } = useDonnees(() => loadStudentSessions(user.id), [user.id], TABLES);
  const { focusId } = useFocusTarget();
  // The address is read for the first value only, with the session parameter ahead of the focus
  // target. After that the state alone decides, so closing the sheet isn't undone by a parameter
  // that is still there.
  const [ouverte, ouvrir] = useState(useParametresRecherche().get('session') ?? focusId);

  const sessions = donnees?.sessions ?? [];
  const { enCours, passees } = partagerSessions(sessions, maintenant);
  // Looked up in the loaded data on each render, so an open sheet shows fresh values after a
  // reload. An id that isn't among the sessions, or comes before they have loaded, opens nothing.
  const fiche = sessions.find(({ session }) => session.id === ouverte);
  const inconnu = erreur ? '—' : '...';
  // Loaded data goes before an error, so figures already known aren't replaced by a dash. The
  // lessons are passed whole, because those whose session isn't in the list still count as done or
  // to come.
  const chiffres = donnees
    ? chiffresDes(sessions, donnees.cours, maintenant)
    : { actives: inconnu, faits: inconnu, aVenir: inconnu, assiduite: inconnu };

  // The empty state waits for donnees: before that, an empty enCours means only that nothing has
  // been read yet.
  return (
    <div className="flex flex-col gap-4">
      <PageHeader
        icon={GlypheLivre}
        kicker={t.kicker}
        title={SESSIONS_TABLE_TEXTS[langue].title}
        subtitle={t.subtitle}
        actions={
          <LienAppli href="/inscription" className={boutonTexte}>
            <Plus />
            {t.reserveNew}
          </LienAppli>
        }
      />
      {erreur && <LigneErreur recharger={recharger} />}
      <div className="grid grid-cols-2 gap-3 lg:grid-cols-4 @max-[16rem]:grid-cols-1">
        <KpiCard label={t.kpiActive} value={chiffres.actives} icon={BookOpen} accent="blue" />
        <KpiCard label={t.kpiTotalDone} value={chiffres.faits} icon={CircleCheck} accent="gold" />
        <KpiCard label={t.kpiUpcoming} value={chiffres.aVenir} icon={CalendarClock} accent="turquoise" />
        <KpiCard label={t.kpiAttendance} value={chiffres.assiduite} icon={CalendarCheck} accent="neutral" />
      </div>
      {!donnees && !erreur && <Chargement />}
      {donnees && enCours.length === 0 && <EmptyState icon={Inbox} title={t.noActive} />}
      {enCours.length > 0 && <CompactSessionsTable sessions={enCours} maintenant={maintenant} onOpenDetail={ouvrir} />}
      {passees.length > 0 && <HistoriqueDesSessions sessions={passees} maintenant={maintenant} ouvrir={ouvrir} />}
      {fiche && <FicheDeSession {...fiche} eleveId={user.id} maintenant={maintenant} fermer={() => ouvrir(null)} />}
      <HistoriqueDemande />
    </div>
  );
});
