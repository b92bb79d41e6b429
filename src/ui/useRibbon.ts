import { useState } from 'react';
import { Animated, Easing, type LayoutChangeEvent, PanResponder } from 'react-native';
import { reducedMotion } from '@/platform/reducedMotion';
import { DRAG_SLOP, draggedFraction, opensOnRelease, opensWhenInterrupted } from './ribbonDrag';

const MOTION_MS = 260;

/** The panel is drawn in every phase but the first. */
type Phase = 'closed' | 'dragged' | 'open' | 'closing';

/** For a panel that a handle opens, by a press or a pull: give it to `RibbonHandle` and `RibbonPanel`. */
export function useRibbon() {
  const [phase, setPhase] = useState<Phase>('closed');
  const [panelHeight, setPanelHeight] = useState(0);
  const [motion] = useState(() => createRibbonMotion(setPhase, setPanelHeight));
  return { ...motion, phase, panelHeight };
}

function createRibbonMotion(onPhase: (phase: Phase) => void, onPanelHeight: (height: number) => void) {
  const fraction = new Animated.Value(0);
  let panelHeight = 0;
  let startFraction = 0;
  let isOpen = false;
  let hasDragged = false;

  function settle(open: boolean) {
    isOpen = open;
    onPhase(open ? 'open' : 'closing');
    Animated.timing(fraction, {
      toValue: open ? 1 : 0,
      duration: reducedMotion.get() ? 0 : MOTION_MS,
      easing: Easing.out(Easing.cubic),
      // It moves a height, and with it the days below.
      useNativeDriver: false,
    }).start(({ finished }) => finished && !open && onPhase('closed'));
  }

  const fractionAt = (movement: number) => draggedFraction(startFraction, movement, panelHeight);

  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponderCapture: (_, { dy }) => Math.abs(dy) > DRAG_SLOP,
    onPanResponderGrant() {
      hasDragged = true;
      fraction.stopAnimation((reached) => (startFraction = reached));
      onPhase('dragged');
    },
    onPanResponderMove: (_, { dy }) => fraction.setValue(fractionAt(dy)),
    onPanResponderRelease: (_, { dy, vy }) => endDrag(opensOnRelease(fractionAt(dy), vy)),
    onPanResponderTerminate: (_, { dy }) => endDrag(opensWhenInterrupted(fractionAt(dy))),
  });

  function endDrag(open: boolean) {
    settle(open);
    // A browser reports a drag that ends on the handle as a click as well, which would undo it.
    setTimeout(() => (hasDragged = false), MOTION_MS);
  }

  return {
    fraction,
    panHandlers,
    toggle: () => hasDragged || settle(!isOpen),
    open: () => settle(true),
    close: () => settle(false),
    /** At once, for when what it shows has gone. */
    collapse() {
      isOpen = false;
      fraction.stopAnimation();
      fraction.setValue(0);
      onPhase('closed');
    },
    measurePanel({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const bottom = Math.ceil(layout.y + layout.height);
      if (bottom > 0) onPanelHeight((panelHeight = bottom));
    },
  };
}
