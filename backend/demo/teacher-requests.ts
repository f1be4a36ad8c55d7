/*
 * Builds demo rows for two tables of teachers' requests: absences, and changes of prayer times. A
 * helper fills in the columns common to most of Ahmad's requests, and each row adds the rest.
 * Dates are offsets from `times`, so pending requests stay recent and absences still to come stay
 * in the future.
 */
import { lessonId } from './lessons';
import { person } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** What Ahmad has asked the office for, in every state, and a day off for Mariam. */
export function teacherRequestRows({ at, day }: Times): Rows {
  // `what` alone tells the ids apart, across both tables, so it must be new for each request; age
  // and status can change without changing the id.
  const asked = (what: string, days: number, status: string) => ({
    id: demoId(`demande d’Ahmad ${what}`),
    teacher_id: person('ahmad'),
    status,
    created_at: at(-days, 11, 40),
  });
  // Keep the days in order when editing: the rejected day off is asked at -6, answered at -5 and
  // meant for day 2. The absence from a lesson gives its date and its course separately, so moving
  // one means moving the other. Mariam's row and the approved change for maghreb are written out
  // in full, as they were made at 12:00 and not at the helper's 11:40.
  return {
    teacher_absence_requests: [
      {
        ...asked('cours', 1, 'pending'),
        kind: 'course',
        absence_date: day(8),
        course_id: lessonId('tajwid-groupe', '0/1'),
        reason: 'موعد عند الطبيب',
      },
      {
        ...asked('journée', 6, 'rejected'),
        kind: 'full_day',
        absence_date: day(2),
        reason: 'سفر عائلي',
        reviewer_id: person('bilal'),
        reviewer_note: 'لا يوجد أستاذ بديل في هذا اليوم.',
        reviewed_at: at(-5, 10),
      },
      {
        ...asked('ancienne', 30, 'approved'),
        kind: 'full_day',
        absence_date: day(-26),
        reason: 'عيد ميلاد ابنتي',
        reviewer_id: person('bilal'),
        reviewed_at: at(-29, 9),
      },
      {
        id: demoId('absence de Mariam'),
        teacher_id: person('mariam'),
        kind: 'full_day',
        absence_date: day(12),
        reason: 'عرس في العائلة',
        status: 'pending',
        created_at: at(-1, 12),
      },
    ],
    prayer_change_requests: [
      {
        ...asked('asr', 2, 'pending'),
        prayer: 'asr',
        previous_time: '15:15',
        previous_duration: 15,
        proposed_time: '15:30',
        proposed_duration: 30,
      },
      {
        ...asked('fajr', 20, 'rejected'),
        prayer: 'fajr',
        previous_time: '05:30',
        previous_duration: 15,
        proposed_time: '05:15',
        proposed_duration: 30,
        reason: 'حصة مبكرة',
        reviewed_by: person('bilal'),
        reviewed_at: at(-19, 10),
        review_note: 'لديك حصة في هذا الوقت.',
      },
      {
        id: demoId('prière d’Ahmad'),
        teacher_id: person('ahmad'),
        prayer: 'maghreb',
        previous_time: '17:20',
        previous_duration: 15,
        proposed_time: '17:35',
        proposed_duration: 15,
        reason: 'تغيّر الوقت',
        status: 'approved',
        reviewed_by: person('bilal'),
        reviewed_at: at(-8, 10),
        created_at: at(-9, 12),
      },
    ],
  };
}
