import { hasDecided } from '@/lib/api/hasDecided';
import { onServiceBack } from '@/lib/api/serviceBack';
import { onActivityInvalidated } from '@/lib/coaching/activityInvalidation';
import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { appState } from '@/platform/appState';
import { type CoachingActivityEntry, loadActivity, recallActivity } from './activityCache';

interface CoachedDayState {
  /** The last one that could be read. */
  entry: CoachingActivityEntry | null;
  /** The entry is what the phone remembers, and no service has confirmed it since. */
  isRecalled: boolean;
  hasFailed: boolean;
}

/** A coached member's day, with what the trainer has set for it, for as long as a screen shows it. */
export function createCoachedDay(owner: string, day: string) {
  const store = createStore<CoachedDayState>({ entry: null, isRecalled: false, hasFailed: false });
  const loads = createNewestRun();
  let isLoading = false;

  /** `force` asks the service even if the day was read a moment ago. */
  async function load(force = false): Promise<void> {
    const { isCurrent } = loads.begin();
    isLoading = true;
    try {
      const known = store.get().entry ?? (await recallActivity(owner, day));
      if (!isCurrent()) return;
      if (!store.get().entry) store.patch({ entry: known, isRecalled: true });
      const entry = await loadActivity(owner, day, force);
      if (isCurrent()) store.set({ entry, isRecalled: false, hasFailed: false });
    } catch (error) {
      if (isCurrent()) store.patch({ hasFailed: true, ...(hasDecided(error) && { entry: null }) });
    }
    if (isCurrent()) isLoading = false;
  }

  /** Call it while the screen is in view and the member known to be coached. */
  function open(): () => void {
    const stops = [
      appState.subscribe((isActive) => void (isActive ? load(true) : loads.cancel())),
      onServiceBack(() => void (store.get().hasFailed && load())),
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
