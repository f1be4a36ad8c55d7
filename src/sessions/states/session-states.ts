import type { Course } from '../../core/lessons/course';
import { estTerminee } from '../../core/sessions/session-chains';
import { trueNow } from '../../core/time/true-time';
import { fiveLangs, textPicker, type FiveLangLabel } from '../../l10n/langue';
import { isRenewalUnpaid } from '../stops/unpaid-renewal';

export type SessionState =
  | 'ended'
  | 'suspended'
  | 'awaiting_payment'
  | 'paused'
  /** The student's request for a final stop waits. */
  | 'stop_pending'
  /** It will not renew. */
  | 'stopping'
  | 'active';

/** What the state of a session rests on: columns of `sessions`, and its latest renewal. */
export interface EtatDeSession {
  status?: string | null;
  payment_status?: string | null;
  is_paused?: unknown;
  auto_renew?: unknown;
  renewed_child_id?: string | null;
}

export const enPause = (session: EtatDeSession) => session.is_paused === true || session.status === 'paused';

/** It runs, or will once it is paid; until then it can be neither paused nor stopped. */
export function attendPaiement({ status, payment_status }: EtatDeSession): boolean {
  return status === 'pending_payment' || (status === 'active' && isRenewalUnpaid(payment_status));
}

/** The first state that applies. */
export function etatAbonnement(session: EtatDeSession, { stopPending = false } = {}): SessionState {
  if (estTerminee(session)) return 'ended';
  if (session.status === 'suspended') return 'suspended';
  if (session.status === 'pending_payment') return 'awaiting_payment';
  if (enPause(session)) return 'paused';
  if (stopPending) return 'stop_pending';
  return session.auto_renew === false ? 'stopping' : 'active';
}

/** A renewed session stays current for as long as lessons of it are to come. */
export function abonnementEnCours(session: EtatDeSession, aDesCoursPrevus: boolean): boolean {
  const ouvert = session.status === 'active' || session.status === 'pending_payment' || enPause(session);
  return ouvert && (!session.renewed_child_id || aDesCoursPrevus);
}

/** The lessons that count towards a session: a moved one counts where it went. */
export function coursEffectifs<C extends Pick<Course, 'status' | 'rescheduledToDate' | 'cancelledCounted'>>(
  cours: readonly C[],
): C[] {
  return cours.filter((c) => (c.status !== 'cancelled' || c.cancelledCounted) && !c.rescheduledToDate);
}

interface Pastille {
  label: FiveLangLabel;
  /** A colour of `Badge`. */
  tone: 'success' | 'warning' | 'danger' | 'neutral';
}

const terminee: Pastille = {
  label: fiveLangs('Terminée', 'Ended', 'منتهية', 'Завершена', 'Terminada'),
  tone: 'neutral',
};

export const SESSION_STATUS_PILLS = {
  active: { label: fiveLangs('Active', 'Active', 'نشطة', 'Активна', 'Activa'), tone: 'success' },
  pending_payment: {
    label: fiveLangs(
      'En attente de paiement',
      'Awaiting payment',
      'في انتظار الدفع',
      'Ожидает оплаты',
      'Pendiente de pago',
    ),
    tone: 'warning',
  },
  paused: { label: fiveLangs('En pause', 'Paused', 'متوقفة مؤقتا', 'На паузе', 'En pausa'), tone: 'warning' },
  ended: terminee,
  completed: terminee,
  cancelled: { label: fiveLangs('Annulée', 'Cancelled', 'ملغاة', 'Отменена', 'Anulada'), tone: 'neutral' },
  suspended: { label: fiveLangs('Suspendue', 'Suspended', 'موقوفة', 'Приостановлена', 'Suspendida'), tone: 'danger' },
} satisfies Record<string, Pastille>;

export function sessionPillFor(session: EtatDeSession, lang: string) {
  const statut =
    session.is_paused === true ? 'paused' : attendPaiement(session) ? 'pending_payment' : (session.status ?? '');
  const pastille: Pastille = Object.hasOwn(SESSION_STATUS_PILLS, statut)
    ? SESSION_STATUS_PILLS[statut as keyof typeof SESSION_STATUS_PILLS]
    : SESSION_STATUS_PILLS.active;
  return { label: textPicker(pastille.label, lang), tone: pastille.tone };
}

const GRATUIT_RENOUVELLEMENT = {
  fr: 'Gratuit — renouvellement automatique',
  en: 'Free — automatic renewal',
  ar: 'مجاني — تجديد تلقائي',
  ru: 'Бесплатно — автоматическое продление',
};

/** The price of a session that the office made free. Spanish has no label here. */
export function libelleGratuitRenouvellement(lang = 'fr'): string {
  return textPicker(GRATUIT_RENOUVELLEMENT, lang);
}

/** The end of September in Paris: from then on nobody is shown a Zoom address. */
export const FIN_CONTACT_ZOOM = '2026-09-30T22:00:00.000Z';

export function contactZoomVisible(maintenant = new Date(trueNow())): boolean {
  return maintenant.getTime() < Date.parse(FIN_CONTACT_ZOOM);
}
