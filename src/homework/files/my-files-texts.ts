/*
 * Holds the interface words for a student's list of files received from teachers, in four
 * languages. The French object sets the shape, the other three are checked against it, and the
 * exported record is the way in, looked up by language code. The words are plain strings with no
 * placeholders, so they can be shown as they stand.
 */
import type { LangueDonnees } from '../../l10n/langue';

/**
 * Written without `as const`, so that its inferred type has plain strings as values and the
 * translations may differ from it. A key added here is a compile error in the other three until
 * they have it too.
 */
const fr = {
  kicker: 'Étudiant',
  titre: 'Fichiers reçus du professeur',
  sousTitre: 'Les fichiers que vos professeurs vous ont remis en classe. Ils restent ici après le cours.',
  actualiser: 'Actualiser',
  chargement: 'Chargement…',
  vide: 'Aucun fichier reçu pour le moment.',
  videAide: 'Quand votre professeur vous remet un fichier pendant le cours, il apparaît ici automatiquement.',
  erreur: "La liste n'a pas pu être chargée. Réessayez dans un instant.",
  erreurFichier: "Le fichier n'a pas pu être ouvert. Réessayez dans un instant.",
  ouvrir: 'Ouvrir',
  telecharger: 'Télécharger',
  nouveau: 'Nouveau',
  cours: 'Cours',
  de: 'De',
  recuLe: 'Reçu le',
};

const en: typeof fr = {
  kicker: 'Student',
  titre: 'Files from your teacher',
  sousTitre: 'The files that your teachers gave you in class. They stay here after the lesson.',
  actualiser: 'Refresh',
  chargement: 'Loading…',
  vide: 'No file received yet.',
  videAide: 'When your teacher gives you a file during the lesson, it appears here by itself.',
  erreur: 'The list could not be loaded. Try again in a moment.',
  erreurFichier: 'The file could not be opened. Try again in a moment.',
  ouvrir: 'Open',
  telecharger: 'Download',
  nouveau: 'New',
  cours: 'Lesson',
  de: 'From',
  recuLe: 'Received on',
};

const ar: typeof fr = {
  kicker: 'طالب',
  titre: 'ملفات مستلمة من الأستاذ',
  sousTitre: 'الملفات التي سلّمها إليك أساتذتك في الحصة. تبقى هنا بعد الدرس.',
  actualiser: 'تحديث',
  chargement: 'جارٍ التحميل…',
  vide: 'لم تستلم أي ملف حتى الآن.',
  videAide: 'عندما يسلّمك أستاذك ملفًا أثناء الدرس، يظهر هنا تلقائيًا.',
  erreur: 'تعذّر تحميل القائمة. أعد المحاولة بعد لحظة.',
  erreurFichier: 'تعذّر فتح الملف. أعد المحاولة بعد لحظة.',
  ouvrir: 'فتح',
  telecharger: 'تنزيل',
  nouveau: 'جديد',
  cours: 'الدرس',
  de: 'من',
  recuLe: 'استُلم في',
};

const ru: typeof fr = {
  kicker: 'Ученик',
  titre: 'Файлы от преподавателя',
  sousTitre: 'Файлы, которые преподаватели передали вам на уроке. Они остаются здесь после урока.',
  actualiser: 'Обновить',
  chargement: 'Загрузка…',
  vide: 'Пока нет полученных файлов.',
  videAide: 'Когда преподаватель передаст вам файл на уроке, он появится здесь сам.',
  erreur: 'Не удалось загрузить список. Попробуйте ещё раз через минуту.',
  erreurFichier: 'Не удалось открыть файл. Попробуйте ещё раз через минуту.',
  ouvrir: 'Открыть',
  telecharger: 'Скачать',
  nouveau: 'Новый',
  cours: 'Урок',
  de: 'От',
  recuLe: 'Получен',
};

/**
 * The shorthand makes the constants' names the language codes, so renaming one changes a key.
 * `Record` demands an entry for each `LangueDonnees`.
 */
export const MY_FILES_TEXTS: Record<LangueDonnees, typeof fr> = { fr, en, ar, ru };
