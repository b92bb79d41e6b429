import { useState } from 'react';
import { Animated, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Body, type BodyProps } from './Body';
import { Grip } from './Grip';
import { Overlay } from './Overlay';
import { OverlayHeader, type OverlayHeaderProps } from './OverlayHeader';
import { lines, radius, space, surfaces } from './theme';
import { useInsets } from './useInsets';
import { usePresence } from './usePresence';
import { useSwipeDown } from './useSwipeDown';

const MAX_SHARE_OF_WINDOW = 0.85;
const TALL_SHARE_OF_WINDOW = 0.88;

interface SheetProps extends OverlayHeaderProps, BodyProps {
  open: boolean;
  /** At full height whatever it holds, so that it doesn't jump while search results come and go. */
  tall?: boolean;
  /** A tap beside the sheet does nothing, for content that took a while to get. */
  inertBackdrop?: boolean;
}

/** Never closes by itself: the backdrop, the cross, a swipe, the back button and Escape all ask `onClose`. */
export function Sheet({ open, tall, inertBackdrop, children, footer, scroll, ...header }: SheetProps) {
  const insets = useInsets();
  const maxHeight = useWindowDimensions().height * (tall ? TALL_SHARE_OF_WINDOW : MAX_SHARE_OF_WINDOW);
  const [height, setHeight] = useState(maxHeight);
  const presence = usePresence(open);
  const swipe = useSwipeDown(header.onClose);
  const slide = presence.progress.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });

  return (
    <Overlay
      open={open}
      presence={presence}
      label={header.title}
      inertBackdrop={inertBackdrop}
      onClose={header.onClose}
    >
      <View style={[styles.place, { paddingTop: insets.top + space.sm }]}>
        <Animated.View
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
          style={[
            styles.sheet,
            tall && styles.tall,
            { maxHeight, transform: [{ translateY: slide }, { translateY: swipe.offset }] },
          ]}
        >
          <View testID="sheet-handle" {...swipe.handle}>
            <Grip />
            <OverlayHeader {...header} />
          </View>
          <Body footer={footer} scroll={scroll} bottomInset={insets.bottom}>
            {children}
          </Body>
        </Animated.View>
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, alignItems: 'center', justifyContent: 'flex-end', pointerEvents: 'box-none' },
  sheet: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 640,
    backgroundColor: surfaces.raised,
    borderTopLeftRadius: radius.hero,
    borderTopRightRadius: radius.hero,
    boxShadow: `0 -1px 0 ${lines.accent}`,
  },
  tall: { flex: 1 },
});
