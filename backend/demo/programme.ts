import type { Row } from '../server/database';
import type { Files } from './files';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

const LEVELS = [-2, -1, ...Array.from({ length: 12 }, (_, i) => i + 1)];

const levelCode = (level: number) => (level === -2 ? 'tamhidi_a' : level === -1 ? 'tamhidi_b' : `niveau_${level}`);
const levelLabel = (level: number) => (level === -2 ? 'Tamhidi A' : level === -1 ? 'Tamhidi B' : `Niveau ${level}`);

const SUBJECTS = [
  ['coran', 'Coran', 'Quran', 'القرآن الكريم', 'Коран', 'Corán'],
  ['arabe', 'Langue arabe', 'Arabic', 'اللغة العربية', 'Арабский язык', 'Lengua árabe'],
  ['tajwid', 'Tajwîd', 'Tajwid', 'التجويد', 'Таджвид', 'Taywid'],
];

const LESSONS: [string, string][] = [
  ['في البيت', 'À la maison'],
  ['في المدرسة', 'À l’école'],
  ['في السوق', 'Au marché'],
  ['المذكر والمؤنث', 'Le masculin et le féminin'],
  ['أسماء الإشارة', 'Les démonstratifs'],
  ['الفعل الماضي', 'Le verbe au passé'],
];

export function programmeRows(times: Times, files: Files): Rows {
  const book = (name: string, title: string, data: Row) => ({
    kind: 'manual',
    program_type: 'general',
    collection: 'nuvrel',
    level_codes: ['niveau_2'],
    level: 'niveau_2',
    category: 'Langue arabe',
    is_primary: false,
    page_count: 1,
    ...data,
    id: demoId(name),
    title,
    created_at: times.at(-200, 10),
    updated_at: times.at(-200, 10),
  });
  const given = (name: string, student: Name, teacher: Name, is_read: boolean) => ({
    id: demoId(`${name} pour ${student}`),
    book_id: demoId(name),
    student_id: person(student),
    assigned_by: person(teacher),
    assigned_at: times.at(-12, 18),
    is_read,
    read_at: is_read ? times.at(-11, 9) : null,
  });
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
      ...LEVELS.map((level, i) => ({
        id: demoId(`niveau ${level}`),
        program_type: 'general',
        cursus: 'nuvrel',
        code: levelCode(level),
        label_fr: levelLabel(level),
        label_ar: level === -2 ? 'تمهيدي أ' : level === -1 ? 'تمهيدي ب' : `المستوى ${level}`,
        position: i + 1,
        scale_value: level,
      })),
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
    books: [
      book('manuel-2', 'Programme Nuvrel — Niveau 2, livre principal', {
        doc_role: 'main',
        is_primary: true,
        download_url: files['manuel-2'],
      }),
      book('regles-2', 'Programme Nuvrel — Niveau 2, les règles', {
        doc_role: 'rules',
        download_url: files['regles-2'],
      }),
      book('examen-2', 'Niveau 2 — Première moitié', {
        kind: 'test',
        test_type: 'mid_level',
        book_part: 'first_half',
        attempt_no: 1,
        download_url: files['examen-2'],
      }),
    ],
    book_assignments: [
      given('manuel-2', 'adam', 'mariam', true),
      given('regles-2', 'adam', 'mariam', false),
      given('examen-2', 'adam', 'mariam', false),
      given('manuel-2', 'lina', 'mariam', false),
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
      exam('contrôle de Lina', 'lina', 'mariam', -20, { level: 'niveau_1', written_score: 15, oral_score: 13 }),
      exam('contrôle de Sarah', 'sarah', 'mariam', -15, { level: 'niveau_4', written_score: 18, oral_score: 15.5 }),
      exam('contrôle de Youssef', 'youssef', 'ahmad', -25, {
        program_id: 'medine',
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
    ],
  };
}
