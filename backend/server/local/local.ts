import type { Sent } from '../context';
import { json } from '../http';
import type { Faults } from './faults';

const THIS_MACHINE = /^(localhost|127\.0\.0\.1|\[::1\])$/;

/** "/local/…": ways to see and to disturb the backend, for who sits at this machine. */
export async function local(request: Request, url: URL, sent: Sent[], faults: Faults): Promise<Response> {
  // A page of another site could reach this address too, also under a name of its own that leads here.
  const origin = request.headers.get('origin');
  if (!THIS_MACHINE.test(url.hostname) || (origin !== null && origin !== url.origin)) {
    return json({ error: 'Only for this machine, and not for pages of other origins' }, 403);
  }
  const call = `${request.method} ${url.pathname}`;
  if (call === 'GET /local/sent') return json(sent.toReversed());
  if (call === 'PUT /local/faults') return faults.ask(await request.json().catch(() => null));
  if (call === 'DELETE /local/faults') {
    faults.end();
    return new Response(null, { status: 204 });
  }
  return json({ error: 'Not found' }, 404);
}
