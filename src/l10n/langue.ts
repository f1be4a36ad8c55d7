/** The interface languages, in the order of every language select. French is the language of all stored texts. */
export const LANGUES_APPLI = ['fr', 'en', 'ar', 'ru', 'es'] as const;
export type Langue = (typeof LANGUES_APPLI)[number];

export const NOMS_LANGUES: Record<Langue, string> = {
  fr: 'Français',
  en: 'English',
  ar: 'العربية',
  ru: 'Русский',
  es: 'Español',
};

/** In which their dates and numbers are written. */
export const LOCALES_INTL: Record<Langue, string> = {
  fr: 'fr-FR',
  en: 'en-US',
  ar: 'ar-EG',
  ru: 'ru-RU',
  es: 'es-ES',
};

export function estLangue(code: unknown): code is Langue {
  return (LANGUES_APPLI as readonly unknown[]).includes(code);
}

/** French for any code that is no language of the app. */
export function langueConnue(code: string | null | undefined): Langue {
  return estLangue(code) ? code : 'fr';
}

/**
 * What a table of texts has for a language. One that has fewer languages gives French for the others.
 */
export function textPicker<T>(textes: Partial<Record<Langue, T>> & { fr: T }, langue: string | null | undefined): T {
  return textes[langueConnue(langue)] ?? textes.fr;
}

/** The language of data and page texts that exist in four languages only: Spanish reads French. */
export type LangueDonnees = Exclude<Langue, 'es'>;

export function langueDonnees(langue: Langue): LangueDonnees {
  return langue === 'es' ? 'fr' : langue;
}

/** A label that lives outside the text tables, such as a menu entry. */
export type FiveLangLabel = Record<Langue, string>;

export function fiveLangs(fr: string, en: string, ar: string, ru: string, es: string): FiveLangLabel {
  return { fr, en, ar, ru, es };
}
