/*
 * Holds the home menus of students, teachers and parents as constant data, together with the
 * picture and tone of each page's tile. The page path ties it all together: menu entries, the sets
 * of main tiles, the appearance table and the badge counts all use it as their key. The set of
 * valid paths comes from the appearance table, so a new page needs its row there before a menu
 * entry will compile. Labels carry five languages and are resolved only when a language is given,
 * as menuLabelFor does.
 */
import {
  BookMarked,
  CalendarX,
  ClipboardPen,
  FileCheck,
  Flag,
  GraduationCap,
  Library,
  Quote,
  Send,
  Star,
  type LucideIcon,
} from 'lucide-react';
import { fiveLangs, type FiveLangLabel, type Langue } from '../../l10n/langue';
import {
  GlypheAlerte,
  GlypheAnnonce,
  GlypheAttestation,
  GlypheCarte,
  GlypheCloche,
  GlypheDemandes,
  GlypheDevoir,
  GlypheFichier,
  GlypheLivre,
  GlypheMessage,
  GlyphePersonnes,
  GlyphePlanning,
  GlyphePriere,
  GlypheProfil,
  GlypheSuivi,
  GlypheValidation,
  type Glyphe,
} from '../../ui/glyphs';

/**
 * One line of a menu. It carries no picture or tone of its own; those are found in
 * APPARENCE_TUILES under the same path.
 */
export interface MenuEntry {
  /**
   * Limited to the keys of APPARENCE_TUILES, so a mistyped path or one without a picture is a type
   * error here. The type is declared further down, which is fine because types are not evaluated
   * at run time.
   */
  chemin: CheminDeMenu;
  libelle: FiveLangLabel;
}

/**
 * A titled block of entries. Groups and entries are shown data shared by the whole app, hence the
 * readonly arrays: a screen that wants another order has to build its own copy.
 */
export interface MenuGroup {
  titre: FiveLangLabel;
  entrees: readonly MenuEntry[];
}

/** Unread or waiting things, by page path. */
export type Pastilles = Readonly<Record<string, number | undefined>>;

/**
 * The four labels from here to PROFIL belong to pages that stand in both the student and the
 * teacher menu. Sharing one constant keeps both menus worded alike, and menuLabelFor relies on
 * that because it doesn't know which menu the reader has. They must stay above the menus, which
 * read them while the module loads.
 */
const PLANNING = fiveLangs('Mon planning', 'My planning', 'جدولي', 'Моё расписание', 'Mi horario');
const MESSAGES = fiveLangs(
  'Messages importants',
  'Important messages',
  'الرسائل المهمة',
  'Важные сообщения',
  'Mensajes importantes',
);
const NOTIFICATIONS = fiveLangs('Notifications', 'Notifications', 'الإشعارات', 'Уведомления', 'Notificaciones');
const PROFIL = fiveLangs('Mon profil', 'My profile', 'ملفي الشخصي', 'Мой профиль', 'Mi perfil');

/**
 * The order of groups and entries is the order of this array. The texts go to fiveLangs as French,
 * English, Arabic, Russian, Spanish; swapping two of them still compiles, since all five are plain
 * strings. A group title and an entry may share their French words and still differ elsewhere:
 * "Mes avis" is "My feedback" as a title and "My ratings" as an entry.
 */
