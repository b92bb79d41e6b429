import { StyleSheet, View } from 'react-native';
import { type MeterProps, progressMeter } from './progressMeter';
import { lines, radius, tones } from './theme';

export function ProgressBar({ color = tones.accent, ...meter }: MeterProps) {
  const { share, spoken } = progressMeter(meter);
  return (
    <View {...spoken} style={styles.track}>
      <View style={[styles.fill, { width: `${share * 100}%`, backgroundColor: color }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: 6, overflow: 'hidden', borderRadius: radius.pill, backgroundColor: lines.track },
  fill: { flex: 1, borderRadius: radius.pill },
});
