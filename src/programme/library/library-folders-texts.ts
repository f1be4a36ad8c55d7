/**
 * Holds the wording of the read-only folder view of the library in four languages;
 * library-folders.tsx picks one set with textPicker and the language of the app. The French set
 * gives the others their shape, so a new text starts here and is then owed in each language. The
 * keys manual and test are also the two values of a book's kind: Livres reads them as t[kind], so
 * renaming one breaks that lookup.
 */
const fr = {
  search: 'Rechercher un livre ou un dossier…',
  expandAll: 'Tout déplier',
  collapseAll: 'Tout replier',
  readOnlyHint: 'Vous pouvez consulter les livres ; le classement est géré par le bureau.',
  root: 'Bibliothèque',
  empty: "Aucun dossier pour l'instant.",
  noMatch: 'Rien ne correspond à cette recherche.',
  emptyFolder: 'Dossier vide',
  unfiled: 'À classer',
  unfiledHint: 'Livres sans dossier.',
  manual: 'Manuel',
  test: 'Test',
  common: 'Ressource commune',
  commonHint: 'Mise à disposition par la plateforme : consultable, non modifiable.',
  open: 'Ouvrir',
};
/**
 * Since fr has no "as const", its values widen to string: the other languages may hold any
 * wording, but a missing or extra key stops the compile.
 */
type Textes = typeof fr;

const en: Textes = {
  search: 'Search a book or a folder…',
  expandAll: 'Expand all',
  collapseAll: 'Collapse all',
  readOnlyHint: 'You can view the books; the filing is managed by the office.',
  root: 'Library',
  empty: 'No folder yet.',
  noMatch: 'Nothing matches this search.',
  emptyFolder: 'Empty folder',
  unfiled: 'To file',
  unfiledHint: 'Books without a folder.',
  manual: 'Textbook',
  test: 'Test',
  common: 'Shared resource',
  commonHint: 'Provided by the platform: can be viewed, not edited.',
  open: 'Open',
};

const ar: Textes = {
  search: 'ابحث عن كتاب أو مجلد…',
  expandAll: 'توسيع الكل',
  collapseAll: 'طيّ الكل',
  readOnlyHint: 'يمكنك الاطلاع على الكتب؛ التصنيف يديره المكتب.',
  root: 'المكتبة',
  empty: 'لا توجد مجلدات بعد.',
  noMatch: 'لا شيء يطابق هذا البحث.',
  emptyFolder: 'مجلد فارغ',
  unfiled: 'غير مصنَّف',
  unfiledHint: 'كتب بدون مجلد.',
  manual: 'كتاب',
  test: 'اختبار',
  common: 'مورد مشترك',
  commonHint: 'مقدَّم من المنصة: للاطلاع فقط.',
  open: 'فتح',
};

const ru: Textes = {
  search: 'Найти книгу или папку…',
  expandAll: 'Развернуть всё',
  collapseAll: 'Свернуть всё',
  readOnlyHint: 'Вы можете просматривать книги; папками управляет офис.',
  root: 'Библиотека',
  empty: 'Папок пока нет.',
  noMatch: 'Ничего не найдено.',
  emptyFolder: 'Пустая папка',
  unfiled: 'Без папки',
  unfiledHint: 'Книги без папки.',
  manual: 'Учебник',
  test: 'Тест',
  common: 'Общий ресурс',
  commonHint: 'Предоставлен платформой: только для просмотра.',
  open: 'Открыть',
};

export const FOLDER_TREE_TEXTS = { fr, en, ar, ru };
