/*
 * Draws a star inside a ring that turns with the animated position from useBodyScanner. This
 * component starts no animation of its own; it only maps that position to an angle.
 */
import { Animated, StyleSheet, View } from 'react-native';
import { SCAN_BOTTOM, SCAN_TOP, useBodyScanner } from '@/ui/bodyMap/useBodyScanner';
import { AppText } from '@/ui/AppText';
import { tones, withOpacity } from '@/ui/theme';

/** The directory's emblem: a ring that turns about a star. */
export function DirectoryOrbit() {
  const { position } = useBodyScanner();
  // The scan range is stretched over one full turn, so the middle of the range gives 180deg.
  const turn = position.interpolate({
    inputRange: [SCAN_TOP, SCAN_BOTTOM],
    outputRange: ['0deg', '360deg'],
  });
  // The transforms apply in order: perspective gives depth, the ring is tilted by 15 degrees, and
  // it then turns about its tilted axis. The box has a fixed size, so the glyphs are kept from
  // growing with the system's text size.
  return (
    <View role="img" aria-label="Тренеры и достижения" style={styles.emblem}>
      <Animated.View
        style={[styles.ring, { transform: [{ perspective: 500 }, { rotateZ: '-15deg' }, { rotateY: turn }] }]}
      />
      <AppText aria-hidden tone="accent" maxFontSizeMultiplier={1} style={styles.star}>
        ✦
      </AppText>
      <AppText aria-hidden tone="accentSoft" maxFontSizeMultiplier={1} style={styles.spark}>
        ✧
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  emblem: { width: 140, height: 108, alignItems: 'center', justifyContent: 'center' },
  ring: {
    position: 'absolute',
    width: 132,
    height: 80,
    borderRadius: 66,
    borderWidth: 1.5,
    borderColor: withOpacity(tones.accent, 0.7),
  },
  star: { fontSize: 50, lineHeight: 60 },
  spark: { position: 'absolute', top: 8, right: 18, fontSize: 22, lineHeight: 26 },
});
