/*
 * Draws a modal panel at the right edge of the screen whose place follows one animated progress
 * value. The open flag goes to usePresence, which yields that progress, and to Overlay, which also
 * takes the title as its label. Close requests leave through the header's onClose, so the parent
 * must turn open off itself.
 */
import { Animated, StyleSheet, useWindowDimensions } from 'react-native';
import { Body, type BodyProps } from './Body';
import { Overlay } from './Overlay';
import { OverlayHeader, type OverlayHeaderProps } from './OverlayHeader';
import { lines, space, surfaces } from './theme';
import { useInsets } from './useInsets';
import { usePresence } from './usePresence';

interface SidePanelProps extends OverlayHeaderProps, BodyProps {
  open: boolean;
  /** Called once the panel has slid out. */
  onClosed?: () => void;
}

/** Slides in from the right and leaves a strip of the screen in view. Like a sheet, it only asks to close. */
export function SidePanel({ open, onClosed, children, footer, scroll, ...header }: SidePanelProps) {
  const insets = useInsets();
  // Takes the window less one space.xl, capped at 520: a window of 400 gives 400 - space.xl, a
  // very wide one 520.
  const width = Math.min(useWindowDimensions().width - space.xl, 520);
  const presence = usePresence(open, onClosed);
  // At progress 0 the panel stands its full width to the right, at 1 in place. Sharing width with
  // the style keeps it fully out when the window is resized.
  const slide = presence.progress.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });

  return (
    <Overlay open={open} presence={presence} label={header.title} onClose={header.onClose}>
      <Animated.View
        style={[
          styles.panel,
          { width, paddingTop: insets.top + space.md, transform: [{ translateX: slide }] },
        ]}
      >
        <OverlayHeader {...header} />
        <Body footer={footer} scroll={scroll} bottomInset={insets.bottom}>
          {children}
        </Body>
      </Animated.View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  panel: {
    flex: 1,
    alignSelf: 'flex-end',
    backgroundColor: surfaces.raised,
    borderLeftWidth: 1,
    borderLeftColor: lines.accent,
  },
});
