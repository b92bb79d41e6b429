import { useSyncExternalStore } from 'react';
import { clock } from '@/lib/clock';
import { type LocalDay, localToday } from '@/lib/localDay';
import { appState } from '@/platform/appState';

/** Today's date, also on a screen that is left open over midnight. */
export const useToday = (): LocalDay => useSyncExternalStore(watchDay, localToday);

function watchDay(onChange: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;

  function waitForMidnight() {
    const midnight = new Date(clock.now()).setHours(24, 0, 0, 50);
    timer = setTimeout(() => {
      onChange();
      waitForMidnight();
    }, midnight - clock.now());
  }

  waitForMidnight();
  // A phone that sleeps holds its timers back.
  const stop = appState.subscribe(onChange);
  return () => {
    clearTimeout(timer);
    stop();
  };
}
