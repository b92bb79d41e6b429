/*
 * Draws a panel with one row per figure of the day: the amount, its target, and a pulse-shaped
 * line coloured from the left as far as the percentage reaches. The percentages come ready-made
 * beside the amounts and are not worked out from them here. The panel takes one animated phase and
 * hands it to each trace, so the highlights travel in step. A trace turns its percentage into a
 * width in drawing units, and that width sets both the clip and the dot.
 */
import { Animated, StyleSheet, View } from 'react-native';
import Svg, { Circle, ClipPath, Defs, G, Polyline, Rect } from 'react-native-svg';
import { clamp, formatNumber, roundTo } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from './AppText';
import { useGradientId } from './gradients';
import { useTextScale } from './textScale';
import { lines, space } from './theme';
import { useAmbientMotion } from './useAmbientMotion';
import { useLargeText } from './useLargeText';
import { useShortScreen } from './useShortScreen';
import { VmPremiumPanel } from './VmPremiumPanel';

/**
 * Each `name` is also a key of `Macros` and of `percentages`; `as const` keeps the names literal,
 * so the lookups in the rows type-check.
 */
const ROWS = [
  { name: 'kcal', label: 'Ккал', unit: 'ккал', color: '#f2e7c6' },
  { name: 'protein', label: 'Б', unit: 'г', color: '#e9cf7a' },
  { name: 'fat', label: 'Ж', unit: 'г', color: '#e4ad52' },
  { name: 'carbs', label: 'У', unit: 'г', color: '#ae89e0' },
] as const;

/**
 * Must equal the last x in `TRACE`, since the filled part is reckoned as a share of it.
 */
const TRACE_WIDTH = 240;
const TRACE =
  '0,32 10,27 20,32 26,31 30,10 34,54 38,30 50,28 61,33 70,31 75,16 79,46 83,31 97,28 108,33 118,31 122,8 127,54 ' +
  '131,31 143,27 155,32 164,31 168,15 173,45 177,31 190,28 204,32 216,31 221,12 226,50 230,31 240,30';
/** With room for the dot at either end. */
const BOX = { x: -4, y: 4, width: TRACE_WIDTH + 8, height: 54 };

/**
 * Made once, outside the components: a new type on each render would remount the line. The plain
 * `Polyline` can't take an interpolated value for its dash offset.
 */
const MovingLine = Animated.createAnimatedComponent(Polyline);

interface NutritionPulseProps {
  actual?: Macros | null;
  targets?: Macros | null;
  /**
   * Null means there is no percentage to show: the row draws a dash and is read out as having no
   * target.
   */
  percentages: Record<keyof Macros, number | null>;
  /** A highlight travels along the traces. */
  active?: boolean;
}

/** A coached day against the coach's targets: a trace for each figure, filled as far as it has got. */
export function NativeNutritionPulse({ actual, targets, percentages, active = true }: NutritionPulseProps) {
  const phase = useAmbientMotion(active);
  const largeText = useLargeText();
  // Widths that hold text grow with it: at a scale of 1.5 the stacked column asks for at least 84
  // × 1.5 = 126 points. The shared minimum lets the traces of all rows start at the same place.
  const textScale = useTextScale();
  // On a low phone each figure takes one line, which leaves room for the meal below.
  const isFlat = useShortScreen() || largeText;

  return (
    <VmPremiumPanel variant="hero" contentStyle={[styles.panel, largeText && styles.roomy]}>
      <AppText variant="smallStrong" tone="soft">
        Подтверждено за день
      </AppText>
      {ROWS.map(({ name, label, unit, color }) => {
        const percent = percentages[name];
        // Left empty for null because the fallbacks differ, words for the spoken label and a dash
        // for the eye. A percentage of 0 gives "0%", which is not empty and so is shown as it is.
        // Nothing is capped here: 130 reads "130%" beside a full trace.
        const share = percent === null ? '' : `${roundTo(percent, 1)}%`;
        return (
          <View key={name} style={[styles.row, largeText && styles.wrapped]}>
            <View
              style={[isFlat && styles.flat, !largeText && { minWidth: (isFlat ? 148 : 84) * textScale }]}
            >
              <AppText variant="bodyStrong">
                <AppText variant="meta" color={color}>{`${label} `}</AppText>
                {actual ? formatNumber(actual[name]) : '—'}
              </AppText>
              <AppText variant="meta" tone="muted">{`/ ${targets?.[name] ?? '—'} ${unit}`}</AppText>
            </View>
            <View
              accessible
              role="img"
              aria-label={`${label}: ${share || 'нет цели'}`}
              style={[styles.reading, largeText && styles.ownLine]}
            >
              <Trace percent={percent ?? 0} color={color} phase={phase} />
              <AppText
                variant="smallStrong"
                color={color}
                style={[styles.share, { minWidth: 50 * textScale }]}
              >
                {share || '—'}
              </AppText>
            </View>
          </View>
        );
      })}
    </VmPremiumPanel>
  );
}

function Trace({ percent, color, phase }: { percent: number; color: string; phase: Animated.Value }) {
  const id = useGradientId();
  // 50 percent gives 120 of the 240 units; 130 is held to 100 and gives 240. At 0 the coloured
  // lines and the dot are left out, and just the grey trace remains.
  const reach = (clamp(percent, 0, 100) * TRACE_WIDTH) / 100;
  // The same points are drawn in grey, then in colour, then as the highlight, the last two cut off
  // at `reach`. The dash pattern is 10 + 290 = 300 long and the offset runs over exactly 300, so
  // the end of a cycle looks like its start and a repeat shows no jump.
  return (
    <View style={styles.trace}>
      <Svg width="100%" height="100%" viewBox={`${BOX.x} ${BOX.y} ${BOX.width} ${BOX.height}`}>
        <Defs>
          <ClipPath id={id}>
            <Rect width={reach} height={BOX.y + BOX.height} />
          </ClipPath>
        </Defs>
        <G fill="none" strokeLinejoin="round">
          <Polyline points={TRACE} stroke={lines.control} strokeWidth={2} strokeOpacity={0.6} />
          {reach > 0 && (
            <G clipPath={`url(#${id})`} stroke={color}>
              <Polyline points={TRACE} strokeWidth={3} />
              <MovingLine
                points={TRACE}
                strokeWidth={5}
                strokeOpacity={0.65}
                strokeDasharray="10 290"
                strokeDashoffset={phase.interpolate({ inputRange: [0, 1], outputRange: [0, -300] })}
              />
            </G>
          )}
        </G>
        {reach > 0 && <Circle cx={reach} cy={31} r={3} fill={color} />}
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.xxs, paddingHorizontal: space.md, paddingVertical: space.sm },
  roomy: { gap: space.md },
  row: { flexDirection: 'row', alignItems: 'center', columnGap: space.sm },
  wrapped: { flexWrap: 'wrap' },
  flat: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: space.xs,
    maxWidth: '100%',
  },
  reading: { flexGrow: 1, flexBasis: 0, flexDirection: 'row', alignItems: 'center', gap: space.xs },
  ownLine: { flexBasis: '100%' },
  trace: { flex: 1, aspectRatio: BOX.width / BOX.height, maxHeight: BOX.height },
  share: { textAlign: 'right', fontVariant: ['tabular-nums'] },
});
