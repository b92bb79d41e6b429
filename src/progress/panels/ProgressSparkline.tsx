/*
 * Draws the newest values of a series as a small bare line, or asks in words for another
 * measurement when there are fewer than two.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Polyline } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { usePastFirstFrame } from '@/ui/usePastFirstFrame';
import { linePoints, polylinePoints } from './linePoints';
import type { SeriesPoint } from '../records/bodySeries';

/**
 * Counted from the end, as the points run oldest first: of 20 points the first 4 are dropped.
 */
const MAX_POINTS = 16;
/**
 * Lies inside the 140 by 44 `viewBox` with margins of 3 at the sides and 5 above and below, so
 * that the round stroke ends are not cut off.
 */
const FRAME = { left: 3, right: 137, top: 5, bottom: 39, level: 22 };

interface ProgressSparklineProps {
  /** Oldest first. */
  points: readonly SeriesPoint[];
  color?: string;
}

/** As wide as its place. Silent for a screen reader: the change that it pictures belongs beside it. */
export function ProgressSparkline({ points, color = '#b2cba6' }: ProgressSparklineProps) {
  // Until this turns true the `Svg` is held back and the empty place is rendered alone.
  const isDrawn = usePastFirstFrame();
  const values = points.slice(-MAX_POINTS).map(({ value }) => value);
  // One value makes no line. This branch doesn't wait for `isDrawn`, and its text is not hidden
  // from screen readers.
  if (values.length < 2) {
    return (
      <View style={styles.place}>
        <AppText variant="meta" tone="muted">
          Нужен следующий замер
        </AppText>
      </View>
    );
  }
  return (
    <View aria-hidden style={styles.place}>
      {isDrawn && (
        <Svg width="100%" height={44} viewBox="0 0 140 44" preserveAspectRatio="none">
          <Polyline
            points={polylinePoints(linePoints(values, FRAME))}
            fill="none"
            stroke={color}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
            vectorEffect="non-scaling-stroke"
          />
        </Svg>
      )}
    </View>
  );
}

/**
 * The minimum equals the height of the `Svg`, so the tile doesn't jump when the line appears.
 * Change both together.
 */
const styles = StyleSheet.create({ place: { minHeight: 44, justifyContent: 'center' } });
