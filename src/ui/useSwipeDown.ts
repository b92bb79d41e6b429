import { useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, type ViewProps } from 'react-native';
import { easeTo, LEAVE_MS } from './motion';
import { useReducedMotion } from './useReducedMotion';

const FAR_ENOUGH = 96;
const FLICK = { distance: 32, withinMs: 200 };

/**
 * Spread `handle` on a view and move the sheet by `offset`. The sheet always glides back afterwards,
 * because its owner may decide to keep it open.
 */
export function useSwipeDown(onSwipe: () => void) {
  const still = useReducedMotion();
  const [offset] = useState(() => new Animated.Value(0));
  const start = useRef({ y: 0, atMs: 0 });
  const distanceOf = (event: GestureResponderEvent) => Math.max(0, event.nativeEvent.pageY - start.current.y);
  const glideBack = () => easeTo(offset, 0, still ? 0 : LEAVE_MS).start();

  const handle: ViewProps = {
    style: handleStyle,
    onStartShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: ({ nativeEvent }) => {
      start.current = { y: nativeEvent.pageY, atMs: nativeEvent.timestamp };
    },
    onResponderMove: (event) => offset.setValue(distanceOf(event)),
    onResponderTerminate: glideBack,
    onResponderRelease: (event) => {
      const quick = event.nativeEvent.timestamp - start.current.atMs < FLICK.withinMs;
      if (distanceOf(event) >= (quick ? FLICK.distance : FAR_ENOUGH)) onSwipe();
      glideBack();
    },
  };

  return { offset, handle };
}

// Without these a browser takes the drag for scrolling or for selecting text.
const handleStyle: object = { touchAction: 'none', userSelect: 'none' };
