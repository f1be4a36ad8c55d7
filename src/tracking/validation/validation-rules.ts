import type { Role } from '../../core/auth/auth-user';
import { distincts } from '../../core/client/read-rows';
import { validationWindowExpired } from '../../core/lessons/confirmation-deadline';
import type { Course } from '../../core/lessons/course';
import { estMatiereCoran } from '../../l10n/quran';
import { passageFaux } from '../editors/quran-passage';
import { validerSuiviLecture } from '../editors/suivi-lecture';
import { rowFaux, type VerseRangeRow } from '../editors/verse-range';
import {
  emptyTrackingV2,
  hasTrackingContent,
  isTrackingV2,
  type QuranEntry,
  type QuranTracking,
  type TrackingData,
  visibleParts,
} from '../records/tracking-record';
import type { Attendance } from '../records/tracking-service';
import { missingRequiredFields, type TrackingTemplate, type TrackingTemplateField } from '../records/tracking-template';

// --- The lesson

/** Whether its teacher has said already what became of it. */
export const estConfirme = ({ status }: Pick<Course, 'status'>) => status === 'done' || status === 'absent_unjustified';

/** Whether it is too late to say it. The office is never too late. */
export function estVerrouille(
  cours: Pick<Course, 'status' | 'date' | 'validationUnlockedUntil' | 'durationMin'>,
  role: Role,
  maintenant: number,
): boolean {
  const { date, validationUnlockedUntil, durationMin } = cours;
  if (estConfirme(cours) || role !== 'teacher') return false;
  return validationWindowExpired(date, validationUnlockedUntil, durationMin, maintenant);
}

/** Until when the office has reopened it; null when it has not, or no longer. */
export function reouvertJusqua(
  { validationUnlockedUntil }: Pick<Course, 'validationUnlockedUntil'>,
  maintenant: number,
): string | null {
  return Date.parse(validationUnlockedUntil ?? '') > maintenant ? validationUnlockedUntil : null;
}

// --- What the teacher says of it

export interface DitDuCours {
  statut: Course['status'];
  /** Whether the teacher came late; null until answered. */
  retard: boolean | null;
  minutes: number;
  /** Has waited 15 minutes for the student. */
  attendu: boolean;
  note: string;
}

/** What is missing before the next step: a text of the dialog, what follows it, and the fields that it speaks of. */
export interface Probleme {
  texte?:
    | 'errWaited'
    | 'errLateAnswer'
    | 'errLateMinutes'
    | 'errNoTpl'
    | 'errMissing'
    | 'suiviVideErr'
    | 'versetsErr'
    | 'commonMissing';
  detail?: string;
  champs?: string[];
}

export function problemeDuStatut({ statut, retard, minutes, attendu }: DitDuCours): Probleme | null {
  if (statut === 'absent_unjustified') return attendu ? null : { texte: 'errWaited', champs: ['attendu'] };
  if (statut !== 'done') return null;
  if (retard === null) return { texte: 'errLateAnswer', champs: ['retard'] };
  return retard && minutes <= 0 ? { texte: 'errLateMinutes', champs: ['minutes'] } : null;
}

/** The lesson's note for the office, in French; null leaves the one that is there. `absents` of a group. */
export function noteDuCours(dit: DitDuCours, absents?: number): string | null {
  const { statut, retard, minutes, attendu } = dit;
  const enRetard = `Professeur en retard de ${minutes} min.`;
  const lignes = [
    dit.note.trim(),
    statut === 'absent_unjustified' && attendu && '✓ Patience 15 minutes confirmée par le professeur.',
    statut === 'done' && retard && (absents === undefined ? `⏱ ${enRetard}` : enRetard),
    absents && `${absents} eleve(s) absent(s) - cours paye normalement.`,
  ];
  return lignes.filter(Boolean).join('\n') || null;
}

// --- Its tracking

/** Which form a tracking is written in: records of the older forms keep theirs. */
export type FormeDuSuivi = 'structure' | 'lecture' | 'modele';

/** The app's own entries, such as the teacher's lateness, say nothing of what was studied. */
const aDesValeurs = (data: TrackingData) => Object.keys(data).some((cle) => !cle.startsWith('__'));

export function formeDuSuivi(data: TrackingData, subject: string): FormeDuSuivi {
  if (isTrackingV2(data) || !aDesValeurs(data)) return 'structure';
  return estMatiereCoran(subject) ? 'modele' : 'lecture';
}

export const suiviRempli = (data: TrackingData) =>
  isTrackingV2(data) ? hasTrackingContent(visibleParts(data)) : aDesValeurs(data);

export function isHomeworkField(text: string): boolean {
  return /devoir|واجب|homework|à compléter|a completer/i.test(text);
}

/** The fields that a teacher fills in here: homework is given elsewhere. */
export function champsDuModele(modele: TrackingTemplate): TrackingTemplateField[] {
  return modele.fields.filter(({ label }) => !isHomeworkField([label.fr, label.ar, label.en].join(' ')));
}

interface Formulaire {
  forme: FormeDuSuivi;
  modele: TrackingTemplate | null;
}

