/*
 * Holds the texts of the student's exams in five languages, as one object for each language. The
 * French object sets the shape and the others are typed after it, so a missing or misspelt key
 * fails at compile time. Most entries are plain strings, while those that carry a date or a number
 * of pages are functions, because word order and plurals differ between languages. The exported
 * record is indexed with the app's language, and the chosen object is then read directly.
 */
import { compterAr, compterRu, s } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

/**
 * The type is inferred from this object without `as const`, so the wording stays free in the
 * translations while the keys are fixed. The lists are plain string arrays: the compiler does not
 * notice a step left out in one language. The keys of `groups` are the exam states, since the page
 * looks its headings up by state. The last of `afterSteps` quotes the label of the send button, so
 * it has to change together with `sendExam`.
 */
const fr = {
  kicker: 'Mes cours',
  title: 'Examens',
  subtitle:
    'Votre examen de niveau : consignes, téléchargement du sujet, envoi de votre copie après le cours, puis correction.',
  empty: "Aucun examen pour l'instant.",
  emptyDesc: 'Dès que votre professeur vous envoie un examen, il apparaît ici et y reste.',
  groups: {
    a_passer: 'Examens à passer',
    programme: 'Examens programmés',
    copie_envoyee: 'Copies envoyées — en attente de correction',
    corrige: 'Corrigés',
  },

  exam: 'Examen',
  // Expects a date that is already formatted. The article `le` belongs to this text, so the date
  // must come without one.
  examOn: (date: string) => `Examen prévu le ${date}`,
  toPass: 'À passer',
  deadline: 'À rendre avant le',
  prepTitle: 'Préparation de votre examen',
  prepIntro: 'Votre examen aura lieu lors de votre prochain cours avec votre professeur.',
  prepSteps: [
    'Téléchargez votre examen.',
    'Imprimez-le avant votre prochain cours.',
    "Préparez votre feuille d'examen pour le jour du cours.",
  ],
  warnLead: 'Important :',
  warnBody:
    "vous ne devez pas consulter les questions ni commencer l'examen avant la présence de votre professeur. L'examen doit être réalisé uniquement pendant le cours, sous la supervision de votre professeur.",
  download: "Télécharger l'examen",
  afterTitle: 'Examen de fin de niveau — après le cours',
  afterLesson: 'Après le cours',
  afterBody: "Une fois l'examen terminé, vous devez :",
  afterSteps: [
    'Photographier ou scanner votre examen terminé.',
    'Importer le ou les fichiers.',
    'Cliquer sur « Envoyer mon examen ».',
  ],
  notYet: "L'envoi sera possible le jour de votre cours, une fois l'examen passé.",

  sendExam: 'Envoyer mon examen',
  resendExam: 'Renvoyer mon examen',
  takePhoto: 'Prendre une photo',
  fromGallery: 'Choisir dans la galerie',
  noPhoto: "Aucune photo pour l'instant.",
  checkBefore: "Vérifiez chaque page avant d'envoyer : votre professeur la recevra telle quelle.",
  sentOk: 'Copie envoyée. Votre professeur est prévenu.',

  sentOn: 'Copie envoyée le',
  waiting: "Votre professeur n'a pas encore corrigé.",
  openSubject: 'Télécharger le sujet',
  grade: 'Note',
  note: 'Remarque du professeur',
  seeCorrected: 'Voir ma copie corrigée',
  // The helper gets only the number and supplies the ending, which works because the noun takes a
  // plain `s`: 3 gives `3 pages`.
  pages: (nombre: number) => `${nombre} page${s(nombre)}`,
};

/**
 * Being typed as `typeof fr`, this object may neither lack a key nor add one of its own. The step
 * that quotes the button must match `sendExam` here too, in the English quotation marks.
 */
