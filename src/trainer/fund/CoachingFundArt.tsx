import { Animated, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { tones, withOpacity } from '@/ui/theme';
import { useAmbientMotion } from '@/ui/useAmbientMotion';

const MovingPath = Animated.createAnimatedComponent(Path);

const CURVES = [0, 1, 2].map(
  (i) => `M-10 ${39 - 9 * i} Q35 ${52 - 11 * i} 75 ${26 - 6 * i} T170 ${15 + 9 * i}`,
);

/** Contributions on their way into the fund. */
export function CoachingFundArt() {
  const dash = useAmbientMotion().interpolate({ inputRange: [0, 1], outputRange: [0, -202] });
  return (
    <View aria-hidden style={styles.art}>
      <Svg width="100%" height="100%" viewBox="0 0 160 52" preserveAspectRatio="none" fill="none">
        {CURVES.map((curve) => (
          <Path key={curve} d={curve} stroke={withOpacity(tones.accent, 0.16)} />
        ))}
        {CURVES.map((curve) => (
          <MovingPath
            key={curve}
            d={curve}
            stroke={tones.accent}
            strokeWidth={1.5}
            strokeDasharray="12 190"
            strokeDashoffset={dash}
          />
        ))}
      </Svg>
      <View style={styles.dot} />
    </View>
  );
}

const styles = StyleSheet.create({
  art: { width: '100%', height: 52, pointerEvents: 'none' },
  // Not in the drawing, which is stretched to the width of its card.
  dot: {
    position: 'absolute',
    top: 15,
    left: `${(117 / 160) * 100}%`,
    width: 6,
    height: 6,
    marginLeft: -3,
    borderRadius: 3,
    backgroundColor: tones.accent,
  },
});
