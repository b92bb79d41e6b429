/*
 * Draws a step's number in a circle whose size follows the text scale, so that enlarged digits
 * keep their room.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { useTextScale } from './textScale';
import { lines, radius, surfaces } from './theme';

/** The ringed number that begins a step of a row of steps. */
export function StepNumber({ number }: { number: number }) {
  // Only 16 of the 28 points grow with the text, the other 12 are fixed: a scale of 1 gives 28, a
  // scale of 1.5 gives 36.
  const diameter = 12 + 16 * useTextScale();
  return (
    <View style={[styles.ring, { width: diameter, height: diameter }]}>
      <AppText variant="meta" tone="accent" style={styles.digits}>
        {number}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  ring: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.selected,
  },
  digits: { fontWeight: '700' },
});
