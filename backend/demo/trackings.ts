/*
 * Turns the demo's lessons into rows for trackings, attendance, ratings and one tracking template.
 * Two named lessons get their trackings first; then the done lessons are walked from oldest to
 * newest, and a counter per plan picks the portion, mark and remark, so the same lessons give the
 * same content. `byStudent` holds the very row objects that are returned in `daily_tracking`,
 * which is how the last pass can still mark them as read. The sorted list of done lessons also
 * feeds the ratings, which rely on its order.
 */
import type { Row } from '../server/database';
import { UNRATED } from './feedback';
import { type Lesson, lessonId } from './lessons';
import { person } from './people';
import { demoId, type Rows } from './rows';

/** Surahs in the order in which a beginner learns them, with their verses. */
const SURAHS = [
  [78, 40],
  [79, 46],
  [80, 42],
  [81, 29],
] as const;
const VERSES_A_LESSON = 8;

const REMARKS = [
  'ما شاء الله، حفظ متقن. راجع أحكام النون الساكنة.',
  'Bonne récitation. Attention à l’allongement à la fin des versets.',
  'أحسنت! اقرأ الصفحة ثلاث مرات قبل الدرس القادم.',
  'Adhkâr du matin appris. Revois la prononciation du ع et du ح.',
];
const APPRECIATIONS = ['very_good', 'excellent', 'good', 'very_good', 'average'];

/**
 * Goes round the list, so index 5 in five appreciations gives the first again. The index must not
 * be negative and the list not empty, since the `!` hides an undefined result from the compiler.
 */
const turn = <T>(list: readonly T[], i: number): T => list[i % list.length]!;

/** The i-th portion to learn, never past the end of its surah. */
function passage(i: number) {
  // Counts verses across all the surahs. For i = 10 the offset is 80: surah 78 takes off 40, the
  // remaining 40 lies within the 46 verses of surah 79, and the portion is 41 to 46, cut at the
  // end of the surah.
  let first = i * VERSES_A_LESSON;
  let at = 0;
  // `at++` yields the old index for the subtraction and moves on afterwards, so the length taken
  // off is that of the surah just passed. The modulo starts again at the first surah after the
  // last.
  while (first >= SURAHS[at % SURAHS.length]![1]) first -= SURAHS[at++ % SURAHS.length]![1];
  const [surah, verses] = SURAHS[at % SURAHS.length]!;
  const last = Math.min(first + VERSES_A_LESSON, verses);
  return { surah, juz: '30', verseFrom: String(first + 1), verseTo: String(last) };
}

/**
 * The homework of lesson i is what lesson i + 1 has under `today`. The first lesson has nothing
 * before it, so its review falls back to portion 0.
 */
function quranData(i: number): Row {
  return {
    v: 2,
    kind: 'coran',
    today: {
      memo: [{ ...passage(i), appreciation: turn(APPRECIATIONS, i) }],
      review: [passage(Math.max(i - 1, 0))],
    },
    homework: { memo: [passage(i + 1)], review: [passage(i)] },
    appreciation: turn(APPRECIATIONS, i + 1),
    remarks: turn(REMARKS, i),
  };
}

/**
 * Each range covers three pages. Lesson 0 reads 12 to 14 and gets 15 to 17 as homework, which is
 * where lesson 1 starts; the rules move on by one page a lesson.
 */
function arabicData(i: number): Row {
  const pages = (first: number) => [{ from: String(first), to: String(first + 2) }];
  const page = 12 + i * 3;
  return {
    v: 2,
    kind: 'arabe',
    program: 'برنامج نوفريل',
    level: '2',
    today: { text: { rule: 'في البيت', pages: pages(page) }, rules: { rule: 'المذكر والمؤنث', pages: pages(6 + i) } },
    homework: { text: { pages: pages(page + 3) }, rules: { pages: pages(7 + i) } },
    appreciation: turn(APPRECIATIONS, i),
    remarks: turn(REMARKS, i + 2),
  };
}

