import { areas } from './areas';
import { refusal } from './frame/answer';
import { CONTROL_PREFIX, serviceControls } from './frame/controls';
import { carryOut, checkRequest, outsideContract, readIncoming } from './frame/dispatch';
import { ConnectionLost, createFaults } from './frame/faults';
import type { Incoming } from './frame/route';
import { seedAccounts } from './world/accounts';
import { createRevisions } from './world/revisions';
import { createWorld, type World, type WorldOptions } from './world/world';

export interface SeenRequest extends Incoming {
  time: string;
  /** Null while the answer is on its way, and when it was lost. */
  status: number | null;
  lost?: ConnectionLost['lost'];
}

export interface Violation {
  method: string;
  path: string;
  problem: string;
}

interface ServiceOptions extends WorldOptions {
  /** Stands in for the e-mail that carries a sign-in code. */
  sendCode?: (email: string, code: string) => void;
  onViolation?: (violation: Violation) => void;
}

export interface Service {
  world: World;
  readonly faults: ReturnType<typeof createFaults>;
  /** Everything sent to the service, in order, including what a fault kept from arriving. */
  readonly attempts: SeenRequest[];
  readonly violations: Violation[];
  reset(options?: WorldOptions): void;
  /** Rejects with `ConnectionLost` when a fault loses the request or its answer. */
  handle(request: Request): Promise<Response>;
}

const NO_SUCH_ENDPOINT = 'No such endpoint';

/** The whole service, without a socket. */
export function createService(options: ServiceOptions = {}): Service {
  const { sendCode = () => {}, onViolation } = options;
  const revisions = createRevisions();
  const service: Service = {
    world: freshWorld(options),
    faults: createFaults(),
    attempts: [],
    violations: [],
    reset(worldOptions = {}) {
      service.world = freshWorld(worldOptions);
      service.faults.clear();
      service.attempts.length = 0;
      service.violations.length = 0;
    },
    async handle(request) {
      const incoming = await readIncoming(request);
      return incoming.path.startsWith(CONTROL_PREFIX) ? control(incoming) : serve(incoming);
    },
  };
  const routes = areas.flatMap((area) => area.routes);
  const controls = [...serviceControls(service, areas), ...areas.flatMap((area) => area.controls ?? [])];

  function freshWorld(worldOptions: WorldOptions) {
    const world = createWorld(worldOptions, revisions, sendCode);
    seedAccounts(world);
    return world;
  }

  function control(request: Incoming): Response {
    const verdict = checkRequest(controls, request) ?? { problem: NO_SUCH_ENDPOINT };
    return 'run' in verdict ? carryOut(verdict.run, service.world) : outsideContract(verdict.problem);
  }

  function report({ method, path }: Incoming, problem: string) {
    service.violations.push({ method, path, problem });
    onViolation?.({ method, path, problem });
  }

  async function serve(request: Incoming): Promise<Response> {
    const seen: SeenRequest = { time: service.world.clock.iso(), ...request, status: null };
    service.attempts.push(seen);
    const proceed = prepare(request);
    try {
      const response = await (service.faults.take(request)?.(proceed, request) ?? proceed());
      seen.status = response.status;
      return response;
    } catch (error) {
      if (error instanceof ConnectionLost) seen.lost = error.lost;
      throw error;
    }
  }

  /** Checks at once, so that a fault never hides a malformed request. */
  function prepare(request: Incoming): () => Response {
    const verdict = checkRequest(routes, request);
    if (!verdict) {
      // Reported only when reached: a made-up answer may stand in for an endpoint that is not here.
      return () => {
        report(request, NO_SUCH_ENDPOINT);
        return outsideContract(NO_SUCH_ENDPOINT);
      };
    }
    if ('problem' in verdict) {
      report(request, verdict.problem);
      return () => outsideContract(verdict.problem);
    }
    return () => {
      try {
        return carryOut(verdict.run, service.world);
      } catch (error) {
        // The app would quietly retry a 500, and the fault would go unseen.
        report(request, `The service itself failed: ${error instanceof Error ? error.stack : String(error)}`);
        return refusal(500, 'internal_error').answer.toResponse();
      }
    };
  }

  return service;
}
