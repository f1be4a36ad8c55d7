/*
 * Translates French text that was stored as plain text: titles of books, homework and exams, and
 * the app's own exam instructions. Titles are rewritten phrase by phrase, so words without a rule
 * stay French. Instructions are matched against whole sentences, and the title quoted inside one
 * goes through the title translation in its turn. Text that is missing comes back as an empty
 * string, and a language without translations gets the trimmed original.
 */
import { LIBELLE_EXAMEN_NIVEAU, NIVEAUX_TAMHIDI } from '../exams';
import { LANGUES_APPLI, type FiveLangLabel } from '../langue';
import { regexMotEntier, TRADUCTION_MATIERES } from '../subjects';
import { translate, type Rule } from './forms';
import { estLangueTraduite } from './vocabulary';

/**
 * Turns a label keyed by language into a rule. The order is fixed: French pattern first, then en,
 * ar, ru, es, because the translation is later picked by its position.
 */
const phrase = (motif: string, { en, ar, ru, es }: FiveLangLabel): Rule => [motif, en, ar, ru, es];

/**
 * The French phrases of book, homework and exam titles, as patterns. All are applied in turn, so a long phrase stands
 * before the shorter one that it contains.
 */
const PHRASES: readonly Rule[] = [
  [
    'Examen de fin de niveau',
    'End-of-level exam',
    'امتحان نهاية المستوى',
    'Экзамен по окончании уровня',
    'Examen de fin de nivel',
  ],
  ['Examen de rattrapage', 'Resit exam', 'امتحان استدراكي', 'Пересдача', 'Examen de recuperación'],
  [
    "Teste? d['’]évalu?au?tion",
    'Placement test',
    'اختبار تحديد المستوى',
    'Тест на определение уровня',
    'Prueba de nivel inicial',
  ],
  ['Test de niveau', 'Level test', 'اختبار المستوى', 'Тест уровня', 'Prueba de nivel'],
  [
    'Premier examen du niveau',
    'First exam of level',
    'الامتحان الأول للمستوى',
    'Первый экзамен уровня',
    'Primer examen del nivel',
  ],
  [
    'Deuxième examen du niveau',
    'Second exam of level',
    'الامتحان الثاني للمستوى',
    'Второй экзамен уровня',
    'Segundo examen del nivel',
  ],
  phrase('Examen du niveau', LIBELLE_EXAMEN_NIVEAU),
  phrase('Tamhidi A(?:lif)?', NIVEAUX_TAMHIDI[-2]!),
  phrase('Tamhidi Ba?', NIVEAUX_TAMHIDI[-1]!),
  ['Examen', 'Exam', 'امتحان', 'Экзамен', 'Examen'],
  ['Devoir', 'Homework', 'واجب', 'Домашнее задание', 'Deberes'],
  ['Exercices', 'Exercises', 'تمارين', 'Упражнения', 'Ejercicios'],
  ['Exercice', 'Exercise', 'تمرين', 'Упражнение', 'Ejercicio'],
  ['Conjugaison', 'Conjugation', 'التصريف', 'Спряжение', 'Conjugación'],
  ['Livre de dictée', 'Dictation book', 'كتاب الإملاء', 'Книга диктантов', 'Libro de dictados'],
  ['Dictée', 'Dictation', 'إملاء', 'Диктант', 'Dictado'],
  [
    'Les règles fondamentales',
    'The fundamental rules',
    'القواعد الأساسية',
    'Основные правила',
    'Las reglas fundamentales',
  ],
  ['Manuel du niveau', 'Level textbook', 'كتاب المستوى', 'Учебник уровня', 'Manual del nivel'],
  ['Livre complet', 'Full book', 'الكتاب كاملا', 'Вся книга', 'Libro completo'],
  ['première moitié', 'first half', 'النصف الأول', 'первая половина', 'primera mitad'],
  ['deuxième moitié', 'second half', 'النصف الثاني', 'вторая половина', 'segunda mitad'],
  ['Première partie', 'Part 1', 'الجزء الأول', 'Часть 1', 'Primera parte'],
  ['Deuxième partie', 'Part 2', 'الجزء الثاني', 'Часть 2', 'Segunda parte'],
  ['Troisième partie', 'Part 3', 'الجزء الثالث', 'Часть 3', 'Tercera parte'],
  ['Partie (\\d+)', 'Part $1', 'الجزء $1', 'Часть $1', 'Parte $1'],
  ['Niveau (\\S+)', 'Level $1', 'المستوى $1', 'Уровень $1', 'Nivel $1'],
  ['Tome (\\S+)', 'Volume $1', 'المجلد $1', 'Том $1', 'Tomo $1'],
  ['Page (\\d+)', 'Page $1', 'صفحة $1', 'Страница $1', 'Página $1'],
  phrase('Langue arabe', TRADUCTION_MATIERES['langue arabe']),
  phrase('Coran', TRADUCTION_MATIERES.coran),
  phrase('Tajw[iî]d', TRADUCTION_MATIERES.tajwid),
];
// Whole words are slow to prepare, so only for the phrases that a title holds.
const PHRASES_LIBELLES = PHRASES.map((regle) => ({ regle, presente: new RegExp(regle[0]!, 'iu') }));

