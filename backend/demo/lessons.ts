/*
 * Turns a table of teaching plans into dated demo lessons and the database rows around them.
 * `plansOf` describes each session by this week's slots, a range of weeks and the exceptions.
 * `planLessons` repeats the slots over those weeks, applies the exceptions, adds the lessons
 * outside the slots, and then derives the session row from the lessons it has built. Ids are
 * computed from plan and lesson names, so that requests, payments and notices can refer to the
 * same records. What is past or still to come depends on the `times` passed in.
 */
import { addDaysParis } from '../../src/core/time/paris';
import type { Row } from '../server/database';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import { dayOf, weeklySlot, type Times } from './times';

/** A session and its weekly lessons. */
interface Plan {
  /**
   * Also written out in the text of some notices, for example NVR-1096 for Sarah, so the two have
   * to be changed together.
   */
  ref: string;
  subject: string;
  teacher: Name;
  /** The main student first. */
  students: Name[];
  /** Whether the main student has a row of the own among the members too. */
  mainIsMember?: boolean;
  /**
   * Length of the weekly lessons, also used to work out when a lesson ends. An entry in `extra`
   * can store its own `duration_min` in the row.
   */
  minutes: number;
  /**
   * Goes into the session row only. The payments state their amounts themselves, so a new price
   * has to be repeated there.
   */
  price: number;
  /** This week's lesson of each weekly slot. */
  slots: Date[];
  /** First and last week of the session; 0 is this week. */
  weeks: [number, number];
  /**
   * Columns that replace the defaults of the session row, such as status or mode. Derived columns
   * like the dates and the quota are written afterwards and cannot be replaced here.
   */
  session?: Row;
  /** What is different about a lesson, by "slot/week". */
  changes?: Record<string, Row>;
  /** Lessons outside the weekly slots, by name. */
  extra?: Record<string, Row & { course_date: Date }>;
}

/**
 * A lesson in flat form, with what it needs from its plan copied in, so that a reader doesn't have
 * to go back to the table. Lessons of one plan share the same `students` array, so changing it in
 * one changes it in the others.
 */
export interface Lesson {
  id: string;
  /**
   * The key in the table, such as 'coran-adam', not the `ref` of the session.
   */
  plan: string;
  subject: string;
  teacher: Name;
  students: Name[];
  at: Date;
  minutes: number;
  /**
   * The status after exceptions and the clock have been taken into account, equal to the one in
   * the course row.
   */
  status: string;
}

/**
 * Takes any string, so a misspelt plan is not caught here. Callers that want the check type their
 * argument as `PlanName`.
 */
export const sessionId = (plan: string) => demoId(`session ${plan}`);
/**
 * The name is either "slot/week", such as '0/-1', or the key of an extra lesson, such as
 * 'rattrapage'. The set of lessons to confirm calls this while the module loads, so both helpers
 * must stay above it.
 */
export const lessonId = (plan: string, name: string) => demoId(`cours ${plan} ${name}`);

/**
 * Builds the table anew for each call, because its dates depend on `times`. Keys in `changes` must
 * match a slot index and a week in range; one that matches nothing is ignored without an error.
 */
