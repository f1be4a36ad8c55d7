/*
 * Holds the wording of the student level panel in five languages. The French object defines which
 * texts exist and which arguments they take; its type, Textes, binds the other four, and
 * LEVEL_PANEL_TEXTS joins them under their language codes for textPicker. Most entries are plain
 * strings, while those that depend on a number or on the kind of programme are functions. French,
 * English and Spanish form plurals with s, whereas Arabic and Russian word their counts so that
 * they need no ending.
 */
import { s } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

/**
 * A new text starts here, and the compiler then asks for it in the other languages. The object is
 * deliberately not const-asserted: its strings would become literal types, and no translation
 * could match them.
 */
const fr = {
  bookUnspecified: 'Ouvrage non précisé',
  levelUndefined: 'Niveau non défini',
  advancedHint: "Le programme avancé ne se parcourt pas par niveaux : il s'organise par matière et par ouvrage.",
  noLevelNuvrel:
    "Aucun niveau enregistré pour cet élève : les manuels et tests du niveau ne peuvent pas être proposés tant qu'il n'est pas fixé.",
  noLevelOther:
    "L'échelle de niveaux automatique ne concerne que le programme Nuvrel. Pour ce cursus, le niveau est suivi par le professeur ; les ouvrages attribués figurent ci-dessous.",
  stepStart: 'Début',
  stepMid: 'Mi-niveau',
  stepEnd: 'Fin de niveau',
  levelValidated: 'Niveau validé',
  inProgress: 'En cours',
  booksStudied: '📖 Ouvrages étudiés',
  levelBook: '📖 Livre / Manuel du niveau',
  noManual: 'Aucun manuel attribué pour le moment.',
  document: 'Document',
  exams: '📝 Examens',
  endOfLevelExam: '📝 Examen de fin de niveau',
  // Carries bold tags, so it has to go through renderBoldMarkup; drawn as plain text, the tags
  // would be visible. For the advanced programme the clause about the end of the level drops out.
  // It brings its own leading space, and the full stop stays outside, so both forms end correctly.
  examIndependentHtml: (avance: boolean) =>
    `L'examen est <b>indépendant des manuels</b> : il n'est composé ni à partir du livre attribué, ni modifié par lui. Le professeur l'envoie depuis le suivi${avance ? '' : ' lorsque le niveau est terminé'}.`,
  noExam: "Aucun examen rattaché à ce niveau pour l'instant.",
  notSentYet: 'Pas encore envoyé',
  passed: 'Réussi',
  failed: 'Échoué',
  // The panel passes MAX_TENTATIVES here, but exhaustedNote below says "two" in words. A change of
  // that limit means rewriting the note in every language.
  attemptsExhausted: (nombre: number) => `${nombre} tentatives épuisées`,
  // Noun and adjective both agree in French, hence two endings: 2 gives "2 tentatives restantes".
  attemptsLeft: (nombre: number) => `${nombre} tentative${s(nombre)} restante${s(nombre)}`,
  grade: 'Noter',
  // The number of the attempt comes first, then the limit: 1 and 2 give "Tentative 1/2".
  attempt: (numero: number, sur: number) => `Tentative ${numero}/${sur}`,
  awaitingMarking: 'En attente de correction',
  exhaustedNote: 'Les deux tentatives ont été utilisées sans réussite. La suite se décide avec le bureau.',
};
/**
 * Derived from the French texts so that there is no separate list of keys to keep in step.
 */
type Textes = typeof fr;

/**
 * The annotation reports a missing or misspelt key here, and it gives the functions their
 * parameter types, which is why avance and nombre carry none.
 */
