/*
 * Turns touches into a shift and a scale for its children. A grant notes where the fingers are,
 * and each move compares them with the last noted ones and lets zoomBy work out the next zoom.
 * Frame and fingers are refs, since changing them needs no render; only the zoom does.
 */
import { type ReactNode, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type LayoutRectangle,
  StyleSheet,
  View,
  type ViewProps,
} from 'react-native';
import { type Point, WHOLE, type Zoom, zoomBy } from './zoom';

/** Two fingers enlarge what is in it, one finger moves it. It fills the width of the screen. */
export function Zoomable({ children }: { children: ReactNode }) {
  const [zoom, setZoom] = useState<Zoom>(WHOLE);
  const frame = useRef<LayoutRectangle>({ x: 0, y: 0, width: 0, height: 0 });
  const fingers = useRef<Point[]>([]);

  // Counts from the frame's middle: with x 0 and width 400, a touch at 250 gives 50. Fingers after
  // the second are ignored.
  function fingersOf({ nativeEvent: { touches } }: GestureResponderEvent): Point[] {
    const { x, y, width, height } = frame.current;
    return touches
      .slice(0, 2)
      .map(({ pageX, pageY }) => ({ x: pageX - x - width / 2, y: pageY - y - height / 2 }));
  }

  function follow(event: GestureResponderEvent) {
    const before = fingers.current;
    const now = fingersOf(event);
    fingers.current = now;
    // A finger that joins or leaves begins a new movement.
    if (before.length === now.length) setZoom((last) => zoomBy(last, before, now, frame.current));
  }

  const gestures: ViewProps = {
    onStartShouldSetResponder: () => true,
    // Refusing keeps a surrounding scroll view from taking the movement over halfway.
    onResponderTerminationRequest: () => false,
    onResponderGrant: (event) => void (fingers.current = fingersOf(event)),
    onResponderMove: follow,
  };

  return (
    <View
      onLayout={({ nativeEvent }) => void (frame.current = nativeEvent.layout)}
      style={[styles.frame, noBrowserGestures]}
      {...gestures}
    >
      <View
        style={[
          styles.picture,
          { transform: [{ translateX: zoom.x }, { translateY: zoom.y }, { scale: zoom.scale }] },
        ]}
      >
        {children}
      </View>
    </View>
  );
}

const noBrowserGestures: object = { touchAction: 'none', userSelect: 'none' };

const styles = StyleSheet.create({
  frame: { flex: 1, minHeight: 420, overflow: 'hidden' },
  picture: { flex: 1 },
});
