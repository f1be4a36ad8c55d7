import type { Row } from '../server/database';
import { lessonId } from './lessons';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

export const threadId = (name: string) => demoId(`discussion ${name}`);

interface Message {
  from: Name;
  role: string;
  body: string;
  is_internal?: boolean;
}

interface Thread {
  side: { student_id?: string; teacher_id?: string };
  subject: string;
  category: string;
  status: string;
  messages: Message[];
}

const THREADS: Record<string, Thread> = {
  adam: {
    side: { student_id: person('adam') },
    subject: 'Problème de connexion',
    category: 'connection',
    status: 'waiting_reply',
    messages: [
      { from: 'adam', role: 'student', body: 'Bonjour, hier je n’entendais pas mon professeur.' },
      { from: 'salma', role: 'agent_female', body: 'Vu avec Ahmad : son micro était coupé.', is_internal: true },
      {
        from: 'salma',
        role: 'agent_female',
        body: 'Bonjour Adam ! Cela venait de notre côté, c’est réparé. Bon cours !',
      },
    ],
  },
  sarah: {
    side: { student_id: person('sarah') },
    subject: 'Demande de changement de créneau',
    category: 'slot_change',
    status: 'open',
    messages: [{ from: 'sarah', role: 'student', body: 'Serait-il possible d’avancer mon cours d’une heure ?' }],
  },
  ahmad: {
    side: { teacher_id: person('ahmad') },
    subject: 'سؤال عن الراتب',
    category: 'salary',
    status: 'waiting_reply',
    messages: [
      { from: 'ahmad', role: 'teacher', body: 'السلام عليكم، هل احتُسبت حصة يوم الخميس؟' },
      { from: 'bilal', role: 'admin', body: 'وعليكم السلام، نعم، ستجدها في كشف هذا الشهر.' },
    ],
  },
};

export function officeRows(times: Times): Rows {
  const threads = Object.entries(THREADS);
  const written = (i: number) => times.at(-1, 9 + i * 2);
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
  return {
    support_threads: threads.map(([name, { side, messages, ...thread }]) => {
      const last = messages.at(-1)!;
      const byOffice = !['student', 'teacher'].includes(last.role);
      return {
        ...thread,
        ...side,
        id: threadId(name),
        initiated_by: messages[0]!.role,
        last_message_at: written(messages.length - 1),
        last_message_by: byOffice ? 'bureau' : last.role,
        last_message_role: last.role,
        unread_for_student: byOffice,
        unread_for_bureau: !byOffice,
        created_at: written(0),
        updated_at: written(messages.length - 1),
      };
    }),
    support_messages: threads.flatMap(([name, { messages }]) =>
      messages.map(({ from, role, body, is_internal = false }, i) => ({
        id: demoId(`message ${name} ${i}`),
        thread_id: threadId(name),
        author_id: person(from),
        author_role: role,
        body,
        is_internal,
        created_at: written(i),
      })),
    ),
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