const en: typeof fr = {
  kicker: 'My lessons',
  title: 'Exams',
  subtitle:
    'Your level exam: instructions, download of the paper, sending your copy after the lesson, then correction.',
  empty: 'No exam for now.',
  emptyDesc: 'As soon as your teacher sends you an exam, it appears here and stays.',
  groups: {
    a_passer: 'Exams to take',
    programme: 'Planned exams',
    copie_envoyee: 'Copies sent — waiting for correction',
    corrige: 'Corrected',
  },

  exam: 'Exam',
  // `date` needs no annotation: its type, a string, comes from the French function.
  examOn: (date) => `Exam planned for ${date}`,
  toPass: 'To take',
  deadline: 'To hand in before',
  prepTitle: 'Preparing for your exam',
  prepIntro: 'Your exam will take place during your next lesson with your teacher.',
  prepSteps: [
    'Download your exam.',
    'Print it before your next lesson.',
    'Have your exam sheet ready on the day of the lesson.',
  ],
  warnLead: 'Important:',
  warnBody:
    'you must not read the questions or begin the exam before your teacher is there. The exam may only be taken during the lesson, under the supervision of your teacher.',
  download: 'Download the exam',
  afterTitle: 'End-of-level exam — after the lesson',
  afterLesson: 'After the lesson',
  afterBody: 'Once the exam is finished, you have to:',
  afterSteps: ['Photograph or scan your finished exam.', 'Add the file or files.', 'Tap “Send my exam”.'],
  notYet: 'You can send it on the day of your lesson, once you have taken the exam.',

  sendExam: 'Send my exam',
  resendExam: 'Send my exam again',
  takePhoto: 'Take a photo',
  fromGallery: 'Choose from the gallery',
  noPhoto: 'No photo yet.',
  checkBefore: 'Check each page before sending: your teacher will get it just as it is.',
  sentOk: 'Copy sent. Your teacher has been told.',

  sentOn: 'Copy sent on',
  waiting: 'Your teacher has not corrected it yet.',
  openSubject: 'Download the paper',
  grade: 'Mark',
  note: "Teacher's remark",
  seeCorrected: 'See my corrected copy',
  // Shares the ending helper with French and Spanish, so a change to that helper shows in all
  // three.
  pages: (nombre) => `${nombre} page${s(nombre)}`,
};

/**
 * The strings are stored in reading order and hold no direction marks; the page has to provide the
 * right-to-left layout. The quotation marks are typed as in French, opening mark first, and are
 * mirrored when displayed, so they must not be swapped by hand.
 */
