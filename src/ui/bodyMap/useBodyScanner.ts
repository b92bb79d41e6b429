import { createContext, use, useEffect, useState } from 'react';
import { Animated, Platform } from 'react-native';
import { useMayMove } from '../useMayMove';

/** The rows of the figure between which the beam travels. */
export const SCAN_TOP = 30;
export const SCAN_BOTTOM = 1730;
const SWEEP_MS = 6500;

/** Set it to false around whatever is covered or hidden, and the beams there stop. */
export const BodyScannerVisibility = createContext(true);

export interface BodyScan {
  /** From `SCAN_TOP` to `SCAN_BOTTOM` and back. */
  position: Animated.AnimatedInterpolation<number>;
  running: boolean;
}

/** Two sine curves in a row, one for each way. A single timing loops without the logic thread; a sequence doesn't. */
function downAndUp(time: number): number {
  const sweep = (1 - Math.cos(2 * Math.PI * time)) / 4;
  return time < 0.5 ? sweep : 1 - sweep;
}

/** A slow sweep that runs only while it can be seen, and starts from the top each time. */
export function useBodyScanner(): BodyScan {
  const visible = use(BodyScannerVisibility);
  const running = useMayMove() && visible;

  const [round] = useState(() => new Animated.Value(0));
  const [position] = useState(() =>
    round.interpolate<number>({ inputRange: [0, 0.5, 1], outputRange: [SCAN_TOP, SCAN_BOTTOM, SCAN_TOP] }),
  );

  useEffect(() => {
    if (!running) return;
    round.setValue(0);
    const sweep = Animated.loop(
      Animated.timing(round, {
        toValue: 1,
        duration: 2 * SWEEP_MS,
        easing: downAndUp,
        useNativeDriver: Platform.OS !== 'web',
        isInteraction: false,
      }),
    );
    sweep.start();
    return () => sweep.stop();
  }, [running, round]);

  return { position, running };
}
