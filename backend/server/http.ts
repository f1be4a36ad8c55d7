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
