import { useSyncExternalStore } from 'react';
import type { Countdown } from '@/lib/countdown';

/** Redraws its component every second, so call it in the small one that shows the clock, not in the screen. */
export function useCountdown(countdown: Countdown) {
  return useSyncExternalStore(countdown.subscribe, countdown.get);
}
