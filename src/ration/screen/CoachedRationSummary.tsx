/*
 * Turns the day's totals into percentages of a coached member's targets and hands both to the
 * pulse view, with the context's message below when there is one. It keeps no state.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { NativeNutritionPulse } from '@/ui/NativeNutritionPulse';
import { space } from '@/ui/theme';
import type { CoachedRationContext } from '../coachedRationContext';

interface CoachedSummaryProps {
  context: CoachedRationContext;
  actual: Macros | null;
}

export function CoachedRationSummary({ context: { targets, active, message }, actual }: CoachedSummaryProps) {
  // Null when the totals are unknown or the target is missing or zero, which also avoids dividing
  // by zero. There is no upper limit: 150 g against 120 g gives 125.
  const percentOf = (name: keyof Macros) =>
    actual && targets?.[name] ? (100 * actual[name]) / targets[name] : null;
  const percentages = {
    kcal: percentOf('kcal'),
    protein: percentOf('protein'),
    fat: percentOf('fat'),
    carbs: percentOf('carbs'),
  };
  return (
    <View style={styles.summary}>
      <NativeNutritionPulse active={active} actual={actual} targets={targets} percentages={percentages} />
      {!!message && (
        <AppText variant="meta" tone="muted" style={styles.message}>
          {message}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: space.sm },
  message: { paddingHorizontal: space.md },
});
