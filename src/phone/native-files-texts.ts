/**
 * Holds the two messages for a file that the phone can't show: one for when no app opens its kind,
 * the other for whatever else fails. The French texts also set the type, so a translation that
 * lacks one doesn't compile. They serve as the fallback for a page language without an entry, so
 * `fr` must stay.
 */
const fr = {
  sansAppli: "Aucune application de ce téléphone n'ouvre ce genre de fichier.",
  impossible: "Ce fichier n'a pas pu être ouvert. Réessayez ; si le téléphone est plein, libérez d'abord de la place.",
};

/** By the page's language: only phones load these. */
export const MOTS_FICHIERS: Record<string, typeof fr> = {
  fr,
  en: {
    sansAppli: 'No app on this phone opens this kind of file.',
    impossible: 'This file could not be opened. Try again; if the phone is full, make some room first.',
  },
  ar: {
    sansAppli: 'لا يوجد في هذا الهاتف تطبيق يفتح هذا النوع من الملفات.',
    impossible: 'تعذّر فتح هذا الملف. أعد المحاولة، وإن كانت ذاكرة الهاتف ممتلئة فأفرغ بعض المساحة أولًا.',
  },
  ru: {
    sansAppli: 'На этом телефоне нет приложения, которое открывает такие файлы.',
    impossible:
      'Не удалось открыть этот файл. Попробуйте ещё раз; если память телефона заполнена, сначала освободите место.',
  },
  es: {
    sansAppli: 'Ninguna aplicación de este teléfono abre este tipo de archivo.',
    impossible:
      'No se ha podido abrir este archivo. Inténtalo de nuevo; si el teléfono está lleno, libera espacio antes.',
  },
};
