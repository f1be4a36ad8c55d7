import { stripNotifLocale } from '../../src/core/notifications/focus-links';
import { messageExamenPrevu } from '../../src/l10n/exams';
import type { Context } from '../server/context';
import type { Queryable } from '../server/database';
import { jourFr } from './french-times';
import { OFFICE_ROLES } from './people';
import { refuse, text, texts, type Routes } from './route';

export interface Notice {
  category: string;
  severity?: string;
  title: string;
  body?: string;
  link?: string;
  metadata?: object;
  taskKey?: string;
  scope?: string;
  /** A child's parents get it too, though the child signs in. */
  family?: boolean;
  /** Who has done it, and need not be told. */
  butNot?: string;
}

/**
 * One unread notice for each person, pushed to their phones once it is stored. For a child who can't sign in, the linked
 * parents get it too; it leads them into the child's space.
 */
export async function writeNotices(tx: Queryable, userIds: string[], notice: Notice): Promise<number> {
  const written = await tx.query(
    `with written as (
       insert into notifications (user_id, category, severity, title, body, link, metadata, task_key, scope, status)
       select id, $2, $3, $4, $5, link, $7::jsonb, $8, $9, $10 from (
         select id, $6 as link from profiles where id = any($1::uuid[])
         union all
         select parent_id, '/parent-dashboard?enfant=' || child_id || $11 from parent_children
         where child_id = any($1::uuid[]) and ($12 or not exists (select from auth.users u where u.id = child_id))) told
       where id is distinct from $13
       returning id)
     insert into site.waiting_pushes select id from written returning notification_id`,
    [
      userIds,
      notice.category,
      notice.severity ?? 'info',
      notice.title,
      notice.body ?? null,
      notice.link ?? null,
      notice.metadata ? JSON.stringify(notice.metadata) : null,
      notice.taskKey ?? null,
      notice.scope ?? null,
      notice.scope ? 'pending' : null, // a task of the office waits for somebody
      notice.link ? `&vers=${encodeURIComponent(stripNotifLocale(notice.link))}` : '',
      notice.family ?? false,
      notice.butNot ?? null,
    ],
  );
  return written.length;
}

/** The office's people: administrators, and the agents of the side that serves men or women; without a gender both. */
export async function officeOf(tx: Queryable, gender: string | null): Promise<string[]> {
  const agents = { female: ['agent_female'], male: ['agent_male'] }[gender ?? ''] ?? ['agent_female', 'agent_male'];
  const people = await tx.query<{ id: string }>('select id from profiles where role = any($1)', [['admin', ...agents]]);
  return people.map(({ id }) => id);
}

/** A task for the office, of the side that serves this gender; all rows of one key are one task. */
export async function writeOfficeTask(
  tx: Queryable,
  gender: string | null,
  task: Notice & { taskKey: string },
): Promise<void> {
  const scope = { female: 'agents_female', male: 'agents_male' }[gender ?? ''] ?? 'bureau';
  await writeNotices(tx, await officeOf(tx, gender), { scope, ...task });
}

function readNotice(value: unknown): Notice {
  const sent = (value ?? {}) as Record<string, unknown>;
  const notice: Notice = { category: text(sent.category) || 'general', title: text(sent.title) };
  if (!notice.title) refuse(400, 'Titre manquant');
  for (const key of ['severity', 'body', 'link', 'taskKey', 'scope'] as const) {
    if (text(sent[key])) notice[key] = text(sent[key]);
  }
  if (sent.metadata && typeof sent.metadata === 'object') notice.metadata = sent.metadata;
  // It comes with every list of notices.
  if (JSON.stringify(notice.metadata ?? null).length > 100_000) refuse(413, 'Demande trop longue');
  // A notice leads into the app, never to another site ("//" and "/\" would).
  if (notice.link && !/^\/(?![/\\])/.test(notice.link)) refuse(400, 'Lien refusé');
  return notice;
}

/** Sends the notices that wait to the phones of their people. */
export async function pushWaiting(tx: Queryable, send: Context['send']): Promise<number> {
  const waiting = await tx.query<{ user_id: string }>(
    `with taken as (delete from site.waiting_pushes returning notification_id)
     select user_id, device, title, body, link from notifications join site.devices using (user_id)
     where id in (select notification_id from taken)`,
  );
  for (const { user_id, ...data } of waiting) send({ kind: 'push', to: user_id, data });
  return waiting.length;
}

