import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { useMayMove } from './useMayMove';

const CYCLE_MS = 3600;

/** Runs from 0 to 1 over and over, and rests at 0. On the logic thread, so that a drawing can follow it. */
export function useAmbientMotion(enabled = true): Animated.Value {
  const running = useMayMove() && enabled;
  const [phase] = useState(() => new Animated.Value(0));

  useEffect(() => {
    phase.setValue(0);
    if (!running) return;
    const cycle = Animated.loop(
      Animated.timing(phase, {
        toValue: 1,
        duration: CYCLE_MS,
        easing: Easing.linear,
        useNativeDriver: false,
        isInteraction: false,
      }),
    );
    cycle.start();
    return () => cycle.stop();
  }, [running, phase]);

  return phase;
}