export const STUDENT_MENU: readonly MenuGroup[] = [
  {
    titre: fiveLangs('Mes cours', 'My courses', 'دروسي', 'Мои занятия', 'Mis clases'),
    entrees: [
      { chemin: '/my-planning', libelle: PLANNING },
      {
        chemin: '/my-sessions',
        libelle: fiveLangs('Mes sessions', 'My sessions', 'جلساتي', 'Мои сессии', 'Mis sesiones'),
      },
      {
        chemin: '/eval-test',
        libelle: fiveLangs(
          "Mon test d'évaluation",
          'My evaluation test',
          'اختبار تحديد مستواي',
          'Мой оценочный тест',
          'Mi prueba de nivel',
        ),
      },
      {
        chemin: '/my-tracking',
        libelle: fiveLangs('Mon suivi', 'My tracking', 'متابعتي', 'Мой отчёт', 'Mi seguimiento'),
      },
      { chemin: '/absences', libelle: fiveLangs('Absences', 'Absences', 'الغيابات', 'Пропуски', 'Ausencias') },
      { chemin: '/my-grades', libelle: fiveLangs('Mes notes', 'My grades', 'علاماتي', 'Мои оценки', 'Mis notas') },
      {
        chemin: '/my-homework',
        libelle: fiveLangs('Mes devoirs', 'My homework', 'واجباتي', 'Мои задания', 'Mis deberes'),
      },
      {
        chemin: '/my-files',
        libelle: fiveLangs(
          'Fichiers reçus du professeur',
          'Files from my teacher',
          'الملفات الواردة من المعلم',
          'Файлы от преподавателя',
          'Archivos del profesor',
        ),
      },
      {
        chemin: '/my-exams',
        libelle: fiveLangs('Mes examens', 'My exams', 'امتحاناتي', 'Мои экзамены', 'Mis exámenes'),
      },
      {
        chemin: '/my-books',
        libelle: fiveLangs(
          'Mes manuels et tests',
          'My books & tests',
          'كتبي واختباراتي',
          'Мои учебники и тесты',
          'Mis manuales y pruebas',
        ),
      },
    ],
  },
  {
    titre: fiveLangs('Mes paiements', 'My payments', 'مدفوعاتي', 'Мои платежи', 'Mis pagos'),
    entrees: [
      {
        chemin: '/my-payments',
        libelle: fiveLangs('Mes paiements', 'My payments', 'مدفوعاتي', 'Мои платежи', 'Mis pagos'),
      },
    ],
  },
  {
    titre: fiveLangs('Mes demandes', 'My requests', 'طلباتي', 'Мои запросы', 'Mis solicitudes'),
    entrees: [
      {
        chemin: '/my-rattrapages',
        libelle: fiveLangs(
          'Toutes mes demandes',
          'All my requests',
          'كل طلباتي',
          'Все мои запросы',
          'Todas mis solicitudes',
        ),
      },
      { chemin: '/my-reports', libelle: fiveLangs('Signalements', 'Reports', 'البلاغات', 'Сообщения', 'Incidencias') },
      {
        chemin: '/my-attestations',
        libelle: fiveLangs('Mes attestations', 'My certificates', 'شهاداتي', 'Мои справки', 'Mis certificados'),
      },
    ],
  },
  {
    titre: fiveLangs('Mes avis', 'My feedback', 'آرائي', 'Мои отзывы', 'Mis valoraciones'),
    entrees: [
      {
        chemin: '/my-ratings',
        libelle: fiveLangs('Mes avis', 'My ratings', 'تقييماتي', 'Мои оценки', 'Mis valoraciones'),
      },
      {
        chemin: '/my-testimonial',
        libelle: fiveLangs('Mon témoignage', 'My testimonial', 'شهادتي', 'Мой отзыв', 'Mi testimonio'),
      },
    ],
  },
  {
    titre: fiveLangs('Messagerie', 'Messages', 'المراسلة', 'Сообщения', 'Mensajería'),
    entrees: [
      { chemin: '/support', libelle: fiveLangs('Support', 'Support', 'الدعم', 'Поддержка', 'Soporte') },
      { chemin: '/my-info-messages', libelle: MESSAGES },
      { chemin: '/my-notifications', libelle: NOTIFICATIONS },
    ],
  },
  {
    titre: fiveLangs('Mon compte', 'My account', 'حسابي', 'Мой аккаунт', 'Mi cuenta'),
    entrees: [{ chemin: '/my-profile', libelle: PROFIL }],
  },
];

/**
 * Some French titles are the same as in the student menu while the translations differ: "Mes
 * cours" is "My courses" for a student and "My classes" for a teacher, so those two can't share a
 * constant. Similar pages also have their own paths per role, such as '/homework' beside
 * '/my-homework' and '/my-support' beside '/support'. Mixing them up compiles, because both are
 * valid menu paths.
 */
