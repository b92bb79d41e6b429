/*
 * Takes a request to its answer in steps that createService calls in turn. The request is
 * unpacked, then checked against the routes, which yields a problem or a function to run, and that
 * function is finally carried out on a world. Because checking and running are separate, a fault
 * can delay or replace the run.
 */
import type { World } from '../world/world';
import { Answer, Refusal, refusal } from './answer';
import { isForm, readForm } from './form';
import type { Incoming, Route } from './route';

export async function readIncoming(request: Request): Promise<Incoming> {
  const { pathname, searchParams } = new URL(request.url);
  const query: Incoming['query'] = {};
  searchParams.forEach((value, name) => {
    const values = searchParams.getAll(name);
    // A single value stays a string; ?a=1&a=2 gives the list of both.
    query[name] = values.length > 1 ? values : value;
  });
  const headers: Incoming['headers'] = {};
  request.headers.forEach((value, name) => (headers[name] = value));
  const body = isForm(request) ? await readForm(request) : readBody(await request.text());
  return { method: request.method, path: pathname, query, headers, body };
}

function readBody(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Text that is not JSON stays text, and an empty body counts as missing.
    return text || undefined;
  }
}

function paramsOf(pattern: string, path: string): Record<string, string> | null {
  const expected = pattern.split('/');
  const actual = path.split('/');
  // The pattern /profile/:id fits /profile/usr_solo with id "usr_solo", but no longer or shorter
  // path.
  if (expected.length !== actual.length) return null;
  const params: Record<string, string> = {};
  for (const [index, segment] of expected.entries()) {
    const value = actual[index] ?? '';
    if (segment.startsWith(':')) params[segment.slice(1)] = decodeSegment(value);
    else if (segment !== value) return null;
  }
  return params;
}

/** Broken escapes read as nothing, which no contract allows. */
function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return '';
  }
}

/** The first fitting route's verdict on the request; null when there is no such endpoint. */
export function checkRequest(routes: Route[], request: Incoming) {
  for (const route of routes) {
    const params = route.method === request.method && paramsOf(route.path, request.path);
    // A pattern without parameters gives an empty object, which still counts as a fit.
    if (params) return route.check(request, params);
  }
  return null;
}

export function outsideContract(problem: string): Response {
  return refusal(422, 'contract_violation', undefined, { problem }).answer.toResponse();
}

export function carryOut(run: (world: World) => object, world: World): Response {
  try {
    const result = run(world);
    return (result instanceof Answer ? result : new Answer(200, result)).toResponse();
  } catch (error) {
    if (error instanceof Refusal) return error.answer.toResponse();
    // Anything but a refusal goes on to the caller, which for app routes records it and answers
    // 500.
    throw error;
  }
}
