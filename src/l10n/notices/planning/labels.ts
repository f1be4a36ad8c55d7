/*
 * Puts stored codes, names, subjects and amounts into words for a notice. Stored text goes through
 * `texte`, which trims it and throws on anything but text, a number or nothing. The text tables
 * come in as arguments, so the functions keep no state, and a missing value mostly becomes an
 * empty string.
 */
import { ROLES_BUREAU, type Role } from '../../../core/auth/auth-user';
import { normalizeSearchText } from '../../../core/text/search-match';
import { type PlanningNoticeMetadata, texte } from './metadata';
import type { LangueNotice, TEXTES_NOTICE_HORAIRE, TEXTES_NOTICE_PLANNING } from './planning-texts';

export type Textes = (typeof TEXTES_NOTICE_PLANNING)[LangueNotice];
export type TextesHoraire = (typeof TEXTES_NOTICE_HORAIRE)[LangueNotice];

export function lire(libelles: Record<string, string>, code: string): string | undefined {
  // Own keys only: a code such as "constructor" would otherwise find what every object inherits.
  return Object.hasOwn(libelles, code) ? libelles[code] : undefined;
}

/** The label of a code; what is no code is shown as it stands. */
export function libelle(libelles: Record<string, string>, code: unknown): string {
  const lu = texte(code);
  return lire(libelles, lu) ?? lu;
}

export function libelleEleveNotice({ students, student_name }: PlanningNoticeMetadata, t: Textes): string {
  const noms = (students ?? []).map(({ name }) => texte(name)).filter(Boolean);
  // Two names or more win over `student_name`, which wins over a single name in `students`.
  return noms.length > 1 ? noms.join(' & ') : texte(student_name) || noms[0] || t.unknownStudent;
}

const MATIERES_AR = [
  ['arabe', 'اللغة العربية'],
  ['coran', 'القرآن الكريم'],
  ['tajwid', 'التجويد'],
  ['tajweed', 'التجويد'],
] as const;

export function libelleMatiereNotice(matiere: unknown, langue: LangueNotice): string {
  const stockee = texte(matiere);
  if (langue !== 'ar') return stockee;
  const cherchee = normalizeSearchText(stockee);
  // A part of the subject is enough, and the first match wins; an unknown subject stays as stored.
  return MATIERES_AR.find(([mot]) => cherchee.includes(mot))?.[1] ?? stockee;
}

/** " (a, b)", or nothing */
export function parenthese(...parties: string[]): string {
  const ecrites = parties.filter(Boolean).join(', ');
  return ecrites && ` (${ecrites})`;
}

export function libelleAuteurNotice(auteur: PlanningNoticeMetadata['actor'], t: Textes): string {
  const nom = texte(auteur?.name);
  const role = auteur?.role;
  // These three roles are worded around a name, so without one the author stays general.
  if (role === 'student' || role === 'parent' || role === 'teacher') return nom ? t[role](nom) : t.someone;
  return ROLES_BUREAU.includes(role as Role) ? t.admin + parenthese(nom) : t.system;
}

export function libelleModeNotice(mode: unknown, t: Textes): string {
  if (mode === 'binome') return t.modeBinome;
  return mode === 'groupe' ? t.modeGroup : t.modeIndividual;
}

export const ecrireAge = (age: unknown, t: Textes) => (typeof age === 'number' ? t.years(String(age)) : '');
/**
 * Null and zero both give an empty string.
 */
export const ecrireDuree = (duree: number | null, t: Textes) => (duree ? t.duration(duree) : '');
