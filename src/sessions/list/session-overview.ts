import { assiduiteDe } from '../../core/lessons/attendance';
import type { Course } from '../../core/lessons/course';
import { dureeCours, finCours } from '../../core/lessons/lesson-window';
import { abonnementEnCours, attendPaiement, estOuverte, etatAbonnement } from '../../core/sessions/session-states';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';

/** A session with those of its lessons that were read. */
export interface SessionEtCours {
  session: StudentSessionWithRenewal;
  cours: Course[];
}

export function avecLeursCours(
  sessions: readonly StudentSessionWithRenewal[],
  cours: readonly Course[],
): SessionEtCours[] {
  const parSession = new Map(sessions.map(({ id }) => [id, [] as Course[]]));
  for (const lecon of cours) parSession.get(lecon.sessionId)?.push(lecon);
  return sessions.map((session) => ({ session, cours: parSession.get(session.id)! }));
}

/** One that runs is still to come; one that was never confirmed isn't. */
const aDesCoursPrevus = (cours: readonly Course[], maintenant: number) =>
  cours.some((c) => c.status === 'scheduled' && finCours(c.date, dureeCours(c)) > maintenant);

/** Those that are over, or renewed and without a lesson to come, and the others, the latest first. */
export function partagerSessions(
  sessions: readonly SessionEtCours[],
  maintenant: number,
): Record<'enCours' | 'passees', SessionEtCours[]> {
  const estPassee = ({ session, cours }: SessionEtCours) =>
    etatAbonnement(session) === 'ended' || (Boolean(session.renewed_child_id) && !aDesCoursPrevus(cours, maintenant));
  const debut = ({ session }: SessionEtCours) => session.start_date ?? '';
  return {
    enCours: sessions.filter((ligne) => !estPassee(ligne)).sort((a, b) => debut(b).localeCompare(debut(a))),
    passees: sessions.filter(estPassee),
  };
}

/** The next lesson to begin; `prochainCours` of the classroom also knows the one that runs. */
export function prochainPrevu(cours: readonly Course[], maintenant: number): Course | undefined {
  return cours
    .filter(({ status, date }) => status === 'scheduled' && Date.parse(date) >= maintenant)
    .reduce<Course | undefined>((tot, lecon) => (tot && tot.date <= lecon.date ? tot : lecon), undefined);
}

export const pourCent = (part: number, total: number) => (total > 0 ? Math.round((100 * part) / total) : 0);

/** The figures at the top of the page. */
export function chiffresDes(lignes: readonly SessionEtCours[], cours: readonly Course[], maintenant: number) {
  const { faits, pourcent } = assiduiteDe(cours, maintenant);
  return {
    actives: lignes.filter(
      ({ session, cours: siens }) =>
        estOuverte(session) && abonnementEnCours(session, aDesCoursPrevus(siens, maintenant)),
    ).length,
    faits,
    aVenir: cours.filter(({ status, date }) => status === 'scheduled' && Date.parse(date) >= maintenant).length,
    assiduite: pourcent === null ? '—' : `${pourcent}%`,
  };
}

/** What the sheet of a session says of its renewal; each is a key of the page's texts. */
export type AvisDeRenouvellement =
  | 'noRenewPause'
  | 'noRenewStop'
  | 'suspended'
  | 'suspendedPaid'
  | 'suspendedForAll'
  | 'unpaid'
  | 'stopAfterRenewal'
  | 'nextRenewal'
  | 'renewManualInfo'
  | 'renewedTo';

/** `paie`: the user pays for it, and alone is asked to pay, to renew and to go on. */
export function avisDeRenouvellement(session: StudentSessionWithRenewal, paie: boolean): AvisDeRenouvellement[] {
  const etat = etatAbonnement(session);
  const interrompue = etat === 'paused' || etat === 'suspended';
  const aRenouveler = !session.renewed_child_id;
  const finConnue = Boolean(session.end_date) && aRenouveler;
  const arretDecide = session.stop_after_renewal === true;
  const aLaMain = session.renouvellement_manuel === true;
  const avis: Record<AvisDeRenouvellement, boolean> = {
    noRenewPause: finConnue && etat === 'paused',
    noRenewStop: finConnue && !interrompue && session.auto_renew === false,
    suspended: paie && etat === 'suspended' && session.payment_status !== 'paid',
    suspendedPaid: paie && etat === 'suspended' && session.payment_status === 'paid',
    suspendedForAll: !paie && etat === 'suspended',
    unpaid: paie && attendPaiement(session),
    stopAfterRenewal: arretDecide && aRenouveler,
    nextRenewal:
      finConnue && !arretDecide && !aLaMain && session.auto_renew !== false && !interrompue && etat !== 'ended',
    renewManualInfo: paie && aLaMain && aRenouveler && session.auto_renew !== false && estOuverte(session),
    renewedTo: Boolean(session.renewed_child_id && session.renewed_child_ref),
  };
  return (Object.keys(avis) as AvisDeRenouvellement[]).filter((cle) => avis[cle]);
}

const RENEWAL_FALLBACK_DAYS = 3;

/** The day of the next renewal as far as the end of the session tells. */
export function renouvellementPrevu(endDate: string): string {
  return new Date(Date.parse(endDate) - RENEWAL_FALLBACK_DAYS * 86_400_000).toISOString().slice(0, 10);
}