export function problemeDuSuivi({ forme, modele }: Formulaire, data: TrackingData): Probleme | null {
  if (forme === 'structure') {
    if (!suiviRempli(data)) return { texte: 'suiviVideErr' };
    return passagesDe(data).some(passageFaux) ? { texte: 'versetsErr' } : null;
  }
  if (forme === 'lecture') {
    const detail = validerSuiviLecture(data);
    return detail ? { detail } : null;
  }
  if (!modele) return { texte: 'errNoTpl' };
  const manquants = missingRequiredFields(champsDuModele(modele), data);
  if (manquants.length > 0) return { texte: 'errMissing', detail: manquants.join(', ') };
  const versets = modele.fields.filter(({ type }) => type === 'verset_range').flatMap(({ id }) => data[id] ?? []);
  return versets.some((ligne) => rowFaux(ligne as VerseRangeRow)) ? { texte: 'versetsErr' } : null;
}

function passagesDe(data: TrackingData): QuranEntry[] {
  if (data.kind !== 'coran') return [];
  const { today, homework } = data as unknown as Partial<QuranTracking>;
  return [today, homework].flatMap((partie) => [...(partie?.memo ?? []), ...(partie?.review ?? [])]);
}

/** A group to which nobody came needs no tracking. */
export function problemeDuGroupe(formulaire: Formulaire, data: TrackingData, presents: number): Probleme | null {
  if (presents === 0) return null;
  return suiviRempli(data) ? problemeDuSuivi(formulaire, data) : { texte: 'commonMissing' };
}

// --- A group's students

export interface Membre {
  id: string;
  firstName: string;
  lastName: string;
}

/**
 * Whose lesson it was: of the session's students today, and of those of whom something is stored (`stockes`; null: of the
 * class). One that was confirmed before and is open again stays that of whom was spoken then, and a record of the class
 * alone is that of the main student.
 */
export function elevesDuCours(
  { validatedAt, studentId }: Pick<Course, 'validatedAt' | 'studentId'>,
  inscrits: readonly string[],
  stockes: readonly { studentId: string | null; status?: Attendance }[],
): string[] {
  const nommes = distincts(stockes.map((dit) => dit.studentId));
  const tous = distincts([...inscrits, ...nommes]);
  // One who was excused before the lesson says nothing of the others.
  const dits = stockes.some(({ status }) => status !== 'absent_justified');
  if (validatedAt && dits && nommes.length > 0) return tous.filter((id) => nommes.includes(id));
  return validatedAt && nommes.length === 0 && stockes.length > 0 ? [studentId] : tous;
}

export interface DitDeLEleve {
  presence: Attendance;
  appreciation: string | null;
  remarque: string;
}

export const PRESENT: DitDeLEleve = { presence: 'present', appreciation: null, remarque: '' };

/** What a student's record has in common with the others': all but the own mark and remark. */
export function partCommune({ appreciation: _, studentMessage: __, ...commun }: TrackingData): TrackingData {
  return commun;
}

// --- The steps in which it is said

export type Etape = 'statut' | 'eleves' | 'suivi';

interface Pas {
  titre: 'validation' | 'tracking';
  bouton: 'validate' | 'next' | 'validateAll' | 'saveThisTracking' | 'saveFinal';
  /** Where its button leads; null: the lesson is confirmed. */
  suite: Etape | null;
  retour: Etape | null;
}

/** An absence needs only the first; a group's common tracking is written beside what is said of its students. */
export function etapes({ tenu, groupe }: { tenu: boolean; groupe: boolean }): Record<Etape, Pas> {
  return {
    statut: tenu
      ? { titre: 'validation', bouton: 'next', suite: groupe ? 'eleves' : 'suivi', retour: null }
      : { titre: 'validation', bouton: 'validate', suite: null, retour: null },
    eleves: { titre: 'tracking', bouton: 'validateAll', suite: null, retour: 'statut' },
    suivi: groupe
      ? { titre: 'tracking', bouton: 'saveThisTracking', suite: 'eleves', retour: 'eleves' }
      : { titre: 'tracking', bouton: 'saveFinal', suite: null, retour: 'statut' },
  };
}

// --- What is stored

export interface AEcrire {
  /** Null: the whole class. */
  eleve: Membre | null;
  data: TrackingData | null;
  presence: Attendance | null;
}

/**
 * The records and attendances of a lesson that took place, in the order in which they are stored. A group to which
 * nobody came has one record for all: the lesson is paid. What was only taken over from the last lesson (`repris`) is
 * then left out, for families would read it as what was studied. The class's record is read by today's main student: whoever
 * learned alone before has the own (`nommer`).
 */
export function suivisDuCours(
  dit: DitDuCours,
  ecrit: TrackingData,
  membres: readonly Membre[],
  eleves: Readonly<Record<string, DitDeLEleve>>,
  { repris = false, nommer = membres.length > 1 } = {},
): AEcrire[] {
  const suivi = isTrackingV2(ecrit) ? { ...visibleParts(ecrit) } : ecrit;
  const retard = {
    __teacher_was_late: dit.retard === true,
    __teacher_late_minutes: dit.retard ? dit.minutes : 0,
  };
  const classe = (data: TrackingData) => ({ eleve: null, data: { ...data, ...retard }, presence: null });
  if (!nommer) return [classe(suivi)];
  const parEleve = membres.map((eleve): AEcrire => {
    const { presence, appreciation, remarque } = eleves[eleve.id] ?? PRESENT;
    const propre = {
      ...(appreciation && { appreciation }),
      ...(remarque.trim() && { studentMessage: remarque.trim() }),
    };
    return { eleve, presence, data: presence === 'present' ? { ...suivi, ...propre, ...retard } : null };
  });
  if (parEleve.some(({ data }) => data)) return parEleve;
  return [...parEleve, classe(repris && isTrackingV2(suivi) ? { ...emptyTrackingV2(suivi.kind) } : suivi)];
}
