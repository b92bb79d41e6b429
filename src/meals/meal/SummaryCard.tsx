/*
 * Draws the head card of a meal: its energy as a share of the day in a ring, four nutrients as
 * tiles with rails, and a line naming the target. The figures come ready from the metrics; just
 * the share of the day is worked out here. Without a day target the ring stays empty and the line
 * names the meal's own target. Whatever the parent passes as children closes the card.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { RingArc } from '@/ui/RingArc';
import { useTextScale } from '@/ui/textScale';
import { space, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { NUTRIENTS } from '../nutrients';
import { Tiles } from '../pieces';
import { Rail } from '../Rail';
import { fmt, pct } from './amounts';
import type { MealMetric, MealMetrics } from './mealMetrics';

/**
 * The side at normal text size, before scaling.
 */
const RING_SIZE = 120;
const TRACK_COLOR = withOpacity(tones.soft, 0.16);

interface SummaryCardProps {
  metrics: MealMetrics;
  /** 0 when the day has none. */
  dayTargetKcal: number;
  /**
   * Placed under the target line, inside the same card.
   */
  children: ReactNode;
}

export function SummaryCard({ metrics, dayTargetKcal, children }: SummaryCardProps) {
  // Large text puts the ring above the tiles instead of beside them, as the row style is then left
  // out.
  const largeText = useLargeText();
  const { kcal, protein, fat, carbs, fiber_g } = metrics;
  // Unknown energy counts as 0 in the ring and in the share, whereas an unknown nutrient in the
  // tiles shows a dash.
  const energy = kcal.value ?? 0;
  return (
    <Card variant="hero">
      <View style={!largeText && styles.row}>
        <KcalShareCircle value={energy} target={dayTargetKcal} />
        <View style={!largeText && styles.rest}>
          <Tiles>
            {[protein, fat, carbs, fiber_g].map((metric) => (
              <Metric key={metric.id} {...metric} />
            ))}
          </Tiles>
        </View>
      </View>
      <View style={styles.row}>
        <Icon name="target" tone="accent" size={16} />
        <AppText variant="meta" tone="soft" style={styles.rest}>
          {dayTargetKcal > 0
            ? `Цель дня: ${fmt(dayTargetKcal)} ккал · этот приём: ${pct(energy, dayTargetKcal)}% дня`
            : `Цель приёма: ${fmt(kcal.target)} ккал`}
        </AppText>
      </View>
      {children}
    </Card>
  );
}

/** The arc ends at the whole day; the percentage goes on. */
function KcalShareCircle({ value, target }: { value: number; target: number }) {
  // Grows with the text size, so that the three lines inside still fit the ring.
  const side = RING_SIZE * useTextScale();
  // No target gives 0, which avoids a division by zero and leaves just the track.
  const share = target > 0 ? value / target : 0;
  // Exactly the whole day keeps the usual colour; the warning begins above it. 2500 of 2000 is a
  // share of 1.25: the arc stops at 1, the text says 125%, and both turn to danger.
  const color = share > 1 ? tones.danger : NUTRIENTS.kcal.color;
  // Radius 40 plus half the stroke of 6 reaches 43 from the centre at 50, so the ring spans 7 to
  // 93 and the view box of 6 to 94 leaves a margin of 1. The drawing is positioned absolutely,
  // which lets the texts lie centred over it.
  return (
    <View accessible style={[styles.ring, { width: side, height: side }]}>
      <Svg aria-hidden width={side} height={side} viewBox="6 6 88 88" style={styles.drawing}>
        <Circle cx={50} cy={50} r={40} fill="none" stroke={TRACK_COLOR} strokeWidth={6} />
        <RingArc center={50} radius={40} width={6} share={Math.min(1, share)} stroke={color} />
      </Svg>
      <AppText variant="figure">{fmt(value)}</AppText>
      <AppText variant="meta" tone="muted">
        ккал
      </AppText>
      <AppText variant="meta" color={color}>
        {target > 0 ? `${Math.round(share * 100)}% дня` : 'доля дня —'}
      </AppText>
    </View>
  );
}

/**
 * A null value is handed to the rail as it is, not as 0. limited marks a nutrient for which the
 * rail treats going over as a risk.
 */
function Metric({ title, value, unit, target, color, limited }: MealMetric) {
  return (
    <View accessible>
      <AppText variant="meta" color={color}>
        {title}
      </AppText>
      <AppText variant="bodyStrong">{value === null ? '—' : `${fmt(value)} ${unit}`}</AppText>
      <Rail current={value} target={target} color={color} overflowRisk={limited} />
    </View>
  );
}

/**
 * rest takes the width left beside the ring or the icon, so tiles and long target lines stay
 * within the card.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  rest: { flex: 1 },
  ring: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center', marginRight: space.sm },
  drawing: { position: 'absolute' },
});
