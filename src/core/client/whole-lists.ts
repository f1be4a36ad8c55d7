import type { Fetch } from './timed-request';

/** A hosted backend gives no more rows of a list, and doesn't say that there are others. */
const MOST_ROWS = 1000;

/** What tells the rows of a table apart, where that is no `id`. */
export const KEYS: Record<string, string> = {
  appareils_push: 'jeton',
  avis_annules: 'course_id,student_id',
  calendar_tokens: 'user_id',
  correction_drafts: 'kind,source_id',
  lesson_progress: 'student_id,lesson_id',
  parent_children: 'parent_id,child_id',
  push_subscriptions: 'endpoint',
  regles_forcables: 'code',
  salary_periods: 'year,month',
  session_students: 'session_id,student_id',
  teacher_payroll: 'teacher_id',
  user_presence: 'user_id,tab_id',
};

/** Reads a list to its end: no call of a table has to think of it, unless it sets a limit of its own. */
export function withWholeLists(next: Fetch): Fetch {
  return async (input, init) => {
    const answer = await next(input, init);
    const list = isFull(answer) ? wholeList(String(input), init) : null;
    if (!list) return answer;

    const rows: string[] = [];
    for (let page = 0; ; page += 1) {
      list.searchParams.set('offset', String(page * MOST_ROWS));
      const part = await next(list.href, init);
      if (!part.ok) return part;
      rows.push((await part.text()).trim().slice(1, -1));
      if (isFull(part)) continue;
      const [shown, total] = rangeOf(part).split('/');
      const last = shown?.split('-')[1] ?? page * MOST_ROWS - 1; // nothing is left where the last page was full
      const headers = { 'content-type': 'application/json', 'content-range': `0-${last}/${total}` };
      return new Response(`[${rows.filter(Boolean).join(',')}]`, { headers });
    }
  };
}

const rangeOf = (answer: Response) => answer.headers.get('content-range') ?? '';

function isFull(answer: Response): boolean {
  const [, first, last] = /^(\d+)-(\d+)\//.exec(rangeOf(answer)) ?? [];
  return answer.ok && Number(last) - Number(first) + 1 >= MOST_ROWS;
}

/** The address that gives a list in pages: between two of them, rows without a fixed order could change places. */
function wholeList(address: string, init: RequestInit = {}): URL | null {
  const table = /\/rest\/v1\/(\w+)(\?|$)/.exec(address)?.[1];
  if (!table || (init.method ?? 'GET') !== 'GET') return null;
  const url = new URL(address);
  const query = url.searchParams;
  if (query.has('limit') || query.has('offset')) return null;
  query.set('order', [query.get('order'), KEYS[table] ?? 'id'].filter(Boolean).join(','));
  query.set('limit', String(MOST_ROWS));
  return url;
}
