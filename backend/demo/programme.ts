/*
 * Builds the demo rows of the teaching side: subjects, levels, lessons, the library, tests and
 * marks, lesson boards, certificates and registrations. Small builders inside `programmeRows`
 * supply the fields that rows of one kind share, and the returned object calls them with what
 * differs. Rows point at each other by passing the same text to `demoId` in both places, so a text
 * that is reworded in one spot leaves the other pointing at nothing. Links to documents come from
 * `files`, which has to be filled before this runs.
 */
import type { Row } from '../server/database';
import type { DocumentName } from './documents';
import type { Files } from './files';
import { PEOPLE, person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** The levels that have names of their own: the two that prepare, and the end of the programme. */
const NAMED: Record<number, [code: string, fr: string, ar: string]> = {
  [-2]: ['tamhidi_a', 'Tamhidi A', 'تمهيدي أ'],
  [-1]: ['tamhidi_b', 'Tamhidi B', 'تمهيدي ب'],
  13: ['complete', 'Programme complété', 'البرنامج مكتمل'],
};
/**
 * Fifteen levels: -2, -1, then 1 to 13. There is no 0, so a level and its place in this list drift
 * apart: level 1 stands third and level 13 fifteenth.
 */
const LEVELS = [-2, -1, ...Array.from({ length: 13 }, (_, i) => i + 1)];

/**
 * Key, then the names in French, English, Arabic, Russian and Spanish. `programmeRows` unpacks
 * them by position, and as all are strings the compiler would not notice two that are swapped. The
 * order of the rows becomes `sort_order`.
 */
const SUBJECTS = [
  ['coran', 'Coran', 'Quran', 'القرآن الكريم', 'Коран', 'Corán'],
  ['arabe', 'Langue arabe', 'Arabic', 'اللغة العربية', 'Арабский язык', 'Lengua árabe'],
  ['tajwid', 'Tajwîd', 'Tajwid', 'التجويد', 'Таджвид', 'Taywid'],
];

/**
 * Arabic title, then French. A lesson's id and position come from its place here, and Adam's
 * progress refers to lessons 1 and 2 by number, so reordering the list would mark other lessons as
 * done.
 */
const LESSONS: [string, string][] = [
  ['في البيت', 'À la maison'],
  ['في المدرسة', 'À l’école'],
  ['في السوق', 'Au marché'],
  ['المذكر والمؤنث', 'Le masculin et le féminin'],
  ['أسماء الإشارة', 'Les démonstratifs'],
  ['الفعل الماضي', 'Le verbe au passé'],
];

/**
 * Owner of the folders and, unless a book says otherwise, of the books.
 */
const INSTITUTE = demoId('institut');

/** Each with the folder around it. */
const FOLDERS: [name: string, parent?: string][] = [
  ['programme général'],
  ['niveau 2', 'programme général'],
  ['sujets d’examen', 'niveau 2'],
  ['niveau 3', 'programme général'],
  ['programme avancé'],
];

export function programmeRows(times: Times, files: Files): Rows {
  // Defaults come first, then `data`, then what a caller cannot change: id, title and dates. A key
  // left out of `data` keeps its default, while an explicit null replaces it; that is how the
  // story book ends up with no folder and no institute. The default folder id must match the text
  // made from `FOLDERS`, in lower case.
  const book = (name: DocumentName, title: string, data: Row) => ({
    kind: 'manual',
    program_type: 'general',
    collection: 'nuvrel',
    level_codes: ['niveau_2'],
    level: 'niveau_2',
    category: 'Langue arabe',
    is_primary: false,
    page_count: 1,
    folder_id: demoId('dossier niveau 2'),
    institute_id: INSTITUTE,
    download_url: files[name],
    ...data,
    id: demoId(name),
    title,
    created_at: times.at(-200, 10),
    updated_at: times.at(-200, 10),
  });
  // A book with other defaults, handed on as its `data`. Since the caller's `data` is spread last,
  // it still wins over both layers: the reading test moves itself to `niveau_1`.
  const test = (name: DocumentName, title: string, data: Row) =>
    book(name, title, { kind: 'test', page_count: 2, folder_id: demoId('dossier sujets d’examen'), ...data });
  // The id joins book and student, so the same book given twice to one student would repeat it.
  // Reading is dated the morning after the handing out, day -11 against -12, and stays null while
  // unread.
  const given = (name: DocumentName, student: Name, teacher: Name, is_read: boolean) => ({
    id: demoId(`${name} pour ${student}`),
    book_id: demoId(name),
    student_id: person(student),
    assigned_by: person(teacher),
    assigned_at: times.at(-12, 18),
    is_read,
    read_at: is_read ? times.at(-11, 9) : null,
  });
  // `days` is signed, so -9 means nine days back, and it sets the exam date and both timestamps.
  // `data` can replace the programme and the two flags, as the recitation does with `quran_memo`,
  // but not the student, teacher or dates.
  const exam = (name: string, student: Name, teacher: Name, days: number, data: Row) => ({
    program_id: 'nuvrel',
    is_level_exam: false,
    level_validated: false,
    ...data,
    id: demoId(name),
    student_id: person(student),
    teacher_id: person(teacher),
    exam_date: times.day(days),
    created_at: times.at(days, 20),
    updated_at: times.at(days, 20),
  });
  // Unlike in `exam`, `days` is a positive count into the past. Anything not pending is handled
  // three days after it was made: 33 gives creation on day -33 and handling on day -30, the date
  // of the certificate it links to. With fewer than 3 days a handled request would land after day
  // 0. The id is built from `days` alone, so each request needs its own number.
  const wish = (type: string, status: string, days: number, motif: string, data: Row = {}) => ({
    ...data,
    id: demoId(`demande d’attestation ${days}`),
    student_id: person('adam'),
    type,
    language: 'fr',
    motif,
    status,
    handled_at: status === 'pending' ? null : times.at(3 - days, 10),
    created_at: times.at(-days, 18),
  });
  // The part that the registrations share. It is spread first in each row, so a row can override
  // it, as Ilyes does with `paid: false`; the caller adds the state of the test and the creation
  // date.
  const newcomer = (name: Name) => ({
    id: demoId(`inscription ${name}`),
    first_name: PEOPLE[name].first_name,
    last_name: PEOPLE[name].last_name,
    student_id: person(name),
    teacher_id: person('mariam'),
    weekly_slots: [{ dow: 3, hour: 9, minute: 0, duration_min: 60 }],
    duration_min: 60,
    paid: true,
    test_url: files.evaluation,
    test_title: 'Test d’évaluation',
  });
  // Folder names are capitalised only for display; their ids use the text as written in `FOLDERS`,
  // and `position` counts through the whole list, not within a parent. The cast on `mots-` names
  // switches off the check against `DocumentName`, so another lesson number there needs a document
  // of that name. Its page label is four times the lesson: 2 gives "8" and 10 gives "40". Progress
  // is dated by lesson too, day -10 for the first and -6 for the second.
  return {
    managed_subjects: SUBJECTS.map(([key, name_fr, name_en, name_ar, name_ru, name_es], i) => ({
      id: demoId(`matière ${key}`),
      key,
      name_fr,
      name_en,
      name_ar,
      name_ru,
      name_es,
      duration_min: 60,
      sort_order: i + 1,
      is_active: true,
    })),
    program_levels: [
      ...LEVELS.map((level, i) => {
        // Levels outside `NAMED` get their code and labels from the number: 2 becomes `niveau_2`
        // and "Niveau 2", while 13 takes `complete`. Books, lessons and marks spell such codes out
        // by hand, so a change to this pattern has to be made there as well.
        const [code, label_fr, label_ar] = NAMED[level] ?? [`niveau_${level}`, `Niveau ${level}`, `المستوى ${level}`];
        // `position` runs from 1 without a gap, while `scale_value` keeps the signed level: level
        // 2 has position 4 and scale value 2.
        return {
          id: demoId(`niveau ${level}`),
          program_type: 'general',
          cursus: 'nuvrel',
          code,
          label_fr,
          label_ar,
          position: i + 1,
          scale_value: level,
          modules: level === 2 ? ['Lecture', 'Grammaire'] : null,
        };
      }),
      {
        id: demoId('saff1_f1'),
        program_type: 'enfant',
        cursus: 'lughati',
        code: 'saff1_f1',
        label_fr: 'Année 1, semestre 1',
        label_ar: 'الصف الأول، الفصل الأول',
        position: 1,
        scale_value: null,
      },
    ],
    level_lessons: LESSONS.map(([title, title_fr], i) => ({
      id: demoId(`leçon ${i + 1}`),
      program_type: 'general',
      level_code: 'niveau_2',
      position: i + 1,
      title,
      title_fr,
    })),
    lesson_progress: [1, 2].map((lesson) => ({
      student_id: person('adam'),
      lesson_id: demoId(`leçon ${lesson}`),
      done_at: times.at(-14 + lesson * 4, 19),
      done_by: person('mariam'),
    })),
    library_folders: FOLDERS.map(([name, parent], position) => ({
      id: demoId(`dossier ${name}`),
      institute_id: INSTITUTE,
      parent_id: parent ? demoId(`dossier ${parent}`) : null,
      name: name[0]!.toUpperCase() + name.slice(1),
      position,
      created_at: times.at(-210, 10),
      created_by: person('salma'),
    })),
    books: [
      book('manuel-2', 'Programme Nuvrel — Niveau 2, livre principal', {
        doc_role: 'main',
        is_primary: true,
        page_count: 200,
        cover_url: files['couverture-2'],
      }),
      book('regles-2', 'Programme Nuvrel — Niveau 2, les règles', {
        doc_role: 'rules',
        page_count: 12,
        module_label: 'Grammaire',
      }),
      ...[2, 10].map((lesson_no) =>
        book(`mots-${lesson_no}` as DocumentName, `Niveau 2 — Mots de la leçon ${lesson_no}`, {
          doc_role: 'word_table',
          lesson_no,
          page_label: String(lesson_no * 4),
        }),
      ),
      // A resource of the platform, for every school.
      book('recits', 'Petites histoires à lire seul', {
        description: 'Trois histoires courtes, avec les mots du niveau 2.',
        category: 'Lecture',
        collection: null,
        page_count: 3,
        folder_id: null,
        institute_id: null,
        cover_url: files['couverture-recits'],
        translations: {
          en: { title: 'Little stories to read alone', description: 'Three short stories with the words of level 2.' },
          ar: { title: 'قصص صغيرة للقراءة', description: 'ثلاث قصص قصيرة بكلمات المستوى الثاني.' },
        },
      }),
      book('ajroumiya', 'Al-Ajroumiyya', {
        category: 'Grammaire',
        program_type: 'avance',
        collection: null,
        level_codes: [],
        level: null,
        subject: 'nahw',
        method: 'ancient',
        page_count: 60,
        folder_id: demoId('dossier programme avancé'),
        cover_url: files['couverture-ajroumiya'],
      }),
      test('examen-2', 'Niveau 2 — Première moitié', {
        test_type: 'mid_level',
        book_part: 'first_half',
        attempt_no: 1,
      }),
      test('examen-final-2', 'Niveau 2 — Examen de fin de niveau', {
        category: 'Programme Nuvrel',
        test_type: 'final_level',
        attempt_no: 1,
      }),
      test('rattrapage-2', 'Niveau 2 — Examen de rattrapage', {
        category: 'Programme Nuvrel',
        test_type: 'retake',
        attempt_no: 2,
      }),
      test('lecture', 'اختبار القراءة', { category: 'Lecture', level_codes: ['niveau_1'], level: 'niveau_1' }),
    ],
    book_assignments: [
      given('manuel-2', 'adam', 'mariam', true),
      given('regles-2', 'adam', 'mariam', false),
      given('examen-2', 'adam', 'mariam', false),
      given('recits', 'adam', 'mariam', false),
      given('manuel-2', 'lina', 'mariam', false),
      given('ajroumiya', 'sarah', 'mariam', false),
    ],
    level_test_attempts: [
      {
        id: demoId('tentative d’Adam'),
        student_id: person('adam'),
        book_id: demoId('examen-2'),
        program_type: 'general',
        level_code: 'niveau_2',
        test_type: 'mid_level',
        taken_at: times.day(-18),
        score: 12.5,
        passed: false,
        teacher_note: 'Revoir les démonstratifs avant le second essai.',
        recorded_by: person('mariam'),
        created_at: times.at(-18, 20),
      },
    ],
    student_evaluations: [
      exam('niveau 1 d’Adam', 'adam', 'mariam', -60, {
        level: 'niveau_1',
        written_score: 16,
        oral_score: 17,
        is_level_exam: true,
        exam_part: 'full',
        comment: 'Très bon niveau de lecture.',
      }),
      exam('contrôle d’Adam', 'adam', 'mariam', -9, {
        level: 'niveau_2',
        written_score: 14.5,
        exam_part: 'first_half',
        comment: 'Revoir les démonstratifs.',
      }),
      exam('récitation d’Adam', 'adam', 'ahmad', -4, {
        program_id: 'quran_memo',
        oral_score: 17,
        comment: 'سورة النبأ محفوظة، راجع الآيات الأخيرة.',
      }),
      exam('tajwîd d’Adam', 'adam', 'ahmad', -33, { program_id: 'tajweed', written_score: 13, oral_score: 15 }),
      exam('contrôle de Lina', 'lina', 'mariam', -20, { level: 'niveau_1', written_score: 15, oral_score: 13 }),
      exam('contrôle de Sarah', 'sarah', 'mariam', -15, { level: 'niveau_4', written_score: 18, oral_score: 15.5 }),
      exam('contrôle de Youssef', 'youssef', 'ahmad', -25, {
        program_id: 'medina',
        level: 'medina_livre_1',
        written_score: 12,
      }),
    ],
    course_boards: [
      {
        id: demoId('tableau d’Adam'),
        teacher_id: person('mariam'),
        student_id: person('adam'),
        course_date: `${times.day(-4)}T00:00:00Z`,
        title: 'في البيت',
        entries: [
          { ar: 'بيت', fr: 'maison', note: '' },
          { ar: 'باب', fr: 'porte', note: 'pluriel : أبواب' },
          { ar: 'نافذة', fr: 'fenêtre', note: '' },
        ],
        sent_at: times.at(-4, 19),
        created_at: times.at(-4, 19),
      },
      {
        id: demoId('tableau de Lina'),
        teacher_id: person('mariam'),
        student_id: person('lina'),
        course_date: `${times.day(-1)}T00:00:00Z`,
        title: 'في السوق',
        entries: [{ ar: 'خبز', fr: 'pain', note: '' }],
        sent_at: null, // a draft
        created_at: times.at(-1, 19),
      },
    ],
    attestations: [
      {
        id: demoId('attestation de Sarah'),
        serial: 'NVR-0142',
        share_token: demoId('partage de l’attestation'),
        student_id: person('sarah'),
        type: 'scolarite',
        language: 'fr',
        doc_date: times.day(-6),
        status: 'active',
        created_by: person('salma'),
        created_at: times.at(-6, 11),
      },
      {
        id: demoId('attestation d’Adam'),
        serial: 'NVR-0139',
        share_token: demoId('partage de l’attestation d’Adam'),
        student_id: person('adam'),
        type: 'etudes',
        language: 'fr',
        doc_date: times.day(-30),
        status: 'active',
        created_by: person('salma'),
        created_at: times.at(-30, 11),
      },
    ],
    attestation_requests: [
      wish('niveau', 'pending', 1, 'Dossier de l’école'),
      wish('etudes', 'done', 33, 'Inscription au collège', { attestation_id: demoId('attestation d’Adam') }),
      wish('niveau', 'rejected', 60, 'Concours de lecture', { reject_reason: 'Le niveau n’est pas encore terminé.' }),
      wish('etudes', 'cancelled', 75, 'Bourse'),
    ],
    registration_requests: [
      {
        ...newcomer('hafsa'),
        test_state: 'todo',
        created_at: times.at(-2, 15),
      },
      {
        ...newcomer('idris'),
        test_state: 'sent',
        test_files: [files.copie],
        submitted_at: times.at(-1, 18),
        slot_released_at: times.at(-3, 9),
        created_at: times.at(-12, 15),
      },
      {
        ...newcomer('ilyes'),
        paid: false,
        test_state: 'todo',
        slot_released_at: times.at(-1, 9),
        created_at: times.at(-4, 15),
      },
    ],
  };
}
