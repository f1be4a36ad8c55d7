import { officeOf, writeNotices } from './notices';
import { actedFor } from './people';
import { notBuilt, refuse, text, type Routes } from './route';

interface Thread {
  asker: string | null;
  teacher_id: string | null;
  subject: string;
  side: string | null;
}

export const officeRoutes: Routes = {
  'POST notify/bureau-new-request': async (visit) => {
    const { skipEmail, ...request } = visit.body;
    await actedFor(visit, request.studentId ?? request.teacherId);
    visit.send({ kind: 'notice', to: 'bureau', data: request });
    if (skipEmail !== true) visit.send({ kind: 'email', to: 'bureau', data: request });
    return { ok: true };
  },

  'POST notify/support-reply': async (visit) => {
    const { person, tx, body } = visit;
    const threadId = text(body.threadId);
    const preview = text(body.messagePreview);
    const [thread] = await tx.query<Thread>(
      `select p.id as asker, t.teacher_id, t.subject, coalesce(t.scope_gender, p.gender) as side
       from support_threads t left join profiles p on p.id = coalesce(t.student_id, t.teacher_id) where t.id = $1`,
      [threadId],
    );
    if (!thread?.asker) return refuse();
    await actedFor(visit, thread.asker);
    const target = { focus_kind: 'support_thread', focus_id: threadId };
    if (person.office) {
      const link = thread.teacher_id ? '/my-support' : '/support';
      const notice = { category: 'general', title: 'Message du bureau', body: preview, link, metadata: target };
      await writeNotices(tx, [thread.asker], notice);
    } else {
      await writeNotices(tx, await officeOf(tx, thread.side), {
        category: 'request',
        title: `Réponse de ${person.name} — ${thread.subject}`,
        body: preview,
        link: '/support',
        metadata: { ...target, support_pending: threadId },
      });
    }
    return { ok: true };
  },

  'POST support/thread-handled': notBuilt,
};
