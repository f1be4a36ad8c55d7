import { writeNotices } from './notices';
import { mayActFor, personOf } from './rights';
import { REFUS, Refused, text, type Route } from './route';

interface Thread {
  student_id: string | null;
  teacher_id: string | null;
  subject: string;
  side: string | null;
}

export const officeRoutes: Route[] = [
  {
    path: 'POST notify/bureau-new-request',
    async signedIn({ caller, body, context }) {
      const { skipEmail, ...request } = body;
      const asker = text(body.studentId) || text(body.teacherId);
      if (!asker || !(await context.db.full((tx) => mayActFor(tx, caller.sub, asker)))) throw new Refused(403, REFUS);
      context.send({ kind: 'notice', to: 'bureau', data: request });
      if (skipEmail !== true) context.send({ kind: 'email', to: 'bureau', data: request });
      return { ok: true };
    },
  },
  {
    path: 'POST notify/support-reply',
    async signedIn({ caller, body, context }) {
      const threadId = text(body.threadId);
      const preview = text(body.messagePreview);
      await context.db.full(async (tx) => {
        const author = await personOf(tx, caller.sub);
        const [thread] = await tx.query<Thread>(
          `select t.student_id, t.teacher_id, t.subject, coalesce(t.scope_gender, p.gender) as side
           from support_threads t left join profiles p on p.id = coalesce(t.student_id, t.teacher_id) where t.id = $1`,
          [threadId],
        );
        const asker = thread?.student_id ?? thread?.teacher_id;
        if (!thread || !asker || !(await mayActFor(tx, caller.sub, asker))) throw new Refused(403, REFUS);
        const target = { focus_kind: 'support_thread', focus_id: threadId };
        if (author.office) {
          const link = thread.teacher_id ? '/my-support' : '/support';
          const notice = { category: 'general', title: 'Message du bureau', body: preview, link, metadata: target };
          await writeNotices(tx, [asker], notice);
          return;
        }
        // Each side of the office serves its own people; administrators see all.
        const agents = await tx.query<{ id: string }>(
          `select id from profiles where role = 'admin' or role = $1 or ($2 and role like 'agent_%')`,
          [thread.side === 'female' ? 'agent_female' : 'agent_male', thread.side === null],
        );
        const notice = {
          category: 'request',
          title: `Réponse de ${author.name} — ${thread.subject}`,
          body: preview,
          link: '/support',
          metadata: { ...target, support_pending: threadId },
        };
        await writeNotices(
          tx,
          agents.map((agent) => agent.id),
          notice,
        );
      });
      return { ok: true };
    },
  },
];
