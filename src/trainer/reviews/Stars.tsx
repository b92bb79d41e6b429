/*
 * Computes a star's outline once, when the module loads, and draws it singly or as a row of five.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { lines, tones } from '@/ui/theme';

/** Ten points about the middle of a drawing 24 wide, every other one further in. */
const OUTLINE = Array.from({ length: 10 }, (_, index) => {
  // Steps of 36 degrees, clockwise from the top. Index 0 gives "12.00 2.20", an outer point; index
  // 1 gives "14.70 9.08", an inner one.
  const angle = (index * Math.PI) / 5;
  const radius = index % 2 ? 4.6 : 10.6;
  const place = [12 + radius * Math.sin(angle), 12.8 - radius * Math.cos(angle)];
  return place.map((at) => at.toFixed(2)).join(' ');
});
/**
 * The points become one closed path: "M12.00 2.20 L14.70 9.08" and so on, with Z leading back to
 * the top.
 */
const STAR = `M${OUTLINE.join(' L')} Z`;

export const Star = ({ filled = true, size = 18 }: { filled?: boolean; size?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      d={STAR}
      fill={filled ? tones.accent : 'transparent'}
      stroke={filled ? tones.accent : lines.control}
      strokeWidth={1.6}
      strokeLinejoin="round"
    />
  </Svg>
);

/** How many of five stars. */
export function Stars({ count }: { count: number }) {
  // Stars are filled whole: a count of 3.5 would fill three, since place 4 is above it.
  return (
    <View role="img" aria-label={`${count} из 5 звёзд`} style={styles.row}>
      {[1, 2, 3, 4, 5].map((place) => (
        <Star key={place} size={16} filled={place <= count} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', gap: 2 } });