const en: Textes = {
  bookUnspecified: 'Book not specified',
  levelUndefined: 'Level not set',
  advancedHint: 'The advanced programme has no levels: it is organised by subject and by book.',
  noLevelNuvrel:
    'No level is recorded for this student: the books and tests of the level cannot be offered until it is set.',
  noLevelOther:
    'The automatic level scale only covers the Nuvrel programme. In this track the teacher follows the level; the books given are listed below.',
  stepStart: 'Start',
  stepMid: 'Mid-level',
  stepEnd: 'End of level',
  levelValidated: 'Level passed',
  inProgress: 'In progress',
  booksStudied: '📖 Books studied',
  levelBook: '📖 Book of the level',
  noManual: 'No textbook given yet.',
  document: 'Document',
  exams: '📝 Exams',
  endOfLevelExam: '📝 End-of-level exam',
  // With avance false the last sentence ends "from the lesson report when the level is finished.";
  // with true it stops after "report".
  examIndependentHtml: (avance) =>
    `The exam is <b>independent of the textbooks</b>: it is neither made from the book you were given nor changed by it. The teacher sends it from the lesson report${avance ? '' : ' when the level is finished'}.`,
  noExam: 'No exam belongs to this level yet.',
  notSentYet: 'Not sent yet',
  passed: 'Passed',
  failed: 'Failed',
  // The number is the limit, not a count of the attempts on record.
  attemptsExhausted: (nombre) => `${nombre} attempts used up`,
  // Only the noun changes in English, so one ending is enough: 2 gives "2 attempts left".
  attemptsLeft: (nombre) => `${nombre} attempt${s(nombre)} left`,
  grade: 'Mark',
  attempt: (numero, sur) => `Attempt ${numero}/${sur}`,
  awaitingMarking: 'Waiting to be marked',
  exhaustedNote: 'Both attempts were used without passing. The office decides with you what comes next.',
};

/**
 * Editors that apply right-to-left display may show placeholders and tags away from their stored
 * position. Edit by the stored order, which is the order that counts when the text is put
 * together.
 */
const ar: Textes = {
  bookUnspecified: 'الكتاب غير محدد',
  levelUndefined: 'المستوى غير محدد',
  advancedHint: 'البرنامج المتقدم لا يسير وفق المستويات، بل يُنظَّم حسب المادة والكتاب.',
  noLevelNuvrel: 'لا يوجد مستوى مسجَّل لهذا الطالب: لا يمكن اقتراح كتب المستوى واختباراته قبل تحديده.',
  noLevelOther:
    'سلّم المستويات التلقائي خاص ببرنامج نوفريل. في هذا المسار يتابع الأستاذ المستوى، والكتب المسندة مذكورة أدناه.',
  stepStart: 'البداية',
  stepMid: 'المنتصف',
  stepEnd: 'نهاية المستوى',
  levelValidated: 'تم اجتياز المستوى',
  inProgress: 'جارٍ',
  booksStudied: '📖 الكتب المدروسة',
  levelBook: '📖 كتاب المستوى',
  noManual: 'لم يُسند أي كتاب حتى الآن.',
  document: 'وثيقة',
  exams: '📝 الاختبارات',
  endOfLevelExam: '📝 اختبار نهاية المستوى',
  examIndependentHtml: (avance) =>
    `الاختبار <b>مستقل عن الكتب</b>: لا يُعدّ انطلاقًا من الكتاب المسند ولا يتغيّر بسببه. يرسله الأستاذ من صفحة المتابعة${avance ? '' : ' عند انتهاء المستوى'}.`,
  noExam: 'لا يوجد اختبار مرتبط بهذا المستوى حاليًا.',
  notSentYet: 'لم يُرسل بعد',
  passed: 'ناجح',
  failed: 'راسب',
  // The number stands in brackets after the phrase, so the noun does not have to agree with it.
  attemptsExhausted: (nombre) => `استُنفدت المحاولات (${nombre})`,
  // The noun keeps one form for every number; the ending that s adds in the other languages has no
  // use in Arabic.
  attemptsLeft: (nombre) => `المتبقي ${nombre} محاولة`,
  grade: 'تقييم',
  attempt: (numero, sur) => `المحاولة ${numero}/${sur}`,
  awaitingMarking: 'في انتظار التصحيح',
  exhaustedNote: 'استُخدمت المحاولتان دون نجاح. يُحدَّد ما يلي مع الإدارة.',
};