const ar: typeof fr = {
  kicker: 'دروسي',
  title: 'الامتحانات',
  subtitle: 'امتحان مستواك: التعليمات، تحميل ورقة الأسئلة، إرسال ورقتك بعد الدرس، ثم التصحيح.',
  empty: 'لا يوجد أي امتحان حاليًا.',
  emptyDesc: 'بمجرد أن يرسل إليك أستاذك امتحانًا يظهر هنا ويبقى.',
  groups: {
    a_passer: 'امتحانات للإجراء',
    programme: 'امتحانات مبرمجة',
    copie_envoyee: 'أوراق مُرسَلة — في انتظار التصحيح',
    corrige: 'مُصحَّحة',
  },

  exam: 'امتحان',
  // The date comes last in the string and so stands at the left end of the line when displayed. An
  // editor may draw it elsewhere.
  examOn: (date) => `الامتحان مقرَّر في ${date}`,
  toPass: 'للإجراء',
  deadline: 'يُسلَّم قبل',
  prepTitle: 'التحضير لامتحانك',
  prepIntro: 'سيُجرى امتحانك خلال درسك القادم مع أستاذك.',
  prepSteps: ['حمّل امتحانك.', 'اطبعه قبل درسك القادم.', 'حضّر ورقة الامتحان ليوم الدرس.'],
  warnLead: 'مهم:',
  warnBody:
    'لا يجوز لك الاطلاع على الأسئلة ولا بدء الامتحان قبل حضور أستاذك. يُجرى الامتحان أثناء الدرس فقط، تحت إشراف أستاذك.',
  download: 'تحميل الامتحان',
  afterTitle: 'امتحان نهاية المستوى — بعد الدرس',
  afterLesson: 'بعد الدرس',
  afterBody: 'بعد الانتهاء من الامتحان، عليك:',
  afterSteps: ['تصوير امتحانك المنجَز أو مسحه ضوئيًا.', 'إضافة الملف أو الملفات.', 'الضغط على «إرسال امتحاني».'],
  notYet: 'يمكنك الإرسال يوم درسك، بعد إجراء الامتحان.',

  sendExam: 'إرسال امتحاني',
  resendExam: 'إعادة إرسال امتحاني',
  takePhoto: 'التقاط صورة',
  fromGallery: 'اختيار من المعرض',
  noPhoto: 'لا توجد أي صورة بعد.',
  checkBefore: 'تحقّق من كل صفحة قبل الإرسال: سيستلمها أستاذك كما هي.',
  sentOk: 'أُرسلت الورقة. تم إعلام أستاذك.',

  sentOn: 'أُرسلت الورقة في',
  waiting: 'لم يصحّحها أستاذك بعد.',
  openSubject: 'تحميل ورقة الأسئلة',
  grade: 'العلامة',
  note: 'ملاحظة الأستاذ',
  seeCorrected: 'عرض ورقتي المصحّحة',
  // Arabic needs four forms, and their order matters: one, two, few, many. The first two already
  // say the number in words. From 3 to 10 the noun is plural, and from 11 to 99 it is singular
  // again, so 5 calls for the third form and 11 for the fourth. That is why the last argument
  // looks like the first without its numeral.
  pages: (nombre) => compterAr(nombre, 'صفحة واحدة', 'صفحتان', 'صفحات', 'صفحة'),
};

/**
 * Addresses the student formally, as the French does, and the new texts should keep to that.
 */
const ru: typeof fr = {
  kicker: 'Мои уроки',
  title: 'Экзамены',
  subtitle: 'Ваш экзамен уровня: указания, загрузка задания, отправка работы после урока, затем проверка.',
  empty: 'Экзаменов пока нет.',
  emptyDesc: 'Как только преподаватель отправит вам экзамен, он появится здесь и останется.',
  groups: {
    a_passer: 'Экзамены к сдаче',
    programme: 'Запланированные экзамены',
    copie_envoyee: 'Отправленные работы — ожидают проверки',
    corrige: 'Проверенные',
  },

  exam: 'Экзамен',
  // The date follows the preposition directly, so it must come in a form that can stand there,
  // such as `5 мая`.
  examOn: (date) => `Экзамен назначен на ${date}`,
  toPass: 'К сдаче',
  deadline: 'Сдать до',
  prepTitle: 'Подготовка к экзамену',
  prepIntro: 'Экзамен пройдёт на следующем уроке с вашим преподавателем.',
  prepSteps: ['Скачайте экзамен.', 'Распечатайте его до следующего урока.', 'Подготовьте лист экзамена ко дню урока.'],
  warnLead: 'Важно:',
  warnBody:
    'нельзя читать вопросы и начинать экзамен до прихода преподавателя. Экзамен сдаётся только на уроке, под наблюдением преподавателя.',
  download: 'Скачать экзамен',
  afterTitle: 'Экзамен в конце уровня — после урока',
  afterLesson: 'После урока',
  afterBody: 'Когда экзамен закончен, нужно:',
  afterSteps: [
    'Сфотографировать или отсканировать выполненный экзамен.',
    'Добавить файл или файлы.',
    'Нажать «Отправить экзамен».',
  ],
  notYet: 'Отправить можно в день урока, после сдачи экзамена.',

  sendExam: 'Отправить экзамен',
  resendExam: 'Отправить экзамен ещё раз',
  takePhoto: 'Сделать снимок',
  fromGallery: 'Выбрать из галереи',
  noPhoto: 'Снимков пока нет.',
  checkBefore: 'Проверьте каждую страницу перед отправкой: преподаватель получит её как есть.',
  sentOk: 'Работа отправлена. Преподаватель извещён.',

  sentOn: 'Работа отправлена',
  waiting: 'Преподаватель ещё не проверил.',
  openSubject: 'Скачать задание',
  grade: 'Оценка',
  note: 'Замечание преподавателя',
  seeCorrected: 'Посмотреть проверенную работу',
  // Russian chooses by the last digits: 1 and 21 take the first form, 2 to 4 and 22 the second, 5
  // to 20 the third. The numbers 11 to 14 therefore take the third form in spite of their last
  // digit.
  pages: (nombre) => compterRu(nombre, 'страница', 'страницы', 'страниц'),
};

