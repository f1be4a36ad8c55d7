/*
 * Stores the office's answers in support conversations and tells the other side of what was
 * written. A reply from the office becomes a notice to the asker; one from anybody else becomes a
 * request to the office, marked with the thread's id. That mark is how `closeNotices` later finds
 * the requests to settle.
 */
import { officeOf, writeNotices } from './notices';
import { actedFor } from './people';
import { refuse, text, type Routes, type Visit } from './route';

interface Thread {
  /**
   * The thread's student, or its teacher if it has no student; null when no profile is found for
   * them.
   */
  asker: string | null;
  teacher_id: string | null;
  subject: string;
  /**
   * The thread's own `scope_gender`, else the asker's gender; it is handed to `officeOf` to choose
   * who is told.
   */
  side: string | null;
}

/** Tells the other side of a conversation what was written. */
async function tellOfReply(visit: Visit, threadId: string, preview: string): Promise<void> {
  const { person, tx } = visit;
  const [thread] = await tx.query<Thread>(
    `select p.id as asker, t.teacher_id, t.subject, coalesce(t.scope_gender, p.gender) as side
     from support_threads t left join profiles p on p.id = coalesce(t.student_id, t.teacher_id) where t.id = $1`,
    [threadId],
  );
  if (!thread?.asker) return refuse();
  // Awaited before either notice is written, so an error here stops both.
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
}

/**
 * Matches on the mark alone, so the requests of all who were told are closed together. Those
 * already done keep their first `handled_by`, and `is distinct from` also catches a null status.
 */
async function closeNotices({ person, tx }: Visit, threadId: string): Promise<void> {
  await tx.query(
    `update notifications set status = 'done', handled_by = $2, handled_at = now()
     where metadata @> jsonb_build_object('support_pending', $1::text) and status is distinct from 'done'`,
    [threadId, person.id],
  );
}

export const supportRoutes: Routes = {
  'POST notify/support-reply': async (visit) => {
    await tellOfReply(visit, text(visit.body.threadId), text(visit.body.messagePreview));
    return { ok: true };
  },

  /** What the office's own pages do when somebody there answers a student or a teacher. */
  'POST support/reply': async (visit) => {
    const { person, tx, body } = visit;
    const [threadId, answer] = [text(body.threadId), text(body.body)];
    if (!person.office) refuse();
    if (!answer) refuse(400, 'Message manquant');
    await tx.query('insert into support_messages (thread_id, author_id, author_role, body) values ($1, $2, $3, $4)', [
      threadId,
      person.id,
      person.role,
      answer,
    ]);
    await tx.query(
      `update support_threads set status = 'waiting_reply', last_message_at = now(), last_message_by = 'bureau',
         last_message_role = $2, unread_for_student = true, unread_for_bureau = false, unread_for_admin = false,
         unread_for_agent_male = false, unread_for_agent_female = false, updated_at = now()
       where id = $1`,
      [threadId, person.role],
    );
    // The person is of the office here, so this notice goes to the asker and carries no
    // `support_pending`; closing the requests next leaves it open. An unknown thread is refused at
    // this step.
    await tellOfReply(visit, threadId, answer);
    await closeNotices(visit, threadId);
    return { ok: true };
  },

  'POST support/thread-handled': async (visit) => {
    if (!visit.person.office) refuse();
    await closeNotices(visit, text(visit.body.threadId));
    return { ok: true };
  },
};
