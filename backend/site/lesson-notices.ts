import type { Queryable } from '../server/database';
import { writeNotices } from './notices';
import type { Person } from './people';

interface News {
  /** For the students; without it only the teacher is told. */
  title?: string;
  body?: string;
  /** What all read instead who didn't ask for it. */
  others?: { except: readonly { id: string }[]; title: string; body: string };
  /** The app writes the teacher's notice from it, in the teacher's language. */
  change: { kind: string; [detail: string]: unknown };
}

/** Tells the people of a session what has changed about its lessons. */
export async function tellOfLessons(
  tx: Queryable,
  { name, role }: Person,
  session: { id: string; teacher: string; subject: string | null },
  { title, body, others, change }: News,
): Promise<void> {
  const members = await tx.query<{ id: string; name: string }>(
    `select m.student_id as id, trim(concat_ws(' ', first_name, last_name)) as name
     from site.members m join profiles p on p.id = m.student_id where session_id = $1`,
    [session.id],
  );
  const notice = { category: 'course', link: '/my-planning' };
  const students = members.map(({ id }) => id);
  const asked = students.filter((id) => !others || others.except.some((one) => one.id === id));
  if (title) await writeNotices(tx, asked, { ...notice, title, body, familyBut: [] });
  if (others) {
    const theirs = students.filter((id) => !asked.includes(id));
    const familyBut = title ? asked : [];
    await writeNotices(tx, theirs, { ...notice, title: others.title, body: others.body, familyBut });
  }
  await writeNotices(tx, [session.teacher], {
    ...notice,
    title: 'Planning modifié',
    body: 'Votre planning a changé.',
    metadata: {
      tn: 1,
      students: members.map((member) => ({ name: member.name })),
      subject: session.subject,
      actor: { role, name },
      ...change,
    },
  });
}