export const TEACHER_MENU: readonly MenuGroup[] = [
  {
    titre: fiveLangs('Mes cours', 'My classes', 'حصصي', 'Мои уроки', 'Mis clases'),
    entrees: [
      { chemin: '/my-planning', libelle: PLANNING },
      {
        chemin: '/my-students',
        libelle: fiveLangs('Mes étudiants', 'My students', 'طلابي', 'Мои студенты', 'Mis alumnos'),
      },
      {
        chemin: '/my-validations',
        libelle: fiveLangs(
          'Cours à valider',
          'Courses to validate',
          'حصص بانتظار التحقق',
          'Уроки для подтверждения',
          'Clases por validar',
        ),
      },
    ],
  },
  {
    titre: fiveLangs('Pédagogie', 'Teaching', 'التدريس', 'Обучение', 'Pedagogía'),
    entrees: [
      { chemin: '/homework', libelle: fiveLangs('Devoirs', 'Homework', 'الواجبات', 'Домашние задания', 'Deberes') },
      {
        chemin: '/exams-to-send',
        libelle: fiveLangs(
          'Examens à envoyer',
          'Exams to send',
          'امتحانات للإرسال',
          'Экзамены к отправке',
          'Exámenes por enviar',
        ),
      },
      {
        chemin: '/teacher-library',
        libelle: fiveLangs('Ma bibliothèque', 'My library', 'مكتبتي', 'Моя библиотека', 'Mi biblioteca'),
      },
    ],
  },
  {
    titre: fiveLangs('Mes demandes', 'My requests', 'طلباتي', 'Мои запросы', 'Mis solicitudes'),
    entrees: [
      {
        chemin: '/my-requests',
        libelle: fiveLangs(
          'Toutes mes demandes',
          'All my requests',
          'كل طلباتي',
          'Все мои запросы',
          'Todas mis solicitudes',
        ),
      },
      {
        chemin: '/my-absence-request',
        libelle: fiveLangs(
          'Demander une absence',
          'Request an absence',
          'طلب غياب',
          'Заявить об отсутствии',
          'Solicitar una ausencia',
        ),
      },
      {
        chemin: '/my-prayer-requests',
        libelle: fiveLangs('Horaires de prière', 'Prayer times', 'أوقات الصلاة', 'Время молитв', 'Horarios de oración'),
      },
    ],
  },
  {
    titre: fiveLangs('Messagerie', 'Messages', 'المراسلة', 'Сообщения', 'Mensajería'),
    entrees: [
      {
        chemin: '/my-support',
        libelle: fiveLangs(
          'Support bureau',
          'Office support',
          'دعم المكتب',
          'Поддержка администрации',
          'Soporte de la oficina',
        ),
      },
      { chemin: '/my-info-messages', libelle: MESSAGES },
      { chemin: '/my-notifications', libelle: NOTIFICATIONS },
    ],
  },
  {
    titre: fiveLangs('Mon compte', 'My account', 'حسابي', 'Мой аккаунт', 'Mi cuenta'),
    entrees: [
      { chemin: '/my-salary', libelle: fiveLangs('Mon salaire', 'My salary', 'راتبي', 'Моя зарплата', 'Mi salario') },
      { chemin: '/my-profile', libelle: PROFIL },
    ],
  },
];

/**
 * Used twice in the menu below, as the title of the group and as the label of its only entry, so
 * both change together.
 */
const ENFANTS = fiveLangs('Mes enfants', 'My children', 'أبنائي', 'Мои дети', 'Mis hijos');

/**
 * One group with one entry. The student pages of a child are not repeated here.
 */
export const PARENT_MENU: readonly MenuGroup[] = [
  { titre: ENFANTS, entrees: [{ chemin: '/parent-dashboard', libelle: ENFANTS }] },
];

