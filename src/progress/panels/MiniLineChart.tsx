/*
 * Draws a card with a titled line chart of one series, or a short text when the series is empty.
 * `MiniLineChart` takes the first and last points and formats them; `Drawing` turns the bare
 * values into a line, a fading area and a dot on the newest point; `Ends` puts the two values,
 * their days and the time between them underneath. The drawing is hidden from screen readers, so
 * `Ends` also carries the whole change as one spoken sentence.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Polygon, Polyline } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { gradientStops, useGradientId } from '@/ui/gradients';
import { Icon, type IconName } from '@/ui/Icon';
import { lines, space, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { SeriesPoint } from '../records/bodySeries';
import { linePoints, polylinePoints } from './linePoints';
import { fmtNum } from '../figureTexts';
import { Pill } from './Pill';
import { seriesSpan } from './seriesSpan';

interface MiniLineChartProps {
  title: string;
  /** Put after numbers as it stands, so with a leading blank where it wants one. */
  unit: string;
  /** Oldest first. */
  points: readonly SeriesPoint[];
  /**
   * Tints the icon, the pill, the line, the area under it and the dot alike.
   */
  color?: string;
  /** The newest value stands in for it. */
  hint?: string;
  icon?: IconName;
}

export function MiniLineChart({ title, unit, points, color = tones.accent, hint, icon }: MiniLineChartProps) {
  // With one point `first` and `last` are the same object, and the chart is still drawn. With none
  // both are undefined, so the pill shows a dash, unless there is a hint, and the text replaces
  // the drawing.
  const first = points[0];
  const last = points.at(-1);
  return (
    <Card contentStyle={styles.card}>
      <View style={styles.header}>
        <View style={styles.title}>
          {icon && <Icon name={icon} size={18} color={color} />}
          <AppText variant="bodyStrong" role="heading" aria-level={2} style={styles.name}>
            {title}
          </AppText>
        </View>
        <Pill text={hint || (last ? fmtNum(last.value) + unit : '—')} color={color} />
      </View>
      {first && last ? (
        <>
          <Drawing values={points.map(({ value }) => value)} color={color} />
          <Ends points={points} first={fmtNum(first.value) + unit} last={fmtNum(last.value) + unit} />
        </>
      ) : (
        <AppText variant="small" tone="muted">
          Нет данных для графика.
        </AppText>
      )}
    </Card>
  );
}

/**
 * Measured in units of the `viewBox`, with the same inset of 12 at both sides (360 - 348 = 12).
 * `height` is also the height of the `Svg` in layout units, so one vertical unit is one unit on
 * screen, while horizontal units stretch with the card.
 */
const FRAME = { width: 360, height: 68, left: 12, right: 348, top: 12, bottom: 56, level: 56 };
/**
 * `guide(12)` gives `M12 12H348`. Each piece starts with its own absolute move, so two of them can
 * be joined into one path without a line between them.
 */
const guide = (y: number) => `M${FRAME.left} ${y}H${FRAME.right}`;

