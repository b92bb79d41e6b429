import { createWatchedStore, type Stop } from '@/lib/watchedStore';
import { createDerivation } from './derivation';
import { NO_MEMBER, type PlanTabFacts, type PlanTabState } from './planTabState';

export type PlanTabStore = ReturnType<typeof createPlanTabStore>;

/** The tab's one record, which all its loaders write, and the means by which they react to one another. */
export function createPlanTabStore() {
  const store = createWatchedStore<PlanTabFacts, PlanTabState>(
    { ...NO_MEMBER, isFocused: false, focusCount: 0, midnightCount: 0, link: {} },
    createDerivation(),
  );
  const forgetters: (() => void)[] = [];
  let accountGeneration = 0;

  /** Back to a member who has loaded nothing. Every answer still on its way is dropped when it comes. */
  function clearPlanAccountState(then: Partial<PlanTabFacts> = {}) {
    accountGeneration += 1;
    forgetters.forEach((forget) => forget());
    store.set({ ...NO_MEMBER, ...then });
  }

  return {
    ...store,
    clearPlanAccountState,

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
      const close = store.open();
      return () => {
        close();
        clearPlanAccountState();
      };
    },
  };
}