const ru: Textes = {
  bookUnspecified: 'Книга не указана',
  levelUndefined: 'Уровень не определён',
  advancedHint: 'Продвинутая программа не делится на уровни: она построена по предметам и книгам.',
  noLevelNuvrel:
    'Для этого ученика уровень не указан: учебники и тесты уровня нельзя предложить, пока он не определён.',
  noLevelOther:
    'Автоматическая шкала уровней действует только для программы Nuvrel. В этом курсе за уровнем следит преподаватель; выданные книги указаны ниже.',
  stepStart: 'Начало',
  stepMid: 'Середина',
  stepEnd: 'Конец уровня',
  levelValidated: 'Уровень пройден',
  inProgress: 'В процессе',
  booksStudied: '📖 Изучаемые книги',
  levelBook: '📖 Учебник уровня',
  noManual: 'Учебники пока не выданы.',
  document: 'Документ',
  exams: '📝 Экзамены',
  endOfLevelExam: '📝 Экзамен конца уровня',
  // The optional clause starts with its own comma, which Russian requires before it. Moved outside
  // the braces, the comma would be left hanging in the advanced programme.
  examIndependentHtml: (avance) =>
    `Экзамен <b>не зависит от учебников</b>: он не составлен по выданной книге и не меняется из-за неё. Преподаватель отправляет его из отчёта об уроке${avance ? '' : ', когда уровень пройден'}.`,
  noExam: 'К этому уровню пока не относится ни один экзамен.',
  notSentYet: 'Ещё не отправлен',
  passed: 'Сдан',
  failed: 'Не сдан',
  attemptsExhausted: (nombre) => `Попытки исчерпаны (${nombre})`,
  // Putting the number after a colon lets the noun stay as it is. In front of it, Russian would
  // need three forms: 1 попытка, 2 попытки, 5 попыток.
  attemptsLeft: (nombre) => `Осталось попыток: ${nombre}`,
  grade: 'Оценить',
  attempt: (numero, sur) => `Попытка ${numero}/${sur}`,
  awaitingMarking: 'Ожидает проверки',
  exhaustedNote: 'Обе попытки использованы, экзамен не сдан. Что делать дальше, решается вместе с офисом.',
};

const es: Textes = {
  bookUnspecified: 'Obra sin especificar',
  levelUndefined: 'Nivel sin definir',
  advancedHint: 'El programa avanzado no se sigue por niveles: se organiza por materia y por obra.',
  noLevelNuvrel:
    'No hay ningún nivel registrado para este alumno: los manuales y las pruebas del nivel no pueden proponerse mientras no se fije.',
  noLevelOther:
    'La escala automática de niveles solo se aplica al programa Nuvrel. En este itinerario el profesor sigue el nivel; los libros asignados figuran más abajo.',
  stepStart: 'Inicio',
  stepMid: 'Mitad',
  stepEnd: 'Fin de nivel',
  levelValidated: 'Nivel superado',
  inProgress: 'En curso',
  booksStudied: '📖 Obras estudiadas',
  levelBook: '📖 Libro / Manual del nivel',
  noManual: 'Ningún manual asignado por el momento.',
  document: 'Documento',
  exams: '📝 Exámenes',
  endOfLevelExam: '📝 Examen de fin de nivel',
  // As in French, the optional clause brings its leading space with it.
  examIndependentHtml: (avance) =>
    `El examen es <b>independiente de los manuales</b>: no se elabora a partir del libro asignado ni este lo modifica. El profesor lo envía desde el seguimiento${avance ? '' : ' cuando el nivel ha terminado'}.`,
  noExam: 'Ningún examen vinculado a este nivel por ahora.',
  notSentYet: 'Aún no enviado',
  passed: 'Aprobado',
  failed: 'Suspenso',
  attemptsExhausted: (nombre) => `${nombre} intentos agotados`,
  // Both words end in a vowel in the singular, so the plain ending fits each: 2 gives "2 intentos
  // restantes".
  attemptsLeft: (nombre) => `${nombre} intento${s(nombre)} restante${s(nombre)}`,
  grade: 'Calificar',
  attempt: (numero, sur) => `Intento ${numero}/${sur}`,
  awaitingMarking: 'Pendiente de corrección',
  exhaustedNote: 'Los dos intentos se han utilizado sin aprobar. El siguiente paso se decide con la secretaría.',
};

/**
 * Record demands an entry for each member of Langue, so adding a language there fails to compile
 * until its texts exist here.
 */
export const LEVEL_PANEL_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