/** All that families write to teachers. Anything else would read like the office's own words: a notice has no sender. */
const handedIn = ({ title, link }: Notice) => title === '📚 واجب جديد مُستلم' && link?.startsWith('/homework?') === true;

/** All that teachers write to their students, for the same reason: what the app has them send. */
const FROM_TEACHERS = [
  'Nouveau devoir',
  'Nouvel examen',
  'Devoir bien reçu',
  'Fichiers incomplets',
  'Devoir corrigé par ton professeur',
  'Examen corrigé par ton professeur',
  'Ton examen corrigé est arrivé',
  '📝 Nouveau test à faire',
  '🧾 Le tableau de votre cours est disponible',
  'Nouveaux manuels',
  messageExamenPrevu('').titre,
];
/** The title of the work follows. */
const SENT_BACK = /^✅ (Corrigé et renvoyé |Corrected|تم التصحيح|Проверено): /;
const byTeacher = ({ title }: Notice) => FROM_TEACHERS.includes(title) || SENT_BACK.test(title);

/** Everybody may write to the office; teachers tell their students of their work, students and parents the teachers of a hand-in. */
async function reachable(tx: Queryable, caller: string, userIds: string[], notice: Notice): Promise<boolean> {
  const [row] = await tx.query<{ strangers: number }>(
    `select count(*)::int as strangers from unnest($2::uuid[]) as asked(id)
     left join profiles p on p.id = asked.id
     where p.id is null or not (p.id = $1 or p.role = any($3) or exists (
       select from site.taught t where $5 and (t.teacher_id, t.student_id) = ($1, p.id)
         or $4 and t.teacher_id = p.id and t.student_id in (select site.people($1))))`,
    [caller, userIds, OFFICE_ROLES, handedIn(notice), byTeacher(notice)],
  );
  return row?.strangers === 0;
}

export const noticeRoutes: Routes = {
  'POST notify/create': async ({ person, tx, body }) => {
    const notice = readNotice(body.payload);
    const roles = texts(body.roles);
    const userIds = [...new Set(texts(body.userIds))];
    // The app words such a notice itself, as the office's.
    if (!person.office && 'tn' in (notice.metadata ?? {})) refuse();
    if (!person.office && roles.some((role) => !OFFICE_ROLES.includes(role))) refuse();
    if (!person.office && !(await reachable(tx, person.id, userIds, notice))) refuse();
    const byRole = await tx.query<{ id: string }>(`select id from profiles where role = any($1)`, [roles]);
    return { ok: true, count: await writeNotices(tx, [...userIds, ...byRole.map((row) => row.id)], notice) };
  },

  'POST notify/dispatch-push': async ({ tx, send }) => ({ ok: true, sent: await pushWaiting(tx, send) }),

  'POST push/send': async ({ person, tx, body, send }) => {
    const userIds = texts(body.userIds);
    if (!person.office && userIds.some((id) => id !== person.id)) refuse();
    const devices = await tx.query<{ user_id: string; device: string }>(
      `select user_id, device from site.devices where user_id = any($1::uuid[])`,
      [userIds],
    );
    const data = { title: text(body.title), body: text(body.body), url: text(body.url), tag: text(body.tag) };
    for (const { user_id, device } of devices) send({ kind: 'push', to: user_id, data: { device, ...data } });
    return { ok: true, sent: devices.length };
  },

  'POST notify/new-tracking': async ({ person, tx, body }) => {
    const trackingId = text(body.trackingId);
    const [lesson] = await tx.query<{ students: string[]; subject: string; at: Date }>(
      `select coalesce(s.subject, 'cours') as subject, c.course_date as at, case when d.student_id is null
         then array(select s.student_id union select student_id from course_student_absences where course_id = c.id)
         else array[d.student_id] end as students
       from daily_tracking d join courses c on c.id = d.course_id join sessions s on s.id = c.session_id
       where d.id = $1 and ($3 or $2 in (c.teacher_id, s.teacher_id))`,
      [trackingId, person.id, person.office],
    );
    if (!lesson) return refuse();
    const count = await writeNotices(tx, lesson.students, {
      category: 'course',
      title: `📖 Nouveau suivi de cours — ${lesson.subject}`,
      body: `${person.name} a renseigné le suivi du cours du ${jourFr(lesson.at)}.`,
      link: '/my-tracking',
      metadata: { kind: 'new_tracking', focus_id: trackingId, focus_kind: 'tracking' },
    });
    return { ok: true, count };
  },
};
