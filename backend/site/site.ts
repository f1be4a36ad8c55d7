import type { Service } from '../server/context';
import { json } from '../server/http';
import { accountRoutes } from './account';
import { adminRoutes } from './admin-notifications';
import { calendarRoutes } from './calendar';
import { classroomRoutes } from './classroom';
import { noticeRoutes } from './notices';
import { officeRoutes } from './office-notices';
import { parentRoutes } from './parents';
import { Refused, type Route } from './route';
import { slotRoutes } from './session-slots';
import { teacherRoutes } from './teachers';

/** Paths of the site that the stand-in does not play yet. */
const MISSING: Route[] = [
  'POST student/declare-absence',
  'POST rattrapage/auto-accept',
  'POST session-pause/create',
  'POST session-pause/student-action',
  'POST admin/audit-logs/delete',
  'GET didazoz/fichiers',
  'GET didazoz/fichiers/*',
  'POST homework/upload',
  'POST corrections/upload',
  'POST support/upload',
  'POST support/thread-handled',
  'GET inscription/eval-submission',
  'POST inscription/eval-submission',
  'GET inscription/reclaim-slot',
  'POST inscription/reclaim-slot',
  'POST stripe/checkout',
  'POST paypal/checkout',
  'POST wise/instructions',
  'POST stripe/portal',
  'POST stripe/subscription/checkout',
  'POST sessions/payer/subscribe-checkout',
  'GET receipt/*',
].map((path) => ({
  path,
  signedIn: async () => json({ error: `Pas encore disponible ici : ${path}` }, 501),
}));

const ROUTES: Route[] = [
  ...accountRoutes,
  ...parentRoutes,
  ...noticeRoutes,
  ...officeRoutes,
  ...adminRoutes,
  ...classroomRoutes,
  ...teacherRoutes,
  ...slotRoutes,
  ...calendarRoutes,
  ...MISSING,
];

/** What the star of a path stands for; an empty text where there is no star, null when the path is another one. */
function restOf(path: string, asked: string): string | null {
  if (!path.endsWith('*')) return path === asked ? '' : null;
  const start = path.slice(0, -1);
  return asked.startsWith(start) && asked.length > start.length ? asked.slice(start.length) : null;
}

async function readBody(request: Request): Promise<Record<string, unknown>> {
  // A page that closes sends its JSON as a beacon, whose type is plain text.
  const body: unknown = await request.json().catch(() => null);
  return body !== null && typeof body === 'object' && !Array.isArray(body) ? (body as Record<string, unknown>) : {};
}

/** The centre's web site as the app knows it: the "/api/" paths. */
export const site: Service = async (request, url, caller, context) => {
  const asked = `${request.method} ${url.pathname.replace(/^\/api\//, '')}`;
  for (const route of ROUTES) {
    const rest = restOf(route.path, asked);
    if (rest === null) continue;
    try {
      if ('signedIn' in route && !caller) return json({ error: 'Session expirée' }, 401);
      const body = await readBody(request);
      const answer =
        'anybody' in route
          ? await route.anybody({ caller, context, url, body, rest })
          : await route.signedIn({ caller: caller!, context, url, body, rest });
      return answer instanceof Response ? answer : json(answer);
    } catch (error) {
      if (error instanceof Refused) return json({ ok: false, error: error.message }, error.status);
      // Postgres classes 22 and 23: a value that is no id or date, or that a table refuses.
      const code = (error as { code?: unknown }).code;
      if (typeof code === 'string' && /^2[23]/.test(code)) return json({ ok: false, error: 'Demande invalide' }, 400);
      throw error;
    }
  }
  return json({ error: 'Adresse inconnue' }, 404);
};
