import { useLayoutEffect, useRef, useState } from 'react';
import { Animated } from 'react-native';
import { easeTo } from '@/ui/motion';
import { useReducedMotion } from '@/ui/useReducedMotion';

/** Faint, but readable from the first frame. */
const START_OPACITY = 0.35;

/** An opacity that eases in whenever `subject` turns into another one that is not empty. */
export function useEaseIn(subject: string, durationMs: number, initialSubject = subject) {
  const still = useReducedMotion();
  const [opacity] = useState(() => new Animated.Value(1));
  const shown = useRef(initialSubject);

  useLayoutEffect(() => {
    const isNew = subject !== '' && subject !== shown.current;
    shown.current = subject;
    if (!isNew || still) return;
    opacity.setValue(START_OPACITY);
    easeTo(opacity, 1, durationMs).start();
  }, [subject, durationMs, still, opacity]);

  return opacity;
}
