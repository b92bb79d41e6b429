/*
 * Draws a fixed decoration as vector shapes, hidden from screen readers.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { tones } from '@/ui/theme';

/** Trainer and ward: two rings that hold each other, and a spark. */
export function LinkedRings() {
  // Centres at 17 and 36 with a radius of 14 make the rings span 3 to 31 and 22 to 50, so they
  // overlap by 9 units; the spark starts at 53, clear of both.
  return (
    <View aria-hidden style={styles.rings}>
      <Svg width={72} height={34} viewBox="0 0 72 34">
        <Circle cx={17} cy={17} r={14} fill="none" stroke={tones.accent} strokeWidth={1.5} />
        <Circle
          cx={36}
          cy={17}
          r={14}
          fill="none"
          stroke={tones.accentSoft}
          strokeWidth={1.5}
          opacity={0.6}
        />
        <Path d="M62 8 L64 15 L71 17 L64 19 L62 26 L60 19 L53 17 L60 15 Z" fill={tones.accent} />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({ rings: { marginTop: 'auto', alignSelf: 'flex-end' } });
