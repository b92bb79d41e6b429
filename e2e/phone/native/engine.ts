import { createContext, runInContext, type Script } from 'node:vm';

export type Engine = ReturnType<typeof createEngine>;

/** Takes away what Node has and the phone's engine lacks. `lint/absentOnPhone.js` bans the same. */
const LEAVE_OUT = `
  delete Array.prototype.toSorted;
  delete Object.groupBy;
  delete Map.groupBy;
  delete globalThis.Iterator;
  delete globalThis.console;
  (function (iterators) {
    for (const helper of Object.getOwnPropertyNames(iterators)) delete iterators[helper];
  })(Object.getPrototypeOf(Object.getPrototypeOf([].values())));
`;

/** The shortest of the app's time limits for an answer. */
const DEADLINE_MS = 2_500;
const NEVER_MS = 2 ** 31 - 1;

/** Enough for the message and the frames that matter; React's own would fill hundreds of lines. */
const MAX_ERROR_CHARS = 700;

/** One life of the app: the bare language, timers and a clock, with nothing of Node or a browser in reach. */
export function createEngine(now: () => number, errors: string[]) {
  const context = createContext();
  runInContext(LEAVE_OUT, context);
  /** The app has classes of its own: it would not take our `Error` or `Uint8Array` for one. */
  const own: typeof globalThis = runInContext('globalThis', context);
  const timers = new Map<number, NodeJS.Timeout>();
  /** Work that the app would do at once if it had the processor to itself, native answers among it. */
  const waiting = new Set<number>();
  let isRunning = true;
  let isPatient = false;

  const complain = (error: unknown) =>
    void errors.push(((error as Error | null)?.stack ?? String(error)).slice(0, MAX_ERROR_CHARS));

  function enter(work: () => void) {
    try {
      if (isRunning) work();
    } catch (error) {
      complain(error);
    }
  }

  function later(work: () => void, delayMs = 0, { repeats = false } = {}): number {
    const id = timers.size + 1;
    const run = () => {
      waiting.delete(id);
      enter(work);
    };
    const waitMs = isPatient && delayMs >= DEADLINE_MS ? NEVER_MS : delayMs;
    timers.set(id, (repeats ? setInterval : setTimeout)(run, waitMs).unref());
    if (!repeats && !delayMs) waiting.add(id);
    return id;
  }

  function cancel(id: number) {
    waiting.delete(id);
    clearTimeout(timers.get(id));
  }
  type Callback = (...args: unknown[]) => void;

  own.Date.now = now;
  Object.assign(context, {
    Date: new Proxy(own.Date, {
      construct: (date, args, target) => Reflect.construct(date, args.length ? args : [now()], target),
    }),
    TextEncoder: class {
      encode = (text = '') => own.Uint8Array.from(Buffer.from(text));
    },
    HermesInternal: { hasPromise: () => true },
    setTimeout: (work: Callback, ms?: number, ...args: unknown[]) => later(() => work(...args), ms),
    setInterval: (work: Callback, ms?: number) => later(work, ms, { repeats: true }),
    requestAnimationFrame: (work: Callback) => later(() => work(performance.now()), 16),
    clearTimeout: cancel,
    clearInterval: cancel,
    cancelAnimationFrame: cancel,
    nativePerformanceNow: () => performance.now(),
  });

  return {
    own,
    complain,
    later,
    cancel,
    /** While patient, the app sets no time limits that could run out. */
    bePatient: (patient: boolean) => void (isPatient = patient),
    isBusy: () => waiting.size > 0,
    microtask: (work: () => void) => queueMicrotask(() => enter(work)),
    /** The answer of a native call: in a later task, and never once the app has been killed. */
    soon: <Value>(make: () => Value) => new Promise<Value>((resolve) => later(() => resolve(make()))),
    provide: (globals: object) => void Object.assign(context, globals),
    /** An event of the system, such as a press of the back button. */
    emit: (name: string, value: object = {}): void => context.__rctDeviceEventEmitter.emit(name, value),
    start(bundle: Script) {
      bundle.runInContext(context);
      context.RN$AppRegistry.runApplication('main', { rootTag: 11, initialProps: {}, fabric: true });
    },
    kill() {
      isRunning = false;
      timers.forEach(clearTimeout);
    },
  };
}
