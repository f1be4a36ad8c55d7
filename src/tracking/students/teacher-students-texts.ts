/**
 * Holds the words of the teacher's student list in French, English and Arabic, for textPicker to
 * choose from. The hour units are set straight after the number, so 6 reads "6h / sem" in a row.
 */
const fr = {
  loading: 'Chargement...',
  none: 'Aucun étudiant ne vous est encore affecté.',
  noneFound: "Essayez d'ajuster les filtres ou la recherche.",
  active: 'Actif',
  hours: 'h / sem',
  hoursShort: 'h',
  subjects: 'Matières',
  slots: 'Créneaux hebdo',
  zoom: 'Contact Zoom',
  tracking: 'Voir le suivi',
  books: 'Manuels',
  grade: 'Noter',
};
/**
 * Derived from the French object, so a key added there fails to compile until English and Arabic
 * have it too.
 */
type Textes = typeof fr;

const en: Textes = {
  loading: 'Loading...',
  none: 'No students assigned to you yet.',
  noneFound: 'Try adjusting filters or search.',
  active: 'Active',
  hours: 'h / week',
  hoursShort: 'h',
  subjects: 'Subjects',
  slots: 'Weekly slots',
  zoom: 'Zoom contact',
  tracking: 'Progress log',
  books: 'Books',
  grade: 'Grade',
};

const ar: Textes = {
  loading: 'جاري التحميل...',
  none: 'لا يوجد طلاب مسجلين بعد.',
  noneFound: 'حاول تعديل المرشحات أو البحث.',
  active: 'نشط',
  hours: 'س / أسبوع',
  hoursShort: 'س',
  subjects: 'المواد',
  slots: 'الحصص الأسبوعية',
  zoom: 'التواصل عبر Zoom',
  tracking: 'المتابعة',
  books: 'الكتب',
  grade: 'علامة',
};

/** Other languages read French. */
export const TEACHER_STUDENTS_TEXTS = { fr, en, ar };