function plansOf(times: Times) {
  const { at, minutes } = times;
  // Shared by the five lessons of Youssef from week -2 to week 2. The pause id repeats the text
  // used for the pause request below, and the suspension starts at the moment that request takes
  // effect.
  const paused = { status: 'paused', cancelled_for_pause_id: demoId('pause de Youssef'), suspended_at: at(-10, 9) };
  // Must equal lesson '1/-1' of 'coran-adam': slot 1 is on day 2 at 17:30, and one week earlier is
  // day -5. The make-up lesson names it as its original date.
  const missed = at(-5, 17, 30);
  // Lesson '1/-1' of 'coran-sarah' in the same way: day 4 at 18:00 less seven days is day -3.
  const missedByTeacher = at(-3, 18);
  return {
    'coran-adam-1': {
      ref: 'NVR-1041',
      subject: 'Coran',
      teacher: 'ahmad',
      students: ['adam'],
      minutes: 60,
      price: 96,
      slots: [minutes(5), at(2, 17, 30)],
      weeks: [-6, -3],
      session: { status: 'ended', renewed_at: at(-15, 6) },
      changes: { '1/-4': { status: 'absent_unjustified' } },
    },
    'coran-adam': {
      ref: 'NVR-1102',
      subject: 'Coran',
      teacher: 'ahmad',
      students: ['adam'],
      minutes: 60,
      price: 96,
      slots: [minutes(5), at(2, 17, 30)],
      weeks: [-2, 1],
      session: { parent_session_id: sessionId('coran-adam-1') },
      changes: {
        '1/-1': { status: 'absent_justified', absence_kind: 'student', note: 'Rendez-vous médical' },
        '1/1': { status: 'reported', note: 'Examen à l’école' },
      },
      extra: {
        rattrapage: { course_date: at(1, 17), original_date: missed, original_duration: 60 },
        report: { course_date: at(10, 17), original_date: at(9, 17, 30), original_duration: 60 },
        // Two short lessons of today that the teacher has yet to confirm.
        matin: { course_date: minutes(-260), duration_min: 30, original_date: at(-1, 17), original_duration: 30 },
        midi: { course_date: minutes(-70), duration_min: 30, original_date: at(-1, 18), original_duration: 30 },
      },
    },
    'arabe-binome': {
      ref: 'NVR-1088',
      subject: 'Langue arabe',
      teacher: 'mariam',
      students: ['adam', 'lina'],
      mainIsMember: true,
      minutes: 60,
      price: 128,
      // The last one ended a while ago: families can still report it.
      slots: [minutes(180), at(3, 14), minutes(-150)],
      weeks: [-2, 1],
      session: {
        mode: 'binome',
        program_type: 'general',
        program_name: 'nuvrel',
        stop_requested_at: at(-1, 18, 20),
      },
      changes: {
        '1/-2': { status: 'cancelled', note: '[Erreur du bureau] Jour férié' },
        '1/1': { status: 'reported', absence_kind: 'teacher', note: '[Professeur absent] Formation' },
      },
      extra: {
        rattrapage: {
          course_date: at(17, 14),
          original_date: at(10, 14),
          original_duration: 60,
          note: 'Report en fin de session',
        },
      },
    },
    'tajwid-groupe': {
      ref: 'NVR-1075',
      subject: 'Tajwîd',
      teacher: 'ahmad',
      students: ['sarah', 'youssef', 'rayan', 'omar'],
      minutes: 90,
      price: 60,
      slots: [at(1, 19)],
      weeks: [-4, 3],
      session: { mode: 'groupe', auto_renew: false },
      changes: { '0/-3': { status: 'platform_issue', note: 'Coupure de la classe virtuelle' } },
      extra: { rattrapage: { course_date: minutes(-355), original_date: at(-20, 19), original_duration: 90 } },
    },
    'coran-sarah': {
      ref: 'NVR-1096',
      subject: 'Coran',
      teacher: 'mariam',
      students: ['sarah'],
      minutes: 60,
      price: 96,
      slots: [minutes(-25), at(4, 18)],
      weeks: [-2, 1],
      changes: {
        '0/-1': { status: 'absent_unjustified' },
        '1/-1': { status: 'absent_justified', absence_kind: 'teacher', note: '[Professeur absent] Grippe' },
      },
      extra: {
        rattrapage: {
          course_date: at(14, 18),
          original_date: missedByTeacher,
          original_duration: 60,
          note: 'Report en fin de session',
        },
      },
    },
    'coran-lina': {
      ref: 'NVR-1115',
      subject: 'Coran',
      teacher: 'mariam',
      students: ['lina'],
      minutes: 45,
      price: 72,
      slots: [at(2, 15)],
      weeks: [-2, 1],
    },
    'coran-rayan': {
      ref: 'NVR-1110',
      subject: 'Coran',
      teacher: 'ahmad',
      students: ['rayan'],
      minutes: 60,
      price: 80,
      slots: [minutes(-180)],
      weeks: [-3, 2],
      changes: {
        // Locked: it waits for the office.
        '0/-1': { status: 'scheduled', unlock_requested_at: at(-5, 12), unlock_requested_by: person('ahmad') },
      },
    },
    'arabe-youssef': {
      ref: 'NVR-1069',
      subject: 'Langue arabe',
      teacher: 'ahmad',
      students: ['youssef'],
      minutes: 60,
      price: 96,
      slots: [at(5, 18)],
      weeks: [-6, 2],
      session: {
        program_type: 'general',
        program_name: 'medine',
        status: 'paused',
        is_paused: true,
        suspended_at: at(-10, 9),
      },
      changes: { '0/-2': paused, '0/-1': paused, '0/0': paused, '0/1': paused, '0/2': paused },
    },
    // Two lessons to confirm: one is new, of the other the teacher has stored the tracking already.
    'arabe-omar': {
      ref: 'NVR-1121',
      subject: 'Langue arabe',
      teacher: 'ahmad',
      students: ['omar'],
      minutes: 30,
      price: 64,
      slots: [minutes(-225), minutes(-40)],
      weeks: [-2, 1],
      session: { program_type: 'general', program_name: 'nuvrel' },
    },
    'coran-youssef': {
      ref: 'NVR-1118',
      subject: 'Coran',
      teacher: 'ahmad',
      students: ['youssef'],
      minutes: 45,
      price: 72,
      slots: [minutes(-115)],
      weeks: [-2, 2],
    },
    'arabe-ilyes': {
      ref: 'NVR-1113',
      subject: 'Langue arabe',
      teacher: 'mariam',
      students: ['ilyes'],
      minutes: 45,
      price: 72,
      slots: [at(1, 16)],
      weeks: [-1, 2],
      session: {
        pending_payer_student_id: person('youssef'),
        payment_status: 'late',
        program_type: 'enfant',
        program_name: 'lughati',
        program_book_level: 'saff1_f1',
      },
    },
    'coran-karim': chezHamza('NVR-1130', 'Coran', 'karim', 96, at(1, 9)),
    'arabe-karim': chezHamza('NVR-1131', 'Langue arabe', 'karim', 128, at(3, 9)),
    'coran-ines': chezHamza('NVR-1140', 'Coran', 'ines', 96, at(1, 11)),
    'arabe-ines': chezHamza('NVR-1141', 'Langue arabe', 'ines', 128, at(2, 11)),
    'tajwid-ines': chezHamza('NVR-1142', 'Tajwîd', 'ines', 60, at(3, 11), { auto_renew: false }),
    'sira-ines': chezHamza('NVR-1143', 'Sîra', 'ines', 45.5, at(4, 11), {
      status: 'suspended',
      payment_status: 'late',
    }),
    'lecture-ines': chezHamza('NVR-1144', 'Lecture', 'ines', 72, at(5, 11)),
  } satisfies Record<string, Plan>;
}

