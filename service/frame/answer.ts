/** What a route returns when a plain 200 with a JSON body is not enough. */
export class Answer {
  constructor(
    readonly status: number,
    readonly body?: unknown,
    readonly headers: Record<string, string> = {},
  ) {}

  /** Text and bytes go out as they stand, anything else as JSON. The type of bytes stands in `headers`. */
  toResponse(): Response {
    const { status, body } = this;
    const isText = typeof body === 'string';
    const headers = new Headers({ 'Cache-Control': 'no-store' });
    if (body !== undefined) {
      headers.set('Content-Type', `${isText ? 'text/plain' : 'application/json'}; charset=utf-8`);
    }
    for (const [name, value] of Object.entries(this.headers)) headers.set(name, value);
    if (body instanceof Uint8Array) return new Response(new Uint8Array(body), { status, headers });
    return new Response(isText ? body : JSON.stringify(body), { status, headers });
  }
}

/** Thrown anywhere below a route to end the request with that answer. */
export class Refusal extends Error {
  constructor(readonly answer: Answer) {
    super(`Refused with ${answer.status}`);
  }
}

/** The usual error record. Members may read `message`: Russian and short, or left out. */
export function refusal(status: number, code: string, message?: string, more?: object): Refusal {
  return new Refusal(new Answer(status, { detail: { code, message, ...more } }));
}

/** For the few endpoints whose `detail` is a bare text. */
export function textRefusal(status: number, detail: string): Refusal {
  return new Refusal(new Answer(status, { detail }));
}
