/*
 * Draws a row of equal bars, the first of them coloured up to the given figure.
 */
import { StyleSheet, View } from 'react-native';
import { radius, space } from '@/ui/theme';
import { eveningColors } from './eveningColors';

interface MarksProps {
  filled: number;
  count: number;
  /**
   * The default applies when the caller passes undefined, so a scale row without a colour of its
   * own gets gold.
   */
  color?: string;
  unfilledColor?: string;
}

/** A track of equal marks. Silent: the text beside it says the figure. */
export function Marks({
  filled,
  count,
  color = eveningColors.gold,
  unfilledColor = eveningColors.unfilled,
}: MarksProps) {
  // Fractions are rounded down: 3.7 of 5 colours indexes 0 to 2, the same as 3. A figure above
  // count simply colours every bar.
  return (
    <View aria-hidden style={styles.track}>
      {Array.from({ length: count }, (_, index) => (
        <View
          key={index}
          style={[styles.mark, { backgroundColor: index < Math.floor(filled) ? color : unfilledColor }]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  track: { flexDirection: 'row', gap: space.xs },
  mark: { flex: 1, height: 4, borderRadius: radius.pill },
});
