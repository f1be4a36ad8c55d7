// The administrators' list of everybody's notifications, kept by the site. No screen of the app shows it yet.
import { jetonAcces } from '../client/access-token';
import { askSite } from '../client/ask-site';
import { type Failure, refusal } from '../client/failure';
import { enFrancais } from '../client/refusals';
import { siteResult, type SiteResult } from './create-notifications';

export interface AdminFilters {
  search?: string;
  dateFrom?: string;
  dateTo?: string;
  role?: string;
  limit?: number;
}

async function askAdministration(method: 'GET' | 'DELETE', query: string, body?: object): Promise<SiteResult> {
  // Without an access token the refusal is given here and the site isn't asked.
  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée', 'signed_out'));
  return siteResult(await askSite(method, `/api/admin/notifications${query}`, body));
}

export async function fetchAllNotifications({
  search,
  dateFrom,
  dateTo,
  role,
  limit = 500,
}: AdminFilters = {}): Promise<{ success: true; items: unknown[] } | (Failure & { items: [] })> {
  const filters = { search, dateFrom, dateTo, role: role === 'all' ? undefined : role, limit: String(limit) };
  // Drops what is undefined or empty, so that it isn't sent as a filter. With an empty `search`
  // and the role 'all', the query is just `limit=500`.
  const given = Object.entries(filters).filter((pair): pair is [string, string] => Boolean(pair[1]));
  const res = await askAdministration('GET', `?${new URLSearchParams(given)}`);
  if (!res.success) return { ...res, items: [] };
  // An answer without a list counts as an empty one. The entries themselves aren't checked, hence
  // `unknown`.
  return { success: true, items: Array.isArray(res.answer.items) ? res.answer.items : [] };
}

type Deletion = { success: true; deleted: number } | (Failure & { deleted: 0 });

async function deleteThroughSite(body: object): Promise<Deletion> {
  const res = await askAdministration('DELETE', '', body);
  // A missing or unreadable count becomes 0 and the deletion still counts as a success; only
  // `siteResult` decides about failure.
  return res.success ? { success: true, deleted: Number(res.answer.deleted) || 0 } : { ...res, deleted: 0 };
}

export function deleteNotificationsAdmin(ids: string[]): Promise<Deletion> {
  return deleteThroughSite({ ids });
}

export function purgeNotificationsAdmin(filters: AdminFilters): Promise<Deletion> {
  // `all` comes after the filters, so nothing in them can replace it. It sets this body apart from
  // the one above, which names its notifications by id.
  return deleteThroughSite({ ...filters, all: true });
}
