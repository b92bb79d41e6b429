import { appState } from '@/platform/appState';
import { createSignal } from '@/platform/signal';
import { clock, MINUTE_MS, SECOND_MS } from '../clock';

const FIRST_PAUSE_MS = 5 * SECOND_MS;
const LONGEST_PAUSE_MS = 5 * MINUTE_MS;

const tries = createSignal();
let pauseMs = 0;
let lastTryMs = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * For what failed to load: tells when another try is worth it. That is when the phone is back in a network, and after
 * growing pauses while reads go unanswered, since the service may be struggling.
 */
export function onServiceBack(listener: () => void): () => void {
  const stops = [appState.onConnectionBack(listener), tries.listen(listener)];
  return () => stops.forEach((stop) => stop());
}

/** A read has brought no word of the service. */
export function noteUnansweredRead() {
  if (timer) return;
  const isSameOutage = Math.abs(clock.now() - lastTryMs) < pauseMs + MINUTE_MS;
  pauseMs = isSameOutage ? Math.min(2 * pauseMs, LONGEST_PAUSE_MS) : FIRST_PAUSE_MS;
  waitForTry();
}

function waitForTry() {
  timer = setTimeout(() => {
    // Nobody looks, and on the way back to the foreground screens load anyway.
    if (!appState.isActive()) return waitForTry();
    timer = undefined;
    lastTryMs = clock.now();
    tries.emit();
  }, pauseMs);
}
