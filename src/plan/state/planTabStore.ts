import { createStore } from '@/lib/createStore';
import { createDerivation } from './derivation';
import { sameInputs } from './memoize';
import { NO_MEMBER, type PlanTabFacts, type PlanTabState } from './planTabState';

type Stop = () => void;

interface Watcher {
  inputsOf: (state: PlanTabState) => readonly unknown[];
  effect: (state: PlanTabState) => Stop | void;
  inputs?: readonly unknown[];
  stop?: Stop | void;
}

export type PlanTabStore = ReturnType<typeof createPlanTabStore>;

/** The tab's one record, which all its loaders write, and the means by which they react to one another. */
export function createPlanTabStore() {
  const derive = createDerivation();
  const watchers: Watcher[] = [];
  const forgetters: (() => void)[] = [];
  let facts: PlanTabFacts = { ...NO_MEMBER, isFocused: false, focusCount: 0, midnightCount: 0, link: {} };
  let state = derive(facts);
  let accountGeneration = 0;
  let isOpen = false;
  let isSettling = false;
  const settled = createStore(state);

  function set(changes: Partial<PlanTabFacts>) {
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

  function runIfChanged(watcher: Watcher) {
    const inputs = watcher.inputsOf(state);
    if (sameInputs(inputs, watcher.inputs)) return;
    stopWatcher(watcher);
    watcher.inputs = inputs;
    watcher.stop = watcher.effect(state);
  }

  function stopWatcher(watcher: Watcher) {
    const { stop } = watcher;
    watcher.inputs = watcher.stop = undefined;
    stop?.();
  }

  /** Back to a member who has loaded nothing. Every answer still on its way is dropped when it comes. */
  function clearPlanAccountState(then: Partial<PlanTabFacts> = {}) {
    accountGeneration += 1;
    forgetters.forEach((forget) => forget());
    set({ ...NO_MEMBER, ...then });
  }

  return {
    get: () => state,
    set,
    subscribe: settled.subscribe,
    clearPlanAccountState,

    /**
     * Runs the effect when the tab opens and whenever one of the inputs changes, in the order of registration.
     * What it returns is called before its next run and when the tab closes.
     */
    watch(inputsOf: Watcher['inputsOf'], effect: Watcher['effect']) {
      watchers.push({ inputsOf, effect });
    },

    /** For what a loader remembers of the member outside the record. */
    onClear(forget: () => void) {
      forgetters.push(forget);
    },

    /** Call before the first wait; the function it returns tells whether the tab still shows the same member. */
    holdAccount(): () => boolean {
      const generation = accountGeneration;
      return () => generation === accountGeneration;
    },

    open(): Stop {
      isOpen = true;
      settle();
      return () => {
        isOpen = false;
        watchers.forEach(stopWatcher);
        clearPlanAccountState();
      };
    },
  };
}

/** For a watcher that lets a burst of changes pass: the next change calls the wait off. */
export function after(delayMs: number, task: () => unknown): Stop {
  const timer = setTimeout(task, delayMs);
  return () => clearTimeout(timer);
}
