/*
 * Chooses the label and colour that stand for the state of a session, and holds the text for a
 * free one. sessionPillFor first settles on one status, then looks up its pill and picks the label
 * in the language asked for.
 */
import { attendPaiement, type EtatDeSession } from '../../core/sessions/session-states';
import { fiveLangs, textPicker, type FiveLangLabel } from '../../l10n/langue';

interface Pastille {
  label: FiveLangLabel;
  /** A colour of `Badge`. */
  tone: 'success' | 'warning' | 'danger' | 'neutral';
}

const terminee: Pastille = {
  label: fiveLangs('Terminée', 'Ended', 'منتهية', 'Завершена', 'Terminada'),
  tone: 'neutral',
};

/**
 * The satisfies clause makes a status that is added to EtatDeSession a type error until it has a
 * pill here.
 */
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
} satisfies Record<NonNullable<EtatDeSession['status']>, Pastille>;

export function sessionPillFor(session: EtatDeSession, lang: string) {
  // The order decides: a pause hides a payment that is due, and a payment due hides the stored
  // status. An active session with a late payment thus reads 'Awaiting payment'. A null status
  // counts as active.
  const statut: keyof typeof SESSION_STATUS_PILLS =
    session.is_paused === true ? 'paused' : attendPaiement(session) ? 'pending_payment' : (session.status ?? 'active');
  // The status may hold a value outside its type at run time; such a value gets the active pill
  // instead of undefined, which would fail at pastille.label.
  const pastille: Pastille = Object.hasOwn(SESSION_STATUS_PILLS, statut)
    ? SESSION_STATUS_PILLS[statut]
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
