import type { LangueDonnees } from '../../l10n/langue';

/** "D-00042"; null for a profile without a file at the office. */
export function formatDossierNo(value: unknown): string | null {
  const numero = Math.trunc(Number(value));
  return Number(value) > 0 && Number.isFinite(numero) ? `D-${String(numero).padStart(5, '0')}` : null;
}

export const FILE_NUMBER_LABEL: Record<LangueDonnees, string> = {
  fr: 'Dossier n°',
  en: 'File no.',
  ar: 'رقم الملف',
  ru: 'Номер дела',
};
