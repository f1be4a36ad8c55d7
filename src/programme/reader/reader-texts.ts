/*
 * Holds the reader's few labels in five languages and hands out the set for the language asked
 * for.
 */
import { textPicker, type Langue } from '../../l10n/langue';

/**
 * The French set is the model for the others: a key added here is a type error until each language
 * has it.
 */
const fr = {
  lire: 'Lire',
  onglet: 'Nouvel onglet',
  telecharger: 'Télécharger',
  fermer: 'Fermer',
  impossible: "Impossible d'afficher ce document",
  ouverture: 'Ouverture…',
};

/**
 * Keyed by Langue, so a language added to that type has to get its texts here before the code
 * compiles.
 */
const TEXTES: Record<Langue, typeof fr> = {
  fr,
  en: {
    lire: 'Read',
    onglet: 'New tab',
    telecharger: 'Download',
    fermer: 'Close',
    impossible: 'This document cannot be displayed',
    ouverture: 'Opening…',
  },
  ar: {
    lire: 'قراءة',
    onglet: 'علامة تبويب جديدة',
    telecharger: 'تحميل',
    fermer: 'إغلاق',
    impossible: 'تعذّر عرض هذا المستند',
    ouverture: 'جارٍ الفتح…',
  },
  ru: {
    lire: 'Читать',
    onglet: 'Новая вкладка',
    telecharger: 'Скачать',
    fermer: 'Закрыть',
    impossible: 'Не удалось отобразить документ',
    ouverture: 'Открытие…',
  },
  es: {
    lire: 'Leer',
    onglet: 'Nueva pestaña',
    telecharger: 'Descargar',
    fermer: 'Cerrar',
    impossible: 'No se puede mostrar este documento',
    ouverture: 'Abriendo…',
  },
};

/** What the reader says in the user's language; its tools are French in every language. */
export function readerTexts(lang: string): typeof fr {
  // Takes a plain string, so what a code outside the table gets is up to textPicker.
  return textPicker(TEXTES, lang);
}
