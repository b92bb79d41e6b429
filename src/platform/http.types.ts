export type RequestFunction = (input: string | URL | Request, init?: RequestInit) => Promise<Response>;

export interface Http {
  /** Replaced once at start-up by the read policy, so that every request passes through it. */
  request: RequestFunction;
}
