/*
 * Shows what the day holds against its calorie target, in a header that folds and unfolds the
 * macro tank below it. The tank gets both the totals and the forecast, and the chosen meal's
 * confirmation decides which of the two modes it is drawn in. Screen height and text size set only
 * the starting state; a tap overrides them. The header's figures are drawn at once, while the tank
 * works from deferred copies.
 */
import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { DayMacroTank } from '@/ui/macroTank/DayMacroTank';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useShortScreen } from '@/ui/useShortScreen';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { RationMeal } from '../builder/rationState';
import { fmt } from '../values/foodValues';

interface DaySummaryProps {
  ymd: string;
  meal: RationMeal;
  /** Null while it is unknown what the day holds. */
  totals: Macros | null;
  /**
   * The day's figures as they would be with the chosen meal confirmed, going by the tank's label.
   */
  forecast: Macros;
  targets: Macros;
  /** The targets are not the member's own yet. */
  isEstimate: boolean;
}

/** On a low phone and with large text the tank starts folded, or it would push the meal out of sight. */
export function DaySummary({ ymd, meal, totals, forecast, targets, isEstimate }: DaySummaryProps) {
  const shortScreen = useShortScreen();
  const largeText = useLargeText();
  // Undefined until the first tap. Until then the fold follows the screen and the text size, even
  // if they change; afterwards the member's choice holds for as long as the component stays
  // mounted.
  const [choice, choose] = useState<boolean>();
  // Needs `??`, not `||`: a choice of false means folded by hand, and must not fall back to the
  // default.
  const isOpen = choice ?? !(shortScreen || largeText);
  // The traces take longest to draw, so they follow the figures.
  const drawnTotals = useDeferredValue(totals);
  const drawnForecast = useDeferredValue(forecast);
  // Unknown totals give a dash, not a zero, which would read as a day without food. The same text
  // goes into the spoken label.
  const eaten = `${totals ? fmt(totals.kcal) : '—'} ккал`;
  // An estimated target of 2000 is marked with "≈" in front, both on screen and in the spoken
  // label.
  const target = `${isEstimate ? '≈ ' : ''}${fmt(targets.kcal)} ккал`;

  return (
    <VmPremiumPanel variant="hero">
      <Tappable
        aria-label={`Рацион за день: ${eaten}, цель ${target}`}
        aria-expanded={isOpen}
        onPress={() => choose(!isOpen)}
        style={styles.head}
      >
        <View style={styles.eaten}>
          <AppText variant="meta" tone="muted">
            Рацион за день
          </AppText>
          <AppText variant="figure">{eaten}</AppText>
        </View>
        <View style={styles.target}>
          <Icon name="target" size={16} tone="accent" />
          <AppText variant="smallStrong" tone="accent">
            {target}
          </AppText>
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />
      </Tappable>
      {isOpen && (
        <DayMacroTank
          frameless
          align="start"
          confirmedTotals={drawnTotals}
          previewTotals={drawnForecast}
          targets={targets}
          mode={meal.isConfirmed ? 'actual' : 'forecast'}
          contextLabel={meal.isConfirmed ? 'Подтверждено за день' : `${meal.title}: если подтвердить`}
          tolerancePercent={10}
          shapeSeed={`day:${ymd}`}
        />
      )}
    </VmPremiumPanel>
  );
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-start',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
  },
  eaten: { flexGrow: 1 },
  target: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
  },
});