/** Sessions that are there to be paid. */
function chezHamza(ref: string, subject: string, eleve: Name, price: number, slot: Date, session: Row = {}): Plan {
  // One slot over weeks -2 to 1 gives four lessons: a slot on day 1 falls on days -13, -6, 1 and
  // 8. The slots passed in differ in day or hour, so the teacher's lessons do not overlap; keep
  // that in mind when adding one.
  return {
    ref,
    subject,
    teacher: 'hamza',
    students: [eleve],
    minutes: 60,
    price,
    slots: [slot],
    weeks: [-2, 1],
    session,
  };
}

/** What Ahmad has yet to say of today's lessons. */
const A_CONFIRMER = new Set([
  lessonId('coran-adam', 'matin'),
  lessonId('coran-adam', 'midi'),
  lessonId('tajwid-groupe', 'rattrapage'),
  lessonId('arabe-omar', '0/0'),
  lessonId('arabe-omar', '1/0'),
  lessonId('coran-rayan', '0/0'),
]);

/**
 * The table is checked with `satisfies` rather than annotated, which keeps its literal keys. This
 * type is therefore the union of the real plan names, and a payment for an unknown plan fails to
 * compile.
 */
export type PlanName = keyof ReturnType<typeof plansOf>;

/**
 * Returns the lessons twice: as flat objects for other code to work with, and as course rows next
 * to the sessions, members and requests that belong to them. Both come from one pass over the
 * plans, so their ids and statuses agree.
 */
