/*
 * Shows the notices about a session's renewal, with the links that go with them.
 * avisDeRenouvellement decides which notices apply, and AvisDeLaSession looks up the drawing of
 * each by its key. Two small components load data of their own: one shows the next renewal date
 * together with an accepted pause, the other shows the pause alone when the first isn't drawn.
 * Both find the pause through lirePause, so they agree on its first day.
 */
import type { ReactNode } from 'react';
import { useActingFor } from '../../core/parents/acting-for';
import { payerOf } from '../../core/sessions/asker';
import { fetchNextRenewalDates } from '../../core/sessions/renewal-dates';
import { estOuverte } from '../../core/sessions/session-states';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { jourParis } from '../../core/time/paris';
import { formatMediumDate } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { jourDeFrance } from '../../l10n/time-zones';
import { boutonSecondPetit, boutonTexte } from '../../ui/classes';
import { LienAppli, LienBureau } from '../../ui/links';
import { LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { PAUSE_CONTROL_TEXTS } from '../pauses/pause-control-texts';
import { fetchStudentPauseRequests } from '../pauses/pause-service';
import { LienPaiement, UnpaidSession } from '../stops/unpaid-renewal-notice';
import { avisDeRenouvellement, renouvellementPrevu, type AvisDeRenouvellement } from './session-overview';
import { SESSIONS_PAGE_TEXTS } from './student-sessions-texts';

/**
 * Passed to both useDonnees calls below, so the two components name the same tables.
 */
const TABLES = ['sessions', 'courses', 'session_pause_requests'] as const;

/** What there is to know of a session's renewal, and where it leads. */
export function AvisDeLaSession({ session }: { session: StudentSessionWithRenewal }) {
  const t = SESSIONS_PAGE_TEXTS[useLangueAppli()];
  const { id, renewed_child_id, renewed_child_ref } = session;
  const payer = payerOf(session);
  // Decides, through avisDeRenouvellement, which notices this reader gets: the payer must be among
  // those that the reader acts for.
  const paie = useActingFor().includes(payer ?? '');
  // A new kind of notice fails to compile until it has a drawing here. All the elements are
  // created on each render, but only those named in aDire are mounted: ProchainRenouvellement
  // reads nothing unless it is shown, and the renewedTo link stays unseen unless that notice
  // applies.
  const dessins: Record<AvisDeRenouvellement, ReactNode> = {
    noRenewPause: t.noRenewPause,
    noRenewStop: t.noRenewStop,
    stopAfterRenewal: t.stopAfterRenewal,
    suspended: (
      <Message ton="rose">
        <p className="mb-2">{t.suspended}</p>
        <div className="flex flex-wrap gap-2">
          <LienPaiement session={{ id, payer }} />
          <LienBureau />
        </div>
      </Message>
    ),
    suspendedPaid: <AuBureau texte={t.suspendedPaid} />,
    suspendedForAll: <AuBureau texte={t.suspendedForAll} />,
    unpaid: <UnpaidSession session={{ id, payer }} />,
    nextRenewal: <ProchainRenouvellement session={session} />,
    renewManualInfo: (
      <Message ton="amber">
        <p className="mb-2">{t.renewManualInfo}</p>
        <LienAppli href={`/renouveler/${id}`} className={boutonSecondPetit}>
          {t.renewManualBtn}
        </LienAppli>
      </Message>
    ),
    renewedTo: (
      <LienAppli href={`/sessions/${renewed_child_id}`} title={t.renewalDone} className={boutonTexte}>
        <span>
          {t.renewedTo} <bdi>{renewed_child_ref}</bdi>
        </span>
      </LienAppli>
    ),
  };
  const aDire = avisDeRenouvellement(session, paie);
  // The notices appear in the order of aDire. PauseAVenir is left out beside nextRenewal, because
  // ProchainRenouvellement already draws the pause and it would stand there twice.
  return (
    <>
      {aDire.map((avis) => (
        <div key={avis} className="mt-1">
          {dessins[avis]}
        </div>
      ))}
      {!aDire.includes('nextRenewal') && estOuverte(session) && <PauseAVenir session={session} />}
    </>
  );
}

/**
 * For suspensions where the reader is sent to the office and gets no payment link, unlike the
 * plain suspended notice.
 */
function AuBureau({ texte }: { texte: string }) {
  return (
    <Message ton="amber">
      <p className="mb-2">{texte}</p>
      <LienBureau />
    </Message>
  );
}

/** The first day of a pause that the office has accepted: it may have been asked for with the renewal's id. */
async function lirePause({ id, parent_session_id, renewed_child_id }: StudentSessionWithRenewal) {
  // A session may have no parent or no renewal; those ids are dropped before the request.
  const pauses = await fetchStudentPauseRequests([parent_session_id, id, renewed_child_id].filter((un) => un != null));
  const debut = pauses.find(({ status }) => status === 'approved')?.effectiveAt;
  // Null covers both no approved pause and one without a start, and callers then draw no pause.
  return debut ? jourParis(new Date(debut)) : null;
}

/** With a pause to come: from then on it isn't renewed. */
async function lireRenouvellement(session: StudentSessionWithRenewal) {
  // The two reads don't depend on each other and run together; if either fails, the whole load
  // fails. An empty answer leaves lu undefined.
  const [[lu], pause] = await Promise.all([fetchNextRenewalDates([session.id]), lirePause(session)]);
  // The stored date wins. Only without one is the date worked out from end_date, which must then
  // be set, as the exclamation mark merely silences the compiler.
  return { jour: lu?.next_renewal_date ?? renouvellementPrevu(session.end_date!), pause };
}

/** All who learn in it read of a pause to come, not only who has asked for it. */
function PauseAVenir({ session }: { session: StudentSessionWithRenewal }) {
  const { donnees } = useDonnees(() => lirePause(session), [session.id], TABLES);
  // Draws nothing while the read is under way or when no pause is approved.
  return donnees && <DebutDePause jour={donnees} />;
}

function DebutDePause({ jour }: { jour: string }) {
  const langue = useLangueAppli();
  return (
    <p className="mt-1">
      ⏸ {PAUSE_CONTROL_TEXTS[langue].pauseEffectiveOn} {jourDeFrance(formatMediumDate(jour, langue), langue)}
    </p>
  );
}

function ProchainRenouvellement({ session }: { session: StudentSessionWithRenewal }) {
  const langue = useLangueAppli();
  const { donnees, erreur, recharger } = useDonnees(() => lireRenouvellement(session), [session.id], TABLES);
  // Before the first answer both are undefined, so the line below shows "…", or a dash after an
  // error.
  const { jour, pause } = donnees ?? {};
  // A pause that starts on or before the renewal day hides the renewal line: with a renewal on
  // 2026-03-15, a pause from 2026-03-10 stands alone, while one from 2026-03-20 is shown under the
  // date. The days are compared as strings, which works only if both are written year first in the
  // same form.
  return (
    <>
      {!(jour && pause && pause <= jour) && (
        <p>
          {SESSIONS_PAGE_TEXTS[langue].nextRenewal} {jour ? formatMediumDate(jour, langue) : erreur ? '—' : '…'}
        </p>
      )}
      {pause && <DebutDePause jour={pause} />}
      {erreur && <LigneErreur recharger={recharger} />}
    </>
  );
}
