import { askerOf } from '../../core/sessions/asker';
import { aDesDemarches, attendPaiement, estTerminee } from '../../core/sessions/session-states';
import type { CleDuSite } from '../../l10n/site/dictionary';

/** What a student writes about. The French label is stored as the conversation's subject. */
export const SUPPORT_CATEGORIES = {
  slot_change: 'Demande de changement de créneau',
  cancel_course: "Demande d'annulation de cours",
  declare_absence: 'Déclarer une absence',
  report_teacher_absence: 'Signaler une absence ou un retard du professeur',
  support: 'Demande de support',
  connection: 'Problème de connexion',
  complaint: 'Réclamation',
  payment: 'Problème de paiement',
  stop_request: "Demande d'arrêt",
  other: 'Autre',
  admin_message: 'Message du bureau',
};

export type SupportCategory = keyof typeof SUPPORT_CATEGORIES;

const ALL = Object.keys(SUPPORT_CATEGORIES) as SupportCategory[];

/** Those to choose from: a teacher's absence is reported with its lesson, and only the office sends the last one. */
export const SELECTABLE_SUPPORT_CATEGORIES = ALL.filter(
  (key) => key !== 'report_teacher_absence' && key !== 'admin_message',
);

/** These are asked for on the home, with the session that they concern. */
export function isSessionRequest(category: string): boolean {
  return ['slot_change', 'cancel_course', 'declare_absence', 'stop_request'].includes(category);
}

type Session = Parameters<typeof askerOf>[0] & Parameters<typeof aDesDemarches>[0];

/**
 * For how many of the running sessions these people may ask it there: all, some or none. For the others the office has to
 * be told in words, of a child who is ill for example. Who can't pay can't ask for a stop, either.
 */
export function askedOnHome(
  category: string,
  sessions: readonly Session[],
  people: readonly string[],
): 'all' | 'some' | 'none' {
  const canAsk = (session: Session) =>
    aDesDemarches(session) &&
    askerOf(session, people) !== null &&
    !(category === 'stop_request' && attendPaiement(session));
  const running = sessions.filter((session) => !estTerminee(session));
  const own = running.filter(canAsk);
  if (own.length === 0) return 'none';
  return own.length === running.length ? 'all' : 'some';
}

/** A stored subject in the reader's language; own words stay as they are. */
export function translateSupportCategory(subject: string, t: (key: CleDuSite) => string): string {
  const text = subject.trim();
  const key = ALL.find((category) => SUPPORT_CATEGORIES[category] === text);
  return key ? t(`stu.sup.cat.${key}`) : text;
}
