/*
 * Holds the wording of the sessions table in five languages and hands it out as one record indexed
 * by language. The French object comes first and gives the type that the other four must match, so
 * the compiler reports a missing or misspelt entry. HistoriqueDesSessions takes its column
 * headers, next-lesson label and detail button from here. The entries are plain strings but for
 * perWeekShort, a function because the count stands inside the phrase.
 */
import type { Langue } from '../../l10n/langue';

const fr = {
  title: 'Mes sessions',
  subtitle:
    "Une ligne par session. Les demandes (décaler un cours, créneau, rythme, pause, arrêt) se font depuis l'accueil.",
  thSession: 'N° session',
  thSubject: 'Matière',
  thTeacher: 'Professeur',
  thPerWeek: 'Cours/sem.',
  thStart: 'Début',
  thEnd: 'Fin',
  thStatus: 'Statut',
  thNext: 'Prochaine séance',
  nextLesson: 'Prochaine séance :',
  detail: 'Détail',
  /** A dash where nobody knows how many. */
  perWeekShort: (nombre: number | string) => `${nombre} cours/sem.`,
};
/**
 * Without "as const" on fr, its strings widen to string, so a translation may hold other words;
 * the keys and the signature of perWeekShort are what is fixed.
 */
type Textes = typeof fr;

const en: Textes = {
  title: 'My sessions',
  subtitle: 'One line per session. Requests (reschedule, slot, rhythm, pause, stop) are made from the home page.',
  thSession: 'Session no.',
  thSubject: 'Subject',
  thTeacher: 'Teacher',
  thPerWeek: 'Lessons/wk',
  thStart: 'Start',
  thEnd: 'End',
  thStatus: 'Status',
  thNext: 'Next lesson',
  nextLesson: 'Next lesson:',
  detail: 'Details',
  // Only the number 1 takes the singular: 1 gives "1 lesson/wk", 2 gives "2 lessons/wk" and a dash
  // gives "— lessons/wk".
  perWeekShort: (nombre) => `${nombre} ${nombre === 1 ? 'lesson' : 'lessons'}/wk`,
};

const ar: Textes = {
  title: 'جلساتي',
  subtitle: 'سطر لكل جلسة. تُقدَّم الطلبات (تأجيل حصة، الموعد، الوتيرة، إيقاف مؤقت، إيقاف) من الصفحة الرئيسية.',
  thSession: 'رقم الجلسة',
  thSubject: 'المادة',
  thTeacher: 'الأستاذ',
  thPerWeek: 'حصص/أسبوع',
  thStart: 'البداية',
  thEnd: 'النهاية',
  thStatus: 'الحالة',
  thNext: 'الحصة القادمة',
  nextLesson: 'الحصة القادمة:',
  detail: 'التفاصيل',
  perWeekShort: (nombre) => `${nombre} حصة/أسبوع`,
};

const ru: Textes = {
  title: 'Мои сессии',
  subtitle:
    'Одна строка на сессию. Запросы (перенос урока, время, ритм, пауза, прекращение) подаются с главной страницы.',
  thSession: '№ сессии',
  thSubject: 'Предмет',
  thTeacher: 'Преподаватель',
  thPerWeek: 'Уроков/нед.',
  thStart: 'Начало',
  thEnd: 'Конец',
  thStatus: 'Статус',
  thNext: 'Следующий урок',
  nextLesson: 'Следующий урок:',
  detail: 'Подробнее',
  perWeekShort: (nombre) => `${nombre} ур./нед.`,
};

const es: Textes = {
  title: 'Mis sesiones',
  subtitle:
    'Una línea por sesión. Las solicitudes (mover una clase, horario, ritmo, pausa, baja) se hacen desde el inicio.',
  thSession: 'N.º de sesión',
  thSubject: 'Asignatura',
  thTeacher: 'Profesor',
  thPerWeek: 'Clases/sem.',
  thStart: 'Inicio',
  thEnd: 'Fin',
  thStatus: 'Estado',
  thNext: 'Próxima clase',
  nextLesson: 'Próxima clase:',
  detail: 'Detalle',
  perWeekShort: (nombre) => `${nombre} ${nombre === 1 ? 'clase' : 'clases'}/sem.`,
};

/**
 * A language added to Langue fails to compile here until it has its own table.
 */
export const SESSIONS_TABLE_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
