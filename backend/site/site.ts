/*
 * Turns a table of routes, keyed by method and path, into one service that answers requests. A
 * request is matched to its route and its body is read; the route then runs directly or through
 * `once`, which is given who asks, the path and the words sent. Routes for signed-in callers go
 * through `serve`, where one `db.full` call covers both the lookup of the person and the route's
 * own work. Refusals and two classes of database errors become JSON answers, while other errors go
 * on to whoever called the service.
 */
import type { Context, Service } from '../server/context';
import { json, readForm, Refusal } from '../server/http';
import { absenceRoutes } from './absences';
import { accountRoutes } from './account';
import { adminRoutes } from './admin';
import { calendarRoutes } from './calendar';
import { classroomRoutes } from './classroom';
import { classroomFileRoutes } from './classroom-files';
import { noticeRoutes, pushWaiting } from './notices';
import { officeRoutes } from './office-notices';
import { parentRoutes } from './parents';
import { paymentRoutes } from './payments';
import { personOf } from './people';
import { placementRoutes } from './placement-test';
import { receiptRoutes } from './receipts';
import { once } from './repeats';
import { text, type Route, type Routes, type Visit } from './route';
import { pauseRoutes } from './session-pauses';
import { slotRoutes } from './session-slots';
import { supportRoutes } from './support';
import { teacherRoutes } from './teachers';
import { uploadRoutes } from './uploads';

/** The centre's web site as the app knows it: the "/api/" paths of these routes. */
export function siteOf(routes: Routes): Service {
  const answer: Service = async (request, url, caller, context) => {
    // Builds the key as the tables write it: a POST to `/api/support/reply` becomes `POST
    // support/reply`. The prefix is cut by its length alone, so the path must already begin with
    // `/api/`.
    const asked = `${request.method} ${url.pathname.slice('/api/'.length)}`;
    const [route, rest] = find(routes, asked);
    if (!route) return json({ error: 'Adresse inconnue' }, 404);
    try {
      if ('anybody' in route) {
        // This branch comes before the check of the caller, so `caller` may be null here. The
        // route gets the whole context, `db` included, but `serve` adds no `person` or `tx`.
        const visit = { ...context, caller, url, rest, ...(await readBody(request)) };
        const work = async () => answerOf(await route.anybody(visit));
        const words = JSON.stringify(visit.body); // all that is known of who asks
        return await (route.once ? once(context, { who: words, path: asked, about: '', words }, work) : work());
      }
      if (!caller) return json({ error: 'Session expirée' }, 401);
      const visit = { url, rest, ...(await readBody(request)) };
      if (typeof route !== 'function') return await serve(route.everyTime, caller.sub, visit, context);
      const work = () => serve(route, caller.sub, visit, context);
      // Who sends nothing only wants to know, or to have done, what is due now.
      if (request.method === 'GET' || Object.keys(visit.body).length === 0) return await work();
      const about = text(visit.body.sessionId);
      return await once(
        context,
        { who: caller.sub, path: asked, about, words: url.search + JSON.stringify(visit.body) },
        work,
      );
    } catch (error) {
      if (error instanceof Refusal) return json({ ok: false, error: error.message }, error.status);
      // Postgres classes 22 and 23: a value that is no id or date, or that a table refuses.
      const code = (error as { code?: unknown }).code;
      // `22P02` and `23505` give a 400; `40001` doesn't match and is thrown again.
      if (typeof code === 'string' && /^2[23]/.test(code)) return json({ ok: false, error: 'Demande invalide' }, 400);
      throw error;
    }
  };
  return async (request, url, caller, context) => {
    const response = await answer(request, url, caller, context);
    // Reached also when the answer is a refusal, but not when `answer` throws.
    if (request.method !== 'GET') await context.db.full((tx) => pushWaiting(tx, context.send));
    return response;
  };
}

export const site = siteOf({
  ...accountRoutes,
  ...parentRoutes,
  ...noticeRoutes,
  ...officeRoutes,
  ...supportRoutes,
  ...adminRoutes,
  ...classroomRoutes,
  ...classroomFileRoutes,
  ...absenceRoutes,
  ...slotRoutes,
  ...pauseRoutes,
  ...teacherRoutes,
  ...uploadRoutes,
  ...placementRoutes,
  ...paymentRoutes,
  ...receiptRoutes,
  ...calendarRoutes,
});

/** The route of a path, and what its star stands for. */
function find(routes: Routes, asked: string): [Route | null, string] {
  // A path written out in full wins over a star, wherever the two stand in the table.
  if (Object.hasOwn(routes, asked)) return [routes[asked]!, ''];
  for (const [path, route] of Object.entries(routes)) {
    const start = path.slice(0, -1);
    if (path.endsWith('*') && asked.startsWith(start) && asked !== start) return [route, asked.slice(start.length)];
  }
  return [null, ''];
}

async function serve(
  route: (visit: Visit) => Promise<unknown>,
  who: string,
  asked: Pick<Visit, 'body' | 'file' | 'url' | 'rest'>,
  { db, ...context }: Context,
): Promise<Response> {
  // What the route sends is held here until `db.full` has resolved, so a route that throws sends
  // nothing.
  const leaving: Parameters<Context['send']>[0][] = [];
  const send: Context['send'] = (thing) => void leaving.push(thing);
  const answer = await db.full(async (tx) =>
    route({ ...context, ...asked, send, tx, person: await personOf(tx, who) }),
  );
  leaving.forEach(context.send);
  return answerOf(answer);
}

const answerOf = (answer: unknown) => (answer instanceof Response ? answer : json(answer));

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

async function readBody(request: Request): Promise<Pick<Visit, 'body' | 'file'>> {
  if (request.headers.get('content-type')?.startsWith('multipart/form-data')) {
    const fields = [...(await readForm(request)).entries()];
    const file = fields.map(([, value]) => value).find((value) => typeof value !== 'string');
    // The file stays out of `body`, so a form with nothing else counts as empty and isn't passed
    // to `once`. Of text fields with the same name, the last one stays.
    return { body: Object.fromEntries(fields.filter(([, value]) => value !== file)), file: file ?? null };
  }
  // A page that closes sends its JSON as a beacon, whose type is plain text.
  const sent = parsed(await request.text());
  // Malformed JSON, null, arrays and bare values all end as an empty body, so routes can read
  // fields without checking first.
  const isObject = sent !== null && typeof sent === 'object' && !Array.isArray(sent);
  return { body: isObject ? (sent as Visit['body']) : {}, file: null };
}
