/*
 * Draws a pressable tile with a label and chevron, a large value, an optional sparkline, a hint
 * and any children, in that order. It holds no state and formats nothing: the texts come ready to
 * show, and what a press does is left to the caller's `onPress`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { TileButton } from '@/ui/Tiles';
import type { SeriesPoint } from '../records/bodySeries';
import { ProgressSparkline } from './ProgressSparkline';

const LINE_COLOR = '#d3bd87';

interface FigureTileProps {
  label: string;
  value: string;
  hint: string;
  /** Oldest first. */
  points?: readonly SeriesPoint[];
  onPress: () => void;
  children?: ReactNode;
}

/** One figure, how it has changed, and the way to more about it. */
export function FigureTile({ label, value, hint, points, onPress, children }: FigureTileProps) {
  // Only a missing `points` leaves the sparkline out. An empty array is truthy, so it still mounts
  // `ProgressSparkline`, which then asks for another measurement in words.
  return (
    <TileButton onPress={onPress}>
      <View style={styles.label}>
        <AppText variant="small" tone="muted" style={styles.grow}>
          {label}
        </AppText>
        <Icon name="chevron-right" size={16} tone="muted" />
      </View>
      <AppText variant="figure">{value}</AppText>
      {points && <ProgressSparkline points={points} color={LINE_COLOR} />}
      <AppText variant="meta" tone="soft">
        {hint}
      </AppText>
      {children}
    </TileButton>
  );
}

const styles = StyleSheet.create({
  label: { flexDirection: 'row', alignItems: 'center' },
  grow: { flex: 1 },
});
