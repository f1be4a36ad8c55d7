import { json } from '../http';

type Drop = 'before' | 'after' | 'silent';

interface Fault {
  match: RegExp;
  times: number;
  status?: number;
  delayMs?: number;
  drop?: Drop;
}

/** The connection was cut: what a caller of `fetch` sees when there is no answer. */
class ConnectionCut extends TypeError {
  constructor() {
    super('fetch failed');
  }
}

/** Troubles that a test or a curious developer has asked for. */
export class Faults {
  #asked: Fault[] = [];

  /** Takes what PUT /local/faults sent; the answer says what is wrong with it. */
  ask(sent: unknown): Response {
    const { match, times = 1, status, delayMs, drop } = (sent ?? {}) as Record<string, unknown>;
    const effects = [
      Number.isInteger(status) && Number(status) >= 400 && Number(status) <= 599,
      typeof delayMs === 'number' && delayMs >= 0,
      drop === 'before' || drop === 'after' || drop === 'silent',
    ];
    const pattern = typeof match === 'string' ? patternOf(match) : null;
    if (!pattern || !Number.isInteger(times) || Number(times) < 1 || effects.filter(Boolean).length !== 1) {
      const form =
        '{match: a pattern for "METHOD /path", times, and one of: status; delayMs; drop: before, after, silent}';
      return json({ error: `Send ${form}` }, 400);
    }
    this.#asked.push({ match: pattern, times, status, delayMs, drop } as Fault);
    return new Response(null, { status: 204 });
  }

  end(): void {
    this.#asked = [];
  }

  /** Answers the request as usual, or with the first trouble that was asked for it. */
  async around(request: Request, path: string, answer: () => Promise<Response>): Promise<Response> {
    const fault = this.#take(`${request.method} ${path}`);
    if (fault?.status) return json({ message: 'A fault that was asked for' }, fault.status);
    if (fault?.delayMs) await new Promise((resolve) => setTimeout(resolve, fault.delayMs));
    if (fault?.drop === 'before') throw new ConnectionCut();
    if (fault?.drop === 'silent') return silence(request.signal);
    const response = await answer();
    if (fault?.drop === 'after') throw new ConnectionCut();
    return response;
  }

  #take(call: string): Fault | undefined {
    const fault = this.#asked.find(({ match }) => match.test(call));
    if (fault) fault.times -= 1;
    this.#asked = this.#asked.filter(({ times }) => times > 0);
    return fault;
  }
}

/** No answer ever; only the caller can end the waiting. */
function silence(signal: AbortSignal): Promise<Response> {
  return new Promise((_, reject) => {
    if (signal.aborted) reject(signal.reason);
    signal.addEventListener('abort', () => reject(signal.reason));
  });
}

function patternOf(text: string): RegExp | null {
  try {
    return new RegExp(text);
  } catch {
    return null;
  }
}
