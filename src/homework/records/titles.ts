import { libelleExamen } from '../../l10n/exams';
import { traduireLibelle } from '../../l10n/notices/phrases';
import type { BookHomework } from './homework';

/** The level of a level exam; null for all other work. */
export function niveauExamen({ kind, examLevel }: Pick<BookHomework, 'kind' | 'examLevel'>): number | null {
  const niveau = Number(examLevel?.trim() || NaN);
  return kind === 'examen' && Number.isFinite(niveau) ? niveau : null;
}

/**
 * A stored title with its known phrases in the user's language. Where that would mix two scripts, it stays as written; what a
 * teacher has added to an English or Spanish one stays French.
 */
export function titreLisible(titre: string, lang: string): string {
  const traduit = traduireLibelle(titre, lang);
  return (lang === 'ar' || lang === 'ru') && /\p{Script=Latin}/u.test(traduit) ? titre : traduit;
}

/** "Niveau 2 — Première moitié" for a level exam, else the title; both in the user's language. */
export function titreDevoir(
  devoir: Pick<BookHomework, 'kind' | 'title' | 'examLevel' | 'examPart'>,
  lang: string,
): string {
  return libelleExamen(niveauExamen(devoir), devoir.examPart, lang) || titreLisible(devoir.title, lang);
}
