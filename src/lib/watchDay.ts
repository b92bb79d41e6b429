import { appState } from '@/platform/appState';
import { clock } from './clock';

/** Tells when another day may have begun: at midnight, and when the app is opened again. */
export function watchDay(onChange: () => void): () => void {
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
