import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { clamp } from '@/lib/numbers';
import { Icon } from './Icon';
import type { Refresh } from './PullToRefresh';
import { Spinner } from './Spinner';
import { lines, radius, space, surfaces } from './theme';
import { useLatest } from './useLatest';

const BADGE_SIZE = 40;
/** How far the badge has come down when letting go refreshes; the finger goes twice as far. */
const READY_AT = BADGE_SIZE + space.lg;

/** React Native's own control does nothing in a browser. */
export function PullToRefresh({ refreshing, onRefresh, style, children }: Refresh & ViewProps) {
  const frame = useRef<View>(null);
  const [pull, setPull] = useState(0);
  const refresh = useLatest(() => refreshing || onRefresh());

  useEffect(() => {
    const scroller = frame.current instanceof HTMLElement && frame.current.firstElementChild;
    if (scroller instanceof HTMLElement) return followPulls(scroller, setPull, refresh);
  }, [refresh]);

  const drop = refreshing ? READY_AT : pull;
  return (
    <View ref={frame} style={[styles.frame, style]}>
      {children}
      {drop > 0 && (
        <View
          role="progressbar"
          aria-label="Обновление"
          style={[
            styles.badge,
            { transform: [{ translateY: drop }, { rotate: `${refreshing ? 0 : pull * 4}deg` }] },
          ]}
        >
          {refreshing ? <Spinner /> : <Icon name="refresh" tone={pull >= READY_AT ? 'accent' : 'muted'} />}
        </View>
      )}
    </View>
  );
}

function followPulls(scroller: HTMLElement, onPull: (pull: number) => void, onLetGo: () => void) {
  let start: Touch | undefined;
  let pull = 0;

  function begin({ touches }: TouchEvent) {
    start = scroller.scrollTop <= 0 && touches.length === 1 ? touches[0] : undefined;
  }

  function move({ touches: [touch] }: TouchEvent) {
    if (!start || !touch) return;
    const down = touch.clientY - start.clientY;
    const scrolling =
      scroller.scrollTop > 0 || (pull === 0 && Math.abs(touch.clientX - start.clientX) > down);
    if (scrolling) start = undefined;
    pull = scrolling ? 0 : clamp(down / 2, 0, READY_AT * 1.5);
    onPull(pull);
  }

  function end({ type }: TouchEvent) {
    if (type === 'touchend' && pull >= READY_AT) onLetGo();
    start = undefined;
    pull = 0;
    onPull(0);
  }

  // Else the browser reloads the whole page on the same gesture.
  scroller.style.overscrollBehaviorY = 'contain';
  const listening = new AbortController();
  const options = { passive: true, signal: listening.signal };
  scroller.addEventListener('touchstart', begin, options);
  scroller.addEventListener('touchmove', move, options);
  scroller.addEventListener('touchend', end, options);
  scroller.addEventListener('touchcancel', end, options);
  return () => listening.abort();
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1, overflow: 'hidden' },
  badge: {
    position: 'absolute',
    top: -BADGE_SIZE,
    alignSelf: 'center',
    width: BADGE_SIZE,
    height: BADGE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.raised,
    pointerEvents: 'none',
  },
});
