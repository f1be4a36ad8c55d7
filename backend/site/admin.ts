/*
 * Lets an admin search and delete notifications, and delete entries of the audit log. Each route
 * checks the role before it runs a query. Listing and deletion by search share one SQL condition
 * and one list of filters, so the same filters pick the same rows, except that the list stops at
 * its limit.
 */
import { refuse, text, texts, type Routes, type Visit } from './route';

/** The rows that a search names; days are days of the centre. */
const SEARCHED = `
  from notifications n join profiles p on p.id = n.user_id
  where ($1 = '' or position(lower($1) in lower(concat_ws(' ', n.title, n.body, p.first_name, p.last_name))) > 0)
    and ($2 = '' or n.created_at >= $2::date::timestamp at time zone 'Europe/Paris')
    and ($3 = '' or n.created_at < ($3::date + 1)::timestamp at time zone 'Europe/Paris')
    and ($4 in ('', 'all') or p.role = $4)`;

/**
 * The order is that of $1 to $4 in the condition, where an empty filter lets everything through.
 * The last day counts in full: a dateTo of the 10th takes rows up to the midnight in Paris that
 * begins the 11th.
 */
const filters = (from: (key: string) => unknown) =>
  ['search', 'dateFrom', 'dateTo', 'role'].map((key) => text(from(key)));

function checkAdmin({ person }: Visit): void {
  if (person.role !== 'admin') refuse();
}

export const adminRoutes: Routes = {
  'GET admin/notifications': async (visit) => {
    checkAdmin(visit);
    const asked = visit.url.searchParams;
    // Without a number, or with 0, it is 500; -3 gives 1 and 9000 gives 500.
    const limit = Math.min(Math.max(Number.parseInt(asked.get('limit') ?? '', 10) || 500, 1), 500);
    const items = await visit.tx.query(
      `select n.id, n.user_id as "userId", trim(concat_ws(' ', p.first_name, p.last_name)) as "userName",
         p.role as "userRole", n.category, n.severity, n.title, n.body, n.link, n.metadata,
         n.is_read as "isRead", n.read_at as "readAt", n.created_at as "createdAt"
       ${SEARCHED} order by n.created_at desc limit $5`,
      [...filters((key) => asked.get(key)), limit],
    );
    return { ok: true, items };
  },

  'DELETE admin/notifications': async (visit) => {
    checkAdmin(visit);
    const { body, tx } = visit;
    const deleted =
      body.all === true
        ? await tx.query(
            `delete from notifications where id in (select n.id ${SEARCHED}) returning id`,
            filters((key) => body[key]),
          )
        : await tx.query('delete from notifications where id = any($1::uuid[]) returning id', [texts(body.ids)]);
    return { ok: true, deleted: deleted.length };
  },

  'POST admin/audit-logs/delete': async (visit) => {
    checkAdmin(visit);
    const ids = texts(visit.body.ids);
    const deleted = await visit.tx.query('delete from audit_log where id = any($1::uuid[]) returning id', [ids]);
    return { ok: true, deleted: deleted.length };
  },
};