/** Stretched to the card's width, but for strokes and dot. */
function Drawing({ values, color }: { values: number[]; color: string }) {
  // The fill refers to the gradient by this id, so the `id` of the `LinearGradient` and the
  // `url(#…)` of the `Polygon` must stay the same value.
  const gradient = useGradientId();
  const points = linePoints(values, FRAME);
  const line = polylinePoints(points);
  // The newest point serves twice. The area is closed by dropping from it straight down to the
  // bottom guide, and the dot is laid over it. The dot is a `View` outside the `Svg`, so that it
  // stays round when the drawing is stretched: its left is a share of the width (x = 348 gives 348
  // / 360, about 96.7%), while y can be used as it is.
  const [x = 0, y = 0] = points.at(-1) ?? [];
  // `preserveAspectRatio="none"` scales the two axes differently, which would make strokes thicker
  // in one direction than in the other. `non-scaling-stroke` keeps their width even.
  const stroke = { fill: 'none', vectorEffect: 'non-scaling-stroke' } as const;
  return (
    <View aria-hidden style={styles.drawing}>
      <Svg
        width="100%"
        height={FRAME.height}
        viewBox={`0 0 ${FRAME.width} ${FRAME.height}`}
        preserveAspectRatio="none"
      >
        <Defs>
          <LinearGradient
            id={gradient}
            gradientUnits="userSpaceOnUse"
            x1={0}
            y1={FRAME.top}
            x2={0}
            y2={FRAME.bottom}
          >
            {gradientStops([0, color, 0.16], [100, color, 0])}
          </LinearGradient>
        </Defs>
        <Path d={guide(FRAME.top) + guide(FRAME.bottom)} stroke={lines.soft} {...stroke} />
        <Path d={guide(34)} stroke="#FFFFFF" strokeOpacity={0.06} {...stroke} />
        <Polygon
          points={`${FRAME.left},${FRAME.bottom} ${line} ${x},${FRAME.bottom}`}
          fill={`url(#${gradient})`}
        />
        <Polyline
          points={line}
          stroke={color}
          strokeOpacity={0.92}
          strokeWidth={2.2}
          strokeLinecap="round"
          strokeLinejoin="round"
          {...stroke}
        />
      </Svg>
      <View style={[styles.dot, { left: `${(x / FRAME.width) * 100}%`, top: y, backgroundColor: color }]} />
    </View>
  );
}

/** Points stand at equal distances, whatever time lies between them, so the time is said in words. */
function Ends({ points, first, last }: { points: readonly SeriesPoint[]; first: string; last: string }) {
  // Decides only where the middle text goes: between the two ends, or on a row of its own below
  // them when the text is large.
  const largeText = useLargeText();
  const span = seriesSpan(points);
  const isLine = points.length > 1;
  // Without a span there is nothing to say between two ends, and the text stays empty. A single
  // point gets the promise of a line instead of a duration.
  const between = isLine ? span && `за ${span.length}` : 'Линия начнётся со второго замера';
  // Two points read as "Было", the first value and its day, "– стало", the last value and its day,
  // then the duration. Missing days or a missing span are filtered out before joining, so they
  // leave no double blanks and no "undefined" in the label.
  const spoken = isLine
    ? ['Было', first, span?.from, '– стало', last, span?.to, between]
    : [first, span?.from, '–', between];
  const words = (
    <AppText variant="small" tone="soft" centered={!largeText} style={!largeText && styles.between}>
      {between}
    </AppText>
  );
  return (
    <View accessible role="group" aria-label={spoken.filter(Boolean).join(' ')}>
      <View style={styles.ends}>
        <End value={first} day={span?.from} />
        {!largeText && words}
        {isLine && <End value={last} day={span?.to} isLast />}
      </View>
      {largeText && words}
    </View>
  );
}

/**
 * Both value and day arrive as text. An empty `day` must not reach the `View` as a bare string,
 * which React Native refuses outside a text element, hence the `!!` before it.
 */
function End({ value, day, isLast }: { value: string; day?: string; isLast?: boolean }) {
  return (
    <View style={isLast && styles.last}>
      <AppText variant="smallStrong">{value}</AppText>
      {!!day && (
        <AppText variant="meta" tone="muted">
          {day}
        </AppText>
      )}
    </View>
  );
}

/**
 * Half of it, 3.5, is taken off as negative left and top margins, which puts the dot's centre
 * rather than its corner on the point.
 */
const DOT = 7;

const styles = StyleSheet.create({
  card: { gap: space.sm },
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.sm,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm, maxWidth: '100%' },
  name: { flexShrink: 1 },
  // The line begins and ends level with the words under it.
  drawing: { marginHorizontal: -FRAME.left, marginBottom: -space.sm },
  dot: {
    position: 'absolute',
    width: DOT,
    height: DOT,
    marginLeft: -DOT / 2,
    marginTop: -DOT / 2,
    borderRadius: DOT,
  },
  ends: { flexDirection: 'row', justifyContent: 'space-between', gap: space.md },
  last: { alignItems: 'flex-end' },
  between: { flex: 1, alignSelf: 'center' },
});
