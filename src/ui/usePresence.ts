/*
 * Ties an animated value to `open`: opening sets `present`, an effect then runs the motion, and
 * the end of the closing motion clears `present` and calls `onLeft`.
 */
import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { easeTo, ENTER_MS, LEAVE_MS } from './motion';
import { useLatest } from './useLatest';
import { useReducedMotion } from './useReducedMotion';

/** For what slides or fades in and out: `progress` runs between 0 and 1, `present` holds until it has left. */
export function usePresence(open: boolean, onLeft?: () => void, enterMs = ENTER_MS) {
  const still = useReducedMotion();
  const [progress] = useState(() => new Animated.Value(0));
  const [present, setPresent] = useState(open);
  const left = useLatest(() => {
    setPresent(false);
    onLeft?.();
  });
  if (open && !present) setPresent(true);

  useEffect(() => {
    // What was closed from the start has nothing to leave, so `onLeft` isn't called for it.
    if (!present) return;
    if (still) {
      progress.setValue(open ? 1 : 0);
      if (!open) left();
      return;
    }
    const motion = open ? easeTo(progress, 1, enterMs) : easeTo(progress, 0, LEAVE_MS);
    // A motion stopped by the cleanup reports `finished` as false, so reopening midway doesn't
    // count as having left.
    motion.start(({ finished }) => finished && !open && left());
    return () => motion.stop();
  }, [open, present, still, progress, left, enterMs]);

  return { present, progress };
}
