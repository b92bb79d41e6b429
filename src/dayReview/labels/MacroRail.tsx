/*
 * Draws one nutrient's amount as a line of text over a bar. The nutrient's name picks its label,
 * unit, colour and full measure from a table. `fmt` turns the value into words, and the same words
 * serve the visible line and the bar's label.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { fmt } from './fmt';

const { calories, protein, fat, carbs } = vmPremiumTheme.nutrient;

/** `full` is what fills the rail: a measure for the eye, not the member's goal. */
const MACROS = {
  kcal: { label: 'Ккал', full: 2800, unit: '', color: calories },
  protein: { label: 'Белок', full: 190, unit: ' г', color: protein },
  fat: { label: 'Жиры', full: 110, unit: ' г', color: fat },
  carbs: { label: 'Углеводы', full: 280, unit: ' г', color: carbs },
};

/** A rail is never quite empty, or it would not be seen as one. */
const LEAST_SHARE = 0.04;

export function MacroRail({ name, value }: { name: keyof Macros; value: number | null }) {
  const { label, full, unit, color } = MACROS[name];
  // Null reads «нет данных», while 87.6 of protein reads «88 г».
  const amount = fmt(value, unit);
  // The line of text is hidden from screen readers, since the bar's label says the same. The bar
  // has a floor of 4%: for kcal, null, 0 and 50 all draw 2800 × 0.04 = 112.
  return (
    <View style={styles.rail}>
      <View aria-hidden style={styles.line}>
        <AppText variant="small" tone="soft">
          {label}
        </AppText>
        <AppText variant="smallStrong" style={styles.amount}>
          {amount}
        </AppText>
      </View>
      <ProgressBar
        value={Math.max(value ?? 0, full * LEAST_SHARE)}
        max={full}
        label={`${label}: ${amount}`}
        color={color}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  rail: { gap: space.xs },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: space.md },
  amount: { fontVariant: ['tabular-nums'] },
});
