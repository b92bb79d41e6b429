import { http } from '@/platform/http';
import { network } from '@/platform/http.memory';
import { pause } from '../clock';
import { API_BASE, apiFetch, installApiFetchPolicy, resolveApiBase } from './apiAccess';
import { withDeadline } from './deadline';
import { pathSegment } from './pathSegment';
import { createApiFetchPolicy } from './readPolicy';

type Answer = [status: number | 'broken', afterMs: number];

const PLAN = `${API_BASE}/plan`;
const NEVER_MS = 1e9;
const TIMEOUT = { name: 'ApiRequestTimeoutError', code: 'api_request_timeout' };

/** Gives the answers in turn, and returns the times at which requests arrived. */
function answerWith(...answers: Answer[]): number[] {
  const arrivals: number[] = [];
  network.server = async () => {
    const [status, afterMs] = answers[arrivals.push(Date.now()) - 1] ?? [200, 0];
    await pause(afterMs);
    if (status === 'broken') throw new TypeError('Network request failed');
    return new Response(null, { status });
  };
  return arrivals;
}

/** The status or the error's name, and when it came. */
async function outcomeOf(request: Promise<Response>) {
  const outcome = request.then(
    (response) => [response.status, Date.now()],
    (error: Error) => [error.name, Date.now()],
  );
  await jest.advanceTimersByTimeAsync(60_000);
  return outcome;
}

beforeEach(() => jest.useFakeTimers({ now: 0 }));
afterEach(() => installApiFetchPolicy(API_BASE));

test.each<[string, Answer, Answer, number[], unknown[]]>([
  ['a quick 503 is tried again', [503, 100], [200, 10], [0, 280], [200, 290]],
  ['a quickly broken connection is tried again', ['broken', 40], [200, 10], [0, 220], [200, 230]],
  ['a 504 at the edge of the window is tried again', [504, 3000], [200, 10], [0, 3180], [200, 3190]],
  ['a second 502 is the answer', [502, 10], [502, 10], [0, 190], [502, 200]],
  ['a 500 is the answer', [500, 10], [200, 10], [0], [500, 10]],
  ['a slow 502 is the answer', [502, 3001], [200, 10], [0], [502, 3001]],
  ['a slow failure is final', ['broken', 3001], [200, 10], [0], ['TypeError', 3001]],
  ['a time-out is final', [200, NEVER_MS], [200, 10], [0], [TIMEOUT.name, 8000]],
  ['the second try has a deadline of its own', [503, 20], [200, NEVER_MS], [0, 200], [TIMEOUT.name, 8200]],
])('reading the API: %s', async (_name, first, second, expectedArrivals, expectedOutcome) => {
  const arrivals = answerWith(first, second);
  expect(await outcomeOf(apiFetch(PLAN))).toEqual(expectedOutcome);
  expect(arrivals).toEqual(expectedArrivals);
});

test.each<[string, Parameters<typeof http.request>, number]>([
  ['a read in lower case', [PLAN, { method: 'head' }], 2],
  ['a read given as an address object', [new URL(PLAN)], 2],
  ['a read given as a request', [new Request(PLAN)], 2],
  ['a write', [PLAN, { method: 'POST' }], 1],
  ['a write given as a request', [new Request(PLAN, { method: 'DELETE' })], 1],
  ['a host that only begins like the API', [`${API_BASE}.other.example/plan`], 1],
  ['another port', [`${API_BASE}:8443/plan`], 1],
])('only reads of the API are repeated: %s', async (_name, request, attempts) => {
  const arrivals = answerWith([503, 10]);
  await outcomeOf(http.request(...request));
  expect(arrivals).toHaveLength(attempts);
});

test('a write may take as long as it needs', async () => {
  answerWith([200, 30_000]);
  expect(await outcomeOf(apiFetch(PLAN, { method: 'POST' }))).toEqual([200, 30_000]);
});

test.each([
  ['before it is sent', 0, 0],
  ['on its way', 50, 1],
  ['in the pause before the second try', 150, 1],
])('a read aborted %s ends at once and sends nothing more', async (_name, abortAt, attempts) => {
  const arrivals = answerWith([503, 100]);
  const caller = new AbortController();
  if (abortAt === 0) caller.abort();
  else setTimeout(() => caller.abort(), abortAt);

  expect(await outcomeOf(apiFetch(PLAN, { signal: caller.signal }))).toEqual(['AbortError', abortAt]);
  expect(arrivals).toHaveLength(attempts);
});

test('installing the policy again moves it to the new address and does not double it', async () => {
  installApiFetchPolicy('https://second.example');
  installApiFetchPolicy(' https://second.example/ ');

  const second = answerWith([503, 10], [503, 10], [503, 10]);
  await outcomeOf(apiFetch('https://second.example/plan'));
  const first = answerWith([503, 10]);
  await outcomeOf(apiFetch(PLAN));
  expect([second.length, first.length]).toEqual([2, 1]);
});

test('the configured address is tidied, and an empty one falls back by the kind of build', () => {
  expect(resolveApiBase('  https://api.example/v1///  ', true)).toBe('https://api.example/v1');
  expect(resolveApiBase(' / ', false)).toMatch(/^https:/);
  expect(resolveApiBase(undefined, true)).toMatch(/^http:\/\/localhost/);
});

test('a deadline ends a body that never arrives, and leaves no timer behind otherwise', async () => {
  const read = () =>
    withDeadline({ timeoutMs: 2500 }, async (signal) => (await apiFetch(PLAN, { signal })).text());

  network.server = async () => new Response('ready');
  expect(await read()).toBe('ready');
  expect(jest.getTimerCount()).toBe(0);

  network.server = async () => new Response(new ReadableStream());
  const stalled = read().catch((error: unknown) => error);
  await jest.advanceTimersByTimeAsync(2500);
  expect(await stalled).toMatchObject(TIMEOUT);
});

test('a read that is given up after its headers have come frees its connection', async () => {
  const fetchImpl = jest.fn(
    async (_input: unknown, _init?: RequestInit) => new Response(new ReadableStream()),
  );
  const caller = new AbortController();
  await createApiFetchPolicy({ apiBase: API_BASE, fetchImpl })(PLAN, { signal: caller.signal });
  caller.abort();
  expect(fetchImpl.mock.calls[0]?.[1]?.signal?.aborted).toBe(true);
});

test('an id cannot lead a request out of its path', () => {
  expect(pathSegment('../uf 1?')).toBe('..%2Fuf%201%3F');
  for (const id of ['', ' ', '.', '..']) expect(() => pathSegment(id)).toThrow('invalid_path_segment');
});
