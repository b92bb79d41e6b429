import { createStore } from './createStore';
import { sameInputs } from './memoize';

export type Stop = () => void;

interface Watcher<State> {
  inputsOf: (state: State) => readonly unknown[];
  effect: (state: State) => Stop | void;
  inputs?: readonly unknown[];
  stop?: Stop | void;
}

/** The record of a screen with many loaders: facts, what follows from them, and effects that react to either. */
export function createWatchedStore<Facts extends object, State>(
  initial: Facts,
  derive: (facts: Facts) => State,
) {
  const watchers: Watcher<State>[] = [];
  let facts = initial;
  let state = derive(facts);
  let isOpen = false;
  let isSettling = false;
  const settled = createStore(state);

  function set(changes: Partial<Facts>) {
    const next = { ...facts, ...changes };
    if (sameInputs(Object.values(next), Object.values(facts))) return;
    facts = next;
    state = derive(facts);
    settle();
  }

  /** Subscribers hear of a change only with all that follows from it, so nothing half-done is ever drawn. */
  function settle() {
    if (isSettling) return;
    isSettling = true;
    try {
      for (let seen; isOpen && seen !== state;) {
        seen = state;
        watchers.forEach(runIfChanged);
      }
    } finally {
      isSettling = false;
    }
    settled.set(state);
  }

  function runIfChanged(watcher: Watcher<State>) {
    const inputs = watcher.inputsOf(state);
    if (sameInputs(inputs, watcher.inputs)) return;
    stopWatcher(watcher);
    watcher.inputs = inputs;
    watcher.stop = watcher.effect(state);
  }

  function stopWatcher(watcher: Watcher<State>) {
    const { stop } = watcher;
    watcher.inputs = watcher.stop = undefined;
    stop?.();
  }

  return {
    get: () => state,
    set,
    subscribe: settled.subscribe,
    isOpen: () => isOpen,

    /**
     * Runs the effect when the store opens and whenever one of the inputs changes, in the order of registration.
     * What it returns is called before its next run and when the store closes.
     */
    watch(inputsOf: Watcher<State>['inputsOf'], effect: Watcher<State>['effect']) {
      watchers.push({ inputsOf, effect });
    },

    open(): Stop {
      isOpen = true;
      settle();
      return () => {
        isOpen = false;
        watchers.forEach(stopWatcher);
      };
    },
  };
}

/** For a watcher that lets a burst of changes pass: the next change calls the wait off. */
export function after(delayMs: number, task: () => unknown): Stop {
  const timer = setTimeout(task, delayMs);
  return () => clearTimeout(timer);
}

/** For a watcher that waits: the task is told whether its inputs still hold and the store is still open. */
export function whileCurrent(task: (isCurrent: () => boolean) => Promise<unknown>): Stop {
  let isCurrent = true;
  void task(() => isCurrent);
  return () => void (isCurrent = false);
}
