/*
 * Shows one metric as a row of label, value, target and percent, with a chart beside them unless
 * the text is large. The text pieces are built once and placed in one of two layouts. They come
 * from the current metric, while the chart gets a deferred copy, so the two can differ for a
 * moment. The row itself carries the spoken props, which present it as one progress bar.
 */
import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { clamp, formatNumber } from '@/lib/numbers';
import { AppText } from '../AppText';
import { Icon } from '../Icon';
import { progressMeter } from '../progressMeter';
import { useTextScale } from '../textScale';
import { radius, space, tones, withOpacity } from '../theme';
import { useLargeText } from '../useLargeText';
import { vmPremiumTheme } from '../vmPremiumTheme';
import { CHART_ASPECT, CHART_BLEED, PulseChart } from './PulseChart';
import { CHART } from './pulseLine';
import { readingOf, spokenMetric, type TankMetric } from './tankMetrics';

const { colors } = vmPremiumTheme;
/** Its text grows, its orb hardly does. */
const figuresWidth = (textScale: number) => 28 + 80 * textScale;
/**
 * A fixed width lets a margin of minus half of it centre the badge on its point, however long its
 * text is.
 */
const BADGE_ROOM = 96;

/** With large text the figures take the whole line: a chart beside them would be too small to read. */
export function PulseMetricRow({ metric, rowIndex }: { metric: TankMetric; rowIndex: number }) {
  const { label, icon, color, unit, isKnown, previewValue, target } = metric;
  const { percent, previewShare, isOver } = readingOf(metric);
  const { spoken } = progressMeter({ value: previewValue, max: target, label: spokenMetric(metric) });
  // Only the texts turn red past the goal; the orb and its icon keep the metric's colour.
  const ink = isOver ? colors.red : color;
  const textScale = useTextScale();
  const largeText = useLargeText();
  // The figures are what the member waits for; the lines are far more work and follow a moment later.
  const charted = useDeferredValue<TankMetric | null>(metric, null);

  const name = (
    <AppText color={ink} style={styles.label}>
      {label}
    </AppText>
  );
  const value = (
    <AppText color={isOver ? ink : tones.text} style={styles.value}>
      {isKnown ? formatNumber(previewValue) : '—'}
    </AppText>
  );
  // A target of zero or less counts as none and shows as a hyphen.
  const goal = (
    <AppText tone="muted" style={styles.target}>
      {`/ ${target > 0 ? formatNumber(target) : '-'} ${unit}`}
    </AppText>
  );
  // Over the goal only the excess is shown, so 111 reads +11%, while 105, still within the
  // threshold, reads 105%. For an unknown metric this is false, which renders nothing.
  const badge = isKnown && (
    <AppText color={ink} style={[styles.badge, isOver && styles.overBadge, { borderColor: ink }]}>
      {isOver ? `+${percent - 100}%` : `${percent}%`}
    </AppText>
  );

  // Has to stay below the hooks, which must run in the same order when the text size changes.
  if (largeText) {
    return (
      <View {...spoken} style={styles.row}>
        <View style={[styles.oneLine, styles.wholeLine]}>
          {name}
          {value}
          {goal}
        </View>
        {badge}
      </View>
    );
  }
  // Until the deferred metric arrives the chart's view is empty, but its aspect ratio already
  // holds the height, so the row doesn't jump. The badge follows the current share, kept between 8
  // % and 92 % of the box: at a share of 0 it is centred at 8 %, so that it doesn't hang far over
  // the edge.
  return (
    <View {...spoken} style={styles.row}>
      <View style={[styles.figures, { minWidth: figuresWidth(textScale) }]}>
        <View style={[styles.orb, { borderColor: withOpacity(color, 0.5) }]}>
          <Icon name={icon} size={14} color={color} />
        </View>
        <View>
          <View style={styles.oneLine}>
            {name}
            {value}
          </View>
          {goal}
        </View>
      </View>

      <View style={styles.chartBox}>
        <View style={styles.chart}>{charted && <PulseChart metric={charted} rowIndex={rowIndex} />}</View>
        <View style={[styles.badgeRoom, { left: `${clamp(previewShare, 0.08, 0.92) * 100}%` }]}>{badge}</View>
      </View>
    </View>
  );
}

/**
 * The chart's negative side margins widen it by the same bleed that its viewBox adds, so the line
 * itself spans the box. When the box has its full width, one unit of the drawing is one unit of
 * layout.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  figures: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  orb: { padding: 3, borderRadius: radius.pill, borderWidth: 1 },
  oneLine: { flexDirection: 'row', alignItems: 'baseline', columnGap: space.xs },
  wholeLine: { flex: 1, flexWrap: 'wrap' },
  label: { fontSize: 10, lineHeight: 12, fontWeight: '700' },
  value: { fontSize: 16, lineHeight: 19, fontWeight: '700', fontVariant: ['tabular-nums'] },
  target: { fontSize: 10, lineHeight: 12 },
  chartBox: { flex: 1, maxWidth: CHART.width },
  chart: { aspectRatio: CHART_ASPECT, marginHorizontal: -CHART_BLEED },
  badgeRoom: {
    position: 'absolute',
    top: -space.xxs,
    width: BADGE_ROOM,
    marginLeft: -BADGE_ROOM / 2,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  badge: {
    paddingHorizontal: 5,
    borderRadius: radius.pill,
    borderWidth: 1,
    backgroundColor: withOpacity(colors.black, 0.54),
    fontSize: 10,
    lineHeight: 13,
    fontWeight: '700',
  },
  overBadge: { backgroundColor: withOpacity(colors.red, 0.15) },
});
