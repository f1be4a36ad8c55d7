/*
 * Holds the wording of the programme tab in three languages, from which library-programme.tsx
 * picks one. Some entries are more than plain strings: documents is a function because the count
 * goes inside the text, and attempts is put together once, when the module loads.
 */
import { s } from '../../l10n/counts';
import { MAX_TENTATIVES } from './library-catalogue';

const fr = {
  noBook: 'Aucun ouvrage.',
  noLevel: 'Aucun niveau pour ce cursus',
  noLevelHint: 'Le bureau organise les niveaux depuis la bibliothèque.',
  documents: (nombre: number) => `${nombre} document${s(nombre)}`,
  allSubjects: 'Toutes les matières',
  levelDocuments: 'Documents du niveau',
  noDocument: "Aucun document pour l'instant.",
  levelTests: 'Évaluations du niveau',
  testsNote:
    "Consulter un sujet ne l'envoie à personne : l'examen part depuis le suivi de l'élève, et reste indépendant des manuels qui lui sont attribués.",
  attempts: `${MAX_TENTATIVES} tentatives maximum`,
  noPaper: 'Aucun sujet.',
};
/**
 * Gives en and ar the parameter type of documents too, which is why they leave it out.
 */
type Textes = typeof fr;

const en: Textes = {
  noBook: 'No book.',
  noLevel: 'No level for this track',
  noLevelHint: 'The office organises levels from the library.',
  documents: (nombre) => `${nombre} document${s(nombre)}`,
  allSubjects: 'All subjects',
  levelDocuments: 'Level documents',
  noDocument: 'No document yet.',
  levelTests: 'Level assessments',
  testsNote:
    "Opening a paper sends it to nobody: the exam is issued from the student's tracking, and stays independent from the books assigned to them.",
  attempts: `${MAX_TENTATIVES} attempts maximum`,
  noPaper: 'No paper.',
};

/**
 * The noun in attempts is a dual that carries the number two itself, so a change of MAX_TENTATIVES
 * has to be carried over here by hand. The word in documents stays the same for any count.
 */
const ar: Textes = {
  noBook: 'لا يوجد كتاب.',
  noLevel: 'لا يوجد مستوى لهذا المسار',
  noLevelHint: 'تنظّم الإدارة المستويات من المكتبة.',
  documents: (nombre) => `${nombre} وثيقة`,
  allSubjects: 'كل المواد',
  levelDocuments: 'وثائق المستوى',
  noDocument: 'لا توجد وثيقة بعد.',
  levelTests: 'اختبارات المستوى',
  testsNote: 'الاطلاع على الاختبار لا يرسله لأحد: الاختبار يُرسل من متابعة الطالب، ويبقى مستقلا عن الكتب المسندة إليه.',
  attempts: 'محاولتان كحد أقصى',
  noPaper: 'لا يوجد اختبار.',
};

export const LIBRARY_PROGRAMME_TEXTS = { fr, en, ar };
