import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { type MeterProps, progressMeter } from '@/ui/progressMeter';
import { RingArc } from '@/ui/RingArc';
import { useTextScale } from '@/ui/textScale';
import { lines, tones } from '@/ui/theme';

/** Grows with the member's text size, so that the figure in its middle always fits. */
export function ProgressRing({
  size = 72,
  color = tones.accent,
  children,
  ...meter
}: MeterProps & { size?: number; children?: ReactNode }) {
  const { share, spoken } = progressMeter(meter);
  const side = size * useTextScale();
  return (
    <View {...spoken} style={[styles.ring, { width: side, height: side }]}>
      <Svg width={side} height={side} viewBox="0 0 100 100" style={styles.drawing}>
        <Circle cx={50} cy={50} r={46} fill="none" stroke={lines.track} strokeWidth={8} />
        <RingArc center={50} radius={46} width={8} share={share} stroke={color} />
      </Svg>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center' },
  drawing: { position: 'absolute' },
});
