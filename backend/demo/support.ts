/*
 * Turns a fixed table of conversations into rows for support threads and their messages.
 * supportRows first gives each message a time, then sums up each thread from its first and last
 * message: who began it, who spoke last, for whom it is unread, when it closed. The messages are
 * then flattened into rows that point back to their thread through threadId. Since everything is
 * read off the list, messages must stand in the order they were written.
 */
import type { DocumentName } from './documents';
import type { Files } from './files';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/**
 * Exported so that other rows can point to a thread by its key in THREADS; changing a key changes
 * the thread's id and those of its messages.
 */
export const threadId = (name: string) => demoId(`discussion ${name}`);

interface Message {
  from: Name;
  role: string;
  body: string;
  is_internal?: boolean;
  /**
   * Names to look up in `files`; supportRows turns them into attachments, and a message without
   * them gets null.
   */
  files?: DocumentName[];
}

interface Thread {
  /**
   * Spread into the thread's row as it is, so one of the two ids is given and the other column
   * stays empty.
   */
  side: { student_id?: string; teacher_id?: string };
  subject: string;
  category: string;
  category_other?: string;
  status: string;
  /** The last message is so many minutes old; without it, they were written yesterday. */
  ago?: number;
  /**
   * Oldest first, and never empty: the summary reads the first and last without checking.
   */
  messages: Message[];
}

const SARAH = { student_id: person('sarah') };
const HOUR = 60;
const DAY = 24 * HOUR;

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
    side: SARAH,
    subject: 'Demande de changement de créneau',
    category: 'slot_change',
    status: 'open',
    messages: [{ from: 'sarah', role: 'student', body: 'Serait-il possible d’avancer mon cours d’une heure ?' }],
  },
  'sarah paiement': {
    side: SARAH,
    subject: 'Problème de paiement',
    category: 'payment',
    status: 'waiting_reply',
    ago: 1,
    messages: [
      { from: 'sarah', role: 'student', body: 'Bonjour, ma carte est refusée.', files: ['photo-marche'] },
      {
        from: 'salma',
        role: 'agent_female',
        body: 'Bonjour Sarah,\nvotre banque bloque le paiement. Payez par **virement** et envoyez-nous le reçu.',
      },
    ],
  },
  'sarah livre': {
    side: SARAH,
    subject: 'Livre du niveau 3',
    category: 'other',
    category_other: 'Livre du niveau 3',
    status: 'in_progress',
    ago: 2 * DAY,
    messages: [
      { from: 'sarah', role: 'student', body: 'Il manque des pages dans mon livre.' },
      { from: 'salma', role: 'agent_female', body: 'Lesquelles ? Envoyez-nous des photos.' },
      { from: 'sarah', role: 'student', body: '', files: ['photo-marche', 'photo-1', 'photo-2', 'fiche'] },
    ],
  },
  'sarah connexion': {
    side: SARAH,
    subject: 'Problème de connexion',
    category: 'connection',
    status: 'task',
    ago: 3 * DAY,
    messages: [{ from: 'sarah', role: 'student', body: 'Le son se coupe toutes les dix minutes.' }],
  },
  'sarah close': {
    side: SARAH,
    subject: 'Réclamation',
    category: 'complaint',
    status: 'closed',
    ago: 20 * DAY,
    messages: [
      { from: 'sarah', role: 'student', body: 'Mon cours de mardi a duré quarante minutes.' },
      { from: 'salma', role: 'agent_female', body: 'Vingt minutes ont été ajoutées à votre prochain cours.' },
    ],
  },
  youssef: {
    side: { student_id: person('youssef') },
    subject: 'Demande de support',
    category: 'support',
    status: 'waiting_reply',
    ago: 5 * HOUR,
    messages: [
      { from: 'youssef', role: 'student', body: 'Où puis-je voir mes factures ?' },
      { from: 'bilal', role: 'admin', body: 'Sur votre accueil, sous « Mes paiements ».' },
    ],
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
  'ahmad close': {
    side: { teacher_id: person('ahmad') },
    subject: 'انقطاع الكهرباء',
    category: 'technical',
    status: 'closed',
    ago: 12 * DAY,
    messages: [
      { from: 'ahmad', role: 'teacher', body: 'انقطعت الكهرباء، سأتأخر عن حصة الخامسة.' },
      { from: 'bilal', role: 'admin', body: 'أخبرنا الطالب. شكرًا لك.' },
    ],
  },
};

export function supportRows(times: Times, files: Files): Rows {
  const attachment = (name: DocumentName) => {
    // The name alone decides the type: photo-1 becomes photo-1.png, fiche becomes fiche.pdf. The
    // sizes are fixed figures, not measured from the files.
    const photo = name.startsWith('photo');
    const [ending, type] = photo ? ['png', 'image/png'] : ['pdf', 'application/pdf'];
    return { url: files[name], name: `${name}.${ending}`, type, size: photo ? 310_000 : 217_000 };
  };
  // `messages` and `ago` are taken out here because what remains in `thread` is spread into the
  // row, where each key becomes a column.
  const threads = Object.entries(THREADS).map(([name, { messages, ago, ...thread }]) => ({
    name,
    thread,
    messages: messages.map((message, i) => {
      // Minutes before now, with two hours between messages. For an `ago` of 1 and two messages,
      // the first is 121 minutes old and the last 1.
      const before = (ago ?? 0) + (messages.length - 1 - i) * 2 * HOUR;
      // Without `ago` the times are yesterday at 9, 11, 13 and so on. An `ago` of 0 would count as
      // missing, so the newest thread uses 1.
      return { ...message, at: ago ? new Date(times.now.getTime() - before * 60_000) : times.at(-1, 9 + i * 2) };
    }),
  }));
  return {
    support_threads: threads.map(({ name, thread: { side, ...thread }, messages }) => {
      // Internal notes count here like any other message. In Adam's thread the note stands before
      // a visible answer, so the answer is what the summary shows.
      const last = messages.at(-1)!;
      // Any role but student and teacher is the office, admins and agents alike.
      const byOffice = !['student', 'teacher'].includes(last.role);
      const closed = thread.status === 'closed';
      // An answer from the office is unread for the family unless the thread is closed;
      // unread_for_student serves teachers' threads too. A last word from the other side is unread
      // for the office even so. "sarah livre" ends with Sarah, so only the office has something to
      // read; "sarah close" ends with Salma and is closed, so nobody has.
      return {
        ...thread,
        ...side,
        id: threadId(name),
        initiated_by: messages[0]!.role,
        last_message_at: last.at,
        last_message_by: byOffice ? 'bureau' : last.role,
        last_message_role: last.role,
        unread_for_student: byOffice && !closed,
        unread_for_bureau: !byOffice,
        created_at: messages[0]!.at,
        updated_at: last.at,
        closed_at: closed ? last.at : null,
        closed_by: closed ? person('salma') : null,
      };
    }),
    support_messages: threads.flatMap(({ name, messages }) =>
      messages.map(({ from, role, body, is_internal = false, files: sent, at }, i) => ({
        id: demoId(`message ${name} ${i}`),
        thread_id: threadId(name),
        author_id: person(from),
        author_role: role,
        body,
        is_internal,
        attachments: sent?.map(attachment) ?? null,
        created_at: at,
      })),
    ),
  };
}