/**
 * Addresses the student informally, unlike the French. `download` and `openSubject` have the same
 * wording here but stay two keys, because the other languages tell the exam from its paper.
 */
const es: typeof fr = {
  kicker: 'Mis clases',
  title: 'Exámenes',
  subtitle:
    'Tu examen de nivel: instrucciones, descarga del examen, envío de tu copia después de la clase y corrección.',
  empty: 'Ningún examen por ahora.',
  emptyDesc: 'En cuanto tu profesor te envíe un examen, aparecerá aquí y se quedará.',
  groups: {
    a_passer: 'Exámenes por hacer',
    programme: 'Exámenes programados',
    copie_envoyee: 'Copias enviadas — pendientes de corrección',
    corrige: 'Corregidos',
  },

  exam: 'Examen',
  // The article `el` is part of the text, as `le` is in French, so the same bare date fits both.
  examOn: (date) => `Examen previsto el ${date}`,
  toPass: 'Por hacer',
  deadline: 'Entregar antes del',
  prepTitle: 'Preparación de tu examen',
  prepIntro: 'Tu examen tendrá lugar en tu próxima clase con tu profesor.',
  prepSteps: [
    'Descarga tu examen.',
    'Imprímelo antes de tu próxima clase.',
    'Prepara tu hoja de examen para el día de la clase.',
  ],
  warnLead: 'Importante:',
  warnBody:
    'no debes consultar las preguntas ni empezar el examen antes de que esté presente tu profesor. El examen solo se hace durante la clase, bajo la supervisión de tu profesor.',
  download: 'Descargar el examen',
  afterTitle: 'Examen de fin de nivel — después de la clase',
  afterLesson: 'Después de la clase',
  afterBody: 'Una vez terminado el examen, debes:',
  afterSteps: [
    'Fotografiar o escanear tu examen terminado.',
    'Añadir el archivo o los archivos.',
    'Pulsar «Enviar mi examen».',
  ],
  notYet: 'Podrás enviarlo el día de tu clase, una vez hecho el examen.',

  sendExam: 'Enviar mi examen',
  resendExam: 'Volver a enviar mi examen',
  takePhoto: 'Hacer una foto',
  fromGallery: 'Elegir de la galería',
  noPhoto: 'Ninguna foto por ahora.',
  checkBefore: 'Comprueba cada página antes de enviar: tu profesor la recibirá tal cual.',
  sentOk: 'Copia enviada. Tu profesor ha sido avisado.',

  sentOn: 'Copia enviada el',
  waiting: 'Tu profesor todavía no la ha corregido.',
  openSubject: 'Descargar el examen',
  grade: 'Nota',
  note: 'Observación del profesor',
  seeCorrected: 'Ver mi copia corregida',
  // The noun ends in a vowel and takes a plain `s`, so the helper used for French serves here as
  // well: 2 gives `2 páginas`.
  pages: (nombre) => `${nombre} página${s(nombre)}`,
};

/**
 * The shorthand keys make the constants' names the language codes, so renaming one breaks the
 * lookup. A language added to `Langue` fails to compile here until it has its texts, which is why
 * callers can index without a fallback.
 */
export const TEXTES_MES_EXAMENS: Record<Langue, typeof fr> = { fr, en, ar, ru, es };
