import type { Langue } from '../../l10n/langue';

/** "Page 2": a page that waits to be sent. */
export const PAGE_N: Record<Langue, (rang: number) => string> = {
  fr: (rang) => `Page ${rang}`,
  en: (rang) => `Page ${rang}`,
  ar: (rang) => `صفحة ${rang}`,
  ru: (rang) => `Страница ${rang}`,
  es: (rang) => `Página ${rang}`,
};
