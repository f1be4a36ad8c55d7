/** What every part of the backend answers with. */
export type Json = string | number | boolean | null | Json[] | { [key: string]: Json | undefined };

export function json(body: unknown, status = 200, headers: Record<string, string> = {}): Response {
  return new Response(JSON.stringify(body), {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8', ...headers },
  });
}

/** A refusal of the database or of the REST dialect, on its way to becoming an answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message);
  }

  toResponse(): Response {
    return json({ code: this.code, message: this.message, details: this.details, hint: this.hint }, this.status);
  }
}

/** What isn't a form is the sender's fault. */
export async function readForm(request: Request): Promise<FormData> {
  return request.formData().catch((error: unknown) => {
    throw error instanceof Refusal ? error : new Refusal(400, 'InvalidRequest', 'Formulaire illisible');
  });
}

/** The same request, whose body ends in a refusal once it is longer than this. */
export function limited(request: Request, mostBytes: number): Request {
  if (!request.body) return request;
  const tooLong = new Refusal(413, 'Payload too large', 'Envoi trop lourd');
  if (Number(request.headers.get('content-length')) > mostBytes) throw tooLong;
  let size = 0;
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, stream) {
      size += chunk.length;
      if (size > mostBytes) stream.error(tooLong);
      else stream.enqueue(chunk);
    },
  });
  const body = request.body.pipeThrough(counter);
  // A request that outlives its page may have no streamed body, and needn't outlive anything any more.
  return new Request(request, { body, duplex: 'half', keepalive: false } as RequestInit);
}
