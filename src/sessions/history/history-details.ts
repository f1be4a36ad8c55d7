/*
 * Turns the stored details of a logged action into French display lines. historyDetailLines picks
 * a builder by the action's name; each builder returns an array in which an absent field leaves a
 * falsy value behind, and the final filter keeps the non-empty strings. That convention lets
 * builders use plain && chains, and lets one builder serve several actions. Dates go through two
 * formatters that share one locale rule, and codes for statuses, reasons and treatments go through
 * lookup tables.
 */
import type { LessonStatus } from '../../core/lessons/course';
import { FUSEAU_REFERENCE, hhmm, type HoraireHebdo } from '../../core/time/paris';
import { dateFormat, intlLocale } from '../../l10n/dates';

/** Everybody reads the times of the centre here. */
const centre = (lang: string) => intlLocale(lang === 'ar' || lang === 'en' ? lang : 'fr');
const jour = { day: '2-digit', month: 'short', year: 'numeric' } as const;
export const formatHistoryMoment = dateFormat(
  { ...jour, hour: '2-digit', minute: '2-digit', timeZone: FUSEAU_REFERENCE },
  centre,
);
const formatHistoryDay = dateFormat(jour, centre);

/**
 * Partial, so a status may go without a label; statut() then shows the raw code instead of an
 * empty text.
 */
const STATUTS: Partial<Record<LessonStatus, string>> = {
  scheduled: 'Programmé',
  done: 'Effectué',
  reported: 'Reporté',
  cancelled: 'Annulé',
  absent_justified: 'Absence justifiée',
  absent_unjustified: 'Absence non justifiée',
  platform_issue: 'Problème plateforme',
};
const statut = (status: LessonStatus) => STATUTS[status] ?? status;

/**
 * The undefined in the value type makes callers deal with a reason that isn't listed here.
 */
const MOTIFS: Record<string, string | undefined> = {
  teacher_absent: '👤 Motif : absence du professeur',
  student_absent: "✋ Motif : absence de l'élève",
  reschedule: '🔁 Motif : report du cours',
  platform: '🖥️ Motif : problème technique',
};

/**
 * What became of each lesson touched by an office decision, keyed by the treatment in
 * details.courses. A code that isn't listed is printed as it stands.
 */
const TRAITEMENTS: Record<string, string | undefined> = {
  keep: 'conservé (reste programmé)',
  pause: 'mis en pause (recréé à la reprise)',
  cancel: 'annulé (supprimé, créneau libéré)',
  suspend: 'suspendu (gelé, créneau libéré)',
  restored: 'remis au planning',
  conflict: 'non replacé — créneau repris entre-temps',
  not_held: 'non tenu pendant la suspension',
};

/**
 * Indexed by dow, where 0 is Sunday: { dow: 6, hour: 18, minute: 0 } gives "Sam 18:00". Reordering
 * the array would shift every day shown.
 */
const JOURS = ['Dim', 'Lun', 'Mar', 'Mer', 'Jeu', 'Ven', 'Sam'];

interface Cours {
  course_date?: string;
  duration_min?: number;
  teacher_id?: string;
  status?: LessonStatus;
  note?: string;
}

/** What the log keeps of an action; which fields there are depends on it. */
export interface HistoryDetails {
  /**
   * A lesson update is read from after, or from changes when there is no after; before holds the
   * old values to compare with.
   */
  before?: Cours;
  after?: Cours;
  changes?: Cours;
  previous_status?: LessonStatus;
  snapshot?: Cours;
  deleted_course_id?: string;
  reason?: string;
  reason_note?: string;
  mode?: string;
  new_date?: string;
  duration_min?: number;
  from?: HoraireHebdo;
  to?: HoraireHebdo;
  affected?: number;
  added?: number;
  shifted?: number;
  removed?: number;
  replanned?: number;
  parent_ref?: string;
  new_start?: string;
  new_end?: string;
  price?: number | null;
  manual?: boolean;
  /**
   * Absent and empty differ here: an empty list prints that no coming lesson was concerned, an
   * absent one prints nothing.
   */
  courses?: { date?: string; treatment?: string }[];
  ended_now?: boolean;
  deferred_renewal_due?: boolean;
  payments_waived?: number;
  kept_done_courses?: number;
}

/**
 * Gives back undefined or 0 when there is no duration, which historyDetailLines filters out.
 */
const duree = (minutes?: number) => minutes && `⏱ Durée : ${minutes} min`;
const note = (texte?: string) => texte && `📝 ${texte}`;

