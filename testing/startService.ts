import { network } from '@/platform/http.memory';
import { createService, type SeenRequest } from '@service/createService';
import { ConnectionLost, type Fault, type FaultTarget, type Interceptor } from '@service/frame/faults';
import type { Incoming } from '@service/frame/route';
import { lastCodeSentTo } from '@service/routes/signIn';
import { addMember, emailOf, memberByEmail, openSession, refuseTokens } from '@service/world/accounts';
import type { WorldOptions } from '@service/world/world';
import { contractViolations } from './contractViolations';

/** A method and the beginning of a path: "GET /profile". */
type Line = `${Fault['method']} /${string}`;
type Repeat = Pick<FaultTarget, 'times' | 'skip'>;

export type TestService = ReturnType<typeof startService>;

function target(line: Line) {
  const [method, path] = line.split(' ') as [Fault['method'], string];
  return { method, path };
}

function matching(requests: SeenRequest[], line?: Line) {
  const wanted = line && target(line);
  return requests.filter(
    ({ method, path }) => !wanted || (method === wanted.method && path.startsWith(wanted.path)),
  );
}

function deferred<Value>() {
  let resolve: (value: Value) => void = () => {};
  const promise = new Promise<Value>((settle) => (resolve = settle));
  return { promise, resolve };
}

/**
 * Puts a fresh local service at the other end of the test's network. It outlives `restartApp()`, its clock runs
 * with the test's (set fake timers first), and a request outside the contract fails the test.
 * `who` is an account's name ("solo") or an e-mail address.
 */
export function startService(options: WorldOptions = {}) {
  const service = createService({
    ...options,
    onViolation: (violation) => contractViolations.found.push(violation),
  });
  const { world } = service;
  network.server = service.handle;

  const member = (who = 'solo') => memberByEmail(world, who);

  /** What a confirmed code would answer, without any request. An unknown address becomes a newcomer. */
  const signIn = (who = 'solo') =>
    openSession(world.members.get(emailOf(who)) ?? addMember(world, emailOf(who)));

  async function send(line: Line, body: unknown, headers: Record<string, string>) {
    const { method, path } = target(line);
    const init = { method, headers: { 'Content-Type': 'application/json', ...headers } };
    const response = await service.handle(
      new Request(`http://service${path}`, { ...init, body: JSON.stringify(body) }),
    );
    const text = await response.text();
    return { status: response.status, headers: response.headers, body: text ? JSON.parse(text) : undefined };
  }

  /** Carries the next matching request out, or with `'request'` not even that, and keeps the app waiting. */
  function hold(line: Line, stage: 'answer' | 'request' = 'answer') {
    const arrival = deferred<Incoming>();
    const outcome = deferred<Response | 'lost' | undefined>();
    service.faults.intercept(target(line), async (proceed, request) => {
      const early = stage === 'answer' ? proceed() : undefined;
      arrival.resolve(request);
      const replacement = await outcome.promise;
      if (replacement === 'lost') throw new ConnectionLost(stage);
      return replacement ?? early ?? proceed();
    });
    return {
      arrived: arrival.promise,
      release: (instead?: Response) => outcome.resolve(instead),
      lose: () => outcome.resolve('lost'),
    };
  }

  /** `make` may ignore the route, or call `proceed` and tamper with its answer. */
  function intercept(line: Line, make: Interceptor, repeat?: Repeat) {
    service.faults.intercept({ ...target(line), ...repeat }, make);
  }

  return {
    world,
    member,
    signIn,
    code: (who: string) => lastCodeSentTo(world, emailOf(who)),
    refuseTokens: (who: string, code: string) => refuseTokens(member(who), code),

    fault: (line: Line, fault: Omit<Fault, 'method' | 'path'>) =>
      service.faults.add({ ...target(line), ...fault }),
    hold,
    intercept,
    /** Lets the route answer, then changes its JSON body in place or returns another. */
    tamper<Body = Record<string, unknown>>(line: Line, change: (body: Body) => unknown, repeat?: Repeat) {
      const tampered: Interceptor = async (proceed) => {
        const response = proceed();
        const body: Body = JSON.parse(await response.text());
        const { status, headers } = response;
        return new Response(JSON.stringify(change(body) ?? body), { status, headers });
      };
      intercept(line, tampered, repeat);
    },
    clearFaults: service.faults.clear,

    /** What has arrived, oldest first. */
    requests: (line?: Line) => matching(service.attempts, line).filter(({ lost }) => lost !== 'request'),
    /** The same, with the requests that a fault lost on the way. */
    attempts: (line?: Line) => matching(service.attempts, line),
    /** For a test that breaks the contract on purpose: what it takes no longer fails it. */
    takeViolations: () => contractViolations.found.splice(0),

    /** A request from another phone of that member, or with `null` from nobody. The path may have a query. */
    call: (who: string | null, line: Line, body?: unknown, headers: Record<string, string> = {}) =>
      send(line, body, {
        ...(who && { Authorization: `Bearer ${signIn(who).auth.access_token}` }),
        ...headers,
      }),
    async control(line: Line, body?: unknown) {
      const answer = await send(line, body, {});
      if (answer.status !== 200) throw new Error(`${line}: ${JSON.stringify(answer.body)}`);
      return answer.body;
    },
  };
}
