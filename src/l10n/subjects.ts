import { fiveLangs, langueConnue, type FiveLangLabel } from './langue';

/** One subject of the office's catalogue; a name that the office has not written is "". */
export interface ManagedSubject {
  id: string;
  key: string;
  nameFr: string;
  nameEn: string;
  nameAr: string;
  nameRu: string;
  nameEs: string;
  durationMin: number;
  sortOrder: number;
  isActive: boolean;
  createdAt: string;
}

const ARABE = fiveLangs('Langue arabe', 'Arabic', 'اللغة العربية', 'Арабский язык', 'Lengua árabe');
const CORAN = fiveLangs('Coran', 'Quran', 'القرآن', 'Коран', 'Corán');
const TAJWID = fiveLangs('Tajwîd', 'Tajwid', 'التجويد', 'Таджвид', 'Taywid');

/** Labels for the main subjects, by the stored text in lower case, for as long as the catalogue has no answer. */
const BUILTIN_SUBJECT_LABELS = new Map<string, FiveLangLabel>([
  ['langue arabe', ARABE],
  ['arabe', ARABE],
  ['coran', CORAN],
  ['tajwid', TAJWID],
  ['tajwîd', TAJWID],
]);

/** The subject names that stand inside stored French phrases. */
export const TRADUCTION_MATIERES = { 'langue arabe': ARABE, coran: CORAN, tajwid: TAJWID };

/** Matches the pattern (a regular-expression source) wherever no letter or digit of any script touches it. */
export function regexMotEntier(pattern: string): RegExp {
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${pattern})(?![\\p{L}\\p{N}])`, 'giu');
}

export function subjectNameIn(subject: ManagedSubject | undefined, lang: string): string {
  if (!subject) return '';
  const noms: Partial<Record<string, string>> = {
    en: subject.nameEn,
    ar: subject.nameAr,
    ru: subject.nameRu,
    es: subject.nameEs,
  };
  return noms[lang] || subject.nameFr;
}

/** The catalogue's name of a stored subject, which may be its key or its French, English or Arabic name. */
export function labelFromManagedSubjects(
  subjects: readonly ManagedSubject[],
  text: string | null | undefined,
  lang: string,
): string {
  const t = (text ?? '').trim();
  if (!t) return '';
  const bas = t.toLowerCase();
  const trouve = subjects.find(
    (s) =>
      s.key === t ||
      s.nameFr.trim().toLowerCase() === bas ||
      s.nameEn.trim().toLowerCase() === bas ||
      s.nameAr.trim() === t,
  );
  return subjectNameIn(trouve, lang) || t;
}

/** The label of a stored subject: from the catalogue, else from the main subjects, else the text as stored. */
export function localizeSubject(
  text: string | null | undefined,
  lang: string,
  subjects: readonly ManagedSubject[] = [],
): string {
  const t = (text ?? '').trim();
  const langue = langueConnue(lang);
  if (subjects.length > 0) {
    const nom = labelFromManagedSubjects(subjects, t, langue);
    if (nom !== t || langue === 'fr') return nom;
  }
  return BUILTIN_SUBJECT_LABELS.get(t.toLowerCase())?.[langue] ?? t;
}
