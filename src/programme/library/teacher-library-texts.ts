/**
 * Holds the library page's header and tab labels by language, for `textPicker` to choose from.
 */
const fr = {
  kicker: 'Enseignement',
  title: 'Ma bibliothèque',
  subtitle: "Tout ce qu'il faut pour enseigner un niveau, au même endroit",
  folders: 'Dossiers',
  program: 'Programme',
  boards: 'Tableaux de cours',
};
/**
 * Taken from the French texts, so a key added there must be added to the other languages before
 * the code compiles.
 */
type Textes = typeof fr;

const en: Textes = {
  kicker: 'Teaching',
  title: 'My library',
  subtitle: 'Everything needed to teach a level, in one place',
  folders: 'Folders',
  program: 'Programme',
  boards: 'Class boards',
};

const ar: Textes = {
  kicker: 'التدريس',
  title: 'مكتبتي',
  subtitle: 'كل ما يلزم لتدريس المستوى في مكان واحد',
  folders: 'المجلدات',
  program: 'البرنامج',
  boards: 'سبورات الحصص',
};

const ru: Textes = {
  kicker: 'Enseignement',
  title: 'Ma bibliothèque',
  subtitle: "Tout ce qu'il faut pour enseigner un niveau, au même endroit",
  folders: 'Папки',
  program: 'Programme',
  boards: 'Tableaux de cours',
};

export const LIBRARY_PAGE_TEXTS = { fr, en, ar, ru };
