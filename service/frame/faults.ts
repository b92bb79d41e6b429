import { z } from 'zod';
import { pause } from '@/lib/clock';
import { Answer } from './answer';
import type { Incoming } from './route';

export const faultSchema = z.strictObject({
  method: z.enum(['GET', 'HEAD', 'POST', 'PUT', 'DELETE']),
  /** A prefix of the path. */
  path: z.string().startsWith('/'),
  /** A stretch of the body's JSON, for paths that many kinds of request share. */
  body_has: z.string().optional(),
  /** How many requests are hit; one unless given. */
  times: z.int().positive().optional(),
  /** How many matching requests pass unharmed first. */
  skip: z.int().min(0).optional(),
  /** The request is dealt with at once; its outcome comes this much later. */
  delayMs: z.number().min(0).optional(),
  /** Answered in place of carrying the request out: with `body`, else with the error record of `code`. */
  status: z.int().min(200).max(599).optional(),
  code: z.string().optional(),
  body: z.unknown().optional(),
  headers: z.record(z.string(), z.string()).optional(),
  lose: z.enum(['request', 'answer']).optional(),
  /** The body ends halfway without an error, as a broken connection leaves it on Android. */
  cut: z.boolean().optional(),
});

export type Fault = z.output<typeof faultSchema>;
export type FaultTarget = Pick<Fault, 'method' | 'path' | 'body_has' | 'times' | 'skip'>;

/** Stands between a request and its route; `proceed` carries the request out. */
export type Interceptor = (proceed: () => Response, request: Incoming) => Response | Promise<Response>;

/** Reaches the client as a broken connection. */
export class ConnectionLost extends TypeError {
  constructor(readonly lost: 'request' | 'answer') {
    super('Network request failed');
  }
}

function madeUpAnswer({ path, status = 200, code = 'injected_fault', body, headers }: Fault): Response {
  // That family of clients reads the code at the top level.
  const error = path.startsWith('/coaching') ? code : undefined;
  const errorRecord = status >= 400 ? { detail: { code }, error } : undefined;
  return new Answer(status, body === undefined ? errorRecord : body, headers).toResponse();
}

function misbehave(fault: Fault): Interceptor {
  const isMadeUp = fault.status !== undefined || fault.body !== undefined || fault.lose === 'request';
  return async (proceed) => {
    const response = isMadeUp ? madeUpAnswer(fault) : proceed();
    if (fault.delayMs) await pause(fault.delayMs);
    if (fault.lose) throw new ConnectionLost(fault.lose);
    return fault.cut ? cutInHalf(response) : response;
  };
}

async function cutInHalf(response: Response): Promise<Response> {
  const { status, headers } = response;
  const body = await response.text();
  return new Response(body ? body.slice(0, body.length / 2) : null, { status, headers });
}

/** A queue: each request uses up the oldest entry that matches it, and only that one. */
export function createFaults() {
  let entries: (Required<FaultTarget> & { interceptor: Interceptor })[] = [];

  function intercept(
    { method, path, body_has = '', times = 1, skip = 0 }: FaultTarget,
    interceptor: Interceptor,
  ) {
    entries.push({ method, path, body_has, times, skip, interceptor });
  }

  function take({ method, path, body }: Incoming): Interceptor | undefined {
    for (const entry of entries) {
      if (entry.times === 0 || entry.method !== method || !path.startsWith(entry.path)) continue;
      if (entry.body_has && !JSON.stringify(body ?? null).includes(entry.body_has)) continue;
      if (entry.skip-- > 0) continue;
      entry.times -= 1;
      return entry.interceptor;
    }
    return undefined;
  }

  return {
    add: (fault: Fault) => intercept(fault, misbehave(fault)),
    intercept,
    take,
    clear() {
      entries = [];
    },
  };
}
