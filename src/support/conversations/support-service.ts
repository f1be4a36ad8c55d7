import { backendClient } from '../../core/backend-client';
import { dedupeFetch } from '../../core/cache/query-cache';
import type { Row } from '../../core/client/database';
import { refusal } from '../../core/client/failure';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { ecritureEntiere, writeNow } from '../../core/client/write-now';
import { type SiteNotice, writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { fullName } from '../../core/people/full-name';
import { trueNow } from '../../core/time/true-time';
import { MAX_FICHIERS_MESSAGE, normalizeAttachments, type SupportAttachment } from '../attachments/attachments';

/** Who talks with the office: students, also through their parents, or teachers. */
export type Requester = 'student' | 'teacher';

/** A conversation with the office, as whoever began it sees it. */
export interface SupportThread {
  id: string;
  /** The French label of a category, or own words: see `translateSupportCategory`. */
  subject: string;
  status: Row<'support_threads'>['status'];
  lastMessageAt: string;
  /** It is the requester's turn. */
  officeReplied: boolean;
  unreadForStudent: boolean;
  /** The office began it. */
  byOffice: boolean;
}

export interface SupportMessage {
  id: string;
  /** Of the office's side when neither student nor teacher. */
  authorRole: string;
  authorName: string;
  body: string;
  createdAt: string;
  attachments: SupportAttachment[];
}

// ── Reading ──

function mapSupportThread(row: Row<'support_threads'>): SupportThread {
  return {
    id: row.id,
    subject: row.subject,
    status: row.status,
    lastMessageAt: row.last_message_at,
    // A conversation that the office began always names the office; the role tells who wrote.
    officeReplied: row.last_message_by === 'bureau' && row.last_message_role !== 'student',
    unreadForStudent: row.unread_for_student === true,
    byOffice: row.admin_id !== null,
  };
}

function fetchThreads(side: 'student_id' | 'teacher_id', id: string): Promise<SupportThread[]> {
  return dedupeFetch(`threads:${side}:${id}`, async () => {
    const rows = backendClient.from('support_threads').select('*').eq(side, id);
    return (await lignesOuEchec(rows.order('last_message_at', { ascending: false }))).map(mapSupportThread);
  });
}

/** The newest first. Rejects when they could not be read. */
export const fetchStudentThreads = (studentId: string) => fetchThreads('student_id', studentId);
export const fetchTeacherThreads = (teacherId: string) => fetchThreads('teacher_id', teacherId);

/** The conversations in which the office has written something new. */
export async function countUnreadThreads(threads: Promise<SupportThread[]>): Promise<number> {
  return (await threads).filter(({ unreadForStudent }) => unreadForStudent).length;
}

/** The oldest first; what the office notes for itself isn't among them. Rejects when they could not be read. */
export async function fetchThreadMessages(threadId: string): Promise<SupportMessage[]> {
  const rows = backendClient
    .from('support_messages')
    .select('*, author:profiles!author_id(first_name, last_name)')
    .eq('thread_id', threadId)
    .eq('is_internal', false)
    .order('created_at');
  return (await lignesOuEchec(rows)).map((row) => ({
    id: row.id,
    authorRole: row.author_role,
    authorName: fullName(row.author?.first_name, row.author?.last_name),
    body: row.body,
    createdAt: row.created_at,
    attachments: normalizeAttachments(row.attachments),
  }));
}

// ── Writing ──

export interface Written {
  /** One for all tries to send the same. */
  id: string;
  body: string;
  attachments: readonly SupportAttachment[];
}

export interface NewThread extends Written {
  /** The same for the conversation. */
  threadId: string;
  subject: string;
  category: string;
  /** The own words for the category "other". */
  categoryOther: string;
}

interface Author {
  threadId: string;
  authorId: string;
  authorRole: Requester;
}

/** Gives the time at which the backend has stored it: a phone's clock may be wrong. */
async function insertSupportMessage({ id, body, attachments, threadId, authorId, authorRole }: Written & Author) {
  const row = { id, thread_id: threadId, author_id: authorId, author_role: authorRole, body: body.trim() };
  const files = attachments.slice(0, MAX_FICHIERS_MESSAGE);
  const insert = (values: object) =>
    writeNow(
      backendClient
        .from('support_messages')
        .insert({ ...row, ...values })
        .select('created_at')
        .single(),
    );
  const result = await insert(files.length > 0 ? { attachments: files } : {});
  if (result.success || result.code !== 'missing_column' || files.length === 0) return result;
  // An older table has no place for files: the message then says where they are.
  return insert({ body: [row.body, ...files.map(({ url }) => url)].join('\n').trim() });
}

/** An earlier try had arrived, when its answer was lost together with the network. */
const arrivedBefore = (result: { success: boolean; code?: string }) => result.code === 'duplicate';

async function sendMessage(message: Written & Author, notice: SiteNotice): Promise<Result & { at?: string | null }> {
  const result = await writeAndTell({ table: 'support_messages', id: message.id }, notice, async () => {
    const inserted = await insertSupportMessage(message);
    return arrivedBefore(inserted) ? { success: true as const, data: null } : inserted;
  });
  return result.success ? { success: true, at: result.data?.created_at } : result;
}

/** A conversation and its first message: a try that got only half of it done is completed by the next. */
async function createThread(requester: Requester, personId: string, thread: NewThread, notice: SiteNotice) {
  const { threadId: id, subject, category } = thread;
  const categoryOther = thread.categoryOther.trim();
  if (category === 'other' && !categoryOther) return refusal(enFrancais('Précisez votre demande', 'incomplete_form'));
  const row = {
    id,
    student_id: requester === 'student' ? personId : null,
    teacher_id: requester === 'teacher' ? personId : null,
    subject: subject.trim(),
    category,
    category_other: category === 'other' ? categoryOther : null,
    initiated_by: requester,
    status: 'open' as const,
    last_message_by: requester,
    unread_for_bureau: true,
    unread_for_student: false,
  };
  const created = await writeNow(backendClient.from('support_threads').insert(row));
  if (!created.success && !arrivedBefore(created)) return created;
  return sendMessage({ ...thread, authorId: personId, authorRole: requester }, notice);
}

const shortened = ({ subject, body }: NewThread) => `${subject.trim().slice(0, 80)} – ${body.trim().slice(0, 120)}`;

export function createStudentThread(studentId: string, thread: NewThread): Promise<Result> {
  const notice = requestNotice({ kind: 'support', studentId, focusId: thread.threadId, details: shortened(thread) });
  return createThread('student', studentId, thread, notice);
}

export function createTeacherThread(teacherId: string, thread: NewThread): Promise<Result> {
  const notice = requestNotice({
    requestType: 'teacher_support',
    teacherId,
    focusId: thread.threadId,
    summary: shortened(thread),
  });
  return createThread('teacher', teacherId, thread, notice);
}

type Changes = Partial<Row<'support_threads'>>;

/**
 * The message is there: what it changes of its conversation may wait for the network, and is dropped when somebody has
 * written after it or the office has closed the conversation.
 */
async function reply(
  { id, lastMessageAt }: SupportThread,
  message: Written & Omit<Author, 'threadId'>,
  notice: SiteNotice,
  changes: Changes,
): Promise<Result> {
  const sent = await sendMessage({ ...message, threadId: id }, notice);
  if (!sent.success) return sent;
  const at = sent.at ?? new Date(trueNow()).toISOString();
  const newest = Date.parse(lastMessageAt) > Date.parse(at) ? lastMessageAt : at; // a clock of the office may be ahead
  const threads = backendClient.from('support_threads');
  const thread = { ...changes, last_message_at: at, updated_at: at };
  const open = threads.update(thread).eq('id', id).neq('status', 'closed').lte('last_message_at', newest);
  await safeQuery(ecritureEntiere(open));
  return { success: true };
}

/** A student's answer. */
export function postSupportReply(thread: SupportThread, studentId: string, message: Written): Promise<Result> {
  const author = { authorId: studentId, authorRole: 'student' as const };
  const preview = message.body.trim();
  if (thread.byOffice) {
    const body = { threadId: thread.id, messagePreview: preview, kind: 'reply', authorId: studentId };
    const notice = { path: '/api/notify/support-reply', body: { ...body, authorRole: 'student' } } as const;
    return reply(thread, { ...message, ...author }, notice, {
      last_message_by: 'bureau',
      last_message_role: 'student',
      unread_for_student: false,
      unread_for_bureau: false,
      unread_for_admin: true,
      unread_for_agent_male: false,
      unread_for_agent_female: false,
    });
  }
  const details = `Réponse étudiant : ${preview.slice(0, 120)}`;
  const notice = requestNotice({ kind: 'support', studentId, focusId: thread.id, details });
  return reply(thread, { ...message, ...author }, notice, {
    status: 'in_progress',
    last_message_by: 'student',
    last_message_role: 'student',
    unread_for_student: false,
    unread_for_bureau: true,
  });
}

export function replyAsTeacher(thread: SupportThread, teacherId: string, message: Written): Promise<Result> {
  const summary = `Réponse prof : ${message.body.trim().slice(0, 120)}`;
  const notice = requestNotice({ requestType: 'teacher_support', teacherId, focusId: thread.id, summary });
  const author = { authorId: teacherId, authorRole: 'teacher' as const };
  return reply(thread, { ...message, ...author }, notice, {
    status: 'in_progress',
    last_message_by: 'teacher',
    unread_for_bureau: true,
  });
}

/**
 * Whoever began the conversation has read it: nothing in it is news any more, nor are the notices of it. Done now or not
 * at all: later it would hide what the office has written since.
 */
export async function markThreadReadForStudent(threadId: string): Promise<void> {
  const thread = backendClient.from('support_threads').update({ unread_for_student: false }).eq('id', threadId);
  await Promise.all([writeNow(thread), clearThreadNotifications(threadId)]);
  window.dispatchEvent(new Event('support-unread-changed'));
}

async function clearThreadNotifications(threadId: string): Promise<void> {
  const read = { is_read: true, read_at: new Date(trueNow()).toISOString() };
  const about = [{ support_pending: threadId }, { focus_kind: 'support_thread', focus_id: threadId }];
  // Row access leaves everybody only the own ones.
  await Promise.all(
    about.map((metadata) =>
      writeNow(backendClient.from('notifications').update(read).eq('is_read', false).contains('metadata', metadata)),
    ),
  );
}
