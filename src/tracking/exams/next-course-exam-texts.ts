/**
 * Holds the wording, in French and Arabic, for planning an exam at a student's next lesson:
 * labels, hints, button states and the messages after sending. The French object sets the shape
 * and the Arabic one is typed by it, so a key added to one alone fails to compile. Most entries
 * are plain strings. A date and a number of students are filled in through small functions
 * instead, so callers have to call those two.
 */
const fr = {
  button: 'Examen au prochain cours',
  program: 'Programme du suivi',
  level: 'Niveau du suivi',
  part: 'Partie du livre',
  choosePart: 'Choisissez la partie à examiner.',
  // The date goes in as it is given: the caller formats it for the reader's language.
  nextCourse: (date: string) => `Rattaché au prochain cours : ${date}`,
  noNextCourse: "Aucun prochain cours n'est planifié : l'examen sera rattaché au cours en cours de validation.",
  sujet: "Sujet de l'examen",
  noLevel: "Renseignez d'abord le programme et le niveau dans le suivi : c'est d'eux que partent les examens proposés.",
  rattrapage: 'Examen de rattrapage',
  none: 'Aucun sujet de ce type dans la bibliothèque pour ce niveau.',
  empty:
    'La bibliothèque des examens ne contient aucun sujet pour ce niveau. Le bureau doit en déposer un dans « Manuels et tests ».',
  to: 'Envoyer à',
  send: "Envoyer l'examen",
  sending: 'Envoi…',
  cancel: 'Annuler',
  loading: 'Chargement de la bibliothèque…',
  // 3 names the number of students; 1 takes the singular sentence, and so would 0.
  ok: (eleves: number) =>
    eleves > 1
      ? `Examen programmé pour ${eleves} élèves. Ils sont prévenus et le retrouvent dans « Examens ».`
      : "Examen programmé. L'élève est prévenu et le retrouve dans « Examens ».",
  err: "L'envoi a échoué : ",
};
type Textes = typeof fr;
/**
 * The parameters of the functions below get their types from `Textes`, so they are written without
 * any.
 */
const ar: Textes = {
  button: 'امتحان في الدرس القادم',
  program: 'برنامج المتابعة',
  level: 'مستوى المتابعة',
  part: 'جزء الكتاب',
  choosePart: 'اختر الجزء المُمتَحَن.',
  nextCourse: (date) => `مرتبط بالدرس القادم: ${date}`,
  noNextCourse: 'لا يوجد درس قادم مجدول: سيُربط الامتحان بالدرس الجاري تأكيده.',
  sujet: 'موضوع الامتحان',
  noLevel: 'حدّد أولًا البرنامج والمستوى في المتابعة: منهما تُقترح الامتحانات.',
  rattrapage: 'امتحان التعويض',
  none: 'لا يوجد موضوع من هذا النوع في المكتبة لهذا المستوى.',
  empty: 'مكتبة الامتحانات لا تحتوي على أي موضوع لهذا المستوى. على الإدارة إضافته في «الكتب والاختبارات».',
  to: 'إرسال إلى',
  send: 'إرسال الامتحان',
  sending: 'جارٍ الإرسال…',
  cancel: 'إلغاء',
  loading: 'جارٍ تحميل المكتبة…',
  ok: (eleves) =>
    eleves > 1
      ? `تمت برمجة الامتحان لـ${eleves} طلاب. تم إشعارهم وسيجدونه في «الامتحانات».`
      : 'تمت برمجة الامتحان. تم إشعار الطالب وسيجده في «الامتحانات».',
  err: 'فشل الإرسال: ',
};

/** For teachers, who write in Arabic; every other language reads French. */
export const NEXT_COURSE_EXAM_TEXTS = { fr, ar };
