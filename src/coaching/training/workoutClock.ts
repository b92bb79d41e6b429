import { clock, SECOND_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { readLenientNumber, readRecord } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';

/** Moments rather than counts, so it goes on while the app is closed. */
export interface WorkoutClockState {
  /** When the stopwatch was last started; null while it stands. */
  started: number | null;
  /** Milliseconds counted before that. */
  elapsed: number;
  /** When the rest ends; null while none is shown. */
  restUntil: number | null;
}

const FRESH: WorkoutClockState = { started: null, elapsed: 0, restUntil: null };

export const stopwatchSeconds = ({ started, elapsed }: WorkoutClockState, now: number) =>
  // A clock that was set back must not take away what had been counted before.
  Math.floor((elapsed + (started === null ? 0 : Math.max(0, now - started))) / SECOND_MS);

export const restLeft = ({ restUntil }: WorkoutClockState, now: number) =>
  restUntil === null ? null : Math.max(0, Math.ceil((restUntil - now) / SECOND_MS));

export function createWorkoutClock(storageKey: string) {
  const store = createStore({ ...FRESH, isRead: false, message: '' });
  const writes = createSerialQueue();
  let awaitedRest: number | null = null;

  function change(changes: Partial<WorkoutClockState>) {
    store.patch(changes);
    const { started, elapsed, restUntil } = store.get();
    const text = JSON.stringify({ started, elapsed, restUntil });
    writes
      .run(() => keyValueStore.set(storageKey, text))
      .catch(() => store.patch({ message: 'Не удалось сохранить таймер.' }));
  }

  async function read() {
    let kept = FRESH;
    try {
      kept = stateFrom(await keyValueStore.get(storageKey));
    } catch {
      store.patch({ message: 'Таймер не восстановлен.' });
    }
    store.patch({ isRead: true });
    change(awaitedRest === null ? kept : { ...kept, restUntil: restEnd(awaitedRest) });
  }
  void read();

  return {
    get: store.get,
    subscribe: store.subscribe,
    settled: writes.settled,

    start: () => change({ started: clock.now() }),
    pause() {
      const { started, elapsed } = store.get();
      if (started !== null) change({ started: null, elapsed: elapsed + Math.max(0, clock.now() - started) });
    },
    reset: () => change({ started: null, elapsed: 0 }),

    /** Takes the place of a rest under way. */
    rest(seconds: number) {
      if (store.get().isRead) change({ restUntil: restEnd(seconds) });
      else awaitedRest = seconds;
    },
    endRest: () => change({ restUntil: null }),
  };
}

type WorkoutClockStore = ReturnType<typeof createWorkoutClock>;

const restEnd = (seconds: number) => clock.now() + seconds * SECOND_MS;

function stateFrom(text: string | null): WorkoutClockState {
  if (!text) return FRESH;
  const stored = readRecord(JSON.parse(text));
  if (typeof stored.elapsed !== 'number') return FRESH;
  return {
    started: readLenientNumber(stored.started),
    elapsed: stored.elapsed,
    restUntil: readLenientNumber(stored.restUntil),
  };
}

const clocks = new Map<string, WorkoutClockStore>();
onClear('workoutClocks', async () => {
  const running = [...clocks.values()];
  clocks.clear();
  await Promise.all(running.map(({ settled }) => settled()));
});

/** One for all screens that show the workout. */
export function workoutClock(storageKey: string): WorkoutClockStore {
  const found = clocks.get(storageKey) ?? createWorkoutClock(storageKey);
  clocks.set(storageKey, found);
  return found;
}