function coursModifie({ before = {}, after, changes, previous_status }: HistoryDetails) {
  // One of the two is taken whole; they are never merged. With neither, the empty object makes the
  // conditional lines below fall away.
  const nouveau = after ?? changes ?? {};
  const moment = formatHistoryMoment(nouveau.course_date, 'fr');
  // The old status can come from either place. The arrow is drawn only if it is known and differs:
  // scheduled then done gives "Programmé → Effectué", done then done just "✓ Statut : Effectué".
  const ancien = before.status ?? previous_status;
  return [
    moment &&
      (before.course_date
        ? `📅 Date : ${formatHistoryMoment(before.course_date, 'fr')} → ${moment}`
        : `📅 Nouvelle date : ${moment}`),
    nouveau.duration_min && before.duration_min
      ? `⏱ Durée : ${before.duration_min} min → ${nouveau.duration_min} min`
      : duree(nouveau.duration_min),
    nouveau.teacher_id && '👤 Professeur modifié',
    nouveau.status &&
      (ancien && ancien !== nouveau.status
        ? `🔄 Statut : ${statut(ancien)} → ${statut(nouveau.status)}`
        : `✓ Statut : ${statut(nouveau.status)}`),
    note(nouveau.note),
  ];
}

function creneauxModifies({ added, shifted, removed, replanned }: HistoryDetails) {
  const parties = [
    added && `+${added} ajouté(s)`,
    shifted && `${shifted} décalé(s)`,
    removed && `-${removed} supprimé(s)`,
    replanned && `${replanned} replanifié(s)`,
  ];
  // Zero counts are dropped before joining: added 2, shifted 0, removed 1 gives "+2 ajouté(s) · -1
  // supprimé(s)". With no counts the join yields an empty string, which the caller's filter
  // removes.
  return [parties.filter(Boolean).join(' · ')];
}

function decisionDuBureau(d: HistoryDetails) {
  return [
    d.reason && `📝 Motif : ${d.reason}`,
    d.manual && '✋ Action manuelle du bureau',
    ...(d.courses ?? []).map(
      ({ date, treatment = '' }) =>
        date && `📅 ${formatHistoryMoment(date, 'fr')} — ${TRAITEMENTS[treatment] ?? treatment}`,
    ),
    d.courses?.length === 0 && 'Aucun cours à venir concerné',
    d.ended_now && '⏹ Session terminée immédiatement',
    d.deferred_renewal_due && '💳 Préavis < 7 jours : le renouvellement imminent reste dû',
    (d.payments_waived ?? 0) > 0 && `💳 ${d.payments_waived} échéance(s) abandonnée(s) — aucune dette`,
    (d.kept_done_courses ?? 0) > 0 && `✓ ${d.kept_done_courses} cours déjà effectué(s) conservé(s)`,
  ];
}

const creneau = ({ dow, hour, minute }: HoraireHebdo) => `${JOURS[dow]} ${hhmm(hour, minute)}`;

/**
 * unknown[] because the && chains also leave undefined, 0, false or null among the strings.
 */
type Lignes = (details: HistoryDetails) => unknown[];

const LIGNES: Record<string, Lignes | undefined> = {
  course_update: coursModifie,
  course_delete: ({ snapshot: cours = {} }) => [
    cours.course_date && `🗑 Cours du ${formatHistoryMoment(cours.course_date, 'fr')}`,
    duree(cours.duration_min),
    cours.status && `État : ${statut(cours.status)}`,
    note(cours.note),
  ],
  // The note is printed only behind a listed reason. Any mode other than end_of_session, even a
  // missing one, gives the line about a new date.
  course_compensatory_added: ({ reason = '', reason_note, mode, new_date, duration_min }) => [
    MOTIFS[reason] && [MOTIFS[reason], reason_note].filter(Boolean).join(' — '),
    mode === 'end_of_session' ? '📅 Ajouté en fin de session' : '🔁 Reporté à une nouvelle date',
    new_date && `Nouvelle date : ${formatHistoryMoment(new_date, 'fr')}`,
    duration_min && `Durée : ${duration_min} min`,
  ],
  session_slot_shifted: ({ from, to, affected }) => [
    from && to && `${creneau(from)} → ${creneau(to)}`,
    affected && `${affected} cours décalé(s)`,
  ],
  session_weekly_slots_updated: creneauxModifies,
  session_slots_diff_update: creneauxModifies,
  // The price is tested by type, not by truth, so that a price of 0 still prints "Prix : 0 €"
  // while null prints nothing.
  session_auto_renewed_pending_payment: ({ parent_ref, new_start, new_end, price }) => [
    parent_ref && `Précédente : ${parent_ref}`,
    new_start &&
      new_end &&
      `Nouvelle période : ${formatHistoryDay(new_start, 'fr')} → ${formatHistoryDay(new_end, 'fr')}`,
    typeof price === 'number' && `Prix : ${price} €`,
  ],
  session_suspension_lifted: decisionDuBureau,
};

/** What exactly an action changed, a line each, in French. */
export function historyDetailLines(action: string, details: HistoryDetails | null): string[] {
  // The suffix is tested first, so an action ending in _by_bureau uses the office builder even if
  // LIGNES had an entry for it. Other actions without an entry have no builder and end up with an
  // empty list.
  const lignes = action.endsWith('_by_bureau') ? decisionDuBureau : LIGNES[action];
  // Null details become an empty object, so builders can destructure without a check. The string
  // test also removes a 0 left by a count, which React would otherwise print.
  return (lignes?.(details ?? {}) ?? []).filter((ligne) => typeof ligne === 'string' && ligne !== '') as string[];
}