export function planLessons(times: Times): { lessons: Lesson[]; rows: Rows } {
  const lessons: Lesson[] = [];
  const sessions: Row[] = [];
  const members: Row[] = [];
  const courses: Row[] = [];

  // The type argument widens the entries to `Plan`, so that optional fields can be read on plans
  // that leave them out.
  for (const [name, plan] of Object.entries<Plan>(plansOf(times))) {
    const { subject, teacher, students, minutes, slots, weeks } = plan;
    // Lessons of this plan alone, needed apart from the overall list to work out the quota and the
    // dates of the session.
    const own: Lesson[] = [];
    // Adds one lesson to both `own` and `courses`; going around it would let the two lists drift
    // apart.
    const add = (label: string, date: Date, change: Row = {}) => {
      const end = new Date(date.getTime() + minutes * 60_000);
      const id = lessonId(name, label);
      // Past lessons count as held unless they are among those still to confirm. A 60-minute
      // lesson that began 150 minutes ago ended 90 minutes ago, so it is held; one that began 25
      // minutes ago is not.
      const held = end < times.now && !A_CONFIRMER.has(id);
      // A status in the change wins over the clock. That is how the locked lesson of Rayan stays
      // 'scheduled' although it is a week old.
      const status = (change.status as string) ?? (held ? 'done' : 'scheduled');
      own.push({ id, plan: name, subject, teacher, students, at: date, minutes, status });
      // The change may replace the defaults above it, such as the duration. The id, session, date
      // and status come after it, so they stay the computed ones.
      courses.push({
        cancelled_counted: false,
        forced_overlap: false,
        payroll_excluded: false,
        validated_at: status === 'done' ? end : null,
        duration_min: minutes,
        ...change,
        id,
        session_id: sessionId(name),
        course_date: date,
        status,
      });
    };
    // Both ends are included: weeks -2 to 1 are four rounds, which with two slots makes eight
    // lessons.
    for (let week = weeks[0]; week <= weeks[1]; week++) {
      slots.forEach((first, slot) =>
        // In the night of the clock change, the day 0 days on may be another hour.
        add(`${slot}/${week}`, week ? addDaysParis(first, 7 * week) : first, plan.changes?.[`${slot}/${week}`]),
      );
    }
    // Taken before the extra lessons are added, since make-up lessons do not enlarge what was
    // bought. 'coran-adam' has a quota of 8 but 12 lessons.
    const quota = own.length;
    // The date is split off because `add` takes it separately; what remains is stored in the row
    // as the change.
    for (const [label, { course_date, ...change }] of Object.entries(plan.extra ?? {})) add(label, course_date, change);

    // Sorting is needed because slots are not listed in order of time and extras come last. For
    // 'coran-adam' the last weekly lesson is on day 9, but the extra one on day 10 sets the end
    // date.
    const days = own.map((lesson) => dayOf(lesson.at)).sort();
    // A plan needs at least one student, one slot and one week: the main student is read from
    // index 0, and the creation date from the first lesson added, which is slot 0 of the first
    // week.
    sessions.push({
      mode: 'individuel',
      status: 'active',
      payment_status: 'paid',
      is_paused: false,
      auto_renew: true,
      stop_after_renewal: false,
      renouvellement_manuel: false,
      free_by_office: false,
      ...plan.session,
      id: sessionId(name),
      ref: plan.ref,
      subject,
      student_id: person(students[0]!),
      teacher_id: person(teacher),
      start_date: days[0],
      end_date: days.at(-1),
      weekly_slots: slots.map((first) => weeklySlot(first, minutes)),
      days_per_week: slots.length,
      course_duration_min: minutes,
      quota_courses: quota,
      price: plan.price,
      currency: 'EUR',
      created_at: addDaysParis(own[0]!.at, -10),
    });
    // The main student is already in the session row, so the member rows normally start with the
    // second one. 'arabe-binome' lists both Adam and Lina, 'tajwid-groupe' everyone but Sarah.
    for (const student of plan.mainIsMember ? students : students.slice(1)) {
      members.push({ session_id: sessionId(name), student_id: person(student) });
    }
    lessons.push(...own);
  }

  // The requests point to lessons by plan and name. Adam's accepted one links the missed lesson
  // '1/-1' to the extra 'rattrapage', whose date equals the requested one, while Sarah's is
  // pending and has no new course yet.
  return {
    lessons,
    rows: {
      sessions,
      session_students: members,
      session_pause_requests: [
        {
          id: demoId('pause de Youssef'),
          session_id: sessionId('arabe-youssef'),
          student_id: person('youssef'),
          status: 'active',
          reason: 'Déplacement professionnel',
          requested_at: times.at(-17, 9),
          validated_at: times.at(-16, 11),
          validated_by: person('bilal'),
          effective_at: times.at(-10, 9),
          expires_at: times.at(80, 9),
          cancelled_courses_count: 5,
          created_at: times.at(-17, 9),
        },
      ],
      courses,
      rattrapage_requests: [
        {
          id: demoId('rattrapage d’Adam'),
          original_course_id: lessonId('coran-adam', '1/-1'),
          student_id: person('adam'),
          requested_date: times.at(1, 17),
          requested_duration_min: 60,
          reason: 'Rendez-vous médical',
          mode: 'reschedule',
          status: 'accepted',
          new_course_id: lessonId('coran-adam', 'rattrapage'),
          handled_at: times.at(-4, 9),
          created_at: times.at(-6, 20),
        },
        {
          id: demoId('rattrapage de Sarah'),
          original_course_id: lessonId('coran-sarah', '1/-1'),
          student_id: person('sarah'),
          requested_date: times.at(6, 18),
          requested_duration_min: 60,
          reason: 'Le dimanche me conviendrait mieux',
          mode: 'reschedule',
          status: 'pending',
          created_at: times.at(-2, 20),
        },
      ],
    },
  };
}
