/*
 * Shows a student's requests to the office as one card per family, in two groups, and opens a
 * family's list in a dialog. A single load fetches the requests of all families, and the page
 * splits them in memory. Cards, counters and the open dialog all derive from that one result, so a
 * reload brings them up to date together. The header's button, the automatic refresh and the
 * dialog share the same reload function.
 */
import { ChevronRight, Flag } from 'lucide-react';
import { useState } from 'react';
import { useActingFor } from '../../core/parents/acting-for';
import { useAutoRefresh } from '../../core/realtime/use-auto-refresh';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { formatShortDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { badge, boutonTexte, carreIcone, carte, ligne } from '../../ui/classes';
import { GlypheDemandes } from '../../ui/glyphs';
import { LienAppli } from '../../ui/links';
import { EtatListe } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { REQUEST_FAMILIES, type RequestFamily, type RequestFamilyKey, summarizeRequests } from './request-families';
import { RequestFamilyDialog } from './request-family-dialog';
import { REQUESTS_PAGE_TEXTS } from './requests-page-texts';
import { fetchStudentRequests, type StudentRequest } from './student-requests';

/**
 * Declared outside the component, so `useDonnees` gets the same array at each render.
 */
const TABLES = [
  'rattrapage_requests',
  'subscription_change_requests',
  'session_pause_requests',
  'session_stop_requests',
  'session_slot_change_requests',
] as const;

/**
 * Decides the grouping only. A family that is not named here falls into the second group, so a new
 * entry in `REQUEST_FAMILIES` appears without a change to this list.
 */
const PAUSE_ET_ARRET: readonly RequestFamilyKey[] = ['session_pause', 'session_stop'];

/** Everything that the student has asked the office for, what became of it, and the way to take it back. */
export default pourEleves(function StudentRequestsPage({ user }) {
  const langue = useLangueAppli();
  const t = REQUESTS_PAGE_TEXTS[langue];
  const { tz } = useDisplayTimezone();
  const personnes = useActingFor();
  // Language and time zone are among the dependencies because the service returns finished texts,
  // with dates already written in the reader's zone. A change of either needs a new load, not just
  // a new render.
  const etat = useDonnees(
    () => fetchStudentRequests(user.id, { langue, tz }, personnes),
    [user.id, langue, tz],
    TABLES,
  );
  const { recharger } = etat;
  useAutoRefresh(recharger);
  // Holds the family and not its requests. The dialog's list is worked out again at each render,
  // so a reload reaches a dialog that is already open.
  const [ouverte, setOuverte] = useState<RequestFamily | null>(null);

  // Filtering keeps the order of the loaded list, newest first, on which `summarizeRequests`
  // relies for the date of the last request. Until there is data, each family gets an empty list.
  const de = (famille: RequestFamily) => (etat.donnees ?? []).filter(({ family }) => family === famille.key);
  // The two filters are exact opposites, so each family lands in one group and one only, in the
  // order of `REQUEST_FAMILIES`.
  const groupes = [
    { titre: t.groupPauseStop, familles: REQUEST_FAMILIES.filter(({ key }) => PAUSE_ET_ARRET.includes(key)) },
    { titre: t.groupOther, familles: REQUEST_FAMILIES.filter(({ key }) => !PAUSE_ET_ARRET.includes(key)) },
  ];
  // The dialog stands beside `EtatListe` and not inside it, so whether it shows depends on
  // `ouverte` alone. The section about reports waits until the load has given data or an error.
  return (
    <div className="flex flex-col gap-5">
      <PageHeader
        kicker={t.kicker}
        title={t.title}
        subtitle={t.subtitle}
        icon={GlypheDemandes}
        onRefresh={async () => recharger()}
      />
      <EtatListe etat={etat}>
        {groupes.map(({ titre, familles }) => (
          <section key={titre} className="flex flex-col gap-2">
            <h2 className="font-semibold">{titre}</h2>
            <div className={`${carte} divide-y divide-line overflow-hidden`}>
              {familles.map((famille) => (
                <RequestFamilyCard
                  key={famille.key}
                  famille={famille}
                  demandes={de(famille)}
                  ouvrir={() => setOuverte(famille)}
                />
              ))}
            </div>
          </section>
        ))}
      </EtatListe>
      {(etat.donnees || etat.erreur) && (
        <section className="flex gap-3">
          <Flag className="mt-0.5 text-muted" />
          <div>
            <h2 className="font-semibold">{t.reportsBannerTitle}</h2>
            <p className="text-sm text-muted">{t.reportsBannerBody}</p>
            <LienAppli href={`/${langue}/my-reports`} className={`${boutonTexte} -ms-2`}>
              {t.reportsBannerCta}
              <ChevronRight className="rtl:-scale-x-100" />
            </LienAppli>
          </div>
        </section>
      )}
      {ouverte && (
        <RequestFamilyDialog
          famille={ouverte}
          demandes={de(ouverte)}
          recharger={recharger}
          fermer={() => setOuverte(null)}
        />
      )}
    </div>
  );
});

/**
 * The keys must cover the states listed in `RequestFamilyCard`. Cancelled is absent, as the
 * summary has no counter for it.
 */
const COULEURS = {
  pending: `${badge} ${FOND.amber}`,
  approved: 'font-semibold text-emerald-ink',
  rejected: 'font-semibold text-rose-ink',
};

/** One family with the states of its requests; it opens their list. */
function RequestFamilyCard(props: { famille: RequestFamily; demandes: StudentRequest[]; ouvrir: () => void }) {
  const { icon: Signe, label } = props.famille;
  const langue = useLangueAppli();
  const t = REQUESTS_PAGE_TEXTS[langue];
  const bilan = summarizeRequests(props.demandes);
  // States with no request are left out. A family with two cancelled requests therefore shows no
  // counters at all, yet still shows the date of the last one.
  const etats = (['pending', 'approved', 'rejected'] as const).filter((etat) => bilan[etat] > 0);
  // The amber bar at the leading edge is there only while at least one request is pending.
  return (
    <button
      type="button"
      onClick={props.ouvrir}
      className={`${ligne} relative -outline-offset-3 ${bilan.pending > 0 ? 'before:absolute before:inset-y-3 before:start-0 before:w-1 before:rounded-e-full before:bg-amber-line' : ''}`}
    >
      <span className={`${carreIcone} self-start ${FOND.blue}`}>
        <Signe />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{label[langue]}</span>
        {etats.length > 0 && (
          <span className="my-0.5 flex flex-wrap items-center gap-x-3 gap-y-1 text-xs">
            {etats.map((etat) => (
              <span key={etat} className={COULEURS[etat]}>
                {bilan[etat]} {t.counts[etat]}
              </span>
            ))}
          </span>
        )}
        <span className="block text-sm text-muted">
          {bilan.lastAt ? `${t.last} ${formatShortDate(bilan.lastAt, langue)}` : t.none}
        </span>
      </span>
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </button>
  );
}
