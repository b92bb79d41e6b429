import { z } from 'zod';
import { readPath } from '@/lib/read';
import type { Member } from '../world/member';
import type { World } from '../world/world';
import { Refusal, refusal, textRefusal } from './answer';
import { memberBehind } from './authorization';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** A request as it came over the wire: a repeated query parameter is a list, header names are in lower case. */
export interface Incoming {
  method: string;
  path: string;
  query: Record<string, string | string[]>;
  headers: Record<string, string>;
  body: unknown;
}

type Fields = z.ZodRawShape;
type NoFields = Record<never, never>;
type Read<Shape extends Fields> = z.output<z.ZodObject<Shape>>;

interface Contract<Params, Query, Headers, Body> {
  /** The `:name` segments of the path. */
  params?: Params;
  /** Every parameter that may come, besides the cache breaker `t`. */
  query?: Query;
  /** By lower-case name; others are let through. */
  headers?: Headers;
  body?: Body;
}

/** Returns the JSON body of a 200, or an `Answer`; throws a `Refusal`. It never waits, so it is atomic. */
type Handler<Call> = (call: Call) => object;

export interface Route {
  method: Method;
  path: string;
  /** Says how the request breaks the contract, or gives the work that answers it. */
  check(request: Incoming, params: object): { problem: string } | { run: (world: World) => object };
}

/** One file of routes, listed in `areas.ts`. */
export interface Area {
  routes: Route[];
  /** Open routes below `/__control`. */
  controls?: Route[];
  /** The area's share of `/__control/world`. */
  describe?: (member: Member) => object;
}

const jsonHeaders = { 'content-type': z.string().startsWith('application/json') };

function routeFor<Caller>(identify: (world: World, request: Incoming, params: object) => Caller) {
  return <
    Params extends Fields = NoFields,
    Query extends Fields = NoFields,
    Headers extends Fields = NoFields,
    Body extends z.ZodType = z.ZodUndefined,
  >(
    line: `${Method} /${string}`,
    contract: Contract<Params, Query, Headers, Body>,
    handler: Handler<
      Caller & {
        world: World;
        params: Read<Params>;
        query: Read<Query>;
        headers: Read<Headers>;
        body: z.output<Body>;
      }
    >,
  ): Route => {
    const [method, path] = line.split(' ') as [Method, string];
    const schema = z.object({
      params: z.strictObject({ ...contract.params }),
      query: z.strictObject({ t: z.string().optional(), ...contract.query }),
      headers: z.object({ ...(contract.body && jsonHeaders), ...contract.headers }),
      body: contract.body ?? z.undefined(),
    });
    return {
      method,
      path,
      check(request, params) {
        const read = schema.safeParse({ ...request, params });
        if (!read.success) return { problem: z.prettifyError(read.error) };
        const callIn = (world: World) => ({ ...read.data, ...identify(world, request, params), world });
        return { run: (world) => handler(callIn(world) as Parameters<typeof handler>[0]) };
      },
    };
  };
}

/** An empty id names nobody: some requests carry the stored profile's, which may have none. */
const namesAnotherUser = (part: unknown, member: Member) =>
  typeof part === 'object' &&
  part !== null &&
  'user_id' in part &&
  Boolean(part.user_id) &&
  part.user_id !== member.userId;

/** Needs a living token (401), and every `user_id` in path, query or body must be its user (403). */
export const route = routeFor((world, { headers, query, body }, params) => {
  const member = memberBehind(world, headers.authorization);
  if ([params, query, body].some((part) => namesAnotherUser(part, member))) {
    throw refusal(403, 'foreign_user_forbidden');
  }
  return { member };
});

/** Answers whoever asks. */
export const openRoute = routeFor(() => ({}));

/** The same route, with its refusals as `reword` puts them. */
export function rewordingRefusals(original: Route, reword: (refused: Refusal) => Refusal): Route {
  const reworded = (run: (world: World) => object) => (world: World) => {
    try {
      return run(world);
    } catch (error) {
      throw error instanceof Refusal ? reword(error) : error;
    }
  };
  return {
    ...original,
    check(request, params) {
      const verdict = original.check(request, params);
      return 'run' in verdict ? { run: reworded(verdict.run) } : verdict;
    },
  };
}

/** For endpoints whose `detail` is always a text: a usual refusal, such as that of a token, shrinks to its code. */
export const refusingInText = (original: Route) =>
  rewordingRefusals(original, (refused) => {
    const code = readPath(refused.answer.body, 'detail.code');
    return typeof code === 'string' ? textRefusal(refused.answer.status, code) : refused;
  });
