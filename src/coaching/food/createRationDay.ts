import { onActivityInvalidated } from '@/lib/coaching/activityInvalidation';
import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { appState } from '@/platform/appState';
import { type CoachingActivityEntry, loadActivity } from '../activity/activityCache';

interface RationDayState {
  /** The last one that could be read. */
  entry: CoachingActivityEntry | null;
  hasFailed: boolean;
}

/** What the trainer has set for a coached member's day, for as long as its ration is open. */
export function createRationDay(owner: string, day: string) {
  const store = createStore<RationDayState>({ entry: null, hasFailed: false });
  const loads = createNewestRun();
  let isLoading = false;

  /** `force` asks the service even if the day was read a moment ago. */
  async function load(force = false): Promise<void> {
    const { isCurrent } = loads.begin();
    isLoading = true;
    const entry = await loadActivity(owner, day, force).catch(() => null);
    if (!isCurrent()) return;
    isLoading = false;
    store.patch(entry ? { entry, hasFailed: false } : { hasFailed: true });
  }

  /** Call it while the screen is in view and the member known to be coached. */
  function open(): () => void {
    const stops = [
      appState.onConnectionBack(() => void (store.get().hasFailed && load())),
      // A change of the ration makes a read on its way fail, which is no trouble to tell of.
      onActivityInvalidated((userId) => void (isLoading && userId === owner && load())),
    ];
    void load();
    return () => {
      loads.cancel();
      isLoading = false;
      stops.forEach((stop) => stop());
    };
  }

  return { get: store.get, subscribe: store.subscribe, load, open };
}
