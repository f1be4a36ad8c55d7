import { json } from '../http';

/** A refusal in the form of the sign-in service. The app goes by its code. */
export class SignInRefusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }

  toResponse(): Response {
    return json({ code: this.status, error_code: this.code, msg: this.message }, this.status);
  }
}
