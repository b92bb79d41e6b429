import { onActivityInvalidated } from '@/lib/coaching/activityInvalidation';
import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { appState } from '@/platform/appState';
import { type CoachingActivityEntry, loadActivity } from './activityCache';

interface CoachedDayState {
  /** The last one that could be read. */
  entry: CoachingActivityEntry | null;
  hasFailed: boolean;
}

/** A coached member's day, with what the trainer has set for it, for as long as a screen shows it. */
export function createCoachedDay(owner: string, day: string) {
  const store = createStore<CoachedDayState>({ entry: null, hasFailed: false });
  const loads = createNewestRun();
  let isLoading = false;

  /** `force` asks the service even if the day was read a moment ago. */
  async function load(force = false): Promise<void> {
    const { isCurrent } = loads.begin();
    isLoading = true;
    try {
      const entry = await loadActivity(owner, day, force);
      if (isCurrent()) store.set({ entry, hasFailed: false });
    } catch (error) {
      const isRefused = [401, 403].includes(Number(readRecord(error).status));
      if (isCurrent()) store.patch({ hasFailed: true, ...(isRefused && { entry: null }) });
    }
    if (isCurrent()) isLoading = false;
  }

  /** Call it while the screen is in view and the member known to be coached. */
  function open(): () => void {
    const stops = [
      appState.subscribe((isActive) => void (isActive ? load(true) : loads.cancel())),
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
