import { appState } from '@/platform/appState';
import { clock, SECOND_MS } from './clock';
import { createStore } from './createStore';
import { clamp } from './numbers';

/** Finished when no seconds remain; paused when some do and it isn't running. */
interface CountdownState {
  totalSeconds: number;
  remainingSeconds: number;
  running: boolean;
}

export type Countdown = ReturnType<typeof createCountdown>;

/**
 * Counts towards an end time and never by ticks, so it is right after the phone was locked. It begins full and
 * paused, and ticks only while it runs and somebody listens: a screen may make its own and drop it.
 */
export function createCountdown(totalSeconds: number, tickMs = 500) {
  const store = createStore<CountdownState>({ totalSeconds, remainingSeconds: totalSeconds, running: false });
  let endsAtMs: number | null = null;
  let listenerCount = 0;
  let stopTicking: (() => void) | null = null;

  function set(total: number, remainingSeconds: number, end: number | null) {
    endsAtMs = remainingSeconds > 0 ? end : null;
    store.patch({ totalSeconds: total, remainingSeconds, running: endsAtMs !== null });
    tickWhileNeeded();
  }

  function sync() {
    if (endsAtMs === null) return;
    const total = store.get().totalSeconds;
    const left = Math.ceil((endsAtMs - clock.now()) / SECOND_MS);
    // A clock that was set back must not make the rest longer than it is.
    if (left > total) start(total);
    else set(total, clamp(left, 0, total), endsAtMs);
  }

  function tickWhileNeeded() {
    if (endsAtMs === null || listenerCount === 0) {
      stopTicking?.();
      stopTicking = null;
    } else if (!stopTicking) {
      const timer = setInterval(sync, tickMs);
      const stopListening = appState.subscribe(sync);
      stopTicking = () => {
        clearInterval(timer);
        stopListening();
      };
    }
  }

  function start(seconds = store.get().totalSeconds) {
    set(seconds, seconds, clock.now() + seconds * SECOND_MS);
  }

  return {
    get: store.get,
    /** Runs from the beginning, with a new length if one is given. */
    start,
    /** Full again and paused, with a new length if one is given. */
    reset: (seconds = store.get().totalSeconds) => set(seconds, seconds, null),
    /** Pauses or resumes. A finished countdown stays finished. */
    toggle() {
      sync();
      const { totalSeconds: total, remainingSeconds, running } = store.get();
      set(total, remainingSeconds, running ? null : clock.now() + remainingSeconds * SECOND_MS);
    },
    subscribe(listener: () => void): () => void {
      const unsubscribe = store.subscribe(listener);
      listenerCount += 1;
      sync();
      return () => {
        unsubscribe();
        listenerCount -= 1;
        tickWhileNeeded();
      };
    },
  };
}
