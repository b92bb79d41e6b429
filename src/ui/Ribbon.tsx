import type { ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Tappable, type TappableProps } from './Tappable';
import { space } from './theme';
import type { useRibbon } from './useRibbon';

type Ribbon = ReturnType<typeof useRibbon>;

interface RibbonHandleProps extends TappableProps {
  ribbon: Ribbon;
  /** Off where the panel belongs to something else for now. */
  pullable?: boolean;
}

/** The button over a panel that can also be pulled open, upwards. */
export function RibbonHandle({ ribbon, pullable = true, ...button }: RibbonHandleProps) {
  return (
    <View style={[styles.grip, notForTheBrowser]} {...(pullable && ribbon.panHandlers)}>
      <Tappable {...holdsTheScroll} {...button} />
    </View>
  );
}

/** Grows out from under its handle, and isn't drawn while it is closed. */
export function RibbonPanel({ ribbon, children }: { ribbon: Ribbon; children: ReactNode }) {
  const { phase, fraction, panelHeight, measurePanel } = ribbon;
  if (phase === 'closed') return null;
  const revealed = {
    height: Animated.multiply(fraction, panelHeight),
    opacity: fraction.interpolate({ inputRange: [0, 0.22, 1], outputRange: [0, 0.35, 1] }),
    transform: [{ translateY: fraction.interpolate({ inputRange: [0, 1], outputRange: [-18, 0] }) }],
  };
  return (
    <Animated.View style={[styles.revealed, revealed]}>
      <View style={styles.measured} onLayout={measurePanel}>
        {children}
      </View>
    </Animated.View>
  );
}

// Without these a browser takes the drag for scrolling or for selecting text.
const notForTheBrowser: object = { touchAction: 'none', userSelect: 'none' };

// Android's scroll view would take a quick pull before the ribbon has heard of it. Pressable's types lack the prop.
const holdsTheScroll: object = { blockNativeResponder: true };

const styles = StyleSheet.create({
  // Narrow, so that a finger that means to scroll the screen seldom lands on it.
  grip: { alignSelf: 'center' },
  revealed: { overflow: 'hidden' },
  measured: { position: 'absolute', top: 0, left: space.sm, right: space.sm, paddingBottom: space.xs },
});
