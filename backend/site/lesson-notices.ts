import type { Queryable } from '../server/database';
import { writeNotices } from './notices';
import type { Person } from './people';

interface News {
  /** What everybody who learns there reads, and the parents, for each child. */
  title: string;
  body: string;
  /** Who was away reads this instead. Who has said so needs no notice of a lesson that is lost, only an answer. */
  away?: { who: readonly { id: string }[]; title: string; body: (name: string) => string; lost: boolean };
  /** The app writes the teacher's notice from it, in the teacher's language. */
  change: { kind: string; [detail: string]: unknown };
}

/** Tells the people of a session what has changed about its lessons. */
export async function tellOfLessons(
  tx: Queryable,
  { id: by, name: author, role }: Person,
  session: { id: string; teacher: string; subject: string | null },
  { title, body, away, change }: News,
): Promise<void> {
  const members = await tx.query<{ id: string; name: string }>(
    `select m.student_id as id, trim(concat_ws(' ', first_name, last_name)) as name
     from site.members m join profiles p on p.id = m.student_id where session_id = $1`,
    [session.id],
  );
  const notice = { category: 'course', link: '/my-planning' };
  for (const { id, name } of members) {
    const own = away?.who.some((one) => one.id === id) ? away : null;
    const words = own ? { title: own.title, body: own.body(name) } : { title, body };
    const answered = !away || own?.lost === false;
    await writeNotices(tx, [id], { ...notice, ...words, family: true, butNot: answered ? undefined : by });
  }
  await writeNotices(tx, [session.teacher], {
    ...notice,
    title: 'Planning modifié',
    body: 'Votre planning a changé.',
    metadata: {
      tn: 1,
      students: members.map((member) => ({ name: member.name })),
      subject: session.subject,
      actor: { role, name: author },
      ...change,
    },
  });
}
