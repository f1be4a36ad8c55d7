import type { Langue } from '../../l10n/langue';
import { confirmer } from '../../ui/confirm';

/** "Page 2": a page that waits to be sent. */
export const PAGE_N: Record<Langue, (rang: number) => string> = {
  fr: (rang) => `Page ${rang}`,
  en: (rang) => `Page ${rang}`,
  ar: (rang) => `صفحة ${rang}`,
  ru: (rang) => `Страница ${rang}`,
  es: (rang) => `Página ${rang}`,
};

const PERTE: Record<Langue, { titre: string; texte: string; bouton: string }> = {
  fr: {
    titre: 'Fermer sans envoyer ?',
    texte: 'Les pages ajoutées ne seront pas gardées.',
    bouton: 'Fermer sans envoyer',
  },
  en: {
    titre: 'Close without sending?',
    texte: 'The pages you added will not be kept.',
    bouton: 'Close without sending',
  },
  ar: { titre: 'الإغلاق دون إرسال؟', texte: 'لن تُحفظ الصفحات التي أضفتها.', bouton: 'الإغلاق دون إرسال' },
  ru: {
    titre: 'Закрыть без отправки?',
    texte: 'Добавленные страницы не сохранятся.',
    bouton: 'Закрыть без отправки',
  },
  es: {
    titre: '¿Cerrar sin enviar?',
    texte: 'Las páginas añadidas no se guardarán.',
    bouton: 'Cerrar sin enviar',
  },
};

/** Asks before pages are lost that were photographed and not sent. */
export function confirmerPerte(langue: Langue): Promise<boolean> {
  return confirmer(PERTE[langue]);
}
