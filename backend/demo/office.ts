/*
 * Builds the demo rows for what passes between the office and its users: opening hours,
 * announcements, a testimonial, a report of a late lesson and a trial lesson. Moments are counted
 * in days from `times`, and people and lessons are referred to by ids worked out from their names,
 * so rows join up without a lookup.
 */
import type { Row } from '../server/database';
import { lessonId } from './lessons';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

export function officeRows(times: Times): Rows {
  // `data` is spread first, so the id and sending time set here win over the same keys in it. The
  // name feeds the id, so two announcements must not share one.
  const info = (name: string, to: Name[], data: Row) => ({
    to,
    row: { ...data, id: demoId(`message ${name}`), sent_at: times.at(-2, 10) },
  });
  const infos = [
    info('vacances', ['adam', 'lina', 'sarah', 'youssef', 'nadia'], {
      title: 'Fermeture du bureau',
      body: 'Le bureau sera fermé vendredi.\nLes cours ont lieu normalement.',
      audience: 'student',
      lang: 'fr',
    }),
    info('professeurs', ['ahmad', 'mariam'], {
      title: 'تذكير بتأكيد الحصص',
      body: 'يرجى تأكيد كل حصة في يومها وكتابة المتابعة.',
      audience: 'teacher',
      lang: 'ar',
    }),
  ];
  // Each announcement fans out into one row per name in its `to`: five for the first and two for
  // the second, seven in all. A recipient's id comes from the message id plus the name, so a name
  // listed twice in one `to` would repeat an id.
  return {
    support_settings: [
      {
        id: 1,
        open_days: [0, 1, 2, 3, 6],
        open_hour: 8,
        close_hour: 17,
        email_brothers: 'bureau.freres@nuvrel.test',
        open_days_sisters: [0, 1, 2, 3, 6],
        open_hour_sisters: 8,
        close_hour_sisters: 17,
        email_sisters: 'bureau.soeurs@nuvrel.test',
      },
    ],
    info_messages: infos.map(({ row }) => row),
    info_message_recipients: infos.flatMap(({ to, row: { id } }) =>
      to.map((name) => ({
        id: demoId(`${id} ${name}`),
        message_id: id,
        user_id: person(name),
        created_at: times.at(-2, 10),
      })),
    ),
    student_testimonials: [
      {
        id: demoId('témoignage de Sarah'),
        user_id: person('sarah'),
        author_name: 'Sarah',
        location: 'Londres',
        quote: 'Des professeures patientes et des cours à l’heure. Je lis enfin sans translittération.',
        gender: 'female',
        rating: 5,
        consent: true,
        status: 'approved',
        reviewed_at: times.at(-30, 10),
        reviewed_by: person('salma'),
        created_at: times.at(-32, 10),
      },
    ],
    course_reports: [
      {
        id: demoId('retard signalé'),
        course_id: lessonId('coran-adam', '1/-2'),
        student_id: person('adam'),
        type: 'teacher_late',
        late_minutes: 10,
        comment: 'Le cours a commencé à 17h40.',
        status: 'handled',
        handled_by: person('bilal'),
        handled_at: times.at(-11, 9),
        handled_note: 'Les dix minutes ont été rattrapées.',
        created_at: times.at(-12, 19),
      },
    ],
    'site.trial_lessons': [
      { id: demoId('cours d’essai'), teacher_id: person('mariam'), starts_at: times.at(1, 10), duration_min: 30 },
    ],
  };
}
