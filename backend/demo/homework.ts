/*
 * Builds homework and exams in many stages, from just given to corrected, with the hand-ins and
 * the corrected papers that belong to them. A record describes each piece by what sets it apart;
 * homeworkRows adds defaults, looks up the lesson it was given in and writes one homework row and,
 * where there is a copy, one hand-in. Ids come from the record's keys, which is how the correction
 * rows at the end and other groups of rows find their homework.
 */
import type { Row } from '../server/database';
import type { Files } from './files';
import { lessonId, type Lesson } from './lessons';
import { fullName, person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/**
 * Also used for the works that wait for correction, so a key must be unique across both sets.
 */
export const homeworkId = (name: string) => demoId(`devoir ${name}`);
/**
 * A separate prefix keeps the id of a hand-in apart from that of its homework, though both come
 * from one name.
 */
const copyId = (name: string) => demoId(`remise ${name}`);

/** A piece of work and, when there is one, the hand-in. */
interface Work {
  /**
   * The title may repeat, as for Adam and Lina; the key of the record tells the pieces apart.
   */
  title: string;
  /**
   * Left out, it is Adam's work.
   */
  student?: Name;
  /**
   * Left out, the teacher is Mariam.
   */
  teacher?: Name;
  /** Days since it was given. */
  given: number;
  /**
   * The id of a planned lesson, from which the homework takes its subject and time.
   */
  lesson?: string;
  /**
   * Columns that are added to the defaults or replace them, except those written after it in
   * homeworkRows.
   */
  data?: Row;
  /**
   * Absent as long as nothing has been handed in.
   */
  copy?: Row;
}

/**
 * Dates here are negative offsets from today, whereas "given" counts up: given 15 with a hand-in
 * at -12 leaves three days for the work.
 */
function works(times: Times, files: Files): Record<string, Work> {
  // Reading, receiving and correcting all happen at 21:00, so the hour doesn't tell them apart;
  // the day has to.
  const seen = (by: Name, days: number) => ({ read_at: times.at(days, 21), read_by: person(by) });
  // Receiving implies having read, and here it is Mariam who receives.
  const received = (reception_status: string, days: number) => ({
    ...seen('mariam', days),
    reception_status,
    reception_at: times.at(days, 21),
    reception_by: person('mariam'),
  });
  // Sets the reading again, so spread after "received" it wins: the work "corrigé" was received on
  // day -11, but its read_at is that of the correction, day -10.
  const corrected = (by: Name, days: number) => ({
    ...seen(by, days),
    reviewed_by: person(by),
    reviewed_at: times.at(days, 21),
  });
  // For an exam out of the programme, with its level and part. A teacher's own exam sets the kind
  // alone.
  const exam = (part: string) => ({ kind: 'examen', exam_program: 'nuvrel', exam_level: '2', exam_part: part });
  return {
    'à faire': {
      title: 'Leçon 4 : lire et recopier',
      given: 1,
      data: {
        instructions: 'Lis le texte trois fois, puis recopie les mots nouveaux.',
        deadline: times.day(3),
        book_id: demoId('manuel-2'),
        page_from: 24,
        page_to: 27,
        attachments: [{ url: files.fiche, name: 'Fiche de vocabulaire.pdf' }],
      },
    },
    envoyé: { title: 'Leçon 3 : exercices 1 à 4', given: 4, copy: { submitted_at: times.at(-1, 18) } },
    reçu: {
      title: 'Dictée de la semaine',
      given: 8,
      copy: { submitted_at: times.at(-6, 18), ...received('complete', -5) },
    },
    incomplet: {
      title: 'Les animaux : tableau à compléter',
      given: 9,
      copy: { submitted_at: times.at(-7, 18), ...received('incomplete', -6) },
    },
    corrigé: {
      title: 'Leçon 2 : se présenter',
      given: 15,
      copy: {
        submitted_at: times.at(-12, 18),
        ...received('complete', -11),
        ...corrected('mariam', -10),
        reviewer_note: 'Très soigné. Attention à la forme du ه en fin de mot.',
        reviewer_attachment_url: files.correction,
        score: 16,
      },
    },
    'rendu seul': {
      title: 'Sourate An-Naba, versets 1 à 16',
      teacher: 'ahmad',
      given: 2,
      lesson: lessonId('coran-adam', '0/-1'),
      data: { created_by: person('adam') },
      copy: { submitted_at: times.at(-2, 19), content: 'Je l’ai récitée à ma mère sans regarder.' },
    },
    'examen prévu': {
      title: 'Examen — Niveau 2',
      given: 1,
      lesson: lessonId('arabe-binome', '1/0'),
      data: {
        ...exam('first_half'),
        book_id: demoId('examen-2'),
        instructions:
          'Préparez « Niveau 2 — Première moitié » pour votre prochain cours. Le document est dans vos manuels.',
      },
    },
    'examen à passer': {
      title: 'Contrôle de lecture',
      given: 3,
      lesson: lessonId('arabe-binome', '0/0'),
      data: { kind: 'examen', instructions: 'Préparez cet examen pour votre prochain cours.' },
    },
    'examen envoyé': {
      title: 'Contrôle de conjugaison',
      given: 9,
      lesson: lessonId('arabe-binome', '0/-1'),
      data: { kind: 'examen' },
      copy: { submitted_at: times.at(-6, 19) },
    },
    'examen corrigé': {
      title: 'Les démonstratifs',
      given: 16,
      lesson: lessonId('arabe-binome', '0/-2'),
      data: { kind: 'examen' },
      copy: {
        submitted_at: times.at(-13, 19),
        ...corrected('mariam', -9),
        reviewer_note: 'Revoir les démonstratifs.',
        score: 14.5,
        evaluation_id: demoId('contrôle d’Adam'),
      },
    },
    'examen sans cours': {
      title: 'Vocabulaire de la maison',
      given: 2,
      data: {
        kind: 'examen',
        instructions: 'Une heure, sans le manuel.',
        attachments: [{ url: files['examen-2'], name: 'Vocabulaire de la maison.pdf' }],
      },
    },
    // Marked in the app; the paper itself is still to go back.
    'examen noté': {
      title: 'Compréhension d’un récit',
      student: 'sarah',
      given: 20,
      data: { kind: 'examen', subject: 'Langue arabe' },
      copy: {
        submitted_at: times.at(-16, 20),
        ...received('complete', -15),
        ...corrected('mariam', -15),
        score: 18,
        evaluation_id: demoId('contrôle de Sarah'),
      },
    },
    'de Lina': { title: 'Leçon 4 : lire et recopier', student: 'lina', given: 1, data: { deadline: times.day(3) } },
    'de Sarah': {
      title: 'Ayat al-Kursi : apprendre par cœur',
      student: 'sarah',
      given: 3,
      copy: { submitted_at: times.at(-1, 9), content: 'Enregistrée et envoyée.' },
    },
  };
}

/**
 * The lessons must come from the same plan whose rows are inserted, since homework stores their
 * ids.
 */
export function homeworkRows(times: Times, files: Files, lessons: Lesson[]): Rows {
  const homeworks: Row[] = [];
  const copies: Row[] = [];
  for (const [name, { title, student = 'adam', teacher = 'mariam', given, lesson, data, copy }] of Object.entries(
    works(times, files),
  )) {
    // Finds nothing when no lesson is given; subject and time then do without it.
    const held = lessons.find(({ id }) => id === lesson);
    // Order matters: what stands before "data" is a default, what follows it can't be replaced.
    // Sarah's exam would get "Coran" as its subject, but its data says "Langue arabe" and wins;
    // "rendu seul" names Adam as creator in the same way.
    homeworks.push({
      kind: 'devoir',
      attachments: [],
      created_by: person(teacher),
      subject: held?.subject ?? (student === 'sarah' ? 'Coran' : 'Langue arabe'),
      ...data,
      id: homeworkId(name),
      title,
      student_id: person(student),
      teacher_id: person(teacher),
      course_id: lesson,
      course_at: held?.at,
      created_at: times.at(-given, 17),
    });
    // Homework not yet handed in gets no hand-in row, not an empty one.
    if (!copy) continue;
    // A hand-in is either text or a file: with content both address columns are null, otherwise
    // both point to the same page.
    const file = copy.content ? null : files.copie;
    copies.push({
      ...copy,
      id: copyId(name),
      homework_id: homeworkId(name),
      student_id: person(student),
      attachment_url: file,
      attachment_urls: file && [file],
    });
  }
  // The corrected papers repeat facts from the record above and are not derived from it. Whoever
  // moves the correction of "corrigé" from day -10, or that of "examen corrigé" from day -9, must
  // change the dates here as well. Lina's exam was written on paper, so it names neither homework
  // nor hand-in.
  return {
    book_homeworks: homeworks,
    book_homework_submissions: copies,
    document_corrections: [
      {
        id: demoId('correction d’Adam'),
        kind: 'homework',
        source_id: copyId('corrigé'),
        student_id: person('adam'),
        teacher_id: person('mariam'),
        teacher_name: fullName('mariam'),
        title: 'Leçon 2 : se présenter',
        original_urls: [files.copie],
        page_count: 1,
        corrected_url: files.correction,
        submitted_at: times.at(-12, 18),
        corrected_at: times.at(-10, 21),
        sent_at: times.at(-10, 21),
        created_at: times.at(-10, 21),
      },
    ],
    corrected_exams: [
      {
        id: demoId('examen corrigé d’Adam'),
        student_id: person('adam'),
        teacher_id: person('mariam'),
        teacher_name: fullName('mariam'),
        homework_id: homeworkId('examen corrigé'),
        submission_id: copyId('examen corrigé'),
        subject: 'Langue arabe',
        title: 'Les démonstratifs',
        exam_date: times.day(-14),
        photo_urls: [files['copie-corrigee']],
        teacher_note: 'Revoir les démonstratifs.',
        sent_at: times.at(-9, 21),
      },
      {
        id: demoId('examen de Lina sur papier'),
        student_id: person('lina'),
        teacher_id: person('mariam'),
        teacher_name: fullName('mariam'),
        subject: 'Langue arabe',
        exam_date: times.day(-20),
        photo_urls: [files['copie-corrigee']],
        sent_at: times.at(-19, 20),
        viewed_at: times.at(-18, 17),
      },
    ],
  };
}