/** A stored book, homework or exam title, with the French phrases that it holds in the reader's language. */
export function traduireLibelle(texte: string | null | undefined, lang: string | null | undefined): string {
  // Trimming comes first, so a title of blanks counts as empty and returns an empty string, like
  // null.
  const libelle = (texte ?? '').trim();
  if (!libelle || !estLangueTraduite(lang)) return libelle;
  // The position in the app's language list doubles as the column in each rule, so that list and
  // the rules must keep the same order, with French at 0.
  const rang = LANGUES_APPLI.indexOf(lang);
  // Each rule works on the result of those before it: "Niveau 3 — Première moitié" first becomes
  // "Niveau 3 — first half", then "Level 3 — first half". The quick test also accepts parts of
  // words, as "Devoir" in "Devoirs"; the whole-word pattern then leaves the text alone. The quick
  // patterns have no global flag, so testing them repeatedly keeps no position between titles. The
  // last replacement turns "Exercise 3. (Page 12)" into "Exercise 3 (Page 12)".
  return PHRASES_LIBELLES.reduce(
    (t, { regle, presente }) => (presente.test(t) ? t.replace(regexMotEntier(regle[0]!), regle[rang]!) : t),
    libelle,
  ).replace(/\.\s+\(/g, ' (');
}

/** The instructions of an exam that the app itself gives to a student. */
const CONSIGNES_EXAMEN: readonly Rule[] = [
  [
    'Préparez « {libelle} » pour votre prochain cours. Le document est dans vos manuels.',
    'Prepare “{libelle}” for your next lesson. The document is in your textbooks.',
    'حضّر «{libelle}» لدرسك القادم. الوثيقة في كتبك.',
    'Подготовьте «{libelle}» к следующему уроку. Документ находится в ваших учебниках.',
    'Prepara «{libelle}» para tu próxima clase. El documento está en tus manuales.',
  ],
  [
    'Préparez cet examen pour votre prochain cours.',
    'Prepare this exam for your next lesson.',
    'حضّر هذا الامتحان لدرسك القادم.',
    'Подготовьте этот экзамен к следующему уроку.',
    'Prepara este examen para tu próxima clase.',
  ],
];

/** The stored instruction of an exam; what a teacher typed freely comes back as typed. */
export function traduireConsigne(texte: string | null | undefined, lang: string | null | undefined): string {
  // The trimmed text is what gets compared, so a stored trailing space doesn't prevent a match.
  const consigne = (texte ?? '').trim();
  if (!estLangueTraduite(lang)) return consigne;
  // An added word is enough to miss the match: the standard sentence followed by "Courage !" comes
  // back in French, whole, rather than half translated.
  return translate(CONSIGNES_EXAMEN, consigne, lang, { libelle: traduireLibelle }) ?? consigne;
}