/** The pages that stand as tiles on the home, in the order of the menus above; the others are folded away below them. */
export const TUILES_PRINCIPALES_ELEVE: ReadonlySet<string> = new Set([
  '/parent-dashboard',
  '/my-planning',
  '/my-homework',
  '/my-tracking',
  '/absences',
  '/my-payments',
  '/support',
  '/my-sessions',
  '/my-rattrapages',
]);
/**
 * Eight of the fourteen teacher entries; the other six, among them '/my-notifications' and
 * '/teacher-library', are the folded ones. The set holds plain strings, so unlike a menu entry a
 * mistyped path is not caught by the compiler: it would match no entry, and the page would lose
 * its place among the main tiles. A renamed path has to be changed here by hand.
 */
export const TUILES_PRINCIPALES_PROFESSEUR: ReadonlySet<string> = new Set([
  '/my-planning',
  '/homework',
  '/my-students',
  '/my-validations',
  '/my-requests',
  '/my-support',
  '/my-salary',
  '/my-profile',
]);

/** The picture of each page and the tone of its tile. */
export const APPARENCE_TUILES = {
  '/my-planning': { image: GlyphePlanning, ton: 'blue' },
  '/my-sessions': { image: GlypheLivre, ton: 'turq' },
  '/eval-test': { image: ClipboardPen, ton: 'indigo' },
  '/my-tracking': { image: GlypheSuivi, ton: 'green' },
  '/absences': { image: GlypheAlerte, ton: 'rose' },
  '/my-grades': { image: GraduationCap, ton: 'gold' },
  '/my-homework': { image: GlypheDevoir, ton: 'indigo' },
  '/my-files': { image: GlypheFichier, ton: 'emerald' },
  '/my-exams': { image: FileCheck, ton: 'violet' },
  '/my-books': { image: BookMarked, ton: 'emerald' },
  '/my-payments': { image: GlypheCarte, ton: 'gold' },
  '/my-rattrapages': { image: GlypheDemandes, ton: 'turq' },
  '/my-reports': { image: Flag, ton: 'rose' },
  '/my-attestations': { image: GlypheAttestation, ton: 'slate' },
  '/my-ratings': { image: Star, ton: 'gold' },
  '/my-testimonial': { image: Quote, ton: 'turq' },
  '/support': { image: GlypheMessage, ton: 'violet' },
  '/my-info-messages': { image: GlypheAnnonce, ton: 'emerald' },
  '/my-notifications': { image: GlypheCloche, ton: 'violet' },
  '/my-profile': { image: GlypheProfil, ton: 'slate' },
  '/my-students': { image: GlyphePersonnes, ton: 'green' },
  '/my-validations': { image: GlypheValidation, ton: 'rose' },
  '/homework': { image: GlypheDevoir, ton: 'indigo' },
  '/exams-to-send': { image: Send, ton: 'violet' },
  '/teacher-library': { image: Library, ton: 'emerald' },
  '/my-requests': { image: GlypheDemandes, ton: 'turq' },
  '/my-absence-request': { image: CalendarX, ton: 'rose' },
  '/my-prayer-requests': { image: GlyphePriere, ton: 'indigo' },
  '/my-support': { image: GlypheMessage, ton: 'blue' },
  '/my-salary': { image: GlypheCarte, ton: 'gold' },
  '/parent-dashboard': { image: GlyphePersonnes, ton: 'blue' },
} satisfies Record<string, { image: Glyphe | LucideIcon; ton: string }>;

/** A page without a picture can't stand in a menu. */
export type CheminDeMenu = keyof typeof APPARENCE_TUILES;

/**
 * Takes any string, not only a known menu path, and gives null when no menu has it, so callers
 * must decide what to show then. The match is exact: '/my-salary' in French gives "Mon salaire",
 * while '/my-salary/' gives null.
 */
export function menuLabelFor(chemin: string, langue: Langue): string | null {
  // flat() turns the three menus into one list of 12 groups, and flatMap turns those into 35
  // entries for 31 different paths. The four paths that occur twice use the shared label
  // constants, so it doesn't matter that find stops at the student's entry before it reaches the
  // teacher's. A page added to two menus with different labels would show the student's wording to
  // teachers too.
  const entrees = [PARENT_MENU, STUDENT_MENU, TEACHER_MENU].flat().flatMap((groupe) => groupe.entrees);
  return entrees.find((entree) => entree.chemin === chemin)?.libelle[langue] ?? null;
}