/** The forms that older lessons were written in; both are still read. */
const READING_DATA = {
  program: 'nuvrel',
  level: '2',
  sections: { study: true, homework: true },
  study: { text: [{ from: '9', to: '11' }], rules: [{ from: '4', to: '5' }] },
  homework: { text: [{ from: '12', to: '12' }], rules: [] },
  consigne_ar: 'اكتب الكلمات الجديدة في دفترك.',
  appreciation: 'good',
};
/**
 * The keys are the field ids of the template in `trackingRows`, and `tajwid` holds the id of one
 * of its options. Rename them together.
 */
const TEMPLATE_DATA = {
  portions: [
    { kind: 'sourate', sourate: 'النبأ (78)', from: '1', to: '16' },
    { kind: 'juz', juz: "Juz' 29" },
  ],
  pages: [{ from: '582', to: '583' }],
  tajwid: 'opt_0',
  mistakes: 2,
  by_heart: true,
  homework_done: true,
  appreciation: 'very_good',
  notes: 'A bien révisé à la maison.',
};

const writtenAfter = ({ at, minutes }: Lesson) => new Date(at.getTime() + (minutes + 5) * 60_000);

export function trackingRows(lessons: Lesson[]): Rows {
  const trackings: Row[] = [];
  const attendance: Row[] = [];
  const held: Record<string, number> = {};
  // `filter` makes a new array, so sorting leaves the caller's list as it was. The counters, the
  // unread rows and the ratings all need this order.
  const done = lessons.filter((lesson) => lesson.status === 'done').sort((a, b) => a.at.getTime() - b.at.getTime());
  // The template is recognised by identity: a copy of `TEMPLATE_DATA` would be stored without its
  // `template_id`. A null student makes the record one of the whole class.
  const add = (lesson: Lesson, name: string, student_id: string | null, data: Row) => {
    const written = writtenAfter(lesson);
    const row: Row = {
      id: demoId(`suivi ${lesson.id} ${name}`),
      course_id: lesson.id,
      student_id,
      template_id: data === TEMPLATE_DATA ? demoId('modèle coran') : null,
      data,
      created_by: person(lesson.teacher),
      created_at: written,
      updated_at: written,
      is_read: false,
      read_at: null,
    };
    trackings.push(row);
    return row;
  };
  const byStudent: Partial<Record<string, Row[]>> = {};

  // Of these the teacher has stored the tracking, and not yet said that they took place.
  for (const lesson of lessons) {
    // These rows bypass `byStudent` and so stay unread. Neither lesson may be done as well, or the
    // loop below would add a second row built from the same id text.
    if (lesson.id === lessonId('coran-rayan', '0/0')) add(lesson, 'classe', null, TEMPLATE_DATA);
    if (lesson.id === lessonId('arabe-omar', '1/0')) add(lesson, 'classe', null, READING_DATA);
  }

  for (const lesson of done) {
    // The first done lesson of a plan gets 0, the next 1, independently of other plans.
    const i = (held[lesson.plan] = (held[lesson.plan] ?? -1) + 1);
    const written = writtenAfter(lesson);
    // A class record is filed under the lesson's first student, which fits because only lessons
    // with a single student use it.
    const track = (name: string, student_id: string | null, data: Row) =>
      (byStudent[student_id ?? person(lesson.students[0]!)] ??= []).push(add(lesson, name, student_id, data));

    const common = lesson.subject === 'Langue arabe' ? arabicData(i) : quranData(i);
    if (lesson.students.length === 1) {
      const older = lesson.plan === 'arabe-youssef' ? READING_DATA : TEMPLATE_DATA;
      track('classe', null, i === 0 && ['arabe-youssef', 'coran-adam-1'].includes(lesson.plan) ? older : common);
      continue;
    }
    // A group has a record for each student who was there.
    lesson.students.forEach((student, place) => {
      // In a group of three, lesson 1 misses the second student, lesson 2 the third, and lesson 3
      // nobody. The first student is there each time, so no lesson is empty.
      const away = i > 0 && place === i % lesson.students.length && place > 0;
      attendance.push({
        id: demoId(`présence ${lesson.id} ${student}`),
        course_id: lesson.id,
        student_id: person(student),
        status: away ? 'absent_justified' : 'present',
        reason: away ? 'A prévenu le bureau' : null,
        declared_by: person(lesson.teacher),
        created_at: written,
        updated_at: written,
      });
      if (!away) {
        // Spread after `common`, so this mark replaces the shared one and students of the same
        // lesson differ.
        const own = { appreciation: turn(APPRECIATIONS, i + place), studentMessage: turn(REMARKS, i + place) };
        track(student, person(student), { ...common, ...own });
      }
    });
  }

  // Whatever the hour at which the demo begins, each family has read all but the last two.
  for (const rows of Object.values(byStudent)) {
    // A student with two records or fewer has none read.
    for (const row of rows!.slice(0, -2)) Object.assign(row, { is_read: true, read_at: row.created_at });
  }

  return {
    tracking_templates: [
      {
        id: demoId('modèle coran'),
        name: 'Coran',
        name_fr: 'Suivi du Coran',
        name_en: 'Quran report',
        name_ar: 'متابعة القرآن',
        subject_match: 'coran|tajw',
        is_active: true,
        is_default: false,
        display_order: 10,
        fields: [
          { id: 'recited', type: 'section_header', label_fr: 'Récitation', label_en: 'Recitation', label_ar: 'التلاوة' },
          {
            id: 'portions',
            type: 'verset_range',
            label_fr: 'Sourates récitées',
            label_en: 'Surahs recited',
            label_ar: 'السور المتلوة',
            required: true,
          },
          {
            id: 'pages',
            type: 'page_range',
            label_fr: 'Pages',
            label_en: 'Pages',
            label_ar: 'الصفحات',
          },
          {
            id: 'tajwid',
            type: 'select',
            label_fr: 'Règles de tajwîd',
            label_en: 'Tajwid rules',
            label_ar: 'أحكام التجويد',
            options: [
              { id: 'opt_0', fr: 'Acquises', en: 'Known', ar: 'متقنة' },
              { id: 'opt_1', fr: 'À revoir', en: 'To review', ar: 'تحتاج مراجعة' },
            ],
          },
          { id: 'mistakes', type: 'number', label_fr: 'Fautes', label_en: 'Mistakes', label_ar: 'عدد الأخطاء', min: 0 },
          { id: 'by_heart', type: 'checkbox', label_fr: 'Par cœur', label_en: 'By heart', label_ar: 'عن ظهر قلب' },
          {
            id: 'homework_done',
            type: 'checkbox',
            label_fr: 'Devoir fait',
            label_en: 'Homework done',
            label_ar: 'أنجز الواجب',
          },
        ],
      },
    ],
    daily_tracking: trackings,
    course_student_absences: attendance,
    course_ratings: recentRatings(done),
  };
}

/** Only lessons of the last days may be rated. */
function recentRatings(done: Lesson[]): Row[] {
  // The window is counted back from the newest done lesson, not from today. With no done lesson
  // the 0 is harmless, as there is nothing to filter.
  const latest = done.at(-1)?.at.getTime() ?? 0;
  return done
    .filter((lesson) => latest - lesson.at.getTime() < 5 * 86_400_000 && !UNRATED.has(lesson.plan))
    .map((lesson, i) => ({
      id: demoId(`note ${lesson.id}`),
      course_id: lesson.id,
      student_id: person(lesson.students.at(-1)!),
      teacher_id: person(lesson.teacher),
      punctuality: 5,
      pedagogy: 5 - (i % 2),
      patience: 5,
      connection: 4 - (i % 3 === 2 ? 1 : 0),
      comment: i % 2 ? null : 'Très bonne explication, merci !',
      created_at: new Date(lesson.at.getTime() + 2 * 3_600_000),
    }));
}
